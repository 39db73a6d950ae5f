// The computer player is sensible, and the story is as hard as it should be. Each test plays a few seeds and prints its
// figures. To tune the foes, play more: SEEDS=40 ./test -V -R game --only 'Campaign.*'
#include "engine/base/Strings.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "game/battle/ai/AIManager.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/HeroInfo.h"
#include "game/devtools/battles/SampleBattles.h"
#include "game/facade/Tol.h"
#include "game/net/Request.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "game/screens/campaign/GoToBattleMono.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "tests/game/battle/Battles.h"

#include <map>
#include <numeric>

using namespace Tolvan::W5::Common;

namespace {
enum {
    FirstMission = 21000010,
    ThirdMission = 21000030,
    FourthMission = 21000040,
    EndOfChapter1 = 21000050,
    EndOfChapter2 = 21000150,
    EndOfChapter3 = 21000250,
    Duel = 21800010
};
enum { FirstBook = 43200000, LastBook = 43200003 };

// A new player on the server, who wins mission after mission and spends everything on the first four heroes.
class Career {
public:
    Career() {
        server_.world.LoadTables(SOURCE_DIR "/content");
        server_.world.pastOpening = true;
        player_ = &server_.world.PlayerOf("career");
        for (auto& [id, hero] : player_->state.Heros) heroes_.push_back(id);
        heroes_.resize(4);
    }

    void Win(int mission) {
        server::Change(*player_, server::EnergyId, 100);
        ASSERT_TRUE(Ask(OperationCode::CreateBattle,
                        {.Int32_0 = server_.world.tables.TryGet<MissionData>(mission)->chapter, .Int32_1 = mission}));
        ASSERT_TRUE(Ask(OperationCode::CloseBattle, {.BattleReslut = engine::New<ProtoBattleResult>({.State = true})}));
    }

    std::vector<Skirmish::Hero> Team() {
        while (ReadABook()) {}
        for (auto& [id, piece] : OrderedMap(player_->state.Equiments))
            if (!piece->HeroId) Ask(OperationCode::Equip, {.S_0 = id, .Int32_0 = heroes_[worn_++ % 4]});
        return AsTheyAre();
    }

    std::vector<Skirmish::Hero> AsTheyAre() {
        auto& store = *DataCenter::Instance();
        store.ProccessRequestRes(engine::New(player_->state));
        std::vector<Skirmish::Hero> team;
        for (int id : heroes_)
            team.push_back({.id = id, .level = store.Heros.at(id)->Level, .ready = store.Heros.at(id)});
        return team;
    }

protected:
    bool Ask(OperationCode code, const OpInfo& request) {
        OpInfo answer;
        return server::FindOperation(code)(server_, *player_, request, answer) == ErrorCode::OK;
    }

    bool ReadABook() { // the hero who is furthest behind reads it
        const int hero =
            *std::ranges::min_element(heroes_, {}, [this](int id) { return player_->state.Heros.at(id)->Level; });
        Ask(OperationCode::HeroStarUp, {.Int32_0 = hero});
        for (int book = LastBook; book >= FirstBook; --book)
            if (Ask(OperationCode::HeroLevelUp, {.Int32_0 = hero, .DictI32 = {{book, 1}}})) return true;
        return false;
    }

    server::GameServer server_;
    server::Player* player_;
    std::vector<int> heroes_;
    size_t worn_ = 0;
};

struct Campaign : Battles {
    static int Seeds(int usual) { return getenv("SEEDS") ? engine::ToInt(getenv("SEEDS")) : usual; }

    Skirmish::Outcome Play(Skirmish::Plan plan) {
        plan.frame = 1 / 15.0f, plan.watched = false;
        const auto outcome = skirmish.Play(plan);
        EXPECT_EQ(outcome.faults, std::vector<std::string>()) << "mission " << plan.mission << ", seed " << plan.seed;
        return outcome;
    }

