// The main loop: from home to a battle and back.
#include "tests/road/CampaignJourney.h"
#include "tests/road/Refusal.h"

#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/object/SceneBook.h"
#include "engine/picture/SpriteRenderer.h"
#include "game/assets/loading/ResManager.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/battle/director/BattleHost.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/facade/BaseExtensions.h"
#include "game/facade/CommonWords.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/items/EquipItemMono.h"
#include "server/Purchases.h"
#include "server/web/WebServer.h"

using namespace Tolvan::W5::Common;

namespace {
enum { Second = 21000020, Third = 21000030, LastOfFirst = 21000050, LastOfAll = 21000250 };
enum { Festival = 20500000, Dare = 20510000, Snow = 20520000, StudyHall = 20301000 };
enum { Wren = 10000001, Odo = 10000002, Ivo = 10000005, StraySplinter = 43320070 };
enum { OpensInDays = 80003201, StoreroomFull = 80170010, Collected = 80110022, FirstHint = 80110072 };
} // namespace

struct CampaignRoad : CampaignJourney {
    void ChangeOnServer(const std::function<void(server::Player&)>& change) {
        server::Player& its = OnServer();
        client.server.With([&](server::GameServer&) { change(its); });
    }
    void Told(const std::string& message) {
        EXPECT_EQ(Message(), message);
        Tap("TipsTextPanel/btn_ok");
    }
    static void WithoutATeam(server::GameServer&, server::Player& its) { its.state.Teams.erase(LampsOut); }
    // Gets ready for the second mission, while the server refuses to save the player's first team.
    void StandReadyRefused() {
        BaseMono::OpenReadyPanel(Mission(Second));
        Until([&] { return !Message().empty(); });
        Told(Word(ErrorCode::ServerError));
        Until([&] { return !player.Text("lbl_perdesc").empty(); });
        EXPECT_EQ(player.FindAll("lbl_myName").size(), 4u);
    }
};

TEST_F(CampaignRoad, AChapterOpensWithItsStoryOnceAndLocksWhatComesLater) {
    AtHome(Who::New);
    Tap("HomePanel/btn_fight");
    Sees("BattleChapterPanel");
    EXPECT_FALSE(player.Visible(Cell(LampsOut, "spr_unable")));
    EXPECT_TRUE(player.Visible(Cell(Corridor, "spr_unable")));
    Tap(Cell(LampsOut));
    Sees("ChapterDescPanel");
    Tap("ChapterDescPanel"); // too early
    EXPECT_TRUE(IsOpen("ChapterDescPanel"));
    Until([&] { return player.Visible("nextTween"); });
    Shot("ChapterDescPanel");
    Tap("ChapterDescPanel");
    Sees("BattleSectionPanel");
    Shot("missions");
    EXPECT_TRUE(player.Visible(Cell(Third, "obj_sectionlock")));

    RestartClient();
    Tap("HomePanel/btn_fight");
    Tap(Cell(LampsOut));
    Sees("BattleSectionPanel");
    EXPECT_FALSE(IsOpen("ChapterDescPanel"));
}

TEST_F(CampaignRoad, TheTeamThatIsChosenIsKeptAndGoesToBattle) {
    AtHome(Who::New);
    ReadyFor(Second);
    Tap("btn_teamConfig");
    Tap("slot_0/btn_spine");
    Tap(Cell(Odo));
    Shot("two out");
    for (int hero : {Odo, Wren}) Tap(Cell(hero));
    GoBack();
    Sees("ReadyPanel");
    EXPECT_EQ(OnServer().state.Teams.at(LampsOut)->Hero1, Odo);
    EXPECT_EQ(OnServer().state.Teams.at(LampsOut)->Hero2, Wren);

    Tap("btn_teamConfig");
    Tap(Cell(Wren));
    Tap("MenuPanel/btn_home"); // which closes all screens and asks none of them
    Sees("HomePanel");
    EXPECT_EQ(OnServer().state.Teams.at(LampsOut)->Hero2, 0);
    ReadyFor(Second);

    ASSERT_TRUE(player.Tap("btn_startbattle")) << player.Why();
    Until([&] { return player.Visible("waitPanel/spr_loading"); });
    Wait(0);
    Shot("waitPanel");
    Until([&] { return Tol::inst().battleManager && IsOpen("battlePanel"); });
    EXPECT_EQ(Session().m_myTeam[0]->Id, Odo);
}

