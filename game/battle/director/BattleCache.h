// What every part of a battle reads without asking the director.
//
// First the state: whose half-round it is, what blocks commands, how the battle was decided. It outlives every battle,
// and the director resets it in parts. Then what is looked up: effects, cells, missions, the HUD, names of assets.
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

    // ================ the state
    void Reset(); // for a new wave: nobody casts or aims, nothing is decided; skill ranges are worked out anew

    // ---- whose half-round it is: 1 is the player's half of round 1, 1.5 the enemy's. Only the director sets it.
    float m_halfRound = 0;
    int Round() const;
    int actGroup() const;
    bool IsActRole(const RoleNews* unit) const; // it is the half-round of the unit's side

    // ---- what blocks commands
    bool isActing() const;           // between half-rounds, and while a unit walks
    void SetisActing(bool value);    // raises "refresh_actionbtn" each time
    bool IsSkillTime = false;        // a unit casts
    bool IsReadyUniqueSkill = false; // the player aims
    bool m_terrainClick = false;     // a press on the board is being handled

    // ---- how the battle is decided. Only the director sets it.
    void Winner(int winGroup);
    bool m_checkBattleEndResult = false; // decided; the end may not be declared yet
    int m_checkBattleEndWinGroup = 0;
    bool IsBattleEnd = false; // declared

    // ---- what the server is told about it
    int AutoType = 0;   // auto play: 0 never set; 1 off or 2 on from the start; 3 switched on or 4 off later
    int TotalRound = 0; // the rounds of all finished waves
    int lastSendDay();  // the day of the month on which the heroes were last reported
    void SetlastSendDay(int day);

    // ================ what is looked up

    // ---- skill effects. The raider is a unit, a prop, a cell or null.
    SkillEffCache* GetSkillEffCache(int skillEffId);
    BaseSkillEff* NewBaseSkillEff(int skillEffId, engine::Object* raider); // null if its row is missing or unreadable

    // ---- the board; null without one and for places off it
    TerrainNews* GetTerrainNews(Vector2 place) const;
    TerrainMono* GetTerrainMono(Vector2 place) const;
    SceneObject* GetTerrain(Vector2 place) const;
    bool RandomPropPlace(Vector2& place) const; // (-1, -1) if no cell is free

    // ---- missions
    int GetBattleWave(const MissionData& mission) const;
    bool IsMainBoss(int actorId) const; // searches the wave's text of bosses for the digits of the id
    bool IsCVC(int missionID) const;    // the ranked exam

    // ---- the HUD, and the numbers that fly up from a struck unit
    bool IsHaveMainUI() const;
    Ref<BattleHitNum> GetBattleHitNum();
    void ReturnBattleHitNum(BattleHitNum* hitNum);
    void RemoveBattleHitNum(); // destroys them all; called when the scene ends

    // ---- names of assets (BattleCache_assets.cpp): a unit's model, and what a skill's show has to preload
    // The model of an actor's body in a battle. `target` is the unit that takes the body, `raider` the one that gives
    // it to the unit. Either may be null.
    std::string GetModelName(int actorID, RoleNews* raider, RoleNews* target) const;
    // The model of an actor outside a battle, with the outfit and the weapon of `heroInfo` if it isn't null.
    std::string GetModelName(int actorID, const HeroInfo* heroInfo, RoleNews* rolenews) const;
    void CheckSkillEffRes(const std::vector<int>& skillEffIds, std::vector<std::string>& resNames) const;
    void CheckSkillEffRes(int skillEffId, std::vector<std::string>& resNames) const;
    void CheckEffId(int effId, std::vector<std::string>& resNames) const;

private:
    bool p_isActing = false;
    int p_lastSendDay = 0;
    std::string SendInfoKey; // the preference that keeps p_lastSendDay
    OrderedMap<int, SkillEffCache*> m_skillEffCacheDic;

public:
    using Private = MEMBERS(BattleCache, p_isActing, p_lastSendDay, SendInfoKey, m_skillEffCacheDic);
};