    // Victories in a hundred battles.
    float Wins(int mission, const std::vector<Skirmish::Hero>& team, int seeds,
               Skirmish::Player player = Skirmish::Computer) {
        int wins = 0;
        float seconds = 0;
        played += seeds;
        for (int seed = 1; seed <= seeds; ++seed) {
            const auto outcome = Play(
                {.mission = mission, .team = team, .seed = uint64_t(seed), .players = {player, Skirmish::Computer}});
            wins += outcome.won, timedOut += outcome.byRoundLimit, seconds += outcome.seconds;
        }
        const auto& row = *Tol::inst().GetExcelData<MissionData>(mission);
        printf("%s at level %d: %d of %d won, %.0f s a battle\n", row.subtitleId.c_str(), team[0].level, wins, seeds,
               double(seconds) / seeds);
        return 100.0f * float(wins) / float(seeds);
    }

    static bool IsOfTheStory(const MissionData& mission) {
        const auto chapter = Tol::inst().GetExcelData<ChapterData>(mission.chapter);
        return chapter && chapter->Is(ChapterType::Normal);
    }

    static std::vector<int> Story() { // one after the other, in the order that `lastCombat` gives
        std::vector<int> missions{FirstMission};
        for (auto& [id, mission] : *Tol::inst().GetExcelDic<MissionData>())
            if (mission->lastCombat == missions.back() && IsOfTheStory(*mission)) missions.push_back(id);
        return missions;
    }

    // Each chapter's victories in a hundred battles, with the team that the server has given a player by then.
    std::vector<float> Chapters(int seeds, Skirmish::Player player, float leastOfEach = 0) {
        const auto story = Story();
        for (auto& [id, mission] : *Tol::inst().GetExcelDic<MissionData>())
            EXPECT_TRUE(!IsOfTheStory(*mission) || std::ranges::count(story, id)) << "no `lastCombat` leads to " << id;
        Career career;
        OrderedMap<int, std::vector<float>> byChapter;
        for (int id : story) {
            const float wins = Wins(id, career.Team(), seeds, player);
            EXPECT_GE(wins, leastOfEach) << id;
            byChapter[Tol::inst().GetExcelData<MissionData>(id)->chapter].push_back(wins);
            career.Win(id);
        }
        std::vector<float> chapters;
        for (auto& [_, wins] : byChapter)
            chapters.push_back(std::accumulate(wins.begin(), wins.end(), 0.0f) / float(wins.size()));
        printf("== wins of 100 in the chapters: %.0f, %.0f, %.0f\n", double(chapters[0]), double(chapters[1]),
               double(chapters[2]));
        return chapters;
    }

    int played = 0, timedOut = 0;
};
} // namespace

TEST_F(Campaign, AutoPlayWinsMostWithTheTeamThatAPlayerHasByThenAndMoreOfTheEarlierChapters) {
    const int seeds = Seeds(4);
    const auto chapters = Chapters(seeds, Skirmish::Computer, 50);
    EXPECT_GE(chapters[0], 90);
    EXPECT_GE(chapters[1], 75);
    EXPECT_GE(chapters[2], 65);
    EXPECT_LT(chapters[1] + chapters[2], 200); // a few are lost
    printf("%d of %d ended by the round limit\n", timedOut, played);
    EXPECT_LT(timedOut * 20, played);
}

TEST_F(Campaign, PressesAtRandomDoNotGetFar) {
    const auto chapters = Chapters(Seeds(2), Skirmish::Random);
    EXPECT_LE(chapters[0], 80);
    EXPECT_LE(chapters[1], 30);
    EXPECT_LE(chapters[2], 30);
}

TEST_F(Campaign, FromTheThirdMissionOnNobodyWinsAlone) {
    const int seeds = Seeds(2);
    for (auto& hero : Skirmish::FirstHeroes(1))
        for (int mission : {ThirdMission, FourthMission, EndOfChapter1})
            EXPECT_LE(Wins(mission, {hero}, seeds), 10) << mission << " by " << hero.id;
}

// These heroes have learned only from the battles themselves.
TEST_F(Campaign, HeroesWhomNobodyRaisesReachTheFirstBossAndMostlyLoseToAllThree) {
    Career career;
    const int seeds = Seeds(4);
    float wins = 0;
    for (int mission : Story()) {
        if (mission == ThirdMission || mission == FourthMission)
            EXPECT_GE(Wins(mission, career.AsTheyAre(), seeds), 75) << mission;
        if (mission == EndOfChapter1 || mission == EndOfChapter2 || mission == EndOfChapter3)
            wins += Wins(mission, career.AsTheyAre(), seeds) / 3;
        if (mission == EndOfChapter2 || mission == EndOfChapter3)
            EXPECT_LE(Wins(mission, Skirmish::FirstHeroes(1), seeds), 10) << mission;
        career.Win(mission);
    }
    EXPECT_LE(wins, 35);
}

