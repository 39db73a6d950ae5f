// One cell of the board: its terrain with that terrain's effects, and the unit and the prop on it. It shares its object
// with its view, the TerrainMono.
//
// A terrain of type 0 acts on a unit from when it enters until it leaves; the others play at the end of a half-round.
#pragma once
#include "game/Common.h"
#include "game/battle/board/NetInfo.h"

class BaseSkillEff;
class PropNews;
class RoleNews;
class SkillEffPlay;
class TerrainMono;
struct TerrainData;

class TerrainNews : public Component {
public:
    const NetInfo& m_info() const;
    void Setm_info(const NetInfo& info); // names its object and puts it in its place
    void Start() override;

    Vector2 m_place() const;
    int CurrentID() const;
    int m_group() const;
    float duration() const;
    int RemainingTime() const;              // rounds; 0 for a terrain that stays
    Ptr<TerrainData> m_terrainData() const; // null for plain ground
    Ref<TerrainMono> m_terrainMono() const;

    // ---- its terrain
    void FirstTerrain(int _terrainId);          // sets the cell's own terrain, to which it returns later
    void UpdateTerrain(const NetParam& _param); // changes the terrain for a while, unless it can't be changed
    void RoundTurnHalf();

    // ---- units. Enter returns the unit that has to go elsewhere: the one that stood here, the newcomer, or null.
    RoleNews* Enter(RoleNews* _roleNews);
    void Leave(RoleNews* _roleNews);
    bool isEnter(const RoleNews* _roleNews, bool _isPart = false) const; // `_isPart`: for one cell of a large body
    bool isEnter() const;                     // nobody stands here, and the terrain lets units in
    bool Carries(const RoleNews& unit) const; // the unit can stand on the terrain, even if the cell is taken now
    bool IsCanRefreshProp() const;
    bool IsCanThrough() const;

    // ---- the terrain's effects
    bool HaveSkillEffPlay(SkillEffPlay*& _skillEffPlay);
    void RecordStatistics();
    BaseSkillEff* GetBaseSkillEff(int _skillEffID); // null without such a row
    void RefreshSkillEff();
    void EnterSkillEff();
    void SkillEffInvalid(); // removes the terrain's buffs from the unit

    RoleNews* m_roleNews = nullptr;
    PropNews* m_propNews = nullptr;
    OrderedMap<int, BaseSkillEff*> SkillEffDic;

private:
    bool ActsOnOccupant() const;
    void TakeTerrain(int id, float startRound, float duration, int group);

    NetInfo info_;
};
