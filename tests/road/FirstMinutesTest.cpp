// A new player's first minutes: the movie, the opening, the trials, and the guide.
#include "tests/road/Refusal.h"
#include "tests/road/StoryJourney.h"

#include "engine/base/Random.h"
#include "engine/content/Template.h"
#include "engine/cutscene/Cutscene.h"
#include "engine/input/Input.h"
#include "engine/io/Preferences.h"
#include "engine/object/Scene.h"
#include "engine/picture/Display.h"
#include "engine/picture/Sprite.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/widgets/ScrollView.h"
#include "game/battle/ai/AIManager.h"
#include "game/config/KnownIds.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/story/cutscene/OpeningCutScene.h"
#include "game/story/guide/GuideCheck.h"
#include "server/NewPlayer.h"

using Tolvan::W5::Common::OperationCode;

namespace {
enum { Moving = 58000011, Rune = 58000031, ToTheMission = 58000041, Auto = 58000046 };
enum { LevelUp = 58000051, Draw = 58000061, Quest = 58000071 };
enum { ThirdMission = 21000030 };
} // namespace

struct FirstMinutes : StoryJourney {
    void LogIn() {
        client.server.With([&](server::GameServer& game) { game.world.PlayerOf(token).state.User->Name = "Robin"; });
        ASSERT_TRUE(client.LogIn(token));
    }
    void Restart() {
        RestartClient();
        LogIn();
    }
    void SkipTheOpening() {
        Until([] { return engine::Scene::Active().Name() == "OpeningCutScene"; });
        Until([&] { return player.Reachable("OpeningCanvas/btn_skip"); });
        Back();
        EXPECT_TRUE(IsOpen("UIFeedBackPanel")); // it is needed later
        for (int section = 0; section < 3; ++section) Tap("OpeningCanvas/btn_skip");
    }
    void SkipToTheFirstStep() {
        SkipTheOpening();
        Tap("DialogStoryPanel/btn_skip");
    }

    // Does what the step asks, after a press elsewhere has done nothing.
    void Follow(int id) {
        SCOPED_TRACE(id);
        Until([&] { return Step() == id && GuideWaits(); }, 60);
        const auto step = Session().m_guideNoviceData;
        Wait(2.9f);
        EXPECT_EQ(player.Text("lbl_guideDesc"), step->DescribeByWord());
        Shot("NoviceGuidePanel");
        if (step->bootType == GuideCheck::ScreenStep) return Obey();

        const std::string screens = Screens();
        for (Vector2 part : {Vector2(0.03f, 0.94f), Vector2(0.75f, 0.6f), Vector2(0.5f, 0.1f)}) {
            const Vector2 elsewhere = part * engine::Display::Size();
            if (engine::Input::Under(elsewhere) != player.Find(Hole)) player.TapAt(elsewhere);
        }
        if (Tol::inst().isInBattle()) {
            const Vector2 stood = Team()[1]->m_realPlace();
            player.DragAlong({OnScreen(stood), OnScreen(stood - Vector2(1, 0))});
            EXPECT_EQ(Team()[1]->m_realPlace(), stood);
        }
        Wait(0.5f);
        EXPECT_EQ(Screens(), screens);
        ASSERT_EQ(Step(), id);
        Obey();
    }
    void Follow(int first, int count) {
        for (int id = first; id < first + count; ++id) Follow(id);
    }
    void HearForeword() {
        Wait(2);
        if (!IsOpen("ChapterDescPanel")) return;
        Until([&] { return player.Visible("nextTween"); });
        Tap("ChapterDescPanel");
    }
    void FollowToTheMission() {
        Follow(ToTheMission, 2);
        HearForeword();
        Follow(ToTheMission + 2, 2);
    }
    // Ends the program at each of these steps, before the answer to its request has come.
    void QuitAtEach(int first, int count) {
        for (int id = first; id < first + count; ++id) {
            SCOPED_TRACE(id);
            while (Until([&] { return GuideWaits(); }), Step() != id) Obey(), HearForeword();
            Connection(Line::AnswersLost);
            player.Tap(Hole);
            Wait(1);
            Connection(Line::Open);
            Restart();
            Sees("HomePanel");
        }
    }
    // Nobody has explained Auto yet: until the journey turns it on, the battle waits for the player.
    void WinWithAuto() {
        EXPECT_TRUE(UntilTurn());
        EXPECT_EQ(Step(), 0);
        EXPECT_FALSE(Tol::inst().isAIEnable(RoleNews::PlayerSide));
        Tap("btn_auto");
        Until([] { return IsOpen("DialogPanel"); }, 600);
    }
    void Read() {
        Sees("DialogPanel");
        for (int line = 0; line < 20 && IsOpen("DialogPanel"); ++line) {
            Wait(3.2f);
            Shot("line");
            Tap("DialogPanel");
        }
    }
    void Watch(const std::string& name, std::initializer_list<float> seconds) {
        Until(
            [] { return engine::FindActive<engine::Cutscene>() && engine::FindActive<engine::Cutscene>()->Playing(); },
            60);
        const Ref<engine::Cutscene> show = engine::FindActive<engine::Cutscene>();
        for (float second : seconds) {
            Until([&] { return show->Now() >= second; });
            Shot(name);
        }
        Until([&] { return !show || !show->Playing(); });
    }

