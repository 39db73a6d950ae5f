#include "game/battle/director/HeroStatistics.h"

#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"

CLASS(HeroStatistics,
      KEEPS(HeroStatistics, m_actorId, m_group, m_killer, m_killerExcelId, m_killIds, m_skillEffAccept,
            m_terrainTriggerCount, m_propTriggerCount),
      Call<&HeroStatistics::ActorId>, Call<&HeroStatistics::Group>, Call<&HeroStatistics::KillCount>,
      Call<&HeroStatistics::PropCount>, Call<&HeroStatistics::TerrainCount>, Call<&HeroStatistics::SkillEffCount>,
      Call<&HeroStatistics::SkillEffOverlying>, Member<&HeroStatistics::m_bearDamage>,
      Member<&HeroStatistics::m_makeDamages>, Member<&HeroStatistics::m_makeHelp>, Member<&HeroStatistics::m_minHp>);

template <class T> static T ValueOr0(const OrderedMap<int, T>& map, int key) {
    auto found = map.find(key);
    return found == map.end() ? T{} : found->second;
}

void HeroStatistics::Kill(int newsID) {
    HOOK(this, newsID);
    m_killIds.push_back(newsID);
}

void HeroStatistics::TerrainTrigger(int terrainId) {
    HOOK(this, terrainId);
    ++m_terrainTriggerCount[terrainId];
}

void HeroStatistics::PropTrigger(int propId) {
    HOOK(this, propId);
    ++m_propTriggerCount[propId];
}

void HeroStatistics::SkillEffAccept(BaseBuff* buff) {
    HOOK(this, buff);
    SkillEffStatistics& received = m_skillEffAccept[buff->ID];
    received.m_skillEffId = buff->ID;
    received.SetOverlying(buff->m_overlying());
    ++received.m_totalCount;
}

int HeroStatistics::ActorId() const {
    HOOK_RETURN(this);
    return m_actorId;
}

int HeroStatistics::Group() const {
    HOOK_RETURN(this);
    return m_group;
}

int HeroStatistics::KillCount() const {
    HOOK_RETURN(this);
    return int(m_killIds.size());
}

int HeroStatistics::PropCount(int propId) const {
    HOOK_RETURN(this, propId);
    return ValueOr0(m_propTriggerCount, propId);
}

int HeroStatistics::TerrainCount(int terrainId) const {
    HOOK_RETURN(this, terrainId);
    return ValueOr0(m_terrainTriggerCount, terrainId);
}

int HeroStatistics::SkillEffCount(int buffId) const {
    HOOK_RETURN(this, buffId);
    return ValueOr0(m_skillEffAccept, buffId).m_totalCount;
}

int HeroStatistics::SkillEffOverlying(int buffId) const {
    HOOK_RETURN(this, buffId);
    return ValueOr0(m_skillEffAccept, buffId).Overlying();
}

void HeroStatistics::TerrainKiller(OrderedMap<int, int>& record) const {
    HOOK(this, record);
    if (dynamic_cast<TerrainNews*>(m_killer.get()) && m_killerExcelId > 0) ++record[m_killerExcelId];
}

void HeroStatistics::DefeatEnemy(OrderedMap<int, int>& record) const {
    HOOK(this, record);
    for (int id : m_killIds)
        if (RoleNews* killed = Tol::inst().battleManager->GetRoleNews(id)) ++record[killed->actor->id];
}

void HeroStatistics::PropStatistics(OrderedMap<int, int>& record) const {
    HOOK(this, record);
    for (auto& [prop, count] : m_propTriggerCount) record[prop] += count;
}