TEST_F(CampaignRoad, ATeamThatTheServerDoesNotNoteIsToldOnceMoreBeforeItsBattle) {
    AtHome(Who::New, WithoutATeam);
    {
        const Refusal refusal(OperationCode::SaveTeam);
        StandReadyRefused();
    }
    SetOut("btn_startbattle");
    EXPECT_EQ(Session().m_myTeam[0]->Id, Wren);
    EXPECT_EQ(OnServer().state.Teams.at(LampsOut)->Hero1, Wren); // or no hero would learn from the victory
}

TEST_F(CampaignRoad, ATeamThatTheServerNeverNotesSetsOutWithoutASecondWord) {
    AtHome(Who::New, WithoutATeam);
    const Refusal refusal(OperationCode::SaveTeam);
    StandReadyRefused();
    SetOut("btn_startbattle");
    EXPECT_EQ(Message(), "");
    EXPECT_EQ(Session().m_myTeam[0]->Id, Wren);
}

TEST_F(CampaignRoad, GoodsThatComeWhileABattleIsAskedForAreShownAfterIt) {
    AtHome(Who::Seasoned);
    ReadyFor(Second);
    Connection(Line::AnswersLost);
    client.server.With([this](server::GameServer& game) {
        server::Credit(game, game.world.PlayerOf(token), *game.world.tables.TryGet<RechargeData>(52000001), "late");
    });
    ASSERT_TRUE(player.Tap("btn_startbattle")) << player.Why();
    Wait(1);
    Connection(Line::Open);
    Until([] { return bool(Tol::inst().battleManager); });
    EXPECT_TRUE(UntilTurn());
    BattleHost::Inst().GoHome();
    Sees("rewardPanel");
}

TEST_F(CampaignRoad, ABattleIsLoadedWhileThePlayerLooksAtTheTeamsAndLetGoIfTheyLeave) {
    AtHome(Who::Seasoned);
    ReadyFor(Second);
    const auto isLoaded = [](const std::string& name) { return Tol::inst().resManager->IsLoaded(name); };
    Until([&] { return isLoaded("battlePanel") && isLoaded(Mission(Second).backGround); });
    Tap("MenuPanel/btn_home");
    Sees("HomePanel");
    Until([&] { return !isLoaded("battlePanel") && !isLoaded(Mission(Second).backGround); });
}

TEST_F(CampaignRoad, AHeroWhomAnUpdateHasTakenAwayLeavesAnEmptyPlace) {
    enum { TakenAway = 10000999 };
    ExpectError("ActorData > not contains id");
    AtHome(Who::Seasoned, [](server::GameServer&, server::Player& its) {
        its.state.Heros[TakenAway] = engine::New<ProtoHero>({.Id = TakenAway, .Level = 1});
        its.state.Teams[LampsOut] = engine::New<ProtoTeam>({.Id = LampsOut, .Hero1 = TakenAway, .Hero2 = Wren});
    });
    ReadyFor(Second);
    Tap("btn_teamConfig");
    Tap(Cell(Odo));
    GoBack();
    Sees("ReadyPanel");
    EXPECT_EQ(OnServer().state.Teams.at(LampsOut)->Hero1, Odo);
}

TEST_F(CampaignRoad, ATeamThatAnUpdateHasLeftWithoutHeroesAndOutfitsStillFights) {
    enum { TakenAway = 10000999 };
    ExpectError("not contains id");
    ExpectError("wren_");
    AtHome(Who::New, [](server::GameServer&, server::Player& its) {
        its.state.Heros[TakenAway] = engine::New<ProtoHero>({.Id = TakenAway, .Level = 1});
        its.state.Teams[LampsOut] = engine::New<ProtoTeam>({.Id = LampsOut, .Hero1 = TakenAway});
    });
    Tol::inst().GetExcelData<ActorshowData>(BaseMono::GetHeroInfo(Wren)->Prototype->actorShowId)->fashionID = TakenAway;
    BaseMono::GetHeroInfo(Wren)->FashionId = 0;
    ReadyFor(Second);
    SetOut("btn_startbattle");
    EXPECT_EQ(Session().m_myTeam[0]->Id, Wren);
}