    // Logs in a player who has done the trials and these groups of the guide.
    void After(std::vector<int> groups, bool firstMission = false) {
        Start();
        GamePlayerInfomation::SetPlayedGameOpenning(true);
        client.server.With([&](server::GameServer& game) {
            server::Player& its = game.world.PlayerOf(token);
            if (firstMission) server::PassOpening(its, game.world.tables);
            for (auto& [id, step] : *game.world.tables.TryGetAll<GuidenoviceData>())
                its.state.DictI32.erase(step->group);
            for (int group : groups) its.state.DictI32[group] = 1;
        });
        LogIn();
    }
    bool Saved(int group) { return OnServer().state.DictI32.contains(group); }

    static void WhileRefused(OperationCode code, const std::function<void()>& deed) {
        const Refusal refusal(code);
        deed();
    }
};

TEST_F(FirstMinutes, FromAnEmptyDeviceToTheFirstVictory) {
    Start();
    Sees("VideoPlayerPanel");
    EXPECT_TRUE(player.Find("Video_Raw_Image")->Get<engine::RawImage>()->Enabled());
    for (int bar = 0; bar < 9; ++bar) Wait(4), Shot("movie");
    EXPECT_FALSE(IsOpen("LoginGatePanel"));
    LogIn();
    Watch("opening", {3, 8, 13, 17, 21.5f, 26.5f});
    Watch("lamps", {1.3f, 4.8f, 7.5f, 11});
    Follow(Moving, 3);
    Follow(Rune, 6);
    Watch("waking", {3, 7.5f, 11.5f});
    FollowToTheMission();
    Read();
    WinWithAuto();
    Read();
    Celebrate();
    EXPECT_EQ(OnServer().state.DictI32[FirstMission], 1);
    EXPECT_TRUE(Saved(Rune));
    EXPECT_FALSE(Saved(Moving));

    RestartClient();
    Until([] { return IsOpen("LoginGatePanel") || IsOpen("VideoPlayerPanel"); });
    EXPECT_FALSE(IsOpen("VideoPlayerPanel"));
    LogIn();
    Sees("HomePanel");
    EXPECT_GE(Step(), LevelUp);
}

TEST_F(FirstMinutes, SkippingAndQuittingInEveryGroup) {
    Start();
    Tap("VideoPlayerPanel/btn_skip");
    LogIn();
    int seed = 1;
    for (int quitIn : {int(Moving), int(Rune), 0}) {
        engine::ruleRandom.Seed(++seed);
        SkipToTheFirstStep(); // the trials start again
        for (auto [group, steps] : {std::pair(Moving, 3), {Rune, 6}}) {
            Follow(group, group == quitIn ? 2 : steps);
            if (group == quitIn) break;
        }
        if (quitIn) Restart();
    }
    Until([&] { return player.Visible("DialogStoryPanel/btn_skip"); });
    Tap("DialogStoryPanel/btn_skip");
    Follow(ToTheMission, 2);
    Restart();
    FollowToTheMission();
    Tap("DialogPanel/btn_skip");
    EXPECT_TRUE(UntilTurn());
    Restart();
    Follow(ToTheMission, 4);
}

