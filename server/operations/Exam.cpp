// The ranked exam and the duel. All who wear one belt form a ranking, which is settled and begins anew each day.
#include "server/Exam.h"

#include "game/config/rows/MissionRows.h"
#include "game/config/rows/ModeRows.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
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
static constexpr double WantedStrength = 0.95; // of a rival, to the player's own: more exams are won than lost
static constexpr size_t Choice = 5;            // of the rivals who are nearest to that
static constexpr size_t MostCompared = 500;    // drawn by lot on a large server: strength takes time to work out
static constexpr int MostListed = 100;         // of the best, and of a player's neighbours on either side

struct ExamRecord {
    bool enrolled = false; // since the first look at the exam
    bool sitting = false;  // an attempt is taken, and its battle not yet settled
    int score = 0, streak = 0;
    int bestBelt = 0, bestRank = 0;
    int beltBefore = 0; // before the days of which the player hasn't been told; 0 without such
    using Wire = MEMBERS(ExamRecord, enrolled, sitting, score, streak, bestBelt, bestRank, beltBefore);
};

struct ExamDay : Calendar {}; // its `day` is that of the scores

using Ranking = std::vector<ProtoRank>;

static const ExaminationData* BeltRow(const World& world, int belt) {
    return FirstRow<ExaminationData>(world.tables, [=](auto& row) { return row.group == belt; });
}

// ---- the rankings

// The townsfolk score by the day and by their belt.
static int ScoreOf(const World& world, const Player& player) {
    auto& user = *player.state.User;
    if (!IsMadeUp(user.Id)) return player.Kept<ExamRecord>().score;
    auto* round = world.store.Look<ExamDay>();
    return ForADefeat + int((user.Id * 37 + (round ? round->day : 0) * 11) % (25 * user.Belt));
}

static ProtoRank RankOf(const World& world, const Player& player) {
    auto& user = *player.state.User;
    ProtoRank rank{.PlayerId = user.Id, .Name = user.Name, .Level = user.Level, .Belt = user.Belt};
    rank.HeadIcon = user.HeadIcon;
    rank.NameId = MadeUpNameWord(world, user.Id);
    rank.Score = ScoreOf(world, player);
    if (IsMadeUp(user.Id)) {
        rank.WinningStreak = rank.Score / (2 * ForAWin);
    } else {
        auto& record = player.Kept<ExamRecord>();
        rank.WinningStreak = record.streak;
        rank.MaxBelt = record.bestBelt;
        rank.MaxRank = record.bestRank;
    }
    return rank;
}

static std::vector<Ptr<const Player>> Entrants(const World& world) {
    std::vector<Ptr<const Player>> all;
    for (auto& [key, player] : world.Players())
        if (player->Kept<ExamRecord>().enrolled) all.push_back(player);
    for (int64_t id : MadeUpIds(world)) all.push_back(Anybody(world, id));
    return all;
}

static Ranking Numbered(Ranking ranking) {
    std::ranges::stable_sort(ranking, std::greater(), [](auto& rank) { return std::pair(rank.Belt, rank.Score); });
    for (int place = 0; auto& rank : ranking) rank.Rank = ++place;
    return ranking;
}

// Of one belt, or with 0 of all.
static Ranking RankingOf(const World& world, int belt) {
    Ranking ranking;
    for (auto& player : Entrants(world))
        if (belt == 0 || player->state.User->Belt == belt) ranking.push_back(RankOf(world, *player));
    return Numbered(std::move(ranking));
}