TEST_F(CampaignRoad, ANewPlayerWinsTheFirstChapterAndEntersTheSecond) {
    AtHome(Who::New, [](auto&, server::Player& own) { // who has read their books, as the boss demands
        for (auto& [id, hero] : own.state.Heros) hero->Level = 7, hero->Exp = 450;
        own.state.Chapters.at(LampsOut)->Readed = true;
    });
    Tap("HomePanel/btn_fight");
    Tap(Cell(LampsOut));
    Tap(Cell(Second));
    SetOut("ReadyPanel/btn_startbattle");
    UntilTurn();
    Tap("btn_auto");
    std::multiset<std::string> seen;
    for (int mission = Second; mission <= LastOfFirst; mission += 10) {
        if (mission != Second) SetOut("btn_nextMission");
        EXPECT_EQ(Session().missionID, mission);
        for (auto& step : Celebrate()) seen.insert(step);
        Shot("drops");
        EXPECT_EQ(player.Text("lbl_userAddGold"), Format("+{0}", Mission(mission).gold));
        EXPECT_EQ(player.Text("lbl_userAddExp"), Format("+{0}", Mission(mission).userExp));
        EXPECT_GE(player.Find("rewardGrid")->GetAllInChildren<EquipItemMono>().size(), 2u);
    }
    EXPECT_EQ(seen.count("bars"), 4u);
    EXPECT_EQ(seen.count("RoleLvUpPanel"), 4u);
    EXPECT_GE(seen.count("WeaponLvUpPanel"), 4u);
    EXPECT_EQ(seen.count("UserLevelUpPanel"), 2u);
    EXPECT_GE(seen.count("stars"), 1u);
    EXPECT_EQ(player.Text("btn_nextMission_no"), Word(words::OnTo, "2-1"));

    Tap("btn_backMission");
    IsFreeOn("BattleSectionPanel");
    EXPECT_FALSE(IsOpen("ChapterDescPanel"));
    const int stars = OnServer().state.Chapters.at(LampsOut)->Progress;
    ASSERT_GE(stars, 5);
    EXPECT_EQ(player.Text("lbl_boxprocess"), Format("{0}/15", stars));
    EXPECT_NEAR(player.Find(Cell(LastOfFirst, "spr_progressValue"))->Rect()->Size().x, 260 / 3.0f, 0.1f);
    GoBack();
    Tap(Cell(Corridor));
    Sees("ChapterDescPanel");

    RestartClient();
    EXPECT_EQ(Data().User->Level, 3);
    EXPECT_EQ(Data().GetXCount(StraySplinter, false), 1);
    Tap("HomePanel/btn_fight");
    EXPECT_EQ(player.Text(Cell(LampsOut, "lbl_chprocess")), Format("{0}/15", stars));
    EXPECT_FALSE(player.Visible(Cell(Corridor, "spr_unable")));
}

TEST_F(CampaignRoad, TheBoxOfAChapterIsClaimedOnce) {
    AtHome(Who::Seasoned, [](auto&, server::Player& own) { own.state.Chapters.at(LampsOut)->Readed = true; });
    Tap("HomePanel/btn_fight");
    Tap(Cell(LampsOut));
    Sees("BattleSectionPanel");
    EXPECT_EQ(player.Sprite("spr_boximg_0"), "common_spr_boxable");
    Tap("obj_stageboxwig");
    Tap(player.FindAll("btn_action").front());
    for (int taps = 0; taps < 10 && !player.Reachable("btn_closechapbox"); ++taps) player.TapAt({40, 300}), Wait(1);
    EXPECT_NE(player.Text(player.FindAll("lbl_nobtn").front()).find(Word(Collected)), std::string::npos);
    Shot("claimed");
    Tap("btn_closechapbox");
    EXPECT_EQ(player.Sprite("spr_boximg_0"), "common_spr_boxopen");

    RestartClient();
    Tap("HomePanel/btn_fight");
    Tap(Cell(LampsOut));
    EXPECT_EQ(player.Sprite("spr_boximg_0"), "common_spr_boxopen");
}

