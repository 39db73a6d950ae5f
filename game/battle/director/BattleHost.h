// What a battle needs from the game around it: the server, the stories, and the screens that follow. A battle that is
// played without the menus enters a host of its own.
#pragma once
#include "game/Common.h"

namespace Tolvan::W5::Common {
struct ProtoBattleResult;
}

class BattleHost {
public:
    static BattleHost& Inst();           // the one that has entered, else the game itself
    static void Enter(BattleHost* host); // null removes it
    virtual ~BattleHost() = default;

    virtual bool HasDialogues(); // without them, a dialogue ends as soon as it begins
    virtual bool HasShows();     // without them, a show ends as soon as it begins
    virtual void ReportHeroes(const OrderedMap<std::string, std::string>& form);
    virtual bool CloseBattle(const Ptr<Tolvan::W5::Common::ProtoBattleResult>& result); // false if it can't be sent

    // ---- the ways out
    virtual void ShowResult(bool won);
    virtual void EndTrial();
    virtual void GoHome();
};
