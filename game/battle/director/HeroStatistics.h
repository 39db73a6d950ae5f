// What one unit did in a battle, and what ended it.
#pragma once
#include "game/Common.h"
#include "game/battle/effects/SkillEffStatistics.h"

class BaseBuff;

class HeroStatistics : public engine::Object {
public:
    HeroStatistics(int actorId, int group) : m_actorId(actorId), m_group(group) {}

    void Kill(int newsID);
    void TerrainTrigger(int terrainId);
    void PropTrigger(int propId);
    void SkillEffAccept(BaseBuff* buff);

    int ActorId() const; // the actor that the unit was at first
    int Group() const;   // the side that the unit was on at first
    int KillCount() const;
    int PropCount(int propId) const;
    int TerrainCount(int terrainId) const;
    int SkillEffCount(int buffId) const;     // how often it got that buff
    int SkillEffOverlying(int buffId) const; // the most stacks it had

    // What the server is told: rows, and how many of each.
    void TerrainKiller(OrderedMap<int, int>& record) const;
    void DefeatEnemy(OrderedMap<int, int>& record) const;
    void PropStatistics(OrderedMap<int, int>& record) const;

    int m_actorId, m_group;
    int m_bearDamage = 0, m_makeDamages = 0, m_makeHelp = 0, m_minHp = 0; // for scripts; the battle never sets them
    Ref<engine::Object> m_killer;                                         // a unit, a prop or a cell
    int m_killerExcelId = 0;                                              // the killer's row
    std::vector<int> m_killIds;
    OrderedMap<int, SkillEffStatistics> m_skillEffAccept;
    OrderedMap<int, int> m_terrainTriggerCount, m_propTriggerCount;
};
