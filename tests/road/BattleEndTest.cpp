// How all kinds of battle begin and end, with answers that are prepared here.
#include "game/net/wire/OperationCode.h"
#include "tests/road/CampaignJourney.h"

#include "engine/io/Preferences.h"
#include "engine/sound/SoundSource.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/ModeRows.h"
#include "game/facade/CommonWords.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/SocialRecords.h"
#include "game/screens/campaign/DefeatAdvice.h"
#include "game/screens/campaign/GoToBattleMono.h"
#include "game/screens/campaign/RepressMono.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/story/sound/SoundManager.h"
#include "server/Operation.h"

using namespace Tolvan::W5::Common;

namespace {
enum { Second = 21000020, Exam = 21600010, Support = 21400010, OnlyOnce = 21510010 };
enum { Wren = 10000001, Odo = 10000002, Book = 43200000 };
enum { NoTriesLeft = 80420026, WinsInARow = 80410012, Home = 80410026 };

OpInfo prepared;
int refusal = 0;
int Prepared(server::GameServer&, server::Player&, const OpInfo&, OpInfo& answer) {
    if (!refusal) answer = prepared;
    return refusal;
}
} // namespace

struct BattleEndRoad : CampaignJourney {
    void SetUp() override {
        prepared = {}, refusal = 0;
        for (auto code : {OperationCode::CreateBatle4Exam, OperationCode::CreateBattle4Friend, OperationCode::GetExam,
                          OperationCode::CreateBattle4SpaceBase, OperationCode::CreateBattle4ExploreFloor}) {
            real_[code] = server::FindOperation(code);
            server::AddOperation(code, Prepared);
        }
        AtHome();
    }
    void TearDown() override {
        for (auto [code, operation] : real_) server::AddOperation(code, operation);
    }

    SceneObject& Asker() {
        SceneObject& object = SceneObject::Make("asker");
        object.Add<GoToBattleMono>();
        Wait(0.1f);
        return object;
    }
    static Ptr<Tolvan::W5::Net::Request> Answered(OpInfo answer) {
        auto request = std::make_shared<Tolvan::W5::Net::Request>(Commands::CmdNOP, engine::New<OpInfo>());
        request->Res = engine::New(std::move(answer));
        return request;
    }
    // Shows a result without a battle, as after one of this mission.
    void Result(const char* screen, int mission, OpInfo answer = {}) {
        Session().missionID = mission;
        Session().m_battleEndReq = Answered(std::move(answer));
        GUIScreenManager::ShowScreen(screen, {}, nullptr, true);
        Rest();
        Wait(2);
    }
    size_t Drops() { return player.Find("rewardGrid")->GetAllInChildren<EquipItemMono>().size(); }

private:
    std::map<OperationCode, server::Operation> real_;
};

TEST_F(BattleEndRoad, AnExamTakesItsRivalAndItsMissionByTheBelt) {
    SceneObject& asker = Asker();
    asker.Send("JoinCVC");
    Rest();
    EXPECT_EQ(Message(), Word(NoTriesLeft));
    Tap("TipsTextPanel/btn_ok");

    Session().m_examTimes = 3;
    refusal = ErrorCode::Unopened;
    for (bool duel : {false, true}) {
        duel ? asker.Send("VSFriend", int64_t(7)) : asker.Send("JoinCVC");
        Rest();
        Tap("TipsTextPanel/btn_ok");
        EXPECT_EQ(Session().m_battleBackGUI, "");
    }

    refusal = 0;
    prepared.Int32_1 = Exam;
    prepared.Rival = engine::New<ProtoRival>({.HeroLocs = {Odo, 0, Wren, 404}});
    prepared.Rival->Heros[Odo] = engine::New<ProtoHero>({.Id = Odo, .Level = 9, .Weapon = 40000002});
    prepared.Rival->Heros[404] = engine::New<ProtoHero>({.Id = 404});
    prepared.Rival->Weapons[40000002] = engine::New<ProtoWeapon>({.Id = 40000002, .Level = 4, .SkillLevel = 1});
    Session().m_enemyTeam.fill(Data().Heros.at(Wren));
    Session().m_examReq = Answered({.Exam = engine::New<ProtoRank>({.Belt = BeltRank::YellowBelt})});
    Tol::inst().GetExcelData<ExaminationData>(62000003)->missonId = "21301010|21301010";
    Data().Teams.clear();
    asker.Send("JoinCVC");
    Until([] { return Session().m_battleBackGUI == "ExamPanel"; });
    EXPECT_EQ(Session().missionID, 21301010);
    EXPECT_EQ(Session().m_myTeam[0]->Id, Wren);
    auto& rivals = Session().m_enemyTeam;
    EXPECT_EQ(rivals[0]->Level, 9);
    EXPECT_EQ(rivals[0]->WeaponInfomation->Level, 4);
    EXPECT_FALSE(rivals[1] || rivals[2] || rivals[3]);
}

