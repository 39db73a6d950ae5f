// The rules of the ranked exam and the duel, with the sample content.
#include "engine/io/Files.h"
#include "game/config/rows/ActorRows.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "server/Doings.h"
#include "server/Exam.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Mail.h"
#include "server/SeasonedPlayer.h"

#include <gtest/gtest.h>

using namespace Tolvan::W5::Common;
using enum OperationCode;

namespace {

constexpr double Day = 24 * 60 * 60;

struct ExamRulesTest : testing::Test {
    server::GameServer server;
    server::Player* anna;
    OpInfo answer;

    ExamRulesTest() {
        server.world.LoadTables(SOURCE_DIR "/content");
        server.world.clock.Set(engine::DateTime::Of(2030, 5, 4, 19));
        server::Season(server, *(anna = &server.world.PlayerOf("anna")));
        Ask(Login);
    }
    int Ask(OperationCode code, OpInfo request = {}) {
        request.OpCode = code, answer = {};
        server::Doings doings(server, *anna, request);
        return server::FindOperation(code)(server, *anna, request, answer);
    }
    void Close(bool won) { Ask(CloseBattle, {.BattleReslut = engine::New<ProtoBattleResult>({.State = won})}); }
    ProtoRank Own() { return Ask(GetExam, {.Int64_0 = anna->state.User->Id}), *answer.Exam; }
};

TEST_F(ExamRulesTest, FiveAttemptsScoreAndTheNextDayPaysAndBringsNewOnes) {
    const struct {
        bool won;
        int points, streak;
    } battles[] = {{true, 30, 1}, {true, 33, 2}, {false, 5, 0}, {true, 30, 1}, {false, 5, 0}};
    for (int left = 5; auto [won, points, streak] : battles) {
        ASSERT_EQ(Ask(CreateBatle4Exam), ErrorCode::OK);
        EXPECT_EQ(answer.Rival->Heros.size(), 4u);
        Close(won);
        EXPECT_EQ(answer.DictI32.at(VaryType::PvCScore), points);
        EXPECT_EQ(answer.DictI32.at(VaryType::WinningStreak), streak);
        EXPECT_EQ(answer.DictI32.at(VaryType::ExamTimes), --left);
    }
    EXPECT_EQ(Ask(CreateBatle4Exam), ErrorCode::AdmissionIsInsufficient);
    Close(true);
    EXPECT_EQ(Own().Score, 103);

    const size_t letters = anna->state.Mails.size();
    server.world.clock.Advance(Day);
    EXPECT_EQ(Own().ExamTimes, 5);
    EXPECT_EQ(answer.Int32_0, BeltChangeType::Upgrade);
    EXPECT_EQ(Own().Score, 0);
    EXPECT_EQ(answer.Int32_0, BeltChangeType::None);
    EXPECT_EQ(anna->state.Mails.size(), letters + 2);
}

TEST_F(ExamRulesTest, EachDayIsSettledOnceWhateverTheClockSays) {
    const struct {
        const char* clock;
        std::vector<int> visits; // by the clock's day, after one on day 0
        int settled;
    } cases[] = {
        {"right", {0, 1, 1, 2}, 2},
        {"off for days", {9}, 1},
        {"behind by a day", {-1, 0}, 0},
        {"behind by a month", {-30, 0, -30, 0, 1}, 1},
        {"behind by years", {-3650, 0, 1}, 1},
        {"behind until the next day", {-365, 1}, 1},
        {"ahead and back", {365, 0, 1}, 2}, // what was won there stays
    };
    constexpr int first = 7;
    Own();
    engine::DateTime start = server.world.clock.Now();
    for (auto& [clock, visits, settled] : cases) {
        server.world.clock.Set(start = start.AddSeconds(9999 * Day));
        for (const char* name : {"bert", "anna"}) anna = &server.world.PlayerOf(name), Ask(Login), Own();
        anna->state.User->Belt = first;
        for (int day : visits) server.world.clock.Set(start.AddSeconds(day * Day)), Ask(Login), Own();
        EXPECT_EQ(first - Own().Belt, settled) << clock; // whoever takes no exam falls
    }
}

TEST_F(ExamRulesTest, ADayBringsEverybodyTheirsOnceWheneverTheServerIsKilled) {
    const std::string file = SCRATCH_DIR "/exam_day.db";
    engine::CreateFolder(SCRATCH_DIR);
    for (const char* end : {"", "-wal"}) engine::DeleteFile(file + end);
    const auto startAnew = [&] { // whatever the last one hasn't saved is gone
        ASSERT_EQ(server.Open({.port = 0, .content = SOURCE_DIR "/content", .state = file}), "");
        anna = &server.world.PlayerOf("7");
    };
    uint32_t now = 0;
    const auto step = [&](int times) {
        while (times-- > 0) server.Step(now += 5);
    };
    startAnew();
    std::vector<int64_t> ids;
    for (int i = 0; i < 30; ++i) {
        anna = &server.world.PlayerOf(std::to_string(i));
        ids.push_back(anna->state.User->Id);
        Ask(Login), Own();
        for (int exams = i % 4; exams > 0; --exams) Ask(CreateBatle4Exam), Close(true);
    }
    step(1);
    const auto places = [&] { // as players see them
        std::vector<std::array<int, 3>> all;
        for (int64_t id : ids)
            Ask(GetExam, {.Int64_0 = id}), all.push_back({answer.Exam->Belt, answer.Exam->Rank, answer.Exam->Score});
        return all;
    };
    for (size_t day = 1; day <= 3; ++day) {
        server.world.clock.Advance(Day);
        anna = &server.world.PlayerOf("7");
        Ask(Ping);
        const auto atOnce = places();
        step(1);
        server::SettleExams(server, 5);
        startAnew();
        if (day == 2) continue; // it stays off until the next day
        EXPECT_EQ(places(), atOnce);
        step(10);
        startAnew();
        step(10);
        EXPECT_EQ(places(), atOnce);
        for (auto& [key, player] : server.world.Players())
            EXPECT_EQ(player->state.Mails.size(), 1 + day * 2) << key; // and the one that greets them
    }
}

TEST_F(ExamRulesTest, OfEqualsWhoeverHadThePointsFirstIsAhead) {
    const auto rankOf = [&](const char* name) { return anna = &server.world.PlayerOf(name), Own().Rank; };
    for (const char* name : {"anna", "bert", "carl", "dora"}) rankOf(name);
    engine::ParseJson(R"({"ExamRecord": {"enrolled": true, "score": 30}})", // as earlier versions kept it
                      [&](auto& saved) { ReadJson(saved, server.world.PlayerOf("dora").parts); });
    for (const char* name : {"carl", "anna", "bert"}) {
        anna = &server.world.PlayerOf(name);
        Ask(CreateBatle4Exam), Close(true);
        server.world.clock.Advance(1);
    }
    const int first = rankOf("dora");
    for (int after = 0; const char* name : {"carl", "anna", "bert"}) EXPECT_EQ(rankOf(name), first + ++after) << name;
}

TEST_F(ExamRulesTest, TheDaysOfOthersTakeNoLetterFromWhoIsAway) {
    const auto othersPlay = [&](int days) {
        server::Player* away = std::exchange(anna, &server.world.PlayerOf("bert"));
        for (int day = 0; day < days; ++day) server.world.clock.Advance(Day), Ask(Login);
        anna = away;
    };
    auto& letters = anna->state.Mails;
    Own();
    othersPlay(1);
    const std::string first = letters.begin()->first;
    for (bool waits : {true, false}) { // on the first day back, and on the next
        othersPlay(waits ? 40 : 1);
        Ask(Login);
        EXPECT_EQ(letters.contains(first), waits);
    }
    const auto write = [&] { server::SendMail(server.world, *anna, 0, {{server::GoldId, 1}}, answer); };
    for (int sent = 0; sent < 250; ++sent) write();
    EXPECT_GT(letters.size(), 250u);                                                 // all have their 30 days
    for (int sent = 0; sent < 250; ++sent) server.world.clock.Advance(Day), write(); // to one who never comes back
    EXPECT_LT(letters.size(), 250u);
}

TEST_F(ExamRulesTest, WhoeverHasLeftTheGameTakesPartNoLonger) {
    server::Player& gone = *anna;
    Own();
    const auto lastLetter = [&] {
        int last = 0;
        for (auto& [id, letter] : gone.state.Mails) last = std::stoi(id);
        return last;
    };
    const auto othersPlay = [&](int days) { // returns how many letters those days have brought
        const int before = lastLetter();
        anna = &server.world.PlayerOf("bert");
        for (int day = 0; day < days; ++day) server.world.clock.Advance(Day), Ask(Login), server::SettleExams(server);
        anna = &gone;
        return lastLetter() - before;
    };
    EXPECT_GE(othersPlay(30), 30);
    othersPlay(1);
    EXPECT_EQ(othersPlay(300), 0);
    Ask(Login), Own();
    EXPECT_GT(othersPlay(1), 0);
    for (int leap : {365, -365}) { // the clock is wrong for a moment
        server.world.clock.Advance(leap * Day);
        anna = &server.world.PlayerOf("bert"), Ask(Login), server::SettleExams(server);
    }
    EXPECT_GT(othersPlay(1), 0);
    anna = &gone; // comes while the clock is behind, and then not for three days
    server.world.clock.Advance(-365 * Day), Ask(Login), server.world.clock.Advance(365 * Day);
    othersPlay(2);
    EXPECT_GT(othersPlay(1), 0);
}

TEST_F(ExamRulesTest, WhoIsBetterDressedMeetsStrongerRivals) {
    const auto usualLevel = [&] {
        int sum = 0;
        for (int exam = 0; exam < 50; ++exam) {
            anna->state.DictI32[VaryType::ExamTimes] = 1;
            EXPECT_EQ(Ask(CreateBatle4Exam), ErrorCode::OK);
            sum += answer.Rival->Level;
        }
        return sum / 50.0;
    };
    const double bare = usualLevel();
    for (int place = 0; auto& [id, hero] : anna->state.Heros) {
        if (++place > 4) break; // the team
        for (int piece : {41000004, 41000005, 41000006})
            ASSERT_EQ(Ask(Equip, {.S_0 = server::AddPiece(*anna, piece), .Int32_0 = id}), ErrorCode::OK);
    }
    EXPECT_GT(usualLevel(), bare + 1);
}

TEST_F(ExamRulesTest, ARivalComesWithoutWhatAnUpdateHasTakenAway) {
    enum { Wren = 10000001, WrensFirst = 40000001, WrensSecond = 40000013, TakenAway = 10999999 };
    auto& heroes = anna->state.Heros;
    heroes.at(Wren)->Weapon = TakenAway;
    heroes[TakenAway] = engine::New<ProtoHero>({.Id = TakenAway, .Level = 1});
    for (auto& [id, team] : anna->state.Teams) team->Hero1 = TakenAway, team->Hero2 = Wren;
    const server::Player& rival = *anna;
    anna = &server.world.PlayerOf("bert");
    Ask(GetExam, {.Int64_0 = rival.state.User->Id});
    EXPECT_EQ(answer.Rival->HeroLocs[0], 0);
    EXPECT_EQ(answer.Rival->HeroLocs[1], Wren);
    EXPECT_TRUE(answer.Rival->Weapons.contains(WrensFirst));

    server.world.tables.TryGet<ActorData>(Wren)->weaponId = std::to_string(WrensSecond) + "*1*1";
    anna = &server.world.PlayerOf("anna");
    Ask(Login);
    EXPECT_TRUE(answer.Weapons.contains(WrensSecond));
}

TEST_F(ExamRulesTest, EveryBeltHasTownsfolk) {
    for (int belt = 1; belt <= 7; ++belt) {
        anna->state.User->Belt = belt;
        Ask(GetExamMyGroupRank);
        EXPECT_EQ(answer.Ranks.size(), 8u) << belt;
    }
    Ask(GetExamTotalRank);
    EXPECT_EQ(answer.Ranks.size(), 50u);
}

TEST_F(ExamRulesTest, OfALargeBeltTheBestTheNeighboursAndTheLastAreTold) {
    const auto ranksToldTo = [&](const char* name) {
        anna = &server.world.PlayerOf(name);
        Ask(GetExamMyGroupRank);
        std::vector<int> ranks;
        for (auto& [id, rank] : answer.Ranks) ranks.push_back(rank->Rank);
        return ranks;
    };
    const int before = Own().Rank;
    for (int place = 1; place <= 300; ++place) ranksToldTo(std::to_string(place).c_str());
    std::vector<int> expected;
    for (int rank = 1; rank <= before + 300; ++rank)
        if (rank <= 100 || rank >= before + 250 - 100) expected.push_back(rank);
    EXPECT_EQ(ranksToldTo("250"), expected);
    EXPECT_EQ(ranksToldTo("1").back(), before + 300);
}

TEST_F(ExamRulesTest, ADuelIsForFriendsAndChangesNothing) {
    EXPECT_EQ(Ask(CreateBattle4Friend, {.Int64_0 = 9002}), ErrorCode::NoPlayer); // who has only asked to be one
    ASSERT_EQ(Ask(CreateBattle4Friend, {.Int64_0 = 9001}), ErrorCode::OK);
    Close(true);
    EXPECT_TRUE(answer.BattleReslut->State);
    EXPECT_TRUE(answer.DictI32.empty());
    EXPECT_EQ(Own().Score, 0);
    EXPECT_EQ(Own().ExamTimes, 5);
}

} // namespace
