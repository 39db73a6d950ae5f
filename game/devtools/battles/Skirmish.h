// A battle without the menus and without a server, for tests, measurements and pictures. It is the real battle with its
// real views; only its surroundings are replaced. The same plan gives the same battle.
//
//   engine::Game game;
//   Skirmish skirmish([&](float dt) { game.Step(dt); });
//   auto outcome = skirmish.Play({.mission = 21000010, .team = Skirmish::FirstHeroes(5), .seed = 7});
//
// A side that is played by hand waits for commands: Begin, UntilTurn, what the test has to do, EndTurn, ... Finish.
// Rows that are added to Tol::inst().dataManager after the constructor count like the content's.
#pragma once
#include "game/battle/director/BattleHost.h"

#include <array>
#include <functional>
#include <set>

class BattleJournal;
class BattleManager;
class HeroInfo;
class RandomPlayer;

class Skirmish : public engine::Object, private BattleHost {
public:
    struct Hero {
        int id = 0; // 0 leaves the place empty
        int level = 1;
        int star = 0, weapon = 0; // 0: what the hero starts with
        int weaponLevel = 1, skillLevel = 1;
        Ptr<HeroInfo> ready; // used instead of the values above: a hero with its equipment
    };
    static std::vector<Hero> FirstHeroes(int level); // the team of a new player

    enum Player { Hand, Computer, Random };
    struct Plan {
        int mission = 0;
        std::vector<Hero> team, enemies; // a trial has its own team; enemies count in exams and duels
        int chaosId = 0;                 // the wave that intrudes
        uint64_t seed = 1;
        std::array<Player, 2> players{Computer, Computer}; // by side

        // None of the following changes what happens.
        uint64_t effectSeed = 1;
        int speedIndex = 0;
        float frame = 1 / 60.0f;
        bool watched = true; // it is logged, and checked at every turn; that takes time
    };

    struct Outcome {
        bool ended = false, won = false, gaveUp = false, byRoundLimit = false;
        bool sentHome = false;                             // the battle couldn't be laid out
        Ptr<Tolvan::W5::Common::ProtoBattleResult> result; // what the server would be told; null for a trial
        int resultsSent = 0;
        std::vector<OrderedMap<std::string, std::string>> reports; // of the heroes, for the web API
        float seconds = 0;                                         // how long it takes to watch

        std::vector<std::string> log;    // a line for every hit, buff, move, effect and death
        std::set<std::string> happened;  // see Happenings.h
        std::vector<std::string> faults; // errors in the log, broken invariants, a standstill
    };

    // Starts the game and runs it until its tables and message boxes are loaded. `step` has to advance it by a frame.
    explicit Skirmish(std::function<void(float)> step);
    ~Skirmish() override; // must run before the game's

    Outcome Play(const Plan& plan); // Begin and Finish

    // ---- step by step. Methods that run the game return false if the battle ends first or stands still.
    void Begin(const Plan& plan);
    bool Until(const std::function<bool()>& test);
    bool UntilTurn(); // runs until a side that is played by hand can be given a command
    void EndTurn();
    Outcome Finish(); // plays to the end, ending every turn that is played by hand, and leaves the scene
    void Leave();     // leaves the scene; can be called at any time

    bool IsOver() const { return outcome_.ended; }
    const Outcome& SoFar();
    BattleManager& Director() const;
    static std::string Leftovers(); // how many objects, listeners and routines the game has, to compare

private:
    bool HasDialogues() override { return false; }
    bool HasShows() override { return false; }
    void ReportHeroes(const OrderedMap<std::string, std::string>& form) override { outcome_.reports.push_back(form); }
    bool CloseBattle(const Ptr<Tolvan::W5::Common::ProtoBattleResult>& result) override;
    void ShowResult(bool) override { outcome_.ended = true; }
    void EndTrial() override { outcome_.ended = true; }
    void GoHome() override { outcome_.ended = outcome_.sentHome = true; }

    void OnTurnBanner(const Value::List& args);
    void OnTurn(const Value::List& args);
    void OnWaveEnd(const Value::List& args);
    void OnLog(std::string text, std::string stack, int level);
    void Listen(bool listens);
    void Settle(const std::function<bool()>& done);
    bool WaitsForHand() const;
    void TellStandstill();

    std::function<void(float)> step_;
    Plan plan_;
    Outcome outcome_;
    std::unique_ptr<BattleJournal> journal_;
    std::unique_ptr<RandomPlayer> randomPlayer_;
    bool sidesSet_ = false, stuck_ = false;
    float lastProgress_ = 0;
};
