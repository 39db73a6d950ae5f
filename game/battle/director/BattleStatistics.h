// The facts that medals ask about, collected over all waves of a battle. The scene's root makes it with
// battle.New and keeps it in Tol::inst().m_battleStatistics. Units are identified by their newsID.
#pragma once
#include "game/Common.h"

class BaseBuff;
class HeroInfo;
class HeroStatistics;
class RoleNews;
struct ChallengeData;

class BattleStatistics : public engine::Object {
public:
    void AddRoleNews(RoleNews* unit);
    void BossBreak(int partId);
    void SkillEffTrigger(int skillEffId);
    void SkillEffAccept(int newsID, BaseBuff* buff);
    void Kill(int newsID, engine::Object* raider, int raiderExcelId); // the raider is a unit, a prop, a cell or null
    void TerrainTrigger(int newsID, int terrainId);
    void PropTrigger(int newsID, int propId);
    void MinHp(int newsID, int hp);
    void WaveEndRound(int round);

    bool IsPartBreakSucc(int partId) const;
    enum { NotYet = 0, Met = 1, Failed = 2 }; // a limit counts as met until it is passed
    // `value` is the progress: a share of hit points for the types 1 and 2, else a count.
    int GetChallengeDetail(const ChallengeData& challenge, float& value) const;
    void BattleSettlement(OrderedMap<int, int>& record) const; // adds kills and used props, by row

    OrderedMap<int, HeroStatistics*> m_heroStatistics;
    std::vector<int> m_endRoundList;
    std::vector<Ptr<HeroInfo>> m_HeroInfoList; // for scripts
    std::vector<int> bossBreakPartIdList;
    OrderedMap<int, int> propKillEnemyDic, enemyDeadDicByRace, enemyDeadDicByID;
    int heroDeadNum = 0;
    float m_minHp = 1; // the lowest share of hit points that any hero had
    OrderedMap<int, int> m_skillEffTriggerCount;

private:
    HeroStatistics* Of(int newsID) const;
};
