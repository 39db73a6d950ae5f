// Scores the cells for one unit. It collects the reasons for and against each cell that the unit can stand on this
// turn, adds them up by cell and facing, and returns the best. A cell without any reason is never chosen, and ties are
// broken with the battle's own random numbers.
#pragma once
#include "game/battle/ai/PositionTargetIndex.h"

class PropNews;
class TerrainNews;

// What the reasons for one cell add up to, for each facing. A reason that fits both facings counts for the first only.
class PositionTargetListWeight {
public:
    explicit PositionTargetListWeight(const PositionTargetIndex& first);
    void AddPT(const PositionTargetIndex& pt);
    Ptr<PositionTargetIndex> GetHighestWeight() const;

    RoleNews* Owner;
    Vector2 Pos;
    std::vector<std::pair<FaceDirection, float>> totalWeights;
};

class PositionTargetManager {
public:
    static constexpr const char* logTag = "AI PT";
    using List = std::vector<Ptr<PositionTargetIndex>>;
    using Effects = std::vector<BaseSkillEff*>;
    using ByCell = OrderedMap<Vector2, Ptr<PositionTargetIndex>>;

    explicit PositionTargetManager(const std::vector<List>& lists = {});
    void Clear();
    void AddPts(const List& pts);              // leaves out those with a weight of 0
    Ptr<PositionTargetIndex> GetBestPTIndex(); // call it once after each Clear; null if there are no reasons
    // After GetBestPTIndex: a random one of the good cells. Only cells that hit an opponent count, if there are any.
    // `leeway` is how far a good one may be below the best: 0 not at all, 1 as far as the worst.
    Ptr<PositionTargetIndex> GetGoodPTIndex(float leeway) const;

    // ---- the reasons
    static List GetPositionTargets(RoleNews* unit, const Effects& effects, const std::vector<Vector2>& cells);
    static List GetPositionTargets(RoleNews* unit, BaseSkillEff* effect, Vector2 cell);
    static Ptr<PositionTargetIndex> GetPositionTarget(RoleNews* unit, BaseSkillEff* effect, Vector2 cell,
                                                      FaceDirection dir);
    static List GetPositionTargetsByEnemy(RoleNews* unit, RoleNews* enemy, const Effects& effects);
    // Cells that the enemy reaches only after a move count less.
    static List GetPositionTargetsByEnemy_NormalATK(RoleNews* unit, RoleNews* enemy, const Effects& effects);
    static List GetPositionTargetsByTerrainAndProp(RoleNews* unit, const std::vector<TerrainNews*>& cells,
                                                   const std::vector<PropNews*>& props);

    static Ptr<PositionTargetIndex> GetMaxWeightIndex(const List& pts);
    static Ptr<PositionTargetIndex> GetBestWeightTarget(const List& pts);
    static void MultiplyWeight(const List& pts, float factor);
    static void PositionTargetMultiplyWeigth(const List& pts, float factor);
    static bool GetMergeDirection(FaceDirection existing, FaceDirection added, FaceDirection& merged);

    // ---- for developers
    void DebugShowPTW() const;
    void Log() const;
    void LogPos(Vector2 cell) const;

    List Pts;
    OrderedMap<Vector2, PositionTargetListWeight> ptlw_dic;
    ByCell ptlw_dic_Highest;

private:
    bool HitsAnOpponent(const PositionTargetIndex& place) const; // from that cell, with that facing
};
