// Indexes, paths and the folder for the client's own files.
#include "engine/io/Files.h"
#include "game/assets/bundles/AssetIndex.h"
#include "game/assets/files/CustomPersistentDataPath.h"
#include "game/assets/files/FileUtility.h"
#include "game/assets/files/PathUtils.h"
#include "tests/engine/content/Fixture.h"

namespace {

using Names = std::vector<std::string>;
struct FilesTest : ContentTest {};

TEST_F(FilesTest, AnIndexTellsWhichFilesChanged) {
    AssetIndex older;
    for (const char* id : {"a", "b", "c"}) older.Touch(id, "1");
    older.Touch("a", "1");
    AssetIndex newer = older;
    for (auto& entry : newer.m_entries) entry.keep = false;
    newer.Touch("a", "1"), newer.Touch("c", "2"), newer.Touch("d", "1");
    EXPECT_EQ(AssetIndex::DiffIds(&older, newer), (Names{"c", "d"}));
    EXPECT_EQ(AssetIndex::DiffIds(&newer, older), Names{});
    EXPECT_EQ(AssetIndex::DiffIds(nullptr, older), (Names{"a", "b", "c"}));
    Names dropped;
    newer.Truncate([&](std::string id) { dropped.push_back(id); });
    EXPECT_EQ(dropped, Names{"b"});
    EXPECT_EQ(newer.getIds(), (Names{"a", "c", "d"}));
}

TEST_F(FilesTest, PathsAreTexts) {
    struct {
        const char *path, *inResources;
    } cases[] = {{"Assets/Resources/ui/icon.png", "ui/icon"},
                 {"Assets/Resources/x/Resources/y/icon.png", "y/icon"},
                 {"Assets/Resources/ui/icon", "ui/icon"},
                 {"Assets/ui/icon.png", ""}};
    for (auto& c : cases) EXPECT_EQ(FileUtility::GetRelativeResourcesPath(c.path), c.inResources);
    EXPECT_TRUE(PathUtils::IsUnderDirectory("a\\bdata\\x", "data"));
    EXPECT_FALSE(PathUtils::IsUnderDirectory("a/data", "data"));
    EXPECT_EQ(PathUtils::CombinePaths({"a", "b", "/c", "d"}), "/c/d");
}

TEST_F(FilesTest, DataIsKeptWhereItCanBeWritten) {
    using Kept = CustomPersistentDataPath;
    ASSERT_EQ(Kept::persistentDataPath(), folder + "/kept");
    EXPECT_EQ(Kept::GetPersistentFile("notes/a"), "");
    EXPECT_TRUE(Kept::SaveData("notes/a", "one"));
    EXPECT_TRUE(Kept::SaveData("notes/a", "two"));
    std::string bytes;
    EXPECT_TRUE(engine::ReadFile(Kept::GetPersistentFile("notes/a"), bytes));
    EXPECT_EQ(bytes, "two");
    EXPECT_FALSE(Kept::SaveData("../a", "out of the folder"));
    EXPECT_EQ(engine::ListFiles(folder + "/kept", true), Names{folder + "/kept/notes/a"});
}

} // namespace
