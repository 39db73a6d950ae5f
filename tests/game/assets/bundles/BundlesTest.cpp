// The bundle manager, versions and whatever else updates rely on.
#include "tests/game/assets/Loads.h"

#include "engine/content/BundleWriter.h"
#include "engine/text/Font.h"
#include "game/assets/bundles/AssetBundleManager.h"
#include "game/assets/bundles/AssetVersionManager.h"
#include "game/assets/files/FileUtility.h"
#include "game/assets/loading/AssetHolders.h"
#include "game/assets/update/RetryController.h"

namespace {

using Manager = AssetBundleManager;

struct BundlesTest : Loads {
    BundlesTest() {
        Write("a.data", R"({"needs": "star"})");
        engine::WriteBundles(folder + "/content",
                             {{"a", {"a.data", "texts/sun.txt"}},
                              {"b", {"texts/star.txt"}},
                              {"ui.sd", {"texts/moon.txt"}, "sd"},
                              {"ui.hd", {}, "hd"}},
                             folder + "/out/Linux", "Linux");
        Manager::SetSourceAssetBundleURL("file://" + folder + "/out");
        Manager::Initialize();
        game.Run(0.2f);
    }
    static auto Sun() { return Manager::LoadAssetAsync("a", "sun", typeid(engine::TextAsset)); }
    static std::string Open() {
        return Format("{0}{1}", int(Manager::IsAssetBundleDownloaded("a")), int(Manager::IsAssetBundleDownloaded("b")));
    }
};

TEST_F(BundlesTest, ABundleAndWhatItNeedsStayOpenUntilTheLastUserLetsGo) {
    const auto first = Sun(), second = Sun(); // the second joins while it is being opened
    game.Run(0.2f);
    EXPECT_EQ(second->GetAsset<engine::TextAsset>()->text, "sun");
    Manager::UnloadAssetBundle("a");
    EXPECT_EQ(Open(), "11");
    Manager::UnloadAssetBundle("a");
    EXPECT_EQ(Open(), "00");
    EXPECT_EQ(first->GetAsset<engine::TextAsset>()->text, "sun");
}

TEST_F(BundlesTest, WhatFailsOrIsClearedAwayEndsAndLeavesNothingBehind) {
    engine::DeleteFile(folder + "/out/Linux/b");
    const auto failed = Sun();
    game.Run(0.2f);
    EXPECT_TRUE(failed->IsDone());
    EXPECT_NE(failed->m_DownloadingError.find("/Linux/b"), std::string::npos);
    EXPECT_TRUE(Manager::state().m_InProgressOperations.empty());

    const auto late = Manager::LoadAssetAsync("ui", "moon", typeid(engine::TextAsset));
    Manager::ClearAll();
    game.Run(0.2f);
    EXPECT_TRUE(late->IsDone());
    EXPECT_FALSE(late->GetAsset());
    EXPECT_TRUE(Manager::state().m_LoadedAssetBundles.empty());
}

TEST_F(BundlesTest, AFontBringsItsFileAlongAndADamagedOneIsPassedOver) {
    std::string bytes;
    ASSERT_TRUE(engine::ReadFile(FileUtility::DirSearch("/usr/share/fonts", "DejaVuSans.ttf").at(0), bytes));
    Write("fonts/new.font", "damaged.ttf\nbrought.ttf");
    Write("fonts/damaged.ttf", bytes.substr(0, 100));
    Write("fonts/brought.ttf", bytes);
    engine::WriteBundles(folder + "/content", {{"fonts", {"fonts/new.font", "fonts/damaged.ttf", "fonts/brought.ttf"}}},
                         folder + "/out/Linux", "Linux");
    engine::DeleteFolder(folder + "/content/fonts");

    const auto font = Manager::KeepOpen("fonts")->Take<engine::Font>("new");
    ASSERT_TRUE(font);
    EXPECT_NE(font->Find('A').number, 0u);
}

TEST_F(BundlesTest, TheFirstActiveVariantWins) {
    EXPECT_EQ(Manager::RemapVariantName("ui.hd"), "ui.sd");
    Manager::SetActiveVariants({"hd", "sd"});
    EXPECT_EQ(Manager::RemapVariantName("ui.sd"), "ui.hd");
    EXPECT_EQ(Manager::RemapVariantName("a"), "a");
}

TEST_F(BundlesTest, ABadManifestCostsNothingThatWasLoaded) {
    const auto star = Load("star");
    ASSERT_TRUE(AssetVersionManager::Store("rubbish", AssetInfoManager::CacheManifestLocation())());
    bool failed = false;
    const auto load = AssetInfoManager::Instance()->LoadAssetBundleManifest([&](auto&) { failed = true; });
    while (!load->isDone()) game.Step(0.01f);
    EXPECT_TRUE(failed);
    EXPECT_TRUE(star->asset);
    EXPECT_TRUE(Manager::isValid());
}

TEST_F(BundlesTest, ACompanionTellsTheVersionAndNoNameLeadsOutOfTheFolder) {
    auto at = [](const char* directory) {
        return AssetLocation::FileCache(directory, "f", typeid(engine::Asset), LoadingPriority::LOW);
    };
    AssetVersionManager::SetLatestVersion(*Version::Parse("1.9"));
    ASSERT_TRUE(AssetVersionManager::Store("x", at("d"))());
    EXPECT_EQ(at("d").version(), "1.9");
    for (auto [latest, newer] : {std::pair{"1.9", false}, {"1.9.0", true}, {"1.10", true}, {"1.8.7", false}}) {
        AssetVersionManager::SetLatestVersion(*Version::Parse(latest));
        EXPECT_EQ(AssetVersionManager::UpdateAvailable(at("d")), newer) << latest;
    }
    for (const char* text : {"", "1", "1.x", "1.-2", "1.2.3.4.5"}) EXPECT_FALSE(Version::Parse(text)) << text;
    EXPECT_FALSE(AssetVersionManager::Store("x", at("../d"))());
    EXPECT_EQ(AssetLocation::AssetIndex("../d", "index").cachePath(), "");

    AssetIndexHolder index;
    index.LoadImmediate(at("d"));
    EXPECT_FALSE(dynamic_cast<AssetIndexContainer&>(*index.asset).assetIndex);
}

TEST_F(BundlesTest, ABatchOfIndexesAnswersOnce) {
    auto& versions = AssetVersionManager::Instance();
    versions.m_versions["current"] = engine::New<AssetIndex>();
    versions.UpdateAssetVersionInfo({{"current", 0}, {"behind", 2}});
    EXPECT_EQ(versions.LoadAssetIndex([&](bool all) { diary += all ? "all " : "not all "; }).size(), 1u);
    EXPECT_TRUE(versions.isLoading());
    game.Run(4);
    EXPECT_EQ(diary, "not all ");
}

TEST_F(BundlesTest, TenDownloadsRunAtOnceTheMostUrgentFirst) {
    const auto downloader = AssetDownloader::Instance();
    engine::hook::Replace("AssetDownloader::IsCached", [](auto&) { return Value(false); });
    Manager::ClearAll(); // without a manifest each download waits in its slot
    const auto ask = [&](int number, LoadingPriority priority) {
        return downloader->RequestDownload(
            AssetLocation::AssetBundle(Format("n{0}", number), "", typeid(engine::Asset), priority), {});
    };
    std::vector<AssetDownloader::Context> downloads;
    for (int number = 0; number < 12; ++number) downloads.push_back(ask(number, LoadingPriority::MIDDLE));
    EXPECT_EQ(ask(11, LoadingPriority::HIGH), downloads[11]);
    game.Step(0.01f);
    EXPECT_EQ(downloader->numProcessing, 10);

    Manager::Initialize();
    std::string order;
    for (auto& download : downloads)
        download->OnFinish.Add([&order, name = download->location.fileName](bool) { order += name + " "; });
    game.Run(0.3f);
    engine::hook::RestoreAll();
    EXPECT_EQ(order, "n11 n0 n1 n2 n3 n4 n5 n6 n7 n8 n9 n10 ");
    EXPECT_EQ(downloader->numProcessing, 0);
}

TEST_F(BundlesTest, WaitsBetweenAttemptsGrowUpToALimit) {
    RetryController retry(3, 10);
    for (int seconds : {3, 6, 9, 15, 24, 39, 63, 100, 100}) {
        retry.Retry();
        game.Step(float(seconds) - 0.1f);
        EXPECT_FALSE(retry.isReadyForTry()) << seconds;
        game.Step(0.2f);
        EXPECT_TRUE(retry.isReadyForTry()) << seconds;
    }
    retry.Retry();
    EXPECT_TRUE(retry.failed() && retry.isReadyForTry());
}

TEST_F(BundlesTest, AMirrorHasWhatItsSourceHas) {
    const std::string source = folder + "/content", target = folder + "/mirror";
    FileUtility::CopyDirectoryAllChildren(source, target + "/old", {".txt"});
    EXPECT_TRUE(FileUtility::DirSearch(target, "*.txt").empty());
    engine::WriteFile(target + "/kept.meta", "");
    FileUtility::SynchronizeDirectory_IgoreMeta(source, target);
    EXPECT_EQ(engine::ListFiles(target, true).size(), engine::ListFiles(source, true).size() + 1);
    EXPECT_FALSE(FileUtility::RemoveEmptyDirectory(target));
    FileUtility::DeleteAllChild(target, 0);
    EXPECT_TRUE(FileUtility::RemoveEmptyDirectory(target));
}

} // namespace
