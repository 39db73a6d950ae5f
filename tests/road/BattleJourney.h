// A journey into a battle, which it then plays with a finger on the board.
#pragma once
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "tests/road/Journey.h"

class BattleMainMono;

struct BattleJourney : virtual Journey {
    enum { FirstMission = 21000010, KettleMission = 21000020 };

    // Begins the mission from home with the first four heroes, as the screens before a battle would.
    void Enter(int mission);
    bool UntilTurn(); // runs until the player can give a command; false if the battle is decided first

    static BattleManager& Director() { return *Tol::inst().battleManager; }
    static BattleCache& State() { return BattleCache::Inst(); }
    static BattleMainMono& Hud();
    static std::vector<RoleNews*> Team() { return Director().GetGroupRoleNews(RoleNews::PlayerSide); }
    static std::vector<RoleNews*> Foes() { return Director().GetGroupRoleNews(RoleNews::EnemySide); }

    static Vector2 OnScreen(Vector2 cell); // its middle; the cell may be beside the board
    void TapCell(Vector2 cell, float seconds = 0);
    void DragUnit(const RoleNews& unit, Vector2 cell);
};