TEST_F(Campaign, WithEqualTeamsTheComputerBeatsARandomPlayerOnEitherSide) {
    int fought = 0, wins = 0, timedOut = 0;
    for (int seed = 1; seed <= Seeds(10); ++seed) {
        Skirmish::Plan plan = SampleBattles::Plan(Duel, uint64_t(seed));
        plan.enemies = plan.team = SampleBattles::Plan(Duel, uint64_t(seed * SampleBattles::KindCount)).team;
        const bool movesFirst = seed % 2;
        plan.players = {movesFirst ? Skirmish::Computer : Skirmish::Random,
                        movesFirst ? Skirmish::Random : Skirmish::Computer};
        const auto outcome = Play(plan);
        if (outcome.gaveUp) continue;
        timedOut += outcome.byRoundLimit;
        ++fought, wins += outcome.won == movesFirst && !outcome.byRoundLimit;
    }
    printf("the computer won %d of %d; %d ran out of rounds\n", wins, fought, timedOut);
    EXPECT_GT(fought, 0);
    EXPECT_GE(wins * 5, fought * 4);
}

// How many of a hundred duels a hero wins, in mixed teams of one level, shows whether it is worth taking along.
TEST_F(Campaign, EveryHeroIsWorthAPlaceInTheTeam) {
    const int seeds = Seeds(60);
    std::map<int, std::pair<int, int>> duels; // won and fought
    for (int seed = 1; seed <= seeds; ++seed) {
        const auto plan = SampleBattles::Plan(Duel, uint64_t(seed * SampleBattles::KindCount));
        const auto outcome = Play(plan);
        if (outcome.gaveUp || outcome.byRoundLimit) continue;
        for (auto& hero : plan.team) duels[hero.id].first += outcome.won, ++duels[hero.id].second;
        for (auto& hero : plan.enemies) duels[hero.id].first += !outcome.won, ++duels[hero.id].second;
    }
    std::vector<float> shares;
    for (auto& [hero, count] : duels) shares.push_back(100.0f * float(count.first) / float(count.second));
    const auto [worst, best] = std::ranges::minmax(shares);
    printf("== of the %zu heroes the worst wins %.0f of 100 duels, the best %.0f\n", shares.size(), double(worst),
           double(best));
    EXPECT_GE(shares.size(), 12u);
    EXPECT_LT(best - worst, seeds < 300 ? 40 : 25); // a few duels say less
}

TEST_F(Campaign, TheFirstDaysRaiseTheHeroesSteadily) {
    Career career;
    std::vector<int> levels;
    int wins = 0;
    const auto story = Story();
    for (int days : {1, 3, 10}) {
        for (; wins < days * 20; ++wins) career.Win(story[std::min(size_t(wins), story.size() - 1)]);
        levels.push_back(career.Team()[0].level);
    }
    printf("== four heroes' level after 1, 3 and 10 days of 20 battles: %d, %d, %d\n", levels[0], levels[1], levels[2]);
    EXPECT_TRUE(levels[0] >= 8 && levels[0] <= 20) << levels[0];
    EXPECT_TRUE(levels[1] > levels[0] && levels[2] > levels[1] && levels[2] <= 50) << levels[1] << ", " << levels[2];
}

TEST_F(Campaign, TheHealerKeepsHerSkillUntilSomebodyIsHurt) {
    for (bool hurt : {false, true}) {
        BeginByHand(Skirmish::FirstHeroes(1), FirstMission);
        RoleNews &healer = Unit(3), &other = Unit(1);
        healer.SetcdTime(9);
        if (hurt) other.HPChange(-300, true);
        EndTurns();
        Director().AIManager().SetAIEnable(RoleNews::PlayerSide, true);
        skirmish.EndTurn();
        ASSERT_TRUE(skirmish.Until([&] { return Director().m_halfRound() == 2.5f; }));
        EXPECT_EQ(healer.cdTime(), hurt ? 1 : 11);
        skirmish.Leave();
    }
}

