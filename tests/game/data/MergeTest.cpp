// The game server's messages in the player's data.
#include "engine/io/Preferences.h"
#include "engine/object/Time.h"
#include "game/data/DataCache.h"
#include "game/facade/NotifyConst.h"
#include "game/net/Request.h"
#include "game/net/wire/OperationCode.h"
#include "tests/game/data/PlayerWorld.h"

using namespace Tolvan::W5::Common;
using engine::DateTime, engine::New;
using P = ::PROPERTY;

namespace {

struct MergeTest : PlayerWorld {
    MergeTest() {
        Table("Mission", R"([{"id": 210, "chapter": 20}])");
        Table("Task", R"([{"id": 540, "type": 1, "target": "210*1"}, {"id": 541, "type": 1, "target": "none"}])");
        Table("Headicon", R"([{"id": 470}])");
        Table("Sysconf", R"([{"id": 940}, {"id": 941}])");
        Table("Recharge", R"([{"id": 520}, {"id": 521}])");
        for (const char* key :
             {NotifyConst::REFRESH_POINT_MAIL, NotifyConst::UI_HEROINFO_REFRESH, NotifyConst::TRACK_EVENT,
              NotifyConst::REFRESH_TASK, NotifyConst::UI_UPDATEMANUEL, NotifyConst::UPDATE_USER_EXP,
              NotifyConst::TIPS_CHARGE_SUCCESS, NotifyConst::SYS_NOTICE, NotifyConst::KickPush})
            tol.AddNotifyListener(key, [this, key](const Value::List& arguments) {
                heard += key;
                if (!arguments.empty() && arguments[0].GetKind() == Value::Int)
                    heard += "=" + std::to_string(arguments[0].To<int>());
                heard += " ";
            });
        tol.m_sysBtnConfig.Add([this] { heard += "buttons "; });
        Merge({.User = New<ProtoUser>({.Id = 10001, .Level = 5, .Exp = 70, .Name = "Ann"})});
    }
    std::string Heard(OpInfo message) {
        heard.clear();
        Merge(std::move(message));
        return heard;
    }
    std::string heard;
};

Ptr<ProtoEquipment> Piece(int row, int hero) {
    return New<ProtoEquipment>({.Id = "a", .EquipmentId = row, .HeroId = hero});
}

TEST_F(MergeTest, AFailingListenerStopsNothing) {
    tol.AddNotifyListener(NotifyConst::UI_UPDATEMANUEL, [](const Value::List&) { throw std::runtime_error("broken"); });
    engine::LogCapture log;
    EXPECT_NO_THROW(Merge(
        {.DictI32 = {{VaryType::Level, 6}}, .Items = {{43000001, New<ProtoItem>({.Id = 43000001, .Count = 9})}}}));
    EXPECT_EQ(store().User->Level, 6);
    EXPECT_EQ(store().User->Coins(), 9);
    EXPECT_TRUE(log.Contains("broken"));
}

TEST_F(MergeTest, WhoTakesAPieceLeavesItsFormerWearerWithout) {
    const float ann = Hero(1001)[P::ATK], ben = Hero(10010)[P::ATK];
    Merge({.Equiments = {{"a", Piece(601, 1001)}}});
    EXPECT_EQ(Hero(1001)[P::ATK], ann + 15);
    Merge({.Equiments = {{"a", Piece(601, 10010)}}});
    EXPECT_EQ(Hero(1001)[P::ATK], ann);
    EXPECT_EQ(Hero(10010)[P::ATK], ben + 15);
    auto gone = Piece(601, 0);
    gone->Status = ObjectStatus::Deleted;
    Merge({.Equiments = {{"a", gone}}});
    EXPECT_EQ(Hero(10010)[P::ATK], ben);
}

TEST_F(MergeTest, AWeaponThatComesOrGoesCountsForAllItsLinkedHeroes) {
    Table("Weapon", R"([{"id": 501, "user": 1001}, {"id": 502, "user": 10010},
                        {"id": 503, "user": 1001, "linkUser": "1001|10010", "unlockAttr": "3003*9"}])");
    store().InitDataCenter();
    const float before = Hero(10010)[P::ATK];
    Merge({.Weapons = {{503, New<ProtoWeapon>({.Id = 503, .Level = 1})}}});
    EXPECT_EQ(Hero(10010)[P::ATK], before + 9);
    Merge({.Weapons = {{503, New<ProtoWeapon>({.Id = 503, .Status = ObjectStatus::Deleted})}}});
    EXPECT_EQ(Hero(10010)[P::ATK], before);
}

