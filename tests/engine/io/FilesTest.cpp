#include "engine/io/Files.h"

#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <pwd.h>
#include <unistd.h>

using namespace engine;

static const std::string scratch = SCRATCH_DIR "/files";

TEST(Files, WriteReadMoveListDelete) {
    DeleteFolder(scratch);
    ASSERT_TRUE(CreateFolder(scratch + "/a/b"));
    std::string bytes;
    EXPECT_FALSE(ReadFile(scratch + "/none", bytes));
    EXPECT_FALSE(ReadFile(scratch, bytes)); // a folder
    EXPECT_FALSE(WriteFile(scratch + "/missing/file", "x"));

    std::string binary("a\0b\xff", 4);
    ASSERT_TRUE(WriteFile(scratch + "/one", binary));
    ASSERT_TRUE(WriteFile(scratch + "/a/b/two", "old"));
    EXPECT_TRUE(ReadFile(scratch + "/one", bytes));
    EXPECT_EQ(bytes, binary);
    EXPECT_EQ(FileSize(scratch + "/one"), 4);
    EXPECT_FALSE(ReadFile(scratch + "/one", bytes, 3));
    EXPECT_LT(std::abs(LastWriteUtc(scratch + "/one").SecondsSince(DateTime::UtcNow())), 60);

    EXPECT_TRUE(MoveFile(scratch + "/one", scratch + "/a/b/two")); // over the old one
    EXPECT_TRUE(ReadFile(scratch + "/a/b/two", bytes));
    EXPECT_EQ(bytes, binary);

    EXPECT_EQ(ListFiles(scratch), std::vector<std::string>{});
    EXPECT_EQ(ListFiles(scratch, true), std::vector<std::string>{scratch + "/a/b/two"}); // nothing unfinished is left
    EXPECT_EQ(ListFolders(scratch), std::vector<std::string>{scratch + "/a"});
    EXPECT_FALSE(DeleteFile(scratch + "/a"));
    EXPECT_TRUE(DeleteFile(scratch + "/a/b/two"));
    EXPECT_FALSE(DeleteFile(scratch + "/a/b/two"));
    EXPECT_TRUE(DeleteFolder(scratch));
    EXPECT_FALSE(FolderExists(scratch));
}

TEST(Files, NamesFromOutsideStayInside) {
    EXPECT_EQ(PathInside("/data", "a/b.png"), "/data/a/b.png");
    EXPECT_EQ(PathInside("/data", "..a..b"), "/data/..a..b");
    for (std::string_view name : std::initializer_list<std::string_view>{
             "", "/etc/passwd", "..", "a/../../b", "a//b", "a/", "./a", "a\\..\\..\\b", std::string_view("a\0b", 3)})
        EXPECT_EQ(PathInside("/data", name), "") << name;
}

TEST(Files, WithoutAPlaceForTheCacheTheRestIsKept) {
    const std::string folder = SCRATCH_DIR "/without-cache";
    ASSERT_TRUE(CreateFolder(folder) && WriteFile(folder + "/file", "x"));
    const Folders before = GetFolders();
    EXPECT_TRUE(SetFolders({.persistent = folder, .temporary = folder + "/file/cache"}));
    EXPECT_EQ(GetFolders().temporary, "");
    EXPECT_FALSE(SetFolders({.persistent = folder + "/file/data"}));
    EXPECT_FALSE(SetFolders({.temporary = folder + "/file/cache"}));
    SetFolders(before);
}

TEST(Files, LeftoversOfKilledWritesGoAtTheStart) {
    const std::string folder = SCRATCH_DIR "/leftovers";
    DeleteFolder(folder);
    ASSERT_TRUE(CreateFolder(folder + "/below"));
    const std::vector<std::string> staying{folder + "/a.1-7.new", folder + "/notes.new"}; // process 1 lives
    for (const std::string& path : {staying[0], staying[1], folder + "/below/b.999999999-7.new"}) WriteFile(path, "x");
    const Folders before = GetFolders();
    SetFolders({.persistent = folder});
    SetFolders(before);
    EXPECT_EQ(ListFiles(folder, true), staying);
}

TEST(Files, AreInTheUsersHomeAlsoWhenNoVariableNamesIt) {
    const char* home = std::getenv("HOME");
    const std::string before = home ? home : "", scratch = std::getenv("XDG_DATA_HOME");
    unsetenv("HOME");
    unsetenv("XDG_DATA_HOME");
    const passwd* user = getpwuid(getuid()); // null in a container without an entry for its user
    EXPECT_EQ(UserFolders("tolvan").persistent, (user ? user->pw_dir : "/tmp") + std::string("/.local/share/tolvan"));
    if (home) setenv("HOME", before.c_str(), 1);
    setenv("XDG_DATA_HOME", scratch.c_str(), 1);
}