TEST_F(CampaignRoad, GivesUpTriesAgainLosesAndFollowsAdvice) {
    AtHome(Who::Seasoned, [](server::GameServer&, server::Player& its) {
        for (auto& [id, hero] : its.state.Heros) hero->Level = 1;
        its.state.DictI32[LastOfAll] = 0;
        its.state.Teams[LampsOut] = engine::New<ProtoTeam>({.Id = LampsOut, .Hero3 = Wren});
    });
    Session().m_battleBackGUI = "SupportPanel";
    ReadyFor(LastOfAll);
    EXPECT_TRUE(player.Visible("spr_destroypart_2"));
    EXPECT_FALSE(player.Visible("spr_destroypart_3") || player.Visible("obj_nothingBreaks"));
    SetOut("btn_startbattle");
    GiveUp();
    SetOut("btn_restart");
    UntilTurn();
    Tap("btn_speed");
    Tap("btn_auto");
    Until([this] { return IsOpen("BattleEndFailPanel") && player.Visible("obj_other"); }, 600);
    Rest();
    Shot("advice");
    EXPECT_EQ(player.FindAll("lbl_showTips").size(), 4u);
    EXPECT_EQ(player.Sprite("92100000/spr_head"), "head_wren");
    Tap("92100000");
    IsFreeOn("HeroPanel");
    EXPECT_EQ(Session().m_currentHeroId, Wren);
    EXPECT_EQ(Session().m_battleBackGUI, "");
}

TEST_F(CampaignRoad, TheLimitOfRoundsIsNamedBeforeAndAfterItEndsABattle) {
    enum { OrRoundIsOver = 80965021, BeforeAdvice = 80970011, OutOfRounds = 80970018 };
    AtHome();
    Mission(Second).monsterAttrPro = "99|0.2|1|1|1"; // until the client restarts
    ReadyFor(Second);
    SetOut("btn_startbattle");
    UntilTurn();
    Director().m_tollgate->round = 1;
    Tap("btn_menu");
    EXPECT_EQ(player.Text("lbl_orRound"), Word(OrRoundIsOver, 1));
    Shot("menu");
    Tap("btn_goon");
    Tap("btn_auto");
    Until([this] { return IsOpen("BattleEndFailPanel") && player.Visible("obj_other"); }, 600);
    Rest();
    Shot("out of rounds");
    EXPECT_EQ(player.Text("lbl_beforeAdvice"), Word(OutOfRounds, Word(BeforeAdvice)));
}

TEST_F(CampaignRoad, TheReadyScreenAndTheOpeningShowTheMissionsMap) {
    ExpectError("map_without_pictures");
    AtHome(Who::Seasoned, [](server::GameServer&, server::Player& its) { its.state.DictI32[LastOfAll] = 0; });
    const auto picture = [](const char* name) -> std::string {
        SceneObject* object = engine::FindActive(name);
        auto* renderer = object ? object->Get<engine::SpriteRenderer>() : nullptr;
        return renderer && renderer->sprite ? renderer->sprite->name : "";
    };
    for (auto [map, ground] : {std::pair("map_school", "school_ground"),
                               {"map_vault", "vault_ground"},
                               {"map_without_pictures", "harbour_ground"}}) {
        Mission(LastOfAll).backGround = map;
        ReadyFor(LastOfAll);
        Shot(map);
        EXPECT_EQ(picture("mapGround"), ground);
        GoBack();
        Rest();
    }
    Mission(LastOfAll).backGround = "map_roofs";
    Mission(LastOfAll).openDialogId = 0; // or the story would open the battle
    ReadyFor(LastOfAll);
    Shot("map_roofs");
    SetOut("btn_startbattle");
    Until([&] { return picture("far") == "roofs_far"; });
}

