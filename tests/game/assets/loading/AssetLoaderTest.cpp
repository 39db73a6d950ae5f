// What the resource manager is built on: where a name leads, and how its file is loaded.
#include "tests/game/assets/Loads.h"

#include "engine/content/DataAsset.h"
#include "engine/content/Template.h"
#include "game/assets/loading/AssetHolders.h"

namespace {

using Type = AssetLocation::Type;

struct AssetLoaderTest : Loads {
    Ref<AssetLoader> loader = AssetLoader::Instance();
    AssetLocation At(const char* name, LoadingPriority priority = LoadingPriority::MIDDLE) {
        return AssetLocation::Resources(std::string("texts/") + name, typeid(engine::TextAsset), priority);
    }
    AssetLoader::Callback Note(std::string sign) {
        return [this, sign](Ptr<AssetHolder> holder) { diary += sign + (holder->asset ? " " : ": none "); };
    }
};

TEST_F(AssetLoaderTest, TheMostUrgentComesFirst) {
    loader->LoadAsset(At("star"), Note("star"));
    loader->LoadAsset(At("moon"), Note("moon"));
    auto sun = loader->LoadAsset(At("sun", LoadingPriority::LOW), Note("sun"));
    EXPECT_EQ(loader->LoadAsset(At("sun", LoadingPriority::HIGH), Note("sun too")), sun);
    EXPECT_FALSE(sun->isDone());
    game.Step(0.01f);
    loader->LoadAsset(At("moon", LoadingPriority::IMMEDIATE), Note("moon too")); // it is loading already
    game.Run(0.1f, 0.01f);
    EXPECT_EQ(diary, "sun sun too star moon moon too ");
    EXPECT_TRUE(sun->isDone());
    auto holder = loader->GetAndAcquireLoadedAsset(At("sun"), "test");
    ASSERT_TRUE(holder);
    EXPECT_EQ(holder->RefCount(), 3); // two who waited, and this one

    engine::LogCapture log;
    for (int i = 0; i < 4; ++i) holder->Release("test");
    EXPECT_EQ(holder->RefCount(), 0);
    EXPECT_TRUE(log.Contains("Release次数异常: " + holder->hash));
}

TEST_F(AssetLoaderTest, WhoWaitsTooLongForADownloadGetsNothing) {
    SlowHost host;
    loader->LoadAsset(At("star"), Note("hasty"), "default", 3);
    loader->LoadAsset(At("star"), Note("patient"));
    game.Run(2.9f);
    EXPECT_EQ(diary, "");
    game.Run(0.3f);
    EXPECT_EQ(diary, "hasty: none ");
    game.Run(7);
    host.Bring("star");
    game.Run(0.1f);
    EXPECT_EQ(diary, "hasty: none patient ");
    EXPECT_EQ(loader->GetAndAcquireLoadedAsset(At("star"), "test")->RefCount(), 2);
}

TEST_F(AssetLoaderTest, AFailedDownloadIsDoneAndItsErrorReachesOnlyThoseWhoWaited) {
    SlowHost host;
    std::string error;
    auto load = loader->LoadAsset(At("star"), [&](Ptr<AssetHolder> holder) { error = holder->error; });
    game.Step(0.01f);
    host.Bring("star", "the server is asleep");
    game.Run(0.1f);
    EXPECT_TRUE(load->isDone());
    EXPECT_NE(error.find("the server is asleep"), error.npos);
    EXPECT_EQ(AssetHolder::NULL_()->error, "");
    EXPECT_EQ(loader->count(), 0);
    EXPECT_EQ(loader->numProcessing, 0);
}

// ---- the catalogue

TEST_F(AssetLoaderTest, ANameLeadsToTheBestPlaceThereIs) {
    SlowHost host;
    struct {
        const char *resource, *packed, *downloaded; // null: not in that catalogue
        bool hasDownloaded;
        Type type;
    } cases[] = {
        {"texts/a", "", nullptr, false, Type::RESOURCES},
        {"texts/a", "listed", nullptr, false, Type::ASSET_BUNDLE},
        {"texts/a", "unlisted", nullptr, false, Type::RESOURCES},
        {"texts/a", "listed", nullptr, true, Type::RESOURCES}, // packed bundles are out of date then
        {"texts/a", "", "listed", true, Type::ASSET_BUNDLE},
        {"texts/a", "", "unlisted", true, Type::RESOURCES},
        {"", "", "unlisted", true, Type::Unknown},
    };
    auto catalogue = [](const char* resource, const char* bundle) {
        auto made = engine::MakeAsset<AssetFileInfoListScriptableObject>("catalogue");
        AssetFileInfo info;
        info.baseName = "a";
        info.assetPath = "Assets/a.txt";
        info.Resources_RelativePath = resource;
        info.assetBundlename = bundle;
        made->AllAssets = {info};
        made->GetByAllAssets();
        return made;
    };
    auto manager = AssetInfoManager::Instance();
    for (auto& c : cases) {
        manager->Native_AssetFileInfos = catalogue(c.resource, c.packed);
        manager->Download_AssetFileInfos = nullptr;
        if (c.hasDownloaded) manager->Download_AssetFileInfos = catalogue("", c.downloaded ? c.downloaded : "");
        auto load = manager->LoadOneAsset("a", {}, LoadingPriority::HIGH);
        EXPECT_EQ(load->location.type, c.type) << &c - cases;
        EXPECT_EQ(load->location.priority, LoadingPriority::HIGH);
        if (c.type == Type::RESOURCES) EXPECT_EQ(load->location.assetName, "texts/a") << &c - cases;
    }
}

TEST_F(AssetLoaderTest, TheContentFolderIsItsOwnCatalogue) {
    auto manager = AssetInfoManager::Instance();
    EXPECT_FALSE(AssetInfoManager::isReady());
    manager->InitializeResources();
    EXPECT_TRUE(AssetInfoManager::isReady());
    ASSERT_TRUE(manager->IsHaveAsset("star"));
    EXPECT_FALSE(manager->IsHaveAsset("texts"));
    const AssetFileInfo& star = *manager->TryGetAssetFileInfo("star");
    EXPECT_EQ(star.assetPath, "Assets/Resources/texts/star.txt");
    EXPECT_EQ(star.Resources_RelativePath, "texts/star");
    EXPECT_EQ(star.suffix, ".txt");
}

TEST_F(AssetLoaderTest, ACatalogueIsReadFromItsFileAndTheFirstOfANameCounts) {
    Write("AssetFileInfoListScriptableObject.data", R"({"AllAssets": [
        {"baseName": "a", "assetPath": "first", "Resources_RelativePath": "texts/star", "AssetObjectType": 2},
        {"baseName": "a", "assetPath": "second", "assetBundlename": "b"}]})");
    engine::LogCapture log;
    auto info = AssetInfoManager::Instance()->TryGetAssetFileInfo("a");
    ASSERT_TRUE(info);
    EXPECT_EQ(info->assetPath, "first");
    EXPECT_TRUE(log.Contains("资源assetName 重复 : second"));
    EXPECT_TRUE(Load("a")->asset);
}

// ---- templates within templates

TEST_F(AssetLoaderTest, AnObjectHoldsOnlyTheLastHolderThatItWasGiven) {
    const auto star = Load("star"), moon = Load("moon");
    const int before = star->RefCount();
    auto& keeper = SceneObject::Make().Add<AssetHolderAutoRelease>();
    keeper.Set(star);
    keeper.Set(moon);
    EXPECT_EQ(star->RefCount(), before);
    EXPECT_EQ(moon->RefCount(), before + 1);
    engine::DestroyNow(&keeper.Owner());
    EXPECT_EQ(moon->RefCount(), before);

    for (const char* label : {"a", "b", "a"}) star->AddLabel(label);
    star->RemoveLabel("a");
    EXPECT_EQ(star->ToString(), "star, b, a");
}

} // namespace