// ---- whom the exam and the calls for help bring

namespace {
// This player also takes exams and answers calls for help, and goes on after the story.
class Evenings : public Career {
public:
    Evenings() { server_.world.random.Seed(1); }
    void Pass(int days) {
        for (auto [item, aDay] : {std::pair(int(LastBook), 8), {server::GoldId, 20000}, {StarChalk, 10}})
            server::Change(*player_, item, aDay * days);
        for (int piece : {41000007, 41000008, 41000009}) server::AddPiece(*player_, piece);
    }

    // The rival as the client makes it from the answer.
    std::vector<Skirmish::Hero> Rival() {
        player_->state.DictI32[VaryType::ExamTimes] = 1;
        const auto answer = engine::New<OpInfo>({});
        EXPECT_EQ(server::FindOperation(OperationCode::CreateBatle4Exam)(server_, *player_, {}, *answer),
                  ErrorCode::OK);
        auto& way = SceneObject::Make().Add<GoToBattleMono>();
        const auto request = engine::New(Tolvan::W5::Net::Request(Commands::CmdRequest, nullptr));
        request->Res = answer;
        way.SetEnemyHero(request);
        Destroy(&way.Owner());
        std::vector<Skirmish::Hero> rival;
        for (auto& hero : Tol::inst().dataCache->m_enemyTeam)
            rival.push_back(hero ? Skirmish::Hero{.id = hero->Id, .level = hero->Level, .ready = hero}
                                 : Skirmish::Hero{});
        return rival;
    }

    std::vector<int> Calls() {
        EXPECT_TRUE(Ask(OperationCode::SpaceBaseGet, {}) && Ask(OperationCode::SpaceBaseRefresh, {}));
        std::vector<int> missions;
        for (auto& [place, call] : player_->state.FC->Carnivals) missions.push_back(call->SectionId);
        return missions;
    }

private:
    static constexpr int StarChalk = 43310001;
};
} // namespace

TEST_F(Campaign, ATeamWinsMoreOftenThanNotAgainstWhomItIsMatchedWith) {
    enum { Exam = 21600010 };
    Evenings player;
    const int seeds = Seeds(8);
    int fought = 0, exams = 0, calls = 0;
    std::map<std::string, std::pair<int, int>> boards; // of the calls: won and fought
    const auto fight = [&](const char* when) {
        const auto team = player.Team();
        int passed = 0, helped = 0;
        for (int seed = 1; seed <= seeds; ++seed) {
            passed += Play({.mission = Exam, .team = team, .enemies = player.Rival(), .seed = uint64_t(seed)}).won;
            const auto missions = player.Calls();
            const int mission = missions.at(size_t(seed) % missions.size());
            const bool won = Play({.mission = mission, .team = team, .seed = uint64_t(seed)}).won;
            auto& board = boards[Tol::inst().GetExcelData<MissionData>(mission)->subtitleId];
            helped += won, board.first += won, ++board.second;
        }
        printf("%s, at level %d: %d of %d exams and %d calls for help won\n", when, team[0].level, passed, seeds,
               helped);
        fought += seeds, exams += passed, calls += helped;
    };
    for (int mission : Story()) {
        player.Win(mission);
        if (mission == EndOfChapter1) fight("after chapter 1");
        if (mission == EndOfChapter2) fight("after chapter 2");
    }
    fight("after chapter 3");
    for (int days : {2, 3, 5, 10}) player.Pass(days), fight(Format("{0} days on", days).c_str());
    printf("in all %d%% of the exams and %d%% of the calls\n", exams * 100 / fought, calls * 100 / fought);
    for (auto& [name, count] : boards) { // the mean would hide one that nobody wins
        printf("%s: %d of %d won\n", name.c_str(), count.first, count.second);
        EXPECT_GE(count.first * 4, count.second) << name;
    }
    for (int won : {exams, calls}) { // the aim is 50 to 80 of 100; a few battles stray from that
        EXPECT_GE(won * 100, fought * 40);
        EXPECT_LE(won * 100, fought * 90);
    }
}