TEST_F(MergeTest, HeroesAreUpdatedButNeverAdded) {
    const auto told = [](int id, int level) { return New<ProtoHero>({.Id = id, .Level = level, .Weapon = 501}); };
    EXPECT_EQ(Heard({.Heros = {{1001, told(1001, 3)}, {1005, told(1005, 3)}}}), "ui_heroinfo_refresh ");
    EXPECT_EQ(store().Heros.size(), 2u);
    EXPECT_EQ(Hero(1001)[P::HP], 1100);
    EXPECT_EQ(Hero(1001).State, HeroState::Opened);
    Merge({.Weapons = {{501, New<ProtoWeapon>({.Id = 501, .Level = 2})}}});
    EXPECT_EQ(Hero(1001)[P::ATK], 110 + 104);
}

TEST_F(MergeTest, NewStarsWaitForTheirScreen) {
    auto item = [](int id, int count, OriginType origin) {
        return New<ProtoViewItem>({.Id = id, .Count = count, .Origin = origin});
    };
    auto message = New<OpInfo>({.ViewItems = {item(10010, 2, OriginType::HeroStarUp), item(470, 1, OriginType::Box),
                                              item(1001, 1, OriginType::HeroStarUp)}});
    store().ProccessRequestRes(message);
    EXPECT_EQ(message->ViewItems.size(), 1u);
    EXPECT_EQ(store().HeroStateQueue, (std::vector<std::pair<int, int>>{{1001, 1}, {10010, 2}}));
    EXPECT_EQ(tol.dataCache->newheadicon, std::vector{470});
    EXPECT_EQ(engine::Preferences::GetInt("10001_new_470"), 1);
    EXPECT_EQ(Heard({.Heros = {{1001, New<ProtoHero>({.Id = 1001})}, {10010, New<ProtoHero>({.Id = 10010})}}}),
              "TRACK_EVENT=9 ui_heroinfo_refresh "); // the new one only, and once
    EXPECT_EQ(Heard({.Heros = {{1001, New<ProtoHero>({.Id = 1001})}}}), "ui_heroinfo_refresh ");
}

TEST_F(MergeTest, ThingsAreCountedInTheirGroups) {
    auto things = [](int count, ObjectStatus status = {}) {
        OrderedMap<int, Ptr<ProtoItem>> items;
        for (int id : {431, 470, 777, 601}) items[id] = New<ProtoItem>({.Id = id, .Status = status, .Count = count});
        return items;
    };
    Merge({.Items = things(3)});
    EXPECT_EQ(store().ItemCache.size(), 2u); // one without a row, and equipment, don't count as things
    EXPECT_EQ(store().GetXCount(431, false), 3);
    EXPECT_EQ(store().BoxSupplyTotalCount(), 3);
    Merge({.Items = things(0)});
    EXPECT_EQ(store().GetXCount(431, false), 0);
    Merge({.Items = things(3)});
    Merge({.Items = things(3, ObjectStatus::Deleted)});
    EXPECT_TRUE(store().ItemCache[ItemGroup::Item].empty());
}

TEST_F(MergeTest, SingleValuesAndSwitches) {
    EXPECT_EQ(Heard({.Time = DateTime{50'000'000},
                     .DictI32 = {{VaryType::Exp, 90}, {VaryType::Mails, 2}, {VaryType::ReconverEnergy, 3}}}),
              "ui_updatemanuel refresh_point_mail update_user_exp ");
    EXPECT_EQ(tol.dataCache->m_lastUserExp, 70);
    EXPECT_EQ(store().User->Exp, 90);
    EXPECT_EQ(store().VaryDic.at(VaryType::Mails), 2);
    EXPECT_EQ(store().EnergyNextTime.ticks, 80'000'000);
    EXPECT_EQ(Heard({.DictI32 = {{940, -1}, {941, 0}}}), "ui_updatemanuel buttons ");
    EXPECT_EQ(Heard({.DictI32 = {{941, -1}}}), "ui_updatemanuel buttons ");
    EXPECT_EQ(tol.dataCache->functionSwitcher, (OrderedMap<int, int>{{941, -1}}));
    EXPECT_EQ(Heard({.DictI32 = {{VaryType::Level, 6}}}), "ui_updatemanuel buttons ");
    EXPECT_TRUE(tol.dataCache->levelisup);
    EXPECT_EQ(Heard({.DictI32 = {{210, 0}}}), "ui_updatemanuel buttons ");
    EXPECT_EQ(Heard({.DictI32 = {{210, 0}}}), "ui_updatemanuel ");
    EXPECT_TRUE(store().IsSectionOpening(210));
    EXPECT_FALSE(store().IsSectionClear(210));
    EXPECT_EQ(Heard({.DictI32 = {{520, 1}, {521, 1}}}), "ui_updatemanuel TIPS_CHARGE_SUCCESS TIPS_CHARGE_SUCCESS ");
}

