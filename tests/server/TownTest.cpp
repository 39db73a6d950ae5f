// Quests, activities, mail and friends on the server, with the sample content.
#include "engine/text/Characters.h"
#include "game/config/Settings.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/TextRows.h"
#include "game/net/web/Responses.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "server/Doings.h"
#include "server/Friends.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Mail.h"
#include "server/SeasonedPlayer.h"
#include "server/Townsfolk.h"
#include "server/Words.h"
#include "server/web/OwnAccounts.h"
#include "server/web/WebCall.h"
#include "server/web/WebServer.h"

#include <gtest/gtest.h>

using namespace Tolvan::W5::Common;
using enum OperationCode;
using engine::Ptr, server::Player;

namespace {

constexpr int DailyWins = 54000011, WeeklyWins = 54000021, Intruder = 54000031, LastTram = 21000040;
constexpr int Week = 55000001, Lamps = 55000002, Race = 55000005, FirstEvening = 56000101, FiveLamps = 56000201;
constexpr double Day = 86400;

struct TownTest : testing::Test {
    server::GameServer server;
    server::FairLock mutex;
    server::WebServer web{server, mutex};
    Player *anna, *bert;
    OpInfo answer;

    TownTest() {
        server.world.LoadTables(SOURCE_DIR "/content");
        server.world.clock.Set(engine::DateTime::Of(2030, 5, 4, 19)); // a Saturday
        anna = &server.world.PlayerOf("anna"), bert = &server.world.PlayerOf("bert");
        server::Season(server, *anna);
        anna->state.Quests.clear();
        Ask(*bert, Login), Ask(*anna, Login);
    }
    int Ask(Player& player, OperationCode code, OpInfo request = {}) {
        request.OpCode = code, answer = {};
        server::Doings doings(server, player, request);
        const int outcome = server::FindOperation(code)(server, player, request, answer);
        if (outcome == ErrorCode::OK) doings.Count(answer);
        return outcome;
    }
    int Ask(OperationCode code, int id = 0) { return Ask(*anna, code, {.Int32_0 = id}); }
    int Ask(Player& player, OperationCode code, Player& other) { return Ask(player, code, {.Int64_0 = Id(other)}); }
    void Fight(int mission, bool won = true) {
        anna->fighting = mission;
        Ask(*anna, CloseBattle, {.BattleReslut = engine::New<ProtoBattleResult>({.State = won})});
    }
    std::string Web(const std::string& name, std::map<std::string, std::string> fields) {
        return server::WebCalls().at(name)(server, web, {.fields = std::move(fields)});
    }
    int Hint(int mission, int level) { // the victories in a hundred battles that the ready screen shows
        Response_API_SECTION_RANK told;
        engine::FromJson(
            Web("API_SECTION_RANK", {{"section", std::to_string(mission)}, {"level", std::to_string(level)}}), told);
        return engine::ToInt(told.Rate);
    }
    static int64_t Id(const Player& player) { return player.state.User->Id; }
    static FriendState Sees(Player& player, Player& other) {
        auto* card = server::Find(player.state.Friends, Id(other));
        return card ? (*card)->State : FriendState::Temp;
    }
};

TEST_F(TownTest, VictoriesCountUntilTheDayOrTheWeekIsOver) {
    Fight(21000020, false);
    EXPECT_FALSE(answer.Quests.contains(DailyWins));
    EXPECT_EQ(Ask(QuestGetReward, DailyWins), ErrorCode::NotReached);
    for (int wins : {1, 2, 3}) {
        Fight(21000020);
        EXPECT_EQ(answer.Quests.at(DailyWins)->Process, wins);
    }
    EXPECT_EQ(Ask(QuestGetReward, DailyWins), ErrorCode::OK);
    EXPECT_EQ(Ask(QuestGetReward, DailyWins), ErrorCode::RewardIsReceived);
    for (int weekly : {3, 0}) { // Sunday, Monday
        server.world.clock.Advance(Day);
        Ask(Login);
        EXPECT_EQ(answer.Quests.at(DailyWins)->State, QuestState::InProcess);
        EXPECT_EQ(answer.Quests.at(WeeklyWins)->Process, weekly);
    }
}

TEST_F(TownTest, AnIntruderComesAfterTheFirstVictoryAndGoesWithTheNext) {
    anna->state.Quests.erase(Intruder);
    anna->state.DictI32[LastTram] = 0;
    for (auto state : {QuestState::InProcess, QuestState::Finished}) {
        Fight(21000020);
        EXPECT_FALSE(answer.Quests.contains(Intruder));
        Fight(LastTram);
        EXPECT_EQ(answer.Quests.at(Intruder)->State, state);
    }
}

TEST_F(TownTest, EveryQuestOfTheSampleCanBeFinished) {
    using server::Deed;
    for (auto& [id, state] : anna->state.DictI32) state = id / 1000000 == 21 ? 1 : state;
    anna->state.DictI32[21000250] = 1;
    auto& hero = *anna->state.Heros.begin()->second;
    hero.Armor = hero.Belt = hero.Emblem = "!";
    std::vector<server::Done> deeds{{Deed::WinBattle, 15, LastTram}, {Deed::WinBattle, 2, 21500010}};
    for (auto deed :
         {Deed::RaiseHero, Deed::EatForEnergy, Deed::Strengthen, Deed::MakeMark, Deed::MakeFriend, Deed::LineUp})
        deeds.push_back({deed, 3});
    server::CountDeeds(server.world, *anna, deeds, answer);
    for (auto& [id, row] : *server.world.tables.TryGetAll<TaskData>()) EXPECT_EQ(Ask(QuestGetReward, id), 0) << id;
}

TEST_F(TownTest, WhatThePlayerReallyDoesMovesTheQuestsThatAskForIt) {
    constexpr int wren = 10000001, book = 43200001, wickblade = 40000001, bread = 42000001;
    const int biscuit = engine::ToInt(server::Setting(server.world.tables, settings::EnergyItem));
    for (int item : {book, biscuit, 43320001, 43230000}) server::Change(*anna, item, 100);
    anna->state.Heros.at(wren)->Level = 1;
    anna->state.Weapons.at(wickblade)->SkillLevel = 1;
    const int team = anna->state.Teams.begin()->first;
    for (auto& [id, its] : anna->state.Teams) *its = {.Id = id}; // the first four are a team from the start
    *anna->state.Quests.at(54001012) = {.Id = 54001012};
    const std::tuple<OperationCode, OpInfo, int> cases[] = {
        {HeroLevelUp, {.Int32_0 = wren, .DictI32 = {{book, 5}}}, 54000012},
        {ChargeEnergy, {.Int32_0 = biscuit}, 54000013},
        {WeaponUpgrade, {.Int32_0 = wickblade}, 54001013},
        {StigmataCompound, {.Int32_0 = bread, .Int32_1 = 1}, 54001023},
        {SaveTeam, {.Int32_0 = team, .Int32_1 = wren, .Int32_2 = wren + 1, .Int32_3 = wren + 2}, 54001012}};
    for (auto& [code, request, quest] : cases) {
        EXPECT_EQ(Ask(QuestGetReward, quest), ErrorCode::NotReached) << quest;
        EXPECT_EQ(Ask(*anna, code, request), ErrorCode::OK) << quest;
        EXPECT_TRUE(answer.Quests.contains(quest)) << quest;
        EXPECT_EQ(Ask(QuestGetReward, quest), ErrorCode::OK) << quest;
    }
}

TEST_F(TownTest, WithEveryHeroAtTheHighestLevelAVictoryIsTheHomework) {
    constexpr int homework = 54000012, highest = 70;
    for (auto& [id, hero] : anna->state.Heros) hero->Level = highest;
    int& last = anna->state.Heros.begin()->second->Level;
    for (auto [level, outcome] : {std::pair(highest - 1, int(ErrorCode::NotReached)), {highest, 0}}) {
        last = level;
        Fight(21000020);
        EXPECT_EQ(Ask(QuestGetReward, homework), outcome) << level;
    }
}

TEST_F(TownTest, WithNobodyLeftToMeetAVictoryIsANewFriend) {
    constexpr int helpingHands = 54002003;
    auto winAndClaim = [&] {
        server.world.clock.Advance(15 * Day); // the errands start again
        Ask(Login);
        Fight(21000020);
        return Ask(QuestGetReward, helpingHands);
    };
    EXPECT_EQ(winAndClaim(), ErrorCode::NotReached);
    for (int64_t id : server::MadeUpIds(server.world)) Ask(*anna, FriendRequest, {.Int64_0 = id});
    EXPECT_EQ(winAndClaim(), ErrorCode::OK);
}

TEST_F(TownTest, TheCheckInPaysADayOnceAndMailsWhatTheOldRoundHasLeft) {
    auto& user = *anna->state.User;
    user.SignInDays = 28, user.SignInRewardDay = 21;
    server.world.clock.Advance(Day);
    EXPECT_EQ(Ask(SignIn), ErrorCode::OK);
    EXPECT_EQ(user.SignInDays, 1);
    ASSERT_EQ(answer.Mails.size(), 1u);
    EXPECT_EQ(answer.Mails.begin()->second->ItemId, server::CrystalID);
    EXPECT_EQ(answer.Mails.begin()->second->Count, 200);

    for (double jump : {-Day, Day}) { // the clock is put back, and catches up
        server.world.clock.Advance(jump);
        EXPECT_EQ(Ask(SignIn), ErrorCode::OK);
        EXPECT_TRUE(answer.ViewItems.empty());
        EXPECT_EQ(user.SignInDays, 1);
    }
}

TEST_F(TownTest, AnActivityPaysEachEntryOnceAndOneDayADay) {
    EXPECT_EQ(answer.Activities.at(Week)->Data.size(), 7u);
    EXPECT_EQ(Ask(GetActivitySubReward, FirstEvening), ErrorCode::RewardNotExists);
    EXPECT_EQ(Ask(SignInHolidays, FirstEvening), ErrorCode::OK);
    EXPECT_EQ(answer.ViewItems.size(), 1u);
    EXPECT_EQ(Ask(SignInHolidays, FirstEvening), ErrorCode::RewardIsReceived);
    EXPECT_EQ(Ask(SignInHolidays, FirstEvening + 1), ErrorCode::NotReached);
    server.world.clock.Advance(3 * Day);
    EXPECT_EQ(Ask(SignInHolidays, FirstEvening + 1), ErrorCode::OK);
    EXPECT_EQ(Ask(SignInHolidays, FirstEvening + 2), ErrorCode::NotReached);

    for (int wins = 1; wins <= 5; ++wins) {
        EXPECT_EQ(Ask(GetActivitySubReward, FiveLamps), ErrorCode::NotReached);
        Fight(21000020);
        EXPECT_EQ(answer.Activities.at(Lamps)->I640, wins);
    }
    EXPECT_EQ(Ask(GetActivitySubReward, FiveLamps), ErrorCode::OK);
    EXPECT_EQ(Ask(GetActivitySubReward, FiveLamps), ErrorCode::RewardIsReceived);
}

TEST_F(TownTest, APlayerOfAnOlderFileGetsWhatTheyLack) {
    anna->parts = {};
    anna->state.Quests.clear(), anna->state.Mails.clear(), anna->state.Friends.clear();
    for (auto& [id, activity] : anna->state.Activities) activity->Data.clear();
    EXPECT_EQ(Ask(Login), ErrorCode::OK);
    EXPECT_TRUE(answer.Quests.contains(DailyWins));
    EXPECT_EQ(answer.DictI32.at(VaryType::Mails), 1);
    EXPECT_EQ(Ask(SignInHolidays, FirstEvening), ErrorCode::OK);
}

TEST_F(TownTest, TheWebKnowsThePlayerByTheirTokenAlone) {
    auto back = [&](const char* token, const char* team) {
        return engine::ToInt(Web("WorldCup_Fan", {{"token", token}, {"activity", "55000005"}, {"team", team}}));
    };
    const int prize = anna->state.Activities.at(Race)->I320;
    EXPECT_EQ(Ask(GetActivitySubReward, prize), ErrorCode::NotReached);
    EXPECT_EQ(back("nobody", "2"), ErrorCode::NoUser);
    EXPECT_EQ(back("anna", "9"), ErrorCode::NotExist);
    EXPECT_EQ(back("anna", "2"), 0);
    EXPECT_EQ(back("anna", "3"), ErrorCode::CannotRepeat);
    EXPECT_EQ(back("bert", "3"), 0);
    EXPECT_EQ(Ask(GetActivitySubReward, prize), ErrorCode::OK);

    for (auto [token, code, status] : {std::tuple<const char*, const char*, int>{"", "LAMP", ErrorCode::NoUser},
                                       {"anna", " ", ErrorCode::ActivationCodeNone},
                                       {"anna", " lamp", 0},
                                       {"anna", "LAMP", ErrorCode::ActivationCodeUsed},
                                       {"bert", "LAMP", 0}})
        EXPECT_EQ(Web("API_GIFT", {{"token", token}, {"s0", code}}), server::Refusal(status)) << token << code;
    EXPECT_EQ(server.world.Count(), 2u);

    std::set<std::string> texts;
    for (const char* language : {"cn", "en", "jp", "kr"})
        texts.insert(Web("MAIL_DESC", {{"lang", language}, {"a", "[73000001,5]"}}));
    EXPECT_EQ(texts.size(), 4u);
    texts.insert(Web("MAIL_DESC", {{"lang", "fr"}, {"a", "[73000001,5]"}}));
    EXPECT_EQ(texts.size(), 4u); // in English, since the content has no French

    EXPECT_EQ(Ask(*anna, MailGetReward, {.S_0 = ""}), ErrorCode::OK);
    EXPECT_EQ(answer.ViewItems.size(), 2u);
    EXPECT_EQ(answer.DictI32.at(VaryType::Mails), 0);
    EXPECT_EQ(Ask(*anna, MailGetReward, {.S_0 = "1"}), ErrorCode::RewardIsReceived);
    Ask(GetMailOlds);
    EXPECT_EQ(answer.Olds.size(), 2u);
}

TEST_F(TownTest, AFriendshipChangesBothOrNeither) {
    using enum FriendState;
    struct Step {
        bool byAnna;
        OperationCode code;
        int outcome;
        FriendState annas, berts;
    };
    for (int number = 0; const Step& step : {Step{true, FriendAgree, ErrorCode::DoesNotExist, Temp, Temp},
                                             {true, FriendRequest, 0, Request, Confirm},
                                             {true, FriendRequest, ErrorCode::RepeatApplication, Request, Confirm},
                                             {true, FriendAgree, ErrorCode::DoesNotExist, Request, Confirm},
                                             {false, FriendReject, 0, Temp, Temp},
                                             {false, FriendRequest, 0, Confirm, Request},
                                             {true, FriendRequest, 0, Friend, Friend},
                                             {true, FriendReject, ErrorCode::DoesNotExist, Friend, Friend},
                                             {false, FriendDelete, 0, Temp, Temp}}) {
        SCOPED_TRACE(++number);
        EXPECT_EQ(step.byAnna ? Ask(*anna, step.code, *bert) : Ask(*bert, step.code, *anna), step.outcome);
        EXPECT_EQ(Sees(*anna, *bert), step.annas);
        EXPECT_EQ(Sees(*bert, *anna), step.berts);
    }
    Ask(FriendRecommend);
    EXPECT_TRUE(answer.Friends.contains(Id(*bert)));
    Ask(*anna, FriendRequest, *bert);
    Ask(FriendRecommend);
    EXPECT_FALSE(answer.Friends.contains(Id(*bert)));
    bert->state.User->Level = 7;
    Ask(Login);
    EXPECT_EQ(answer.Friends.at(Id(*bert))->Level, 7);
    EXPECT_EQ(answer.Friends.at(Id(*bert))->LoginAt, server.world.clock.Now().ticks);
}

TEST_F(TownTest, OnlyWhoeverHasLeftTheGameLosesTheirPlaceAmongTheRequests) {
    auto ask = [&](int number) {
        return Ask(*anna, FriendRequest, server.world.PlayerOf("gone " + std::to_string(number)));
    };
    for (int number = 1; number <= 50; ++number) EXPECT_EQ(ask(number), 0) << number;
    EXPECT_EQ(ask(51), ErrorCode::ApplyForMaximumCap);
    server.world.clock.Advance(8 * Day);
    Ask(server.world.PlayerOf("gone 1"), Login);
    EXPECT_EQ(ask(51), 0);
    EXPECT_EQ(server::CountFriends(*anna, FriendState::Request), 50);
    EXPECT_EQ(Sees(server.world.PlayerOf("gone 1"), *anna), FriendState::Confirm);
    EXPECT_EQ(Sees(server.world.PlayerOf("gone 2"), *anna), FriendState::Temp);
}

TEST_F(TownTest, ManyAccountsKeepNobodyElseFromAskingOrFromBeingMet) {
    auto stranger = [&](int number) -> Player& { return server.world.PlayerOf("many " + std::to_string(number)); };
    for (int number = 1; number <= 60; ++number) {
        stranger(number).state.User->Name = "Many";
        server.world.clock.Advance(1);
        Ask(stranger(number), Login);
        EXPECT_EQ(Ask(stranger(number), FriendRequest, *anna), 0) << number;
    }
    EXPECT_EQ(Ask(*bert, FriendRequest, *anna), 0);
    EXPECT_EQ(Sees(*anna, *bert), FriendState::Confirm);
    EXPECT_EQ(server::CountFriends(*anna, FriendState::Confirm), 50);
    EXPECT_EQ(Sees(*anna, stranger(1)), FriendState::Temp);
    EXPECT_EQ(Ask(stranger(1), FriendRequest, *anna), ErrorCode::RepeatApplication);
    Ask(*anna, FriendReject, stranger(60));
    EXPECT_EQ(Ask(stranger(1), FriendRequest, *anna), 0); // now there is room for both
    EXPECT_EQ(Sees(*anna, stranger(1)), FriendState::Confirm);
    EXPECT_EQ(Ask(stranger(1), FriendRequest, *anna), ErrorCode::RepeatApplication);

    Player& newcomer = server.world.PlayerOf("newcomer");
    bert->state.User->Name = "Bert";
    int met = 0;
    for (int time = 0; time < 100; ++time) {
        Ask(newcomer, FriendRecommend);
        met += answer.Friends.contains(Id(*bert));
    }
    EXPECT_GT(met, 0);
}

TEST_F(TownTest, AClientThatWasAwayHearsOfADeletionWhenItLogsInAgain) {
    auto befriend = [&] { Ask(*anna, FriendRequest, *bert), Ask(*bert, FriendAgree, *anna); };
    befriend();
    EXPECT_EQ(Ask(*anna, FriendDelete, *bert), ErrorCode::OK);
    for (int number = 1; number <= 150; ++number) // a hundred of them make way
        Ask(server.world.PlayerOf("many " + std::to_string(number)), FriendRequest, *bert);
    Ask(*bert, Login);
    ASSERT_TRUE(answer.Friends.contains(Id(*anna)));
    EXPECT_EQ(answer.Friends.at(Id(*anna))->Status, ObjectStatus::Deleted);
    EXPECT_EQ(Sees(*bert, *anna), FriendState::Temp);
    befriend();
    Ask(*bert, Login);
    EXPECT_NE(answer.Friends.at(Id(*anna))->Status, ObjectStatus::Deleted);
}

TEST_F(TownTest, TheTownsfolkHaveNamesOfTheirOwnAndWholeTeams) {
    const auto folk = server::MadeUpIds(server.world);
    EXPECT_EQ(folk.size(), 49u);
    for (int64_t id : folk) {
        const auto one = server::Anybody(server.world, id);
        EXPECT_EQ(one->state.Heros.size(), 4u) << id;
        EXPECT_EQ(Ask(*bert, SetNickName, {.S_0 = engine::BareLetters(*one->state.User->Name)}),
                  ErrorCode::NickNameExists);
    }
    EXPECT_EQ(anna->state.Friends.at(folk[0])->State, FriendState::Friend);
    EXPECT_EQ(anna->state.Friends.at(folk[1])->State, FriendState::Confirm);
    Ask(*anna, FriendDelete, {.Int64_0 = folk[0]});
    Ask(Login);
    EXPECT_FALSE(anna->state.Friends.contains(folk[0]));
}

TEST_F(TownTest, EachPlayerReadsTheNamesOfTheTownsfolkInTheirOwnLanguage) {
    const int64_t friendly = server::MadeUpIds(server.world)[0];
    for (const char* language : {"jp", "kr"}) {
        server::GrantToken(server.world, *anna, {.language = language});
        const auto nameOf = [&](int64_t id) {
            return server::WordIn(server.world, language, server::MadeUpNameWord(server.world, id));
        };
        Ask(Login);
        EXPECT_EQ(answer.Friends.at(friendly)->Name, nameOf(friendly));
        Ask(FriendRecommend);
        for (auto& [id, card] : answer.Friends)
            if (server::IsMadeUp(id)) EXPECT_EQ(card->Name, nameOf(id));
        Ask(SpaceBaseGet); // the second time, the calls of the first are still there
        for (auto& [place, call] : answer.FC->Carnivals)
            if (server::IsMadeUp(call->FriendId)) EXPECT_EQ(call->FriendName, nameOf(call->FriendId));
        EXPECT_EQ(Ask(*bert, SetNickName, {.S_0 = nameOf(friendly)}), ErrorCode::NickNameExists);
    }
}

TEST_F(TownTest, ACodeGoesByItsRepeatsItsGroupAndItsEditions) {
    int id = 71000900;
    const auto add = [&](const char* code, int repeat, int group, const char* channel) {
        auto row = std::make_shared<GiftcodeData>();
        row->id = ++id, row->distinguish = code, row->itemId = "43000001*1";
        row->repeat = repeat, row->group = group, row->channel = channel;
        return Ptr<GiftcodeData>(row);
    };
    server.world.tables.AddList<GiftcodeData>({add("TWICE", 1, 5, "7"), add("SISTER", 0, 5, "7"), add("A", 0, 0, "7"),
                                               add("B", 0, 0, "7"), add("NOWHERE", 0, 0, "0")});
    const std::pair<const char*, int> tries[] = {{"TWICE", ErrorCode::OK},
                                                 {"SISTER", ErrorCode::UsedTheSameType},
                                                 {"TWICE", ErrorCode::OK},
                                                 {"TWICE", ErrorCode::ActivationCodeUsed},
                                                 {"A", ErrorCode::OK},
                                                 {"B", ErrorCode::OK},
                                                 {"NOWHERE", ErrorCode::DoesNotMatch}};
    for (auto [code, outcome] : tries) EXPECT_EQ(Ask(*anna, GetGiftByCode, {.S_0 = code}), outcome) << code;
}

TEST_F(TownTest, ALetterToAllGoesByTheAgeOfThePlayerAndLapses) {
    auto row = std::make_shared<GlobalrewardData>();
    row->id = 72000900, row->reward = "43000001*77", row->versionOpen = "7";
    row->accountStart = "2030-05-05 00:00:00";
    server.world.tables.AddList<GlobalrewardData>({Ptr<GlobalrewardData>(row)});
    const auto has = [&](Player& player) {
        Ask(player, GetMails);
        return std::ranges::any_of(answer.Mails, [](auto& letter) { return letter.second->Count == 77; });
    };
    server.world.clock.Advance(Day);
    Player& newcomer = server.world.PlayerOf("cleo");
    EXPECT_FALSE(has(*anna));
    EXPECT_TRUE(has(newcomer));
    int days = 0;
    for (; days < 99 && has(newcomer); ++days) server.world.clock.Advance(Day);
    EXPECT_EQ(days, 32); // overdue on the 31st day, and gone the day after
    EXPECT_EQ(answer.DictI32.at(VaryType::Mails), 0);
}

// A client that was away only for the night still has its letters, and may have missed the push that removed one.
TEST_F(TownTest, ALoginTellsWhichLettersHaveLapsed) {
    for (auto lapsesWith : {Login, Ping}) {
        OpInfo news;
        server::SendMail(server.world, *anna, 73000001, {{server::GoldId, 77}}, news);
        const std::string letter = news.Mails.begin()->first;
        while (anna->state.Mails.contains(letter)) server.world.clock.Advance(Day), Ask(lapsesWith);
        Ask(Login);
        ASSERT_TRUE(answer.Mails.contains(letter));
        EXPECT_EQ(answer.Mails[letter]->Status, ObjectStatus::Deleted);
    }
}

TEST_F(TownTest, WhatIsGivenWhileTheTablesLackItComesWithThem) {
    constexpr int item = 43310001, outfit = 49000103;
    auto& things = server.world.tables.DataCache;
    const auto all = things;
    things.erase(item), things.erase(outfit);
    const auto before = server::Owned(*anna, item);
    server::SendMail(server.world, *anna, 73000001, {{item, 2}, {outfit, 1}}, answer);
    EXPECT_EQ(Ask(*anna, MailGetReward, {.S_0 = ""}), ErrorCode::OK);
    Ask(Login);
    EXPECT_EQ(server::Owned(*anna, item), before);
    things = all;
    for (int login = 0; login < 2; ++login) Ask(Login);
    EXPECT_EQ(server::Owned(*anna, item), before + 2);
    EXPECT_TRUE(anna->state.Fashions.contains(outfit));
}

TEST_F(TownTest, TheSecondFreeExplorationComesEveryOtherWeek) {
    for (int entries : {2, 1, 2}) {
        Ask(ExploreFloorGet);
        EXPECT_EQ(answer.ExploreFloor->Times, entries);
        server.world.clock.Advance(7 * Day);
    }
}

TEST_F(TownTest, ANewPlayersCallIsNoOlderThanThePlayer) {
    Ask(*anna, FriendRequest, *bert), Ask(*bert, FriendAgree, *anna);
    Ask(SpaceBaseGet);
    const auto& calls = answer.FC->AllyList;
    const auto call = std::ranges::find(calls, Id(*bert), [](auto& one) { return one->FriendId; });
    ASSERT_NE(call, calls.end());
    EXPECT_EQ((*call)->Time, server.world.clock.Now());
}

TEST_F(TownTest, TheHintOfACallForHelpGoesByStrengthAndNotByLevel) {
    Ask(SpaceBaseGet);
    const auto calls = answer.FC->Carnivals;
    const auto rates = [&] { // of all five missions together
        int sum = 0;
        for (auto& [place, call] : calls) sum += Hint(call->SectionId, 15);
        return sum;
    };
    const int before = rates();
    for (auto& [id, weapon] : anna->state.Weapons) weapon->Level = 30;
    EXPECT_GT(rates(), before);
}

// The figures are those of auto play.
TEST_F(TownTest, TheHintWarnsOfABossAndNotOfPractice) {
    enum { Blackboard = 21000150, EssayNight = 21301020 };
    EXPECT_LT(Hint(Blackboard, 3), 30); // 5 of 100 win
    EXPECT_GT(Hint(Blackboard, 9), 80); // 95 of 100
    for (auto& [id, hero] : bert->state.Heros) hero->Level = 4;
    EXPECT_GT(Hint(EssayNight, 4), 80); // 95 of 100, though its foes have level 15
}

TEST_F(TownTest, TheStrongestTownsfolkWearMarks) {
    const auto strongest = server::Anybody(server.world, server::MadeUpIds(server.world).back());
    for (auto& [id, hero] : strongest->state.Heros) EXPECT_NE(hero->Hole1StigmataId, 0);
}

} // namespace