TEST_F(FirstMinutes, WhoeverQuitsAtAStepIsShownTheWayOnAndPaysForNothingTwice) {
    After({Rune});
    QuitAtEach(ToTheMission, 4);
    Follow(ToTheMission, 4);
    Tap("DialogPanel/btn_skip");
    WinWithAuto();
    Connection(Line::AnswersLost);
    Tap("DialogPanel/btn_skip");
    Until([&] { return OnServer().state.DictI32[FirstMission] == 1; });
    Connection(Line::Open);
    Restart();

    const auto goods = [] {
        return std::pair(Data().GetXCount(items::FirstBook, false), Data().GetXCount(Tol::CrystalID, false));
    };
    for (auto [group, steps] : {std::pair(LevelUp, 4), {Draw, 2}}) {
        Until([&] { return Step() == group; });
        const auto had = goods();
        QuitAtEach(group, steps);
        EXPECT_TRUE(Saved(group) || goods() == had) << "who has paid is led there again";
    }
}

TEST_F(FirstMinutes, AfterTheVictoryComeALevelADrawAndAQuest) {
    After({Rune});
    FollowToTheMission();
    Tap("DialogPanel/btn_skip");
    WinWithAuto();
    Tap("DialogPanel/btn_skip");
    Celebrate();
    const auto look = [&](const char* button) { return player.Find(button)->Get<engine::Image>()->sprite->name; };
    EXPECT_EQ(look("btn_backHome"), "button_primary"); // a lesson waits there
    EXPECT_EQ(look("btn_nextMission"), "button");
    Tap("btn_backHome");
    const auto quitAndFollow = [&](int group, int steps) {
        Follow(group);
        Restart();
        Follow(group, steps);
    };

    const int level = Data().Heros.begin()->second->Level;
    quitAndFollow(LevelUp, 4);
    EXPECT_GT(Data().Heros[Session().m_currentHeroId]->Level, level);
    Restart();
    quitAndFollow(Draw, 2);
    const int crystals = Data().GetXCount(Tol::CrystalID, false);
    Tap("TipsTextPanel/btn_ok");
    EXPECT_LT(Data().GetXCount(Tol::CrystalID, false), crystals);
    client.server.With(
        [&](server::GameServer& game) { game.world.PlayerOf(token).state.User->Level = 2; }); // opens quests
    Restart();
    quitAndFollow(Quest, 2);
    EXPECT_EQ(Data().Quest[54000001]->State, Tolvan::W5::Common::QuestState::Received);
    Restart();
    Sees("HomePanel");
    Rest();
    EXPECT_EQ(Step(), 0);
    if (IsOpen("CheckInPanel")) Back();
    IsFreeOn("HomePanel");
}

TEST_F(FirstMinutes, TheThirdMissionShowsAutoAndThenTheWholeBattle) {
    After({Rune, LevelUp, Draw, Quest}, true);
    IsFreeOn("HomePanel");
    client.server.With([&](server::GameServer& game) { game.world.PlayerOf(token).state.DictI32[ThirdMission] = 0; });
    AIManager::SetAISaved(RoleNews::PlayerSide, true); // players who found auto play by themselves are shown it, too
    Enter(ThirdMission);
    Follow(Auto);
    EXPECT_TRUE(Tol::inst().isAIEnable(RoleNews::PlayerSide));
    EXPECT_TRUE(Saved(Auto));
    EXPECT_FALSE(player.Visible("NoviceGuidePanel/control"));
    Until([] { return IsOpen("BattleEndWinPanel"); }, 600);
    EXPECT_EQ(Step(), 0);
}