TEST_F(CampaignRoad, TheMapShowsEachKindOfChapter) {
    AtHome();
    Tap("HomePanel/btn_fight");
    EXPECT_TRUE(player.Visible(Cell(LampsOut, "btn_boxReward")));
    for (const char* tab : {"btn_grouping_4", "btn_grouping_1", "btn_grouping_2"}) player.Tap(tab);
    Rest();
    EXPECT_EQ(player.Find("obj_chapterwig")->ChildCount(), 1);
    Tap(Cell(StudyHall));
    EXPECT_EQ(player.Sprite("spr_staypic"), "chapter_study_wide");
    EXPECT_FALSE(player.Visible("obj_stageboxwig"));
    GoBack();
    EXPECT_FALSE(player.Visible("btnWait_2"));

    Tap("btn_grouping_3");
    Shot("events");
    Tap(Cell(Festival));
    const int year = Data().Activities.at(55000003)->CloseTime.Year();
    EXPECT_NE(player.Text("lbl_chapterDesc").find(std::to_string(year)), std::string::npos);
    GoBack();

    Tap("btn_grouping_4");
    Shot("special nights");
    EXPECT_EQ(player.Find("obj_chapterwig")->ChildCount(), 2); // neither the exam nor the calls for help
    EXPECT_TRUE(player.Text(Cell(Snow, "lbl_nextTime")) == Word(OpensInDays, 7) ||
                player.Text(Cell(Snow, "lbl_nextTime")) == Word(OpensInDays, 8)); // the client's clock lags a little
    const std::string later = player.Text(Cell(Snow, "lbl_nextTime"));
    Tap(Cell(Snow));
    Tap(Cell(21520010));
    Tap("btn_startbattle");
    Told(later);
    GoBack();
    GoBack();
    Tap(Cell(Dare));
    Until([&] { return player.Sprite("spr_staypic") == Data().Chapters.at(Dare)->URL2; });
    Shot("downloaded");
    Tap(Cell(21510010));
    EXPECT_EQ(player.Find("obj_dropitemgrid")->ChildCount(), 7);
    Tap("btn_achievementDetail");
    Sees("BattleChallengePanel");
}

TEST_F(CampaignRoad, AForewordIsToldAgainUntilItHasBeenHeardToItsEnd) {
    AtHome(Who::New);
    Tap("HomePanel/btn_fight");
    for (bool toItsEnd : {false, true}) {
        Tap(Cell(LampsOut));
        Sees("ChapterDescPanel");
        if (toItsEnd) Until([&] { return player.Visible("nextTween"); });
        Back();
        Sees("BattleSectionPanel");
        GoBack();
    }
    Tap(Cell(LampsOut));
    Sees("BattleSectionPanel");
    EXPECT_FALSE(IsOpen("ChapterDescPanel"));
}

TEST_F(CampaignRoad, TheBackKeyLeavesNoClaimedBoxShining) {
    AtHome();
    Tol::inst().m_extensions().OpenSection(LampsOut);
    Tap("obj_stageboxwig");
    Tap(player.FindAll("btn_action").front());
    for (int taps = 0; taps < 10 && !player.Reachable("btn_closechapbox"); ++taps) player.TapAt({40, 300}), Wait(1);
    Back();
    EXPECT_FALSE(IsOpen("ChapBoxRwdPanel"));
    EXPECT_EQ(player.Sprite("spr_boximg_0"), "common_spr_boxopen");
}

// A popup that closes makes the screen below ask for its background again, even if the player already goes back to the
// map.
TEST_F(CampaignRoad, AChapterKeepsItsBackgroundWhileTheMapOpens) {
    AtHome();
    Tol::inst().m_extensions().OpenSection(LampsOut);
    Sees("BattleSectionPanel");
    const auto& chapter = dynamic_cast<GUIScreenBaseMono&>(*GUIScreenManager::GetScreenFromName("BattleSectionPanel"));
    const std::string background = chapter.BackgroundName();
    Tol::inst().dataCache->LastChapter = 0; // as the map does
    EXPECT_EQ(chapter.BackgroundName(), background);
}

TEST_F(CampaignRoad, ATabWithoutChaptersHasItsNameAndAnEmptyList) {
    AtHome();
    Data().Chapters.erase(StudyHall);
    Tap("HomePanel/btn_fight");
    Tap("btn_grouping_2");
    EXPECT_EQ(player.Text("lbl_grouping_2"), Word(Tol::inst().GetExcelData<ChapterData>(StudyHall)->groupingName));
    EXPECT_EQ(player.Find("obj_chapterwig")->ChildCount(), 0);
}

TEST_F(CampaignRoad, AFullBarOfFragmentsLeadsToItsWeapon) {
    AtHome(Who::New, [](server::GameServer&, server::Player& its) {
        its.state.DictI32[LastOfFirst] = 0;
        its.state.Chapters.at(LampsOut)->Readed = true;
        server::Change(its, StraySplinter, 3);
    });
    Tol::inst().m_extensions().OpenSection(LampsOut);
    Tap(Cell(LastOfFirst, "btn_turnWeapon"));
    IsFreeOn("WeaponPanel");
    EXPECT_FALSE(IsOpen("BattleSectionPanel"));
}

