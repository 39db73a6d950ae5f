// Screens are opened and closed by name.
#include "tests/game/ui/Screens.h"

#include "engine/content/Memory.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Taps.h"
#include "engine/ui/widgets/Button.h"
#include "game/data/DataCache.h"
#include "game/facade/NotifyConst.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/ui/kit/GUIScreenBaseMono.h"
#include "game/ui/stack/GUIScreenLoaderW5.h"
#include "game/ui/stack/GUIScreen_Overlay.h"

using namespace TolvanEngine;
using engine::Type;
using Tolvan::W5::Common::OperationCode;
using Tolvan::W5::Common::OpInfo;

void SamplePanelMono::Start() {
    auto& n = BaseNode::Of<SamplepanelNode>(Owner());
    auto click = [](UINode& widget, Action<> action) {
        widget.SceneObject()->GetOrAdd<engine::Button>().onClick.Add(action);
    };
    click(n.btn_close, {this, [this] { GUIScreenManager::CloseScreen(this); }});
    click(n.btn_next, {this, [this] { GUIScreenManager::ShowScreen("YardPanel", {}, this); }});
}
Routine SamplePanelMono::Forever() {
    for (;;) co_await NextFrame();
}
SCREEN(SamplePanelMono);

namespace {

class CoverPanelMono : public GUIScreen {
public:
    static constexpr ScreenInfo Info{.asset = "CoverPanel"};
    GUILayerType LayerType() const override { return GUILayerType::Popup; }
    bool ManualClose() const override { return true; }
};
SCREEN(CoverPanelMono, Marked<HideOthersAttribute{}>);
// Screens without a class, and with nothing on them that takes a tap.
WIDGET_MAP(HallpanelNode, "HallPanel", lbl_title);
WIDGET_MAP(YardpanelNode, "YardPanel", lbl_title);
WIDGET_MAP(BarpanelNode, "BarPanel", lbl_title);

WIDGET_MAP(CoverpanelNode, "CoverPanel", btn_close);

enum class Fault { None, InPreload, InOpening, InStacked } fault;
class FaultyPanelMono : public GUIScreen {
public:
    static constexpr ScreenInfo Info{.asset = "FaultyPanel"};
    void Preload() override { Fail(Fault::InPreload), GUIScreen::Preload(); }
    void OnOpening() override { Fail(Fault::InOpening), GUIScreen::OnOpening(); }
    void OnBeingStacked() override { Fail(Fault::InStacked); }
    static void Fail(Fault here) {
        if (fault == here) throw std::runtime_error("the screen is faulty");
    }
};
SCREEN(FaultyPanelMono);
WIDGET_MAP(FaultypanelNode, "FaultyPanel", btn_close);

TEST_F(Screens, OpensOnItsLayerAndClosesByItsButton) {
    std::string seen;
    GUIScreenManager::ShowScreen("SamplePanel", [&](Ref<GUIScreen> screen) {
        seen = screen->Name() + " in state " + std::string(engine::NameOfValue(screen->m_state));
        screen->DemandOpen("2");
    });
    EXPECT_TRUE(GUIScreenManager::isLoadingScreen());
    Settle();
    Ref<SamplePanelMono> screen = dynamic_cast<SamplePanelMono*>(GUIScreenManager::CurrentScreen().get());
    ASSERT_TRUE(screen);
    EXPECT_EQ(seen, "SamplePanel in state Preload");
    EXPECT_EQ(screen->param, "2");
    EXPECT_EQ(screen->diary, "preload opening opened");
    EXPECT_EQ(screen->Owner().Parent()->Name(), "Normal");
    EXPECT_EQ(screen->Owner().Parent()->Get<engine::Canvas>()->order, 100);
    EXPECT_EQ(screen->Owner().Rect()->Size(), Vector2(1334, 750));

    game.Run(0.1f);
    ASSERT_TRUE(player.Tap("SamplePanel/btn_close"));
    EXPECT_EQ(screen->diary, "preload opening opened"); // not within the click
    game.Run(0.2f);
    EXPECT_FALSE(screen);
    EXPECT_FALSE(player.Visible("SamplePanel"));
    EXPECT_EQ(GUIScreenManager::ScreenCount(), 0);
}

TEST_F(Screens, EveryNameOfTheTableOpens) {
    ASSERT_EQ(GUIScreenLoaderW5::AssetNames().size(), 95u);
    for (const char* name : GUIScreenLoaderW5::AssetNames()) {
        manager->ShowScreenInQuene(&engine::ClassOf<GUIScreen>(),
                                   name); // their classes need a player: journeys have one
        Settle();
        EXPECT_TRUE(player.Visible(name)) << name;
        GUIScreenManager::CloseAllScreen(true);
        Settle();
        game.Run(0.1f);
        EXPECT_FALSE(player.Visible(name)) << name;
    }
}

// A script that fixes a screen must be able to read what the screen keeps. Only these screens keep nothing from one
// event to the next.
TEST_F(Screens, EachShowsScriptsWhatItKeeps) {
    const std::set<std::string_view> stateless{
        "AccountInfoPanel", "BattleMenuPanel", "BindPanel_kr",     "DelAccountPanel_kr", "ExchangePanel",
        "GiftCardPanel",    "HeroDetailPanel", "PolicyAgreePanel", "RefundTreatyPanel",  "ReviewPanel"};
    for (const char* name : GUIScreenLoaderW5::AssetNames()) {
        size_t fields = 0;
        for (auto* type = GUIScreenLoaderW5::GetTypeFromAssetName(name);
             type != &engine::ClassOf<GUIScreen>() && type != &engine::ClassOf<GUIScreenBaseMono>(); type = type->base)
            fields += type->kept.size();
        EXPECT_EQ(fields == 0, stateless.contains(name)) << name;
    }
}

// Scripts must be able to read everything that a class registers, down to the members of records. The one exception is
// a pose, which is only a setting for copies.
TEST_F(Screens, WhatClassesRegisterCanBeReadByScripts) {
    std::map<const Type*, bool> known;
    std::function<bool(const Type&)> shown = [&](const Type& type) {
        const auto [at, isNew] = known.try_emplace(&type, true); // a record may hold others of its kind
        if (!isNew) return at->second;
        if (type.element) return at->second = shown(*type.element);
        if (type.pointee) return at->second = shown(type.pointee());
        if (type.kind == Type::Handle && type.refersTo) return at->second = engine::FindType(*type.refersTo) != nullptr;
        return at->second = type.kind != Type::Other &&
                            std::ranges::all_of(type.members, [&](auto& member) { return shown(*member.type); });
    };
    for (auto* info : engine::AllClasses())
        for (auto* members : {&info->settings, &info->kept})
            for (auto& member : *members)
                EXPECT_TRUE(shown(*member.type) || member.name == "pose") << info->name << "." << member.name;
}

TEST_F(Screens, StackOnTopOfEachOtherAndReplaceEachOther) {
    auto sample = Open<SamplePanelMono>("SamplePanel");
    Open("HallPanel");
    Open("BarPanel");
    EXPECT_EQ(Stack(), "SamplePanel HallPanel BarPanel ");

    // The one that is there is reused, and stays where it is.
    Ref<GUIScreen> again;
    GUIScreenManager::ShowScreen("SamplePanel", [&](Ref<GUIScreen> screen) { again = screen; });
    Settle();
    EXPECT_EQ(again, sample);
    EXPECT_EQ(Stack(), "SamplePanel HallPanel BarPanel ");
    EXPECT_EQ(sample->diary, "preload opening opened stacked");

    GUIScreenManager::ShowScreen("BagPanel_without_template", {}, GUIScreenManager::CurrentScreen().get());
    GUIScreenManager::ShowScreen("YardPanel", {}, GUIScreenManager::GetScreenFromName("HallPanel").get());
    Settle();
    EXPECT_EQ(Stack(), "SamplePanel YardPanel ");
    EXPECT_EQ(sample->diary, "preload opening opened stacked top stacked");
    EXPECT_EQ(manager->PeekLastPushScreen(), "YardPanel");

    GUIScreenManager::ShowScreen("HallPanel", {}, nullptr, true);
    Settle();
    EXPECT_EQ(Stack(), "HallPanel ");
}

TEST_F(Screens, TransitionsTakeGameTimeAndTheQueueWaitsForOpeningOnes) {
    GUIScreenManager::ShowScreen("SamplePanel", [](Ref<GUIScreen> screen) {
        auto& sample = dynamic_cast<SamplePanelMono&>(*screen);
        sample.openSeconds = 0.5f, sample.closeSeconds = 0.3f;
    });
    GUIScreenManager::ShowScreen("HallPanel");
    game.Run(0.3f);
    auto sample = GUIScreenManager::GetScreenFromName("SamplePanel");
    EXPECT_TRUE(sample->IsTransitioning());
    EXPECT_EQ(Stack(), "SamplePanel ");
    game.Run(0.4f);
    EXPECT_EQ(sample->m_state, GUIScreenState::Opened);
    EXPECT_EQ(Stack(), "SamplePanel HallPanel ");

    GUIScreenManager::CloseScreen(sample.get());
    game.Run(0.2f);
    EXPECT_EQ(Stack(), "HallPanel ");
    ASSERT_TRUE(sample);
    EXPECT_EQ(sample->m_state, GUIScreenState::Closing);
    engine::LogCapture log;
    manager->_PushScreen(sample.get());
    EXPECT_EQ(Stack(), "HallPanel "); // too late
    EXPECT_TRUE(log.Contains("screen is ReadyTo Destroy: SamplePanel"));
    game.Run(0.3f);
    EXPECT_FALSE(sample);
}

TEST_F(Screens, OneCanHideAllOthersAndBeClosedByForceOnly) {
    auto home = Open("HallPanel");
    auto cover = Open("CoverPanel");
    EXPECT_FALSE(player.Visible("HallPanel"));
    EXPECT_EQ(GUIScreenManager::TopShowedScreen(), cover);
    cover->OnKeyBack();
    GUIScreenManager::CloseScreen(cover.get());
    Settle();
    EXPECT_EQ(Stack(), "HallPanel CoverPanel ");
    GUIScreenManager::CloseScreen(cover.get(), true);
    Settle();
    EXPECT_TRUE(player.Visible("HallPanel"));
    EXPECT_EQ(GUIScreenManager::TopShowedScreen(), home);
    EXPECT_TRUE(manager->m_temporaryHidden.empty());
}

TEST_F(Screens, TheStackCanBeSetAsAWhole) {
    auto sample = Open("SamplePanel"), home = Open("HallPanel"), hero = Open("YardPanel");
    GUIScreenManager::SetScreens({hero, sample});
    EXPECT_TRUE(manager->isScreenInQueue("HallPanel"));
    Settle();
    EXPECT_EQ(Stack(), "SamplePanel YardPanel ");
    game.Run(0.1f);
    EXPECT_FALSE(home);
}

TEST(ScreenCanvases, AreThoseOfTheTemplateOrMade) {
    engine::Game game;
    SceneObject& object = SceneObject::Make("manager");
    SceneObject& root = SceneObject::MakeUI("root", &object);
    root.Add<engine::Canvas>();
    SceneObject& popup = SceneObject::MakeUI("300", &root);
    popup.Add<engine::Canvas>();
    auto& manager = object.Add<GUIScreenManager>();
    EXPECT_EQ(GUIScreenManager::RootCanvas(), root.Get<engine::Canvas>());
    EXPECT_EQ(popup.Name(), "Popup");
    ASSERT_EQ(root.ChildCount(), 9);
    for (auto& [layer, place] : manager.m_LayerTransforms) {
        EXPECT_EQ(place->Name(), engine::NameOfValue(layer));
        if (place != &popup.GetTransform()) EXPECT_EQ(place->Owner().Get<engine::Canvas>()->order, int(layer) * 100);
    }
    DestroyNow(&object);

    EXPECT_EQ(GUIScreenManager::Instance()->m_LayerTransforms.size(), 9u);
    EXPECT_EQ(GUIScreenManager::RootCanvas()->Name(), "UIRootCanvas");
}

TEST_F(Screens, TapsAreKeptAwayWhileOneIsLoading) {
    Open("SamplePanel");
    game.Step(0.1f);
    auto hit = [] { return engine::GraphicAt({667, 375}); };
    auto* before = hit();
    manager->LoadScreen(&engine::ClassOf<GUIScreen>(), "HallPanel");
    manager->LoadScreen(&engine::ClassOf<GUIScreen>(), "YardPanel");
    EXPECT_EQ(manager->OverlayCount, 2);
    ASSERT_TRUE(hit());
    EXPECT_TRUE(hit()->Owner().Get<GUIScreen_Overlay>());
    game.Run(0.1f);
    EXPECT_EQ(manager->OverlayCount, 0);
    EXPECT_EQ(hit(), before);
}

// ---- what must not stop the queue

struct StoppedScreens : Screens {
    int shown = 0, hidden = 0;
    void SetUp() override {
        Tol::inst().AddNotifyListener(NotifyConst::RES_LOADING_SHOW, [this](auto&) { ++shown; });
        Tol::inst().AddNotifyListener(NotifyConst::RES_LOADING_HIDE, [this](auto&) { ++hidden; });
    }
    void NextOpens() {
        Open("HallPanel");
        EXPECT_EQ(GUIScreenManager::CurrentScreen()->Name(), "HallPanel");
        EXPECT_TRUE(player.Visible("HallPanel"));
        EXPECT_FALSE(manager->HasPrep());
        EXPECT_EQ(manager->OverlayCount, 0);
        EXPECT_EQ(shown, hidden);
        EXPECT_TRUE(manager->m_screensLoading.empty());
    }
};

TEST_F(StoppedScreens, AMissingTemplate) {
    engine::LogCapture log;
    bool completed = false;
    GUIScreenManager::ShowScreen("NoSuchPanel", [&](Ref<GUIScreen>) { completed = true; });
    NextOpens();
    EXPECT_FALSE(completed);
    EXPECT_TRUE(log.Contains("there is no screen NoSuchPanel"));
    EXPECT_EQ(GUIScreenManager::ScreenCount(), 1);
}

TEST_F(StoppedScreens, OneDestroyedWhileItGetsReady) {
    Ref<GUIScreen> screen;
    GUIScreenManager::ShowScreen("SamplePanel", [&](Ref<GUIScreen> loaded) {
        screen = loaded;
        dynamic_cast<SamplePanelMono&>(*loaded).slow = true;
    });
    game.Run(0.2f);
    ASSERT_TRUE(screen);
    EXPECT_TRUE(manager->HasPrep());
    Destroy(&screen->Owner());
    NextOpens();
}

TEST_F(StoppedScreens, OneDestroyedWhileItOpens) {
    GUIScreenManager::ShowScreen(
        "SamplePanel", [&](Ref<GUIScreen> loaded) { dynamic_cast<SamplePanelMono&>(*loaded).openSeconds = 1000; });
    game.Run(0.2f);
    Destroy(&GUIScreenManager::CurrentScreen()->Owner());
    NextOpens();
    EXPECT_EQ(GUIScreenManager::ScreenCount(), 1);
}

TEST_F(StoppedScreens, AnErrorInAScreen) {
    for (Fault each : {Fault::InPreload, Fault::InOpening, Fault::InStacked}) {
        SCOPED_TRACE(int(each));
        fault = each;
        engine::LogCapture log;
        GUIScreenManager::ShowScreen("FaultyPanel");
        Settle();
        EXPECT_EQ(player.Visible("FaultyPanel"), each != Fault::InPreload);
        GUIScreenManager::ShowScreen("YardPanel");
        NextOpens();
        EXPECT_TRUE(log.Contains("the screen is faulty"));
        GUIScreenManager::CloseAllScreen();
        Settle();
        game.Run(0.1f);
        EXPECT_EQ(GUIScreenManager::ScreenCount(), 0);
    }
    fault = Fault::None;
}

// ---- screens that need the server's data first

TEST_F(Screens, OpenWithTheAnswerOfTheServer) {
    std::vector<std::pair<OperationCode, int64_t>> asked;
    engine::hook::Replace("CSBehaviour::RequestOp", [&](auto& call) {
        auto record = call->args.at(1).template To<Ptr<OpInfo>>();
        asked.emplace_back(record->OpCode, record->Int64_0);
        return Value();
    });
    engine::hook::Replace("CSBehaviour::isRequesting", [&](auto&) { return Value(!asked.empty()); });
    auto home = Open("HallPanel");
    Ref<GUIScreen> opened;
    GUIScreenManager::ShowScreen("ShopNewPanel", [&](Ref<GUIScreen> screen) { opened = screen; }, home.get());
    EXPECT_FALSE(manager->HasPrep());
    EXPECT_TRUE(GUIScreenManager::isLoadingScreen());
    game.Run(0.2f);
    EXPECT_EQ(Stack(), "HallPanel ");
    EXPECT_FALSE(GUIScreenManager::RequsetBack(OperationCode::GetMails));
    EXPECT_TRUE(GUIScreenManager::RequsetBack(OperationCode::GetShops));
    EXPECT_FALSE(GUIScreenManager::RequsetBack(OperationCode::GetShops));
    Settle();
    EXPECT_EQ(Stack(), "ShopNewPanel ");
    EXPECT_EQ(opened, GUIScreenManager::CurrentScreen());

    opened = nullptr;
    GUIScreenManager::ShowScreen("ShopNewPanel", [&](Ref<GUIScreen> screen) { opened = screen; }); // it is open
    EXPECT_EQ(opened, GUIScreenManager::CurrentScreen());
    Tol::inst().dataCache = std::make_shared<DataCache>();
    Tol::inst().dataCache->m_queryRankID = 7;
    GUIScreenManager::ShowScreen("ExamPanel");
    GUIScreenManager::ShowScreen("ExamPanel"); // now the player's own, but there is no player
    engine::hook::RestoreAll();
    EXPECT_EQ(asked, (std::vector<std::pair<OperationCode, int64_t>>{
                         {OperationCode::GetShops, 0}, {OperationCode::GetExam, 7}, {OperationCode::GetExam, 0}}));
}

// ---- nothing is left behind

TEST_F(Screens, TenThousandRoundsLeaveNothingBehind) {
    struct Left {
        size_t listeners, waiting, components, assets;
        long templateUsers;
        bool operator==(const Left&) const = default;
    };
    const auto sample = engine::Assets::Load<engine::Template>("SamplePanel");
    auto left = [&] {
        size_t listeners = 0;
        for (auto& [key, event] : Tol::inst().notifyDic) listeners += event.execute.Count();
        return Left{listeners, engine::Game::Waiting().size(), engine::ActiveComponents().size(),
                    engine::Assets::LoadedCount(), sample.Share().use_count()};
    };
    auto round = [&] {
        auto screen = Open<SamplePanelMono>("SamplePanel");
        screen->AddNotifyListener("anything", [](auto&) {});
        screen->StartRoutine(SamplePanelMono::Forever());
        game.Step(1 / 60.0f); // its buttons work from the next frame on
        ASSERT_TRUE(player.Tap("btn_close"));
        for (int frames = 0; screen && frames < 20; ++frames) game.Step(1 / 60.0f);
        ASSERT_FALSE(screen);
    };
    for (int i = 0; i < 100; ++i) round();
    const Left before = left();
    const int64_t memory = engine::MeasureMemory().allocated;
    for (int i = 0; i < 9'900 && !HasFatalFailure(); ++i) round();
    EXPECT_EQ(left(), before);
    EXPECT_LT(engine::MeasureMemory().allocated - memory, 20'000); // 2 bytes per round
}

} // namespace