TEST_F(FirstMinutes, EveryDialogueAndPageOfHelpCanBeRead) {
    client.pastOpening = true;
    AtHome();
    for (auto& [id, mission] : *Tol::inst().GetExcelDic<MissionData>())
        for (int first : {mission->openDialogId, mission->endDialogId}) {
            if (first < 1) continue;
            Tol::inst().Dialog(first);
            Read();
            ASSERT_FALSE(IsOpen("DialogPanel")) << first;
        }
    for (auto& [id, help] : *Tol::inst().GetExcelDic<GuideData>()) {
        BaseMono::CheckForTutorial(id);
        Sees("TutorialPanel");
        while (Shot("help"), player.Visible("btn_nextguide")) Tap("btn_nextguide");
        Tap("TutorialPanel/btn_close");
    }
}

TEST_F(FirstMinutes, WithoutAGuideTheTrialsStillEnd) {
    Start();
    GamePlayerInfomation::SetPlayedGameOpenning(true);
    engine::Preferences::SetInt(GuideCheck::SkipKey, 1);
    LogIn();
    SkipToTheFirstStep();
    UntilTurn();
    EXPECT_EQ(Step(), 0);
    ++Tol::inst().testIndex;
    Director().TestEnd();
    Sees("HomePanel");
    EXPECT_TRUE(Saved(Rune));
    EXPECT_TRUE(Tol::inst().isSkipTest());
}

TEST_F(FirstMinutes, AWayThatIsRefusedIsShownOnceMore) {
    const auto followTwice = [&](int step, OperationCode code) {
        WhileRefused(code, [&] { Follow(step); });
        Tap("TipsTextPanel/btn_ok");
        Follow(step);
    };
    After({Rune});
    Follow(ToTheMission);
    followTwice(ToTheMission + 1, OperationCode::GetSections);
    HearForeword();
    Follow(ToTheMission + 2);
    WhileRefused(OperationCode::CreateBattle, [&] { Follow(ToTheMission + 3); });
    Tap("TipsTextPanel/btn_ok");
    Tap("btn_startbattle"); // the lesson has shown it, and is over
    Sees("DialogPanel");

    client.server.With([&](server::GameServer& game) {
        server::Player& its = game.world.PlayerOf(token);
        server::PassOpening(its, game.world.tables);
        its.state.DictI32.erase(Draw);
    });
    Restart();
    followTwice(Draw, OperationCode::GetShops);
    Follow(Draw + 1);
}

TEST_F(FirstMinutes, AScreenThatStaysClosedKeepsNobodyInItsLesson) {
    After({Rune, LevelUp}, true);
    WhileRefused(OperationCode::GetShops, [&] {
        for (int refusals = 0; refusals < 2; ++refusals) {
            Follow(Draw);
            Tap("TipsTextPanel/btn_ok");
        }
        Tap("btn_hero");
        Tap("btn_home");
    });
    Tap("btn_supply"); // it is open again, and so is the lesson
    Follow(Draw + 1);
}

TEST_F(FirstMinutes, ThePictureStaysDarkUntilTheNextStepIfThatComesSoon) {
    const auto isDark = [&] {
        return player.Visible("NoviceGuidePanel/control") || player.Visible("NoviceGuidePanel/spr_darkness");
    };
    After({Rune, LevelUp}, true);
    Until([&] { return Step() == Draw && GuideWaits(); });
    Connection(Line::Cut);
    player.Tap(Hole);
    EXPECT_TRUE(isDark());
    Wait(1);
    EXPECT_FALSE(isDark());
    Connection(Line::Open);
    Restart();
    Until([&] { return Step() == Draw && GuideWaits(); });
    player.Tap(Hole);
    for (int frame = 0; Step() != Draw + 1 || !GuideWaits(); ++frame) {
        ASSERT_TRUE(isDark()) << frame;
        Wait(1 / 60.0f);
    }
    EXPECT_FALSE(player.Visible("NoviceGuidePanel/spr_darkness"));
}