TEST_F(BattleEndRoad, ADuelKeepsTheMissionOfItsAnswer) {
    Tol::inst().GetExcelData<ChapterData>(LampsOut)->chapterType = int(ChapterType::FriendChallenge2);
    Session().m_examReq = Answered({.Exam = engine::New<ProtoRank>({.Belt = BeltRank::WhiteBelt})});
    prepared.Int32_1 = Second;
    prepared.Rival = engine::New<ProtoRival>({.HeroLocs = {0, 0, 0, 0}});
    Asker().Send("VSFriend", int64_t(7));
    Until([] { return Session().m_battleBackGUI == "friendPanel"; });
    EXPECT_EQ(Session().missionID, Second);
}

TEST_F(BattleEndRoad, ACallForHelpAndAFloorOfTheExplorationReachTheirBattles) {
    Session().missionID = Support;
    Session().chaosId = 5;
    Session().m_protoTeam = engine::New<ProtoTeam>({.Hero2 = Wren, .Hero4 = Odo});
    Asker().Send("SendGoFight");
    Until([] { return Tol::inst().isInBattle(); });
    EXPECT_EQ(engine::Preferences::GetText(Format("TeamMember_Show{0}", DataCenter::UserId())), "|10000001|10000002");
    EXPECT_EQ(Session().chaosId, 0);
    UntilTurn();
    EXPECT_EQ(Team().size(), 2u);
    Director().GiveUp();
    Tap("btn_left");
    IsFreeOn("HomePanel");

    Asker();
    Tolvan::W5::Net::ProtocolGame_SendRequest::CreateBattle4ExploreFloor();
    Until([] { return Tol::inst().isInBattle(); });
}

TEST_F(BattleEndRoad, EachKindOfBattleHasItsWayBack) {
    for (auto [kind, word] : {std::pair(3, 80432115), {4, 80380217}, {5, 80380069}}) {
        Mission(Support).settlementType = kind;
        Result("BattleEndFailPanel", Support);
        EXPECT_EQ(player.Visible("obj_other"), kind != 3);
        EXPECT_EQ(player.Visible("obj_comfort"), kind == 3);
        if (kind == 3) Shot("comfort");
        EXPECT_FALSE(player.Visible("pointObj"));
        Result("BattleEndWinPanel", Support);
        EXPECT_FALSE(player.Visible("goldObj") || player.Visible("btn_right_reward"));
        EXPECT_EQ(player.Text("lbl_left"), Word(Home));
        EXPECT_EQ(player.Text("lbl_right"), Word(word));
    }
    int called = 0;
    Session().m_backAction = [&] { ++called; };
    const auto& music = Tol::inst().soundManager->m_audioSource(3);
    GUIScreenManager::ShowScreen("HomePanel");
    Rest();
    EXPECT_TRUE(music.Playing());
    Result("BattleEndFailPanel", OnlyOnce);
    EXPECT_FALSE(music.Playing()) << "it sounds through the tune of the result";
    EXPECT_TRUE(player.Visible("btn_restart"));
    Tap("btn_backMission");
    IsFreeOn("HomePanel"); // the action has opened nothing
    EXPECT_TRUE(music.Playing());
    EXPECT_EQ(called, 1);
    EXPECT_FALSE(Session().m_backAction);
}

TEST_F(BattleEndRoad, ABossLeadsOnOnlyToWhatIsStillToBeWon) {
    enum { FirstBoss = 21000050, SecondBoss = 21000150 }; // 3-1 is this player's next mission
    for (auto [boss, recommended] : {std::pair(SecondBoss, "btn_backHome"), {FirstBoss, "btn_backMission"}}) {
        Result("BattleEndWinPanel", boss);
        Celebrate();
        EXPECT_EQ(player.Sprite(recommended), "button_primary") << boss;
        EXPECT_EQ(player.Text("btn_nextMission_no") == Word(words::OnTo, "3-1"), boss == SecondBoss);
    }
}

TEST_F(BattleEndRoad, ItsButtonsAreRightFromTheirFirstFrame) {
    Session().missionID = OnlyOnce;
    GUIScreenManager::ShowScreen("BattleEndFailPanel", {}, nullptr, true);
    Until([this] { return player.Visible("btn_backHome"); });
    EXPECT_FALSE(player.Visible("btn_restart_no") || player.Visible("btn_nextMission"));
    EXPECT_EQ(player.Sprite("btn_restart"), "button_primary");
}

