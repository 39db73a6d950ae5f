// Plays one client at random, by real presses, and now and then does harm to its connection or its server. Its seed
// decides all that it does and who it is: odd seeds are seasoned players, even ones new. docs/testing.md tells what
// counts as a finding.
#pragma once
#include "app/Client.h"
#include "engine/base/Random.h"
#include "engine/content/Player.h"
#include "server/Operation.h"

#include <map>
#include <set>

class Monkey {
public:
    // Hears "does" before each deed, "reached" with a screen and "finding" with what is wrong.
    using Report = std::function<void(std::string_view kind, const std::string& text)>;

    Monkey(Options options, int seed, Report report); // the options name an empty data folder
    ~Monkey();

    void Start();
    void Act();                                             // one deed, and the moment after it
    double Seconds() const { return double(frames_) / 60; } // of game time, in all

private:
    enum class Mishap { None, Cut, AnswersLost, AnswersLate, Refusals, Restart };

    void OpenGame();
    void Frame();
    void Does(const std::string& what);
    bool Chance(int percent) { return random_.Int(0, 100) < percent; }

    engine::Vector2 AnyPoint();
    bool UseBoard();
    bool UseWidget();

    void BeginMishap();
    void EndMishap();

    void Heard(const std::string& error);
    void CheckProgress();
    void CheckGoods();
    std::string GoodsThatDiffer();

    Client client_;
    engine::Player hand_;
    const int seed_;
    engine::Random random_;
    Report report_;
    int64_t frames_ = 0;
    std::map<std::string, int> uses_; // by the path of the widget
    std::set<std::string> reached_;

    Mishap mishap_ = Mishap::None;
    double mishapEnds_ = -1e9; // the present one, or the last
    std::map<Tolvan::W5::Common::OperationCode, server::Operation> refused_;

    size_t view_ = 0; // a digest of what can be pressed
    double viewSince_ = 0;
    std::string difference_;
    double differenceSince_ = 0;
};
