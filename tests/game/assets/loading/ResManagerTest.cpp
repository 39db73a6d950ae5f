// Assets by name, from the request to the release.
#include "tests/game/assets/Loads.h"

#include "engine/content/DataAsset.h"
#include "engine/content/Memory.h"
#include "game/assets/bundles/AssetCount.h"
#include "game/assets/loading/LoadingYieldInstruction.h"
#include "game/assets/loading/PreLoad.h"
#include "game/assets/update/TolvanW5Loading.h"
#include "game/framework/core/LogManager.h"

namespace {

struct User : Component {};

struct ResManagerTest : Loads {
    User& NewUser() { return SceneObject::Make("user").Add<User>(); }
};

TEST_F(ResManagerTest, OneLoadServesAllWhoAsk) {
    auto first = Ask("star", nullptr, " 1"), second = Ask("star", nullptr, " 2");
    EXPECT_EQ(Tol::inst().num, 2);
    EXPECT_EQ(diary, "");
    Settle();
    EXPECT_EQ(diary, "star 1 star 2 ");
    EXPECT_EQ(Tol::inst().num, 0);
    EXPECT_EQ(first->m_AssetHolder, second->m_AssetHolder);
    EXPECT_EQ(dynamic_cast<engine::TextAsset&>(*first->m_AssetHolder->asset).text, "star");
    EXPECT_EQ(first->m_AssetHolder->RefCount(), 1); // the manager's own

    Ask("star", nullptr, " 3");
    EXPECT_EQ(diary, "star 1 star 2 star 3 "); // at once
}

TEST_F(ResManagerTest, WhatCannotBeLoadedEndsWithoutAnAssetAndIsTriedAgain) {
    engine::LogCapture log;
    for (int round = 1; round <= 2; ++round) {
        EXPECT_EQ(Load("nothing"), AssetHolder::NULL_());
        EXPECT_FALSE(Load("broken")->asset);
        EXPECT_EQ(diary, "nothing: none broken: none ");
        EXPECT_EQ(Tol::inst().num, 0);
        EXPECT_TRUE(log.Contains("找不到资源列表里的资源 : nothing"));
        EXPECT_TRUE(log.Contains("Load Asset Faild : assetloader ProcessLoad holder.error: asset is null"));
        diary.clear(), log.Clear();
    }
}

TEST_F(ResManagerTest, AnErrorOfOneWhoAskedLeavesTheOthersAlone) {
    engine::LogCapture log;
    auto faulty = engine::New<LoadEvent>();
    faulty->ParamSet([](Ptr<LoadEvent>) { throw std::runtime_error("no place for it"); }, nullptr);
    manager->LoadRes("star", faulty, LoadingPriority::MIDDLE);
    Ask("star");
    Settle();
    EXPECT_EQ(diary, "star ");
    EXPECT_EQ(Tol::inst().num, 0);
    EXPECT_TRUE(log.Contains("no place for it"));
}

TEST_F(ResManagerTest, AnAssetStaysForASecondAfterItsLastUser) {
    auto holder = Load("star");
    User &one = NewUser(), &other = NewUser();
    holder->RefUp(&one);
    holder->RefUp(&one);
    holder->RefDown(&one);
    game.Run(2);
    EXPECT_TRUE(manager->IsLoaded("star")) << "it is used twice";
    holder->RefDown(&one);
    game.Run(0.5f);
    holder->RefUp(&other);
    game.Run(2);
    EXPECT_TRUE(manager->IsLoaded("star")) << "somebody took it again in time";

    Destroy(&other.Owner()); // without telling the manager
    game.Run(2);
    EXPECT_TRUE(manager->IsLoaded("star"));
    manager->CheckAssetInvalidRef();
    game.Run(0.9f);
    EXPECT_TRUE(manager->IsLoaded("star"));
    game.Run(0.2f);
    EXPECT_FALSE(manager->IsLoaded("star"));
    EXPECT_EQ(holder->RefCount(), 0);

    EXPECT_EQ(Load("star"), holder) << "the loader still has it";
    AssetLoader::Instance()->UnloadUnusedAssets();
    EXPECT_TRUE(holder->asset);
    manager->AssetRelease(holder);
    game.Run(2);
    AssetLoader::Instance()->UnloadUnusedAssets();
    EXPECT_FALSE(holder->asset);
}

TEST_F(ResManagerTest, OnlyTheLatestRequestOfATargetCounts) {
    SlowHost host;
    User& target = NewUser();
    Ask("star", &target), Ask("moon", &target), Ask("sun", &target);
    Settle();
    host.Bring("sun");
    Settle();
    EXPECT_EQ(diary, "sun ");
    Ask("broken", &target); // the old ones must not be taken for this one
    Settle();
    host.Bring("star"), host.Bring("moon");
    Settle();
    EXPECT_EQ(diary, "sun ");
    host.Bring("broken");
    Settle();
    EXPECT_EQ(diary, "sun broken: none ");
    EXPECT_EQ(Tol::inst().num, 0);
}

TEST_F(ResManagerTest, ForgettingEverythingEndsWhoWaits) {
    SlowHost host;
    auto again = engine::New<LoadEvent>();
    again->ParamSet(
        [&](Ptr<LoadEvent> ended) { // still wants it
            if (!ended->m_AssetHolder->asset) Ask("star", nullptr, " again");
        },
        nullptr);
    manager->LoadRes("star", again, LoadingPriority::MIDDLE);
    Ask("star"), Ask("moon");
    bool quiet = false;
    TolvanW5Loading::Instance().Check([&] { quiet = true; });
    Settle();
    manager->ClearAll();
    EXPECT_EQ(diary, "star: none moon: none ");
    EXPECT_EQ(Tol::inst().num, 1);
    host.Bring("moon"), host.Bring("star");
    Settle();
    EXPECT_EQ(diary, "star: none moon: none star again ");
    EXPECT_TRUE(manager->IsLoaded("star"));
    EXPECT_FALSE(manager->IsLoaded("moon")) << "nobody has asked for it since";
    EXPECT_TRUE(quiet);
}

// ---- waiting for all loads

TEST_F(ResManagerTest, TheBarrierOpensAtTheEndOfAFrameWithoutLoads) {
    std::string order;
    auto& barrier = TolvanW5Loading::Instance();
    barrier.Check([&] {
        order += "1";
        barrier.Check([&] { order += "3"; });
    });
    barrier.Check([&] { order += "2"; });
    EXPECT_EQ(order, "");
    game.Step(0.01f);
    EXPECT_EQ(order, "12");
    game.Step(0.01f);
    EXPECT_EQ(order, "123");

    Tol::inst().LoadUp();
    LoadingYieldInstruction waiting;
    game.Run(0.1f);
    EXPECT_TRUE(waiting.KeepWaiting());
    Tol::inst().LoadDown(), Tol::inst().LoadUp(); // the next one begins in the same frame
    game.Run(0.1f);
    EXPECT_TRUE(waiting.KeepWaiting());
    Tol::inst().LoadDown();
    EXPECT_TRUE(waiting.KeepWaiting());
    game.Step(0.01f);
    EXPECT_FALSE(waiting.KeepWaiting());
}

// ---- loading ahead

TEST_F(ResManagerTest, AssetsAreLoadedAheadTogether) {
    User& owner = NewUser();
    PreLoad preload(&owner);
    int ended = 0;
    preload.StartPerLoad([&] { ++ended; });
    EXPECT_EQ(ended, 1) << "there is nothing to load";
    for (const char* name : {"star", "", "nothing", "star"}) preload.AddPreLoadName(name);
    preload.StartPerLoad([&] { ++ended; });
    EXPECT_EQ(ended, 1);
    Settle();
    EXPECT_EQ(ended, 2);
    preload.AddPreLoadName("moon");
    preload.StartPerLoad([&] {
        ++ended;
        EXPECT_TRUE(preload.GetAssetHolder("moon")) << "the ones that are here don't count for it";
    });
    Settle();
    EXPECT_EQ(ended, 3);

    User& skill = NewUser();
    PreLoad another(&skill);
    another.AddPreLoadName("sun");
    another.StartPerLoad({});
    Settle();
    auto sun = another.GetAssetHolder("sun");
    for (int play = 0; play < 3; ++play) preload.MergePreload(another.GetPreloadNames(), &skill);
    EXPECT_EQ(sun->m_refList, std::vector<Ref<const Component>>{&owner});

    preload.Unload();
    EXPECT_EQ(sun->m_refRealCount(), 0);
    game.Run(2);
    EXPECT_EQ(manager->assetHolderDic.size(), 0u);

    preload.AddPreLoadName("star");
    preload.StartPerLoad({});
    preload.Unload(); // before it is loaded
    EXPECT_EQ(Load("star")->m_refRealCount(), 0);
}

TEST_F(ResManagerTest, AMergedNameHasOneUserUntilTheListIsUnloaded) {
    auto &owner = SceneObject::Make("owner").Add<Component>(), &other = SceneObject::Make("other").Add<Component>();
    for (const Component* from : {&other, &owner}) {
        PreLoad list(&owner), merged(from);
        list.AddPreLoadName("sun"); // listed, but loaded by another
        merged.AddPreLoadName("sun");
        merged.StartPerLoad({});
        Settle();
        const auto sun = merged.GetAssetHolder("sun");
        list.MergePreload({"sun"}, from);
        EXPECT_EQ(sun->m_refList, std::vector<Ref<const Component>>{&owner});
        list.Unload();
        EXPECT_EQ(sun->m_refRealCount(), 0);
    }
}

TEST_F(ResManagerTest, WhatIsAlwaysNeededIsLoadedOnce) {
    int started = 0;
    Tol::inst().act = [&] { ++started; };
    manager->DontDestroyResLoad();
    game.Run(0.1f);
    EXPECT_EQ(started, 1) << "hardly any of it is in this content, which must not stop the start";
    manager->DontDestroyResLoad();
    EXPECT_EQ(started, 2);
    EXPECT_EQ(manager->m_preLoad->GetPreloadNames().size(), 4u);
}

// ---- objects that show an asset

TEST_F(ResManagerTest, AnObjectKeepsWhatItShowsAndLetsItGoWithItself) {
    auto star = Load("star"), moon = Load("moon"), sun = Load("sun");
    SceneObject& object = SceneObject::Make("picture");
    AssetCount& count = Tol::AssetCount(object);
    EXPECT_EQ(&count, &Tol::AssetCount(object));
    int changes = 0;
    count.onChange = [&](Ptr<AssetHolder>) { ++changes; };
    count.UseAsset(star);
    count.UseAsset(star);
    EXPECT_EQ(changes, 1);
    count.WaitAssetHorder(sun);
    count.WaitAssetHorder(moon);
    EXPECT_EQ(count.m_assetHolder, star);
    count.UseAsset(nullptr);
    EXPECT_EQ(count.m_assetHolder, moon);
    EXPECT_EQ(star->m_refRealCount() + sun->m_refRealCount(), 0);
    EXPECT_EQ(moon->m_refRealCount(), 1);
    Destroy(&object);
    game.Run(2);
    EXPECT_EQ(manager->assetHolderDic.size(), 0u);
}

// ---- nothing is left behind

TEST_F(ResManagerTest, ThousandsOfRoundsLeaveNothingBehind) {
    for (auto log : {GameLogType::Default, GameLogType::AssetLoader}) // or thousands of failures would be logged
        LogManager::Instance().SetLogType(log, engine::LogLevel::Exception);
    struct Left {
        int64_t memory;
        size_t held, waiting, assets;
        int cached, pending, ofNobody;
        bool operator==(const Left&) const = default;
    };
    int shown = 0;
    auto rounds = [&](int count) {
        for (int i = 0; i < count; ++i) {
            SceneObject& object = SceneObject::Make("picture");
            for (const char* name : {"star", "moon", "star", "nothing", "broken"}) {
                auto event = engine::New<LoadEvent>();
                event->ParamSet(
                    [&](Ptr<LoadEvent> ended) {
                        if (auto user = ended->GetInst<AssetCount>()) user->UseAsset(ended->m_AssetHolder), ++shown;
                    },
                    &Tol::AssetCount(object), {}, i % 2);
                manager->LoadRes(name, event, LoadingPriority::MIDDLE);
            }
            PreLoad ahead(&Tol::AssetCount(object));
            ahead.AddPreLoadName("sun"), ahead.AddPreLoadName("nothing");
            ahead.StartPerLoad({});
            if (i % 3) game.Run(0.1f, 0.02f);
            ahead.Unload();
            Destroy(&object);
            game.Run(1.2f, 0.1f);
            AssetLoader::Instance()->UnloadUnusedAssets(); // releases what destroyed objects still held
            game.Run(1.2f, 0.1f);
            AssetLoader::Instance()->UnloadUnusedAssets();
            engine::Assets::UnloadUnused();
        }
        return Left{engine::MeasureMemory().allocated,
                    manager->assetHolderDic.size(),
                    engine::Game::Waiting().size(),
                    engine::Assets::LoadedCount(),
                    AssetLoader::Instance()->count(),
                    Tol::inst().num,
                    AssetHolder::NULL_()->RefCount() + int(AssetHolder::NULL_()->m_refList.size())};
    };
    const Left early = rounds(100), late = rounds(5000);
    EXPECT_GT(shown, 5000);
    EXPECT_EQ(early.held, 0u);
    EXPECT_EQ(early.cached, 0);
    EXPECT_EQ(early.assets, 0u);
    EXPECT_EQ(late.held, early.held);
    EXPECT_EQ(late.waiting, early.waiting);
    EXPECT_EQ(late.assets, early.assets);
    EXPECT_EQ(late.cached, early.cached);
    EXPECT_EQ(late.pending, 0);
    EXPECT_EQ(late.ofNobody, early.ofNobody);
    EXPECT_LT(late.memory - early.memory, 5000) << "a byte a round";
}

CLASS(User, Base<Component>);

} // namespace