TEST_F(BattleEndRoad, AWonExamShowsItsPointsAndItsDropsOnPages) {
    OpInfo won{.DictI32 = {{VaryType::PvCScore, 30}, {VaryType::WinningStreak, 3}}};
    for (int i = 1; i <= 25; ++i) won.ViewItems.push_back(engine::New<ProtoViewItem>({.Id = Book + i % 4, .Count = i}));
    Result("BattleEndWinPanel", Exam, won);
    Shot("exam");
    EXPECT_EQ(player.Text("lbl_userAddPoint"), "+30");
    EXPECT_EQ(player.Text("lbl_winNum"), Word(WinsInARow, 3));
    EXPECT_EQ(Drops(), 10u);
    EXPECT_FALSE(player.Visible("btn_left_reward"));
    Tap("btn_right_reward");
    Tap("btn_right_reward");
    EXPECT_EQ(Drops(), 5u);
    EXPECT_FALSE(player.Visible("btn_right_reward"));

    Tap("btn_right");
    EXPECT_EQ(Message(), Word(NoTriesLeft));
    Tap("TipsTextPanel/btn_ok");
    prepared.Exam = engine::New<ProtoRank>({.ExamTimes = 2});
    Session().m_battleBackGUI = "WarehousePanel";
    Tap("btn_left");
    IsFreeOn("WarehousePanel");
    EXPECT_EQ(Session().m_examTimes, 2);
}

TEST_F(BattleEndRoad, AVictoryReachesItsButtonsWithoutHeroesAndWithoutRows) {
    Tol::inst().GetExcelData<ExpData>(15000019)->userExp = 0;
    Data().User->Level = 20;
    Result("BattleEndWinPanel", OnlyOnce, {.DictI32 = {{VaryType::PlayerLevelChange, 25}}});
    EXPECT_EQ(Celebrate(), std::vector<std::string>{"bars"});
    EXPECT_EQ(player.Text("lbl_userAddExp"), "+0");
    EXPECT_TRUE(player.Visible("btn_restart_no"));
}

TEST_F(BattleEndRoad, AdviceNamesTheFirstHeroWhomItHelps) {
    using namespace defeat_advice;
    HeroInfo &wren = *Data().Heros.at(Wren), &odo = *Data().Heros.at(Odo);
    Session().m_myTeam = {nullptr, Data().Heros.at(Wren), Data().Heros.at(Odo), nullptr};
    wren.Level = 999, odo.Level = 1;
    EXPECT_EQ(For(Level), Odo);
    odo.Star = 99; // has no row
    EXPECT_FALSE(For(Level));
    EXPECT_FALSE(For(92100001));

    odo.WeaponInfomation->Level = 20, odo.WeaponInfomation->SkillLevel = 1;
    EXPECT_EQ(For(WeaponSkill), Odo);
    odo.WeaponInfomation->SkillLevel = 2;
    EXPECT_FALSE(For(WeaponSkill));

    Session().m_myTeam = {Data().Heros.at(Wren)};
    const int belt = std::ranges::find(Data().Equips, 0, [](auto& entry) {
                         return Tol::inst().GetExcelData<EquipmentData>(entry.second->EquipmentId)->type;
                     })->second->EquipmentId;
    Data().Equips.clear();
    for (const char* id : {"spare", "worn"})
        Data().Equips[id] = std::make_shared<EquipInfo>(ProtoEquipment{.Id = id, .EquipmentId = belt});
    EXPECT_EQ(For(Equipment), Wren);
    Data().Equips.at(wren.Belt = "worn")->HeroId = Wren;
    EXPECT_FALSE(For(Equipment));
    ++Data().Equips.at("spare")->Level;
    EXPECT_EQ(For(Equipment), Wren);
    Data().Equips.at("spare")->HeroId = Odo;
    EXPECT_FALSE(For(Equipment));
}

TEST_F(BattleEndRoad, TheSweepPopupTellsItsGainsAndThenTheNewLevel) {
    BaseMono::AddChild("RepressPanel", player.Find("HomePanel"), [](Ref<SceneObject> popup, auto&) {
        RepressMono::Of(*popup).TransferViewItem({engine::New<ProtoViewItem>({.Id = Book, .Count = 3})},
                                                 Tol::inst().GetExcelData<MissionData>(Second));
    });
    Rest();
    Shot("swept");
    EXPECT_EQ(player.Text("lbl_repcoin"), std::to_string(Mission(Second).gold));
    EXPECT_EQ(player.Find("obj_repressgrid")->ChildCount(), 1);
    Session().levelisup = true;
    Tap("btn_closerepress");
    Sees("UserLevelUpPanel");
    EXPECT_FALSE(player.Find("RepressPanel", true));
}