TEST_F(FirstMinutes, ALessonThatTheServerDoesNotNoteIsStillDone) {
    After({Rune, LevelUp}, true);
    Follow(Draw);
    const int crystals = Data().GetXCount(Tol::CrystalID, false);
    WhileRefused(OperationCode::SaveGuideNovice, [&] { Follow(Draw + 1); });
    Tap("TipsTextPanel/btn_ok");
    EXPECT_LT(Data().GetXCount(Tol::CrystalID, false), crystals);
}

TEST_F(FirstMinutes, ALostLineOnlyPutsTheTeachersDrawOff) {
    After({Rune, LevelUp}, true);
    Follow(Draw);
    const int crystals = Data().GetXCount(Tol::CrystalID, false);
    Connection(Line::Cut);
    Follow(Draw + 1);
    const std::string question = Message();
    Until([&] { return Message() != question; }, 120);
    Connection(Line::Open);
    Tap("TipsTextPanel/btn_ok");
    EXPECT_EQ(Message(), question);
    Tap("TipsTextPanel/btn_ok");
    Until([&] { return Data().GetXCount(Tol::CrystalID, false) < crystals; });
}

TEST_F(FirstMinutes, AMissingWidgetCostsALine) {
    After({Rune});
    Until([] { return Step() == ToTheMission; });
    ExpectError("nowhere");
    const auto row = [](int id) { return Tol::inst().GetExcelData<GuidenoviceData>(id); };
    row(ToTheMission + 1)->clickName = "obj_chapterwig|99";
    Follow(ToTheMission);
    Wait(3.2f);
    EXPECT_FALSE(Blocked()) << "a child that never comes";
    EXPECT_EQ(Step(), ToTheMission + 1);

    row(ToTheMission + 2)->uiName = "HomePanel";
    row(ToTheMission + 2)->clickName = "nowhere";
    GoBack();
    Sees("HomePanel");
    EXPECT_EQ(Step(), ToTheMission + 3);
    EXPECT_FALSE(Blocked());
    EXPECT_FALSE(player.Visible("NoviceGuidePanel/control"));
}

TEST_F(FirstMinutes, WithoutItsCutsceneTheOpeningLeadsOn) {
    Start();
    GamePlayerInfomation::SetPlayedGameOpenning(true);
    ExpectError("no_such_movie");
    engine::Scene::Define(OpeningCutScene::SceneName,
                          [] { SceneObject::Make().Add<OpeningCutScene>().movie = "no_such_movie"; });
    LogIn();
    Tap("DialogStoryPanel/btn_skip");
    Follow(Moving);
}

TEST_F(FirstMinutes, ListsScrollAgainAfterAStepThatWasShownTwice) {
    After({Rune});
    Follow(ToTheMission);
    Until([&] { return player.Reachable(Hole); });
    auto& list = *player.Find("BattleChapterPanel")->GetInChildren<engine::ScrollView>();
    EXPECT_FALSE(list.horizontal || list.vertical);
    Tol::inst().Notify("uiguide_check");
    Wait(1);
    Tol::inst().Notify("uiguide_skip", {Step()});
    EXPECT_TRUE(list.horizontal || list.vertical);
}

TEST_F(FirstMinutes, AGroupThatTheServerRefusedGoesWithTheNext) {
    After({Rune});
    Until([] { return Step() == ToTheMission; });
    Tol::inst().GetExcelData<GuidenoviceData>(ToTheMission + 3)->succ = 1; // so that two groups follow each other
    WhileRefused(OperationCode::SaveGuideNovice, [&] { FollowToTheMission(); });
    EXPECT_EQ(Message(), "");
    EXPECT_FALSE(Saved(ToTheMission + 3));
    Tol::inst().GetExcelData<GuidenoviceData>(Auto)->content = "22001000|1"; // here, not in the third mission
    Tap("DialogPanel/btn_skip");
    Connection(Line::AnswersLost);
    Follow(Auto);
    Connection(Line::Open);
    Wait(10);
    EXPECT_EQ(Step(), 0);
    EXPECT_TRUE(Saved(ToTheMission + 3) && Saved(Auto));
}