// An update also reaches old clients, and a new client may still have an old update.
TEST_F(CampaignRoad, ClientAndContentMayDifferInAge) {
    AtHome();
    const auto screen = engine::Assets::Load<engine::Template>("ReadyPanel");
    SceneObject& nothingBreaks = *screen->Root().FindInTree("obj_nothingBreaks");
    EXPECT_FALSE(nothingBreaks.Active()); // an earlier client doesn't know it, and leaves it as it is
    nothingBreaks.SetName("unknown");
    ReadyFor(Second);
    EXPECT_TRUE(player.Reachable("btn_startbattle")) << player.Why();
}

TEST_F(CampaignRoad, WhatStandsInTheWayIsToldAndTheScreensStayUsable) {
    AtHome(Who::Seasoned, [](server::GameServer&, server::Player& its) {
        server::Change(its, server::EnergyId, 2 - server::Owned(its, server::EnergyId));
        its.state.Teams.erase(LampsOut);
    });
    ReadyFor(Second);
    EXPECT_EQ(OnServer().state.Teams.at(LampsOut)->Hero1, Wren); // saved in place of the missing one
    Until([&] { return player.Sprite("spr_missionTips") == "missionTips_0"; });
    EXPECT_EQ(player.Text("lbl_cost"), "<color=#ff5039>6</color>");
    EXPECT_TRUE(player.Visible("obj_nothingBreaks"));
    Tap("btn_startbattle");
    EXPECT_NE(Message(), "");
    Tap(player.Visible("TipsTextPanel/btn_cancel") ? "TipsTextPanel/btn_cancel" : "TipsTextPanel/btn_ok");

    const EquipDic pieces = Data().Equips;
    while (int(Data().Equips.size()) < Data().EquipMax())
        Data().Equips[Format("x{0}", int(Data().Equips.size()))] = pieces.begin()->second;
    Tap("btn_startbattle");
    Told(Word(StoreroomFull));
    Data().Equips = pieces;

    Tap("btn_teamConfig");
    Tap(Cell(Ivo)); // a fifth finds no place
    EXPECT_FALSE(player.Visible(Cell(Ivo, "obj_ready")));
    for (int hero : {Odo, Ivo}) Tap(Cell(hero));
    EXPECT_EQ(player.Sprite(Cell(Ivo, "spr_ready")), "ready_2");
    ChangeOnServer([](server::Player& its) { its.state.Heros.erase(Ivo); });
    GoBack();
    Told(Word(ErrorCode::HeroNotExists));
    for (int slot = 0; slot < 4; ++slot) Tap(Format("slot_{0}/btn_spine", slot));
    client.server.WithWeb(
        [](server::WebServer& web) { web.mischief = [](auto&, auto& reply) { reply.status = 500; }; });
    ExpectError("500");
    GoBack(); // an empty team is not saved
    Sees("ReadyPanel");
    EXPECT_EQ(Session().m_protoTeam->Hero2, Odo);
    Until([&] { return !player.Visible("spr_missionTips"); });

    Data().User->Level = 5;
    for (int mission : {int(LastOfAll), 21000210}) { // a locked chapter says so before a locked mission does
        ReadyFor(mission);
        EXPECT_TRUE(player.Visible("btn_startbattle_gray"));
        Tap("btn_startbattle");
        EXPECT_TRUE(player.Visible("lbl_condition_desc_0"));
        Tap("TipsTextPanel/btn_ok");
    }
    EXPECT_EQ(OnServer().fighting, 0);

    Tol::inst().m_extensions().OpenSection(LampsOut);
    Tap("obj_stageboxwig");
    ChangeOnServer([](server::Player& its) { its.state.Chapters.at(LampsOut)->Progress = 0; });
    Tap(player.FindAll("btn_action").front());
    Told(Word(ErrorCode::StarNotEnough));
    EXPECT_EQ(player.FindAll("btn_action").size(), 2u);
}