TEST_F(MergeTest, QuestsNameTheirMissions) {
    auto quest = [](int id, QuestState state) { return New<ProtoQuest>({.Id = id, .State = state}); };
    EXPECT_EQ(Heard({.Quests = {{540, quest(540, {})}, {541, quest(541, {})}, {999, quest(999, {})}}}),
              "refresh_task ");
    EXPECT_EQ(store().Quest.size(), 2u);
    EXPECT_EQ(store().OfferTaskId(210), 540);
    EXPECT_TRUE(store().IsTaskChapter(20));
    Merge({.Quests = {{540, quest(540, QuestState::Finished)}}});
    EXPECT_FALSE(store().IsHaveTaskMission());
}

TEST_F(MergeTest, MessagesMailsAndStrangers) {
    auto gone = New<ProtoMail>({.Id = "m", .Status = ObjectStatus::Deleted});
    EXPECT_EQ(Heard({.Mails = {{"m", gone}}}), "refresh_point_mail ");
    EXPECT_EQ(Heard({.ReturnCode = 5}), "");
    EXPECT_EQ(Heard({.ReturnCode = 5, .Msgs = {New<ProtoMsg>({.Type = 4}), New<ProtoMsg>({.Type = 7})}}),
              "sys_notice kick_push=5 ");
    EXPECT_EQ(store().GetMsgsByType(7)->size(), 1u);
    EXPECT_EQ(store().GetMsgsByType(1), nullptr);
    OrderedMap<int64_t, Ptr<ProtoFriend>> friends{{7, New<ProtoFriend>({.Id = 7})}};
    Merge({.OpCode = OperationCode::FriendFind, .Friends = friends});
    EXPECT_TRUE(store().friendDic.empty());
    Merge({.OpCode = OperationCode::GetFriends, .Friends = friends});
    EXPECT_EQ(store().friendDic.size(), 1u);
}

TEST_F(MergeTest, TheServersClockGoesOn) {
    const DateTime noon = DateTime::Of(2024, 1, 1, 12);
    Merge({.Time = noon});
    engine::Time::SetScale(3); // a battle at its highest speed
    for (int frame = 0; frame < 151; ++frame) game.Step(0.02f);
    engine::Time::SetScale(1);
    EXPECT_NEAR(store().LocalServerTime.SecondsSince(noon), 3, 1);
    const DateTime now = store().LocalServerTime;
    Merge({}); // one without a time
    EXPECT_EQ(store().LocalServerTime, now);
}

TEST_F(MergeTest, TheNextPlayerBeginsWithNothing) {
    store().ClearAll();
    game.Step(0.02f);
    EXPECT_EQ(store().User, nullptr);
    EXPECT_TRUE(store().Heros.empty());
}

TEST_F(MergeTest, AFinishedRequestIsToldOfInOrder) {
    auto request =
        New(Tolvan::W5::Net::Request(Commands::CmdRequest, New<OpInfo>({.OpCode = OperationCode::HeroLevelUp})));
    request->SetResponse(Commands::CmdPush, New<OpInfo>({.OpCode = OperationCode::HeroLevelUp}));
    DataCenter::RegisterDataProccessCallBack(
        [this](auto told) { heard += told->IsClientProccessed ? "store " : "early "; });
    DataCenter::RegisterDataProccessCallBack([](auto) { throw std::runtime_error("broken"); });
    tol.RegisterDataProccessCallBack(OperationCode::HeroLevelUp, [this](auto) { heard += "screen "; });
    heard.clear();
    engine::LogCapture log;
    store().RequestCallback(request);
    EXPECT_EQ(heard, "store screen ");
}

} // namespace
