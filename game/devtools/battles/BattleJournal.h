// Writes down a battle as it happens, and notes which of the rules came into play. It hooks the methods concerned, as a
// script would, so the battle itself knows nothing of it. There can be only one at a time.
#pragma once
#include "game/Common.h"

#include <functional>
#include <set>

class BaseSkillEff;
class RoleNews;

namespace Tolvan::W5::Common {
struct ProtoBattleResult;
}

class BattleJournal {
public:
    BattleJournal();
    ~BattleJournal();

    void NoteTurn();
    void NoteResult(const Tolvan::W5::Common::ProtoBattleResult& result);
    static std::string Name(const RoleNews& unit); // its id in the battle and its first actor: "3:10000003"

    std::vector<std::string> lines; // they contain no times
    std::set<std::string> happened; // see Happenings.h

private:
    void Watch(const char* method, std::function<void(const Value::List& args)> before);
    void Write(std::string line);
    void WatchUnits();
    void WatchEffects();
    void WatchBoard();
    void WatchWaves();
    void NoteEffect(BaseSkillEff& effect);

    std::vector<const char*> watched_;
    int foesAtCheck_ = 0, teamAtCheck_ = 0; // how many were left when the end was last checked
};
