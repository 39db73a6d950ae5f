// What screens ask of a battle.
#pragma once
#include "game/framework/core/Service.h"

class BattleServices : public Service<BattleServices> {
public:
    virtual int MissionType() { return 0; }         // of the mission being fought; 0 for none
    virtual bool m_terrainClick() { return false; } // a press on the board is being handled: widgets ignore touches
    virtual void Setm_terrainClick(bool /*value*/) {}
};
