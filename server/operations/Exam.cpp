// The ranked exam and the duel. All who wear the same belt form a ranking, which is settled and starts anew each day.
#include "server/Exam.h"

#include "game/config/rows/MissionRows.h"
#include "game/config/rows/ModeRows.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "server/Doings.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Mail.h"
#include "server/Strength.h"
#include "server/Townsfolk.h"

#include <cmath>

namespace server {
using namespace Tolvan::W5::Common;

static constexpr int RewardLetter = 73000081;
static constexpr int Attempts = 5, ForAWin = 30, ForADefeat = 5, ForEachInARow = 3, LongestRow = 5;
static constexpr double WantedStrength = 0.95; // a rival's, relative to the player's own: more exams are won than lost
static constexpr size_t Choice = 5;            // of the rivals nearest to that; one of them is drawn
static constexpr size_t MostCompared = 500;    // drawn by lot on a large server, since strength takes time to work out
static constexpr int MostListed = 100;         // of the best, and of a player's neighbours on either side
static constexpr int DaysAway = 30;            // after which a player takes no part until they look at the exam again

struct ExamRecord {
    bool enrolled = false; // since the first look at the exam
    bool sitting = false;  // an attempt is taken, and its battle not yet settled
    int score = 0, streak = 0;
    engine::DateTime scoredAt; // unset until the day brings points
    int bestBelt = 0, bestRank = 0;
    int beltBefore = 0; // the belt before the results that the player hasn't seen yet; 0 if there are none
    using Wire = MEMBERS(ExamRecord, enrolled, sitting, score, streak, scoredAt, bestBelt, bestRank, beltBefore);
};

struct ExamDay : Calendar { // its `day` is that of the scores
    // How the last day ended. It is recorded at once, and then settled for a few players at a time.
    OrderedMap<int64_t, int> ranks; // of players who aren't settled yet
    OrderedMap<int, int> wearers;   // how many there are of each belt
    using Wire = MEMBERS(ExamDay, day, dayBefore, ranks, wearers);
};

struct Entrant {
    int64_t id = 0;
    int belt = 0, score = 0;
    engine::DateTime scoredAt;
};
static constexpr engine::DateTime AfterAllOthers{std::numeric_limits<int64_t>::max()}; // with equal points

static const ExamDay& Day(const World& world) {
    static const ExamDay none;
    auto* day = world.store.Look<ExamDay>();
    return day ? *day : none;
}

static const ExaminationData* BeltRow(const World& world, int belt) {
    return FirstRow<ExaminationData>(world.tables, [=](auto& row) { return row.group == belt; });
}

// The next belt of a player who isn't settled yet.
static int NextBelt(const World& world, int belt, int rank) {
    auto* row = BeltRow(world, belt);
    if (!row) return belt;
    const int players = Day(world).wearers.at(belt);
    const bool rises = rank <= int(std::ceil(row->promotionPro * float(players)));
    const bool falls = rank > players - int(std::floor(row->downgradePro * float(players)));
    const int next = belt + (rises ? 1 : falls ? -1 : 0);
    return BeltRow(world, next) ? next : belt;
}

// ---- the rankings

// A made-up player's score depends on the day and their belt.
static Entrant MadeUpEntrant(const World& world, int64_t id, const ExamDay& day) {
    const int belt = MadeUpBelt(world, id), score = ForADefeat + int((id * 37 + day.day * 11) % (25 * belt));
    return {id, belt, score, AfterAllOthers};
}

static Entrant EntrantOf(const World& world, const Player& player, const ExamDay& day) {
    auto& user = *player.state.User;
    if (IsMadeUp(user.Id)) return MadeUpEntrant(world, user.Id, day);
    if (auto* rank = Find(day.ranks, user.Id)) return {user.Id, NextBelt(world, user.Belt, *rank)};
    auto& record = player.Kept<ExamRecord>();
    return {user.Id, user.Belt, record.score, record.enrolled ? record.scoredAt : AfterAllOthers};
}

// Of equals, whoever had the points first is ahead.
static bool IsAhead(const Entrant& one, const Entrant& other) {
    return std::tuple(other.belt, other.score, one.scoredAt, one.id) <
           std::tuple(one.belt, one.score, other.scoredAt, other.id);
}

// Who takes part, in one belt or, for 0, in all.
static std::vector<Entrant> Entrants(const World& world, int belt = 0) {
    const ExamDay& day = Day(world);
    std::vector<Entrant> all;
    for (auto& [key, player] : world.Players())
        if (player->Kept<ExamRecord>().enrolled) all.push_back(EntrantOf(world, *player, day));
    // `Anybody` would build these few with all their heroes, which takes longer than thousands of real players do.
    for (int64_t id : MadeUpIds(world)) all.push_back(MadeUpEntrant(world, id, day));
    if (belt) std::erase_if(all, [=](auto& one) { return one.belt != belt; });
    return all;
}

static ProtoRank RankOf(const World& world, const Entrant& one, int place) {
    const auto player = Anybody(world, one.id);
    auto& user = *player->state.User;
    ProtoRank rank{.PlayerId = user.Id, .Name = user.Name, .Level = user.Level, .Belt = one.belt, .Score = one.score};
    rank.Rank = place;
    rank.HeadIcon = user.HeadIcon;
    rank.NameId = MadeUpNameWord(world, user.Id);
    if (IsMadeUp(user.Id)) {
        rank.WinningStreak = rank.Score / (2 * ForAWin);
    } else {
        auto& record = player->Kept<ExamRecord>();
        rank.WinningStreak = record.streak;
        rank.MaxBelt = record.bestBelt;
        rank.MaxRank = record.bestRank;
    }
    return rank;
}

// A player's rank among those with the same belt. Players who take no part come after all others.
static ProtoRank Standing(const World& world, const Player& player) {
    const Entrant one = EntrantOf(world, player, Day(world));
    const auto others = Entrants(world, one.belt);
    const auto ahead = std::ranges::count_if(others, [&](auto& other) { return IsAhead(other, one); });
    ProtoRank own = RankOf(world, one, int(ahead) + 1);
    if (own.Belt > own.MaxBelt || (own.Belt == own.MaxBelt && own.Rank < own.MaxRank)) {
        own.MaxBelt = own.Belt;
        own.MaxRank = own.Rank;
    }
    return own;
}

// Enrols the player, and notes the best that they have reached.
static ProtoRank TakePart(World& world, Player& player) {
    if (!world.store.Look<ExamDay>()) world.store.Change<ExamDay>().day = world.clock.Today();
    auto& record = player.Kept<ExamRecord>();
    record.enrolled = true;
    ProtoRank own = Standing(world, player);
    record.bestBelt = own.MaxBelt;
    record.bestRank = own.MaxRank;
    own.ExamTimes = player.state.DictI32[VaryType::ExamTimes];
    return own;
}

static int TellRanks(const World& world, std::vector<Entrant> ranking, OpInfo& answer, auto isTold) {
    std::ranges::sort(ranking, IsAhead);
    for (int place = 0; auto& one : ranking)
        if (isTold(++place)) answer.Ranks[one.id] = engine::New(RankOf(world, one, place));
    return ErrorCode::OK;
}

// ---- the end of a day

static Amounts RewardFor(const World& world, int belt, int rank) {
    const ExaminationrewardData* band = nullptr;
    if (const auto rows = world.tables.TryGetAll<ExaminationrewardData>())
        for (auto& [id, row] : *rows)
            if (row->group == belt && row->rewardRange <= rank && (!band || row->rewardRange > band->rewardRange))
                band = row.get();
    return band ? Amounts::Of(band->reward) : Amounts();
}

// Gives a player their new belt, attempts and reward, once.
static void Settle(GameServer& server, int64_t id) {
    World& world = server.world;
    auto* found = Find(Day(world).ranks, id);
    if (!found) return;
    const int rank = *found;
    world.store.Change<ExamDay>().ranks.erase(id);
    Player* player = world.Change(id);
    if (!player) return; // gone
    int& belt = player->state.User->Belt;
    auto& record = player->Kept<ExamRecord>();
    if (!record.beltBefore) record.beltBefore = belt;
    // Compares the later of two visits with the day before this one: the clock may be wrong today, and may have been at
    // the player's last visit.
    const auto& visits = player->Kept<QuestCalendar>();
    record.enrolled = std::max(visits.day, visits.dayBefore) > Day(world).dayBefore - DaysAway;
    record.score = 0;
    record.scoredAt = {};
    player->state.DictI32[VaryType::ExamTimes] = Attempts;
    OpInfo news;
    SendMail(world, *player, RewardLetter, RewardFor(world, belt, rank), news);
    belt = NextBelt(world, belt, rank);
    Deal{server, *player, news}.TellUser();
    server.Push(*player, std::move(news));
}

void SettleExams(GameServer& server, size_t most) {
    for (auto& ranks = Day(server.world).ranks; !ranks.empty() && most > 0; --most)
        Settle(server, ranks.begin()->first);
}

void TurnExamDay(GameServer& server, const Player& player) {
    World& world = server.world;
    const int today = world.clock.Today();
    if (auto* round = world.store.Look<ExamDay>(); round && round->day != today) {
        SettleExams(server, round->ranks.size()); // the server was stopped before all were settled
        auto ranking = Entrants(world);           // as it was, since the townsfolk's scores depend on the day
        std::ranges::sort(ranking, IsAhead);
        auto& ended = world.store.Change<ExamDay>();
        ended.wearers.clear();
        if (ended.Turn(world.clock) < today)
            for (auto& one : ranking) {
                const int rank = ++ended.wearers[one.belt];
                if (!IsMadeUp(one.id)) ended.ranks[one.id] = rank;
            }
    }
    Settle(server, player.state.User->Id);
}

// ---- rivals

static Ptr<ProtoRival> RivalOf(const World& world, const Player& player) {
    auto& user = *player.state.User;
    auto rival = engine::New<ProtoRival>({.Id = user.Id,
                                          .Level = user.Level,
                                          .HeadIcon = user.HeadIcon,
                                          .Name = user.Name,
                                          .HeroLocs = TeamFor(world, player, chapter_ids::Exam),
                                          .NameId = MadeUpNameWord(world, user.Id)});
    for (int id : rival->HeroLocs) {
        if (!id) continue;
        const auto hero = player.state.Heros.at(id);
        rival->Heros[id] = hero;
        const int held = WeaponOf(world.tables, *hero);
        if (auto* weapon = Find(player.state.Weapons, held)) rival->Weapons[held] = *weapon;
        for (auto& worn : {hero->Armor, hero->Belt, hero->Emblem})
            if (auto* piece = Find(player.state.Equiments, worn.value_or(""))) rival->Equips[*worn] = *piece;
    }
    return rival;
}

static const MissionData* MissionOf(const World& world, int settlement) {
    return FirstRow<MissionData>(world.tables, [=](auto& mission) { return mission.settlementType == settlement; });
}

static int Face(const World& world, Player& player, const Player& rival, const MissionData& mission, OpInfo& answer) {
    answer.Rival = RivalOf(world, rival);
    answer.Int32_1 = player.fighting = mission.id;
    return ErrorCode::OK;
}

// ---- the operations

OPERATION(GetExam) {
    if (request.Int64_0 != player.state.User->Id) {
        const auto other = Anybody(server.world, request.Int64_0);
        if (!other) return ErrorCode::NoPlayer;
        answer.Exam = engine::New(Standing(server.world, *other));
        answer.Rival = RivalOf(server.world, *other);
        return ErrorCode::OK;
    }
    answer.Exam = engine::New(TakePart(server.world, player));
    if (const int before = std::exchange(player.Kept<ExamRecord>().beltBefore, 0)) {
        const int belt = answer.Exam->Belt;
        answer.Int32_0 = belt > before   ? BeltChangeType::Upgrade
                         : belt < before ? BeltChangeType::Downgrade
                                         : BeltChangeType::Unchanged;
    }
    return ErrorCode::OK;
}

// Of a large belt it sends the best, the player's neighbours, and the last, whose rank says how many wear it.
OPERATION(GetExamMyGroupRank) {
    const ProtoRank own = TakePart(server.world, player);
    auto all = Entrants(server.world, own.Belt);
    const int last = int(all.size());
    return TellRanks(server.world, std::move(all), answer, [&](int rank) {
        return rank <= MostListed || std::abs(rank - own.Rank) <= MostListed || rank == last;
    });
}

OPERATION(GetExamTotalRank) {
    return TellRanks(server.world, Entrants(server.world), answer, [](int rank) { return rank <= MostListed; });
}

OPERATION(GetExamFriendRank) {
    const ExamDay& day = Day(server.world);
    std::vector<Entrant> known{EntrantOf(server.world, player, day)};
    for (auto& [id, card] : player.state.Friends)
        if (const auto other = card->State == FriendState::Friend ? Anybody(server.world, id) : nullptr)
            known.push_back(EntrantOf(server.world, *other, day));
    return TellRanks(server.world, std::move(known), answer, [](int) { return true; });
}

OPERATION(CreateBatle4Exam) {
    World& world = server.world;
    if (player.state.DictI32[VaryType::ExamTimes] < 1) return ErrorCode::AdmissionIsInsufficient;
    auto* mission = MissionOf(world, MissionData::Exam);
    if (!mission) return ErrorCode::SectionNotExists;
    const auto strength = [&](const Player& one) {
        return StrengthOf(world, one, TeamFor(world, one, chapter_ids::Exam));
    };
    const double wanted = WantedStrength * strength(player);
    auto others = Entrants(world);
    std::erase_if(others, [&](auto& other) { return other.id == player.state.User->Id; });
    for (; others.size() > MostCompared; others.pop_back())
        std::swap(others[size_t(world.random.Int(0, int(others.size())))], others.back());
    std::vector<std::pair<double, Ptr<const Player>>> rivals; // by their distance from the wanted strength
    for (auto& one : others) {
        const auto other = Anybody(world, one.id);
        rivals.emplace_back(std::abs(std::log(strength(*other) / wanted)), other);
    }
    if (rivals.empty()) return ErrorCode::NoPlayer;
    std::ranges::stable_sort(rivals, {}, &std::pair<double, Ptr<const Player>>::first);

    TakePart(world, player);
    auto& record = player.Kept<ExamRecord>();
    if (std::exchange(record.sitting, true)) record.streak = 0; // the player walked out of the last one
    answer.DictI32[VaryType::ExamTimes] = --player.state.DictI32[VaryType::ExamTimes];
    return Face(world, player, *rivals[size_t(world.random.Int(0, int(std::min(rivals.size(), Choice))))].second,
                *mission, answer);
}

OPERATION(CreateBattle4Friend) {
    auto* card = Find(player.state.Friends, request.Int64_0);
    const auto other = card && (*card)->State == FriendState::Friend ? Anybody(server.world, request.Int64_0) : nullptr;
    if (!other) return ErrorCode::NoPlayer;
    auto* mission = MissionOf(server.world, MissionData::Duel);
    return mission ? Face(server.world, player, *other, *mission, answer) : ErrorCode::SectionNotExists;
}

bool SettleVersus(GameServer& server, Player& player, const MissionData& mission, const OpInfo& request,
                  OpInfo& answer) {
    if (mission.settlementType != MissionData::Exam && mission.settlementType != MissionData::Duel) return false;
    const bool won = request.BattleReslut && request.BattleReslut->State;
    answer.BattleReslut->State = won;
    if (mission.settlementType == MissionData::Duel) return true;

    auto& record = player.Kept<ExamRecord>();
    int points = 0;
    if (std::exchange(record.sitting, false)) {
        record.streak = won ? record.streak + 1 : 0;
        points = won ? ForAWin + ForEachInARow * (std::min(record.streak, LongestRow) - 1) : ForADefeat;
        record.score += points;
        record.scoredAt = server.world.clock.Now();
    }
    answer.DictI32[VaryType::PvCScore] = points;
    answer.DictI32[VaryType::ExamTimes] = TakePart(server.world, player).ExamTimes;
    answer.DictI32[VaryType::WinningStreak] = record.streak;
    return true;
}

} // namespace server