// As after a flat battery, until the computer has fetched the time.
TEST_F(TownTest, AVisitWithTheClockBehindCostsNeitherQuestsNorEvents) {
    Ask(Login);
    server.world.clock.Advance(30 * Day);
    Ask(Login);
    for (int wins = 0; wins < 3; ++wins) Fight(21000020);
    const auto progress = [this] {
        Ask(Login);
        std::vector<int64_t> all;
        for (auto& [id, quest] : answer.Quests) all.push_back(quest->Process);
        for (auto& [id, activity] : answer.Activities)
            all.insert(all.end(), {activity->OpenTime.ticks, activity->I640});
        return all;
    };
    const auto before = progress();
    for (int behind : {365, 9, 1}) {
        server.world.clock.Advance(-behind * Day);
        Ask(Login);
        server.world.clock.Advance(behind * Day);
        EXPECT_EQ(progress(), before) << behind;
    }
    EXPECT_EQ(Ask(QuestGetReward, DailyWins), ErrorCode::OK);
    server.world.clock.Advance(Day);
    Ask(Login);
    EXPECT_EQ(answer.Quests.at(DailyWins)->Process, 0);
}

TEST_F(TownTest, AClockThatWasAheadHoldsNothingBackAndPaysNothingTwice) {
    auto busy = [this] {
        for (int wins = 0; wins < 3; ++wins) Fight(21000020);
        return std::vector{Ask(QuestGetReward, DailyWins), Ask(SignInHolidays, FirstEvening), Ask(CreateBatle4Exam)};
    };
    for (int i = 0; i < 4; ++i) Ask(CreateBatle4Exam);
    server.world.clock.Advance(365 * Day);
    Player& carla = server.world.PlayerOf("carla");
    Ask(carla, Login);
    Ask(Login);
    EXPECT_EQ(busy(), (std::vector<int>{0, 0, 0}));
    while (Ask(CreateBatle4Exam) == ErrorCode::OK) {}

    server.world.clock.Advance(-365 * Day);
    Ask(carla, Login);
    for (auto& [id, chapter] : answer.Chapters)
        EXPECT_LE(chapter->OpeningTime, server.world.clock.Now().AddSeconds(7 * Day)) << id;
    Ask(Login);
    EXPECT_LT(answer.Activities.at(Week)->OpenTime, server.world.clock.Now());
    EXPECT_EQ(busy(), (std::vector<int>{ErrorCode::RewardIsReceived, ErrorCode::RewardIsReceived,
                                        ErrorCode::AdmissionIsInsufficient}));
    EXPECT_EQ(Ask(SignInHolidays, FirstEvening + 1), ErrorCode::NotReached);
    server.world.clock.Advance(Day);
    Ask(Login);
    EXPECT_EQ(Ask(SignInHolidays, FirstEvening + 1), ErrorCode::OK);
    EXPECT_EQ(busy(), (std::vector<int>{0, ErrorCode::RewardIsReceived, 0}));
}