TEST_F(CampaignRoad, TheHintFollowsTheRateAndTheTeamsLevel) {
    AtHome();
    std::string rate, level;
    client.server.WithWeb([&](server::WebServer& web) {
        web.mischief = [&](const server::WebCall& call, server::WebReply& reply) {
            if (!call.path.ends_with("API_SECTION_RANK")) return;
            level = call.Field("level");
            reply.body = R"({"LowerLimit": "1", "UpperLimit": "5", "Rate": ")" + rate + "\"}";
        };
    });
    Data().Heros.at(Wren)->Level = 22; // the other three have level 15
    for (auto [told, kind] : {std::pair("80", 0), {"79.9", 1}, {"30", 2}, {"12.5", 3}, {"many", 3}}) {
        client.server.WithWeb([&](server::WebServer&) { rate = told; });
        ReadyFor(Second);
        Until([&] { return !player.Text("lbl_perdesc").empty(); });
        Rest();
        const bool known = rate != "many";
        EXPECT_EQ(player.Sprite("spr_missionTips"), Format("missionTips_{0}", kind));
        EXPECT_EQ(player.Text("ReadyPanel/lbl_title"), known ? Word(FirstHint + kind) : "???");
        EXPECT_NE(player.Text("lbl_perdesc").find(known ? rate + "%" : "???"), std::string::npos);
    }
    client.server.WithWeb([](server::WebServer& web) { web.mischief = {}; });
    EXPECT_EQ(level, "16");

    Tap("btn_teamConfig");
    Tap(Cell(Wren));
    Hold("slot_1/btn_spine", 1.5f);
    Sees("HeroPanel");
    EXPECT_EQ(OnServer().state.Teams.at(LampsOut)->Hero1, 0);
}

TEST_F(CampaignRoad, AMissionThatAQuestAsksForIsMarkedFreeAndBringsAnIntruder) {
    AtHome();
    Data().Chapters.erase(StudyHall);
    const auto task = Tol::inst().GetExcelDic<TaskData>()->begin()->second;
    task->tollgateId = "22001000";
    Data().TaskMissionDic[Second] = task->id;
    Tap("HomePanel/btn_fight");
    EXPECT_TRUE(player.Visible(Cell(LampsOut, "ui_eff_intowaring__cn")));
    Shot("asked for");
    Tap("btn_grouping_2"); // has no chapter now
    EXPECT_EQ(player.Find("obj_chapterwig")->ChildCount(), 0);
    Tap("btn_grouping_1");
    Tap(Cell(LampsOut));
    EXPECT_TRUE(player.Visible(Cell(Second, "ui_eff_disorderlyhead__cn")));
    EXPECT_EQ(player.Text(Cell(Second, "lbl_sectioncost")), "0");
    Tap(Cell(Second));
    EXPECT_EQ(player.Text("lbl_cost"), "0");
    SetOut("btn_startbattle");
    EXPECT_EQ(Session().chaosId, 22001000);
}

TEST_F(CampaignRoad, TwentyRoundsLeaveNothingBehind) {
    AtHome();
    const auto count = [] {
        size_t objects = 0, listeners = 0;
        for (auto* scene : {&engine::SceneBook::Inst().scene, &engine::SceneBook::Inst().kept})
            for (SceneObject* root : scene->Roots()) objects += root->Tree().size();
        for (auto& [key, event] : Tol::inst().notifyDic) listeners += event.execute.Count();
        for (auto& [key, event] : Tol::inst().netDic) listeners += event.execute.Count();
        for (auto& [key, signal] : Tol::inst().HttpDic) listeners += signal.Count();
        return std::tuple(objects, listeners, engine::Assets::LoadedCount());
    };
    decltype(count()) first;
    for (int round = 0; round < 20; ++round) {
        ReadyFor(Second);
        Until([&] { return !player.Text("lbl_perdesc").empty(); });
        SetOut("btn_startbattle");
        if (round % 5 == 0) { // some are won
            UntilTurn();
            Tap("btn_auto");
            Celebrate();
            Tol::inst().m_battleConfigExtra().Setm_auto(false);
        } else
            GiveUp();
        Tap("btn_backMission");
        IsFreeOn("BattleSectionPanel");
        Wait(2);
        if (round == 1) first = count(); // after one of each kind
    }
    const auto [objects, listeners, assets] = count();
    EXPECT_EQ(objects, std::get<0>(first));
    EXPECT_EQ(listeners, std::get<1>(first));
    EXPECT_LE(assets, std::get<2>(first)); // assets that the lobby has used may still be released
}
