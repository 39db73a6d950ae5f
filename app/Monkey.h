// Plays one client at random, by real presses, and now and then harms its connection or its server. Its seed decides
// who it is and everything that happens, even the date. docs/testing.md says what counts as a finding.
#pragma once
#include "app/Client.h"
#include "engine/base/Lockstep.h"
#include "engine/base/Random.h"
#include "engine/input/Hand.h"
#include "server/Operation.h"

#include <map>
#include <set>

class Monkey {
public:
    // Called with "does" before each deed, "reached" with a screen, and "finding" with what is wrong.
    using Report = std::function<void(std::string_view kind, const std::string& text)>;

    Monkey(Options options, int seed, Report report); // the options name an empty data folder
    ~Monkey();

    void Start();
    void Act();                                             // one deed, and the moment after it
    double Seconds() const { return double(frames_) / 60; } // of game time, in all
    Client& Played() { return client_; }

    // Whether the game starts again after the player has left it. If not, it plays on and never releases its memory.
    bool restarts = true;

private:
    enum class Mishap { None, Cut, AnswersLost, AnswersLate, Refusals, Restart };

    static std::vector<std::string> OpenScreens();
    static std::vector<engine::SceneObject*> Listeners();   // all that is shown and listens to presses, covered or not
    static std::string PathOf(engine::SceneObject& object); // from its screen on, without the canvases above that

    bool IsSeasoned() const { return seed_ % 2 == 1; }
    void OpenGame();
    void Frame();
    void Does(const std::string& what);
    bool Chance(int percent) { return random_.Int(0, 100) < percent; }

    engine::Vector2 AnyPoint();
    void DoAnything();
    bool FightOn();
    bool FillInForm();
    bool UseBoard();
    bool UseWidget();

    void BeginMishap();
    void EndMishap();

    void Heard(const std::string& error);
    bool IsDue(const std::string& error) const;
    void CheckProgress();
    void CheckGoods();
    std::string GoodsThatDiffer();

    engine::Lockstep lockstep_;
    Client client_;
    engine::Hand hand_;
    const int seed_;
    engine::Random random_;
    Report report_;
    int64_t frames_ = 0;
    std::map<std::string, int> uses_; // by the path of the widget
    std::set<std::string> reached_;
    bool inBattle_ = false, fightsItOut_ = false;

    Mishap mishap_ = Mishap::None;
    double mishapEnds_ = -1e9; // when the current mishap ends, or the last one ended
    // When the server was last gone, and when a sheet and the login were last open.
    double serverGoneAt_ = -1e9, sheetSeenAt_ = -1e9, loginSeenAt_ = -1e9;
    std::map<Tolvan::W5::Common::OperationCode, server::Operation> refused_;

    size_t view_ = 0; // a digest of what can be pressed
    double viewSince_ = 0;
    std::string difference_;
    double differenceSince_ = 0, comparedAt_ = 0;
};
