// What every part of a battle reads without asking the director: whose half-round it is, what blocks commands, how the
// battle was decided, and look-ups of cells, bosses, models and what skills must load. It outlives every battle; the
// director resets it in parts.
#pragma once
#include "game/Common.h"

class BaseSkillEff;
class BattleHitNum;
class HeroInfo;
class RoleNews;
class SkillEffCache;
class TerrainMono;
class TerrainNews;
struct MissionData;

class BattleCache : public engine::Object {
public:
    BattleCache();
    static BattleCache& Inst();

    // ---- the half-round: 1 is the player's half of round 1, 1.5 the enemy's. Only the director writes it.
    float m_halfRound = 0;
    int Round() const;
    int actGroup() const;
    bool IsActRole(const RoleNews* unit) const; // alive or not

    // ---- what blocks commands
    bool isActing() const;           // between half-rounds, and while a unit walks
    void SetisActing(bool value);    // raises "refresh_actionbtn" each time
    bool IsSkillTime = false;        // a unit casts
    bool IsReadyUniqueSkill = false; // the player aims
    bool m_terrainClick = false;     // a press on the board is being handled

    // ---- the end
    void Winner(int winGroup);
    void Reset(); // for a new wave
    bool IsBattleEnd = false;
    bool m_checkBattleEndResult = false; // decided; the end may not be declared yet
    int m_checkBattleEndWinGroup = 0;
    int AutoType = 0;   // 0 never set; at first 1 off, 2 on; after a later switch 3 on, 4 off
    int TotalRound = 0; // of the finished waves

    // ---- the day of the month on which the heroes were last reported
    int lastSendDay();
    void SetlastSendDay(int day);
    std::string SendInfoKey;

    // ---- skill effects. The raider is a unit, a prop, a cell or none.
    SkillEffCache* GetSkillEffCache(int skillEffId);
    BaseSkillEff* NewBaseSkillEff(int skillEffId, engine::Object* raider); // none if its row is missing or unreadable
    OrderedMap<int, SkillEffCache*> m_skillEffCacheDic;

    // ---- the board; none without one, and off it
    TerrainNews* GetTerrainNews(Vector2 place) const;
    TerrainMono* GetTerrainMono(Vector2 place) const;
    SceneObject* GetTerrain(Vector2 place) const;
    bool RandomPropPlace(Vector2& place) const; // (-1, -1) if no cell is free

    // ---- missions
    int GetBattleWave(const MissionData& mission) const;
    bool IsMainBoss(int actorId) const; // searches the text of the wave's bosses for its digits
    bool IsCVC(int missionID) const;    // the ranked exam

    // ---- the HUD
    bool IsHaveMainUI() const;
    Ref<BattleHitNum> GetBattleHitNum();
    void ReturnBattleHitNum(BattleHitNum* hitNum);
    void RemoveBattleHitNum();

    // ---- names of assets
    std::string GetModelName(int actorID, RoleNews* raider, RoleNews* target) const;           // in a battle
    std::string GetModelName(int actorID, const HeroInfo* heroInfo, RoleNews* rolenews) const; // before one
    void CheckSkillEffRes(const std::vector<int>& skillEffIds, std::vector<std::string>& resNames) const;
    void CheckSkillEffRes(int skillEffId, std::vector<std::string>& resNames) const;
    void CheckEffId(int effId, std::vector<std::string>& resNames) const;

private:
    int p_lastSendDay = 0;
    bool p_isActing = false;

public:
    using Private = MEMBERS(BattleCache, p_lastSendDay, p_isActing);
};