// With the rank in their belt. Whoever takes no part comes after all others.
static ProtoRank Standing(const World& world, const Player& player) {
    ProtoRank own = RankOf(world, player);
    own.Rank = 1;
    for (bool met = false; auto& other : Entrants(world)) { // of equals, the earlier entrant comes first
        met = met || other->state.User->Id == own.PlayerId;
        if (other->state.User->Belt == own.Belt && ScoreOf(world, *other) >= own.Score + met) ++own.Rank;
    }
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

static int TellRanks(const Ranking& ranking, OpInfo& answer) {
    for (auto& rank : ranking) answer.Ranks[rank.PlayerId] = engine::New(rank);
    return ErrorCode::OK;
}

// ---- the end of a day

static int NextBelt(const World& world, const ProtoRank& rank, int players) {
    auto* row = BeltRow(world, rank.Belt);
    if (!row) return rank.Belt;
    const bool rises = rank.Rank <= int(std::ceil(row->promotionPro * float(players)));
    const bool falls = rank.Rank > players - int(std::floor(row->downgradePro * float(players)));
    const int next = rank.Belt + (rises ? 1 : falls ? -1 : 0);
    return BeltRow(world, next) ? next : rank.Belt;
}

static Amounts RewardFor(const World& world, const ProtoRank& rank) {
    const ExaminationrewardData* band = nullptr;
    if (const auto rows = world.tables.TryGetAll<ExaminationrewardData>())
        for (auto& [id, row] : *rows)
            if (row->group == rank.Belt && row->rewardRange <= rank.Rank &&
                (!band || row->rewardRange > band->rewardRange))
                band = row.get();
    return band ? Amounts::Of(band->reward) : Amounts();
}

void TurnExamDay(GameServer& server) {
    World& world = server.world;
    const int today = world.clock.Today();
    auto* round = world.store.Look<ExamDay>();
    if (!round || round->day == today) return;
    ExamDay next = *round;
    std::vector<Ranking> rankings; // all as they stood, before anybody changes their belt
    if (next.Turn(world.clock) < today)
        for (int belt = BeltRank::WhiteBelt; belt <= BeltRank::BlackBelt; ++belt)
            rankings.push_back(RankingOf(world, belt));
    world.store.Change<ExamDay>() = next;
    for (auto& ranking : rankings)
        for (auto& rank : ranking) {
            Player* player = world.Change(rank.PlayerId);
            if (!player) continue;
            auto& record = player->Kept<ExamRecord>();
            if (!record.beltBefore) record.beltBefore = rank.Belt;
            record.score = 0;
            player->state.User->Belt = NextBelt(world, rank, int(ranking.size()));
            player->state.DictI32[VaryType::ExamTimes] = Attempts;
            OpInfo news;
            SendMail(world, *player, RewardLetter, RewardFor(world, rank), news);
            Deal{server, *player, news}.TellUser();
            server.Push(*player, std::move(news));
        }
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

// Of a large belt it tells the best, the player's neighbours, and the last, whose rank says how many wear it.
OPERATION(GetExamMyGroupRank) {
    const ProtoRank own = TakePart(server.world, player);
    Ranking ranking = RankingOf(server.world, own.Belt);
    std::erase_if(ranking, [&, last = int(ranking.size())](auto& rank) {
        return rank.Rank > MostListed && std::abs(rank.Rank - own.Rank) > MostListed && rank.Rank < last;
    });
    return TellRanks(ranking, answer);
}

OPERATION(GetExamTotalRank) {
    Ranking ranking = RankingOf(server.world, 0);
    std::erase_if(ranking, [](auto& rank) { return rank.Rank > MostListed; });
    return TellRanks(ranking, answer);
}

OPERATION(GetExamFriendRank) {
    Ranking ranking{RankOf(server.world, player)};
    for (auto& [id, card] : player.state.Friends)
        if (const auto other = card->State == FriendState::Friend ? Anybody(server.world, id) : nullptr)
            ranking.push_back(RankOf(server.world, *other));
    return TellRanks(Numbered(std::move(ranking)), answer);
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
    std::erase_if(others, [&](auto& other) { return other->state.User->Id == player.state.User->Id; });
    for (; others.size() > MostCompared; others.pop_back())
        std::swap(others[size_t(world.random.Int(0, int(others.size())))], others.back());
    std::vector<std::pair<double, Ptr<const Player>>> rivals; // by how far they are from that
    for (auto& other : others) rivals.emplace_back(std::abs(std::log(strength(*other) / wanted)), other);
    if (rivals.empty()) return ErrorCode::NoPlayer;
    std::ranges::stable_sort(rivals, {}, &std::pair<double, Ptr<const Player>>::first);

    TakePart(world, player);
    auto& record = player.Kept<ExamRecord>();
    if (std::exchange(record.sitting, true)) record.streak = 0; // the last one was walked out of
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
    }
    answer.DictI32[VaryType::PvCScore] = points;
    answer.DictI32[VaryType::ExamTimes] = TakePart(server.world, player).ExamTimes;
    answer.DictI32[VaryType::WinningStreak] = record.streak;
    return true;
}

} // namespace server
