// Finds the cell that a row of the table of tendencies asks for: the one from which a skill hits the most, or the
// weakest, or a certain unit; or one with a certain prop or terrain.
#pragma once
#include "game/battle/ai/PositionTarget.h"

class AIUnit;
class SkillTargetInfo;
struct AitendencyData;

class AITendencySelector {
public:
    static constexpr const char* logTag = "AI_TargetSelector";
    using Choice = std::optional<PositionTarget>;

    explicit AITendencySelector(AIUnit* unit) : m_Unit(unit) {}

    // Without `skillInfo` it uses the unit's current skill; without `row`, that skill's tendency.
    bool SelectTarget(Choice& result, Ptr<SkillTargetInfo> skillInfo = {}, Ptr<AitendencyData> row = {}) const;
    Choice DefaultSelectTarget() const;
    static bool GetValueInt(const AitendencyData& row, int& value);
    static bool isHaveTendency(const AitendencyData& row); // it asks for something other than the default row

    AIUnit* m_Unit;

private:
    struct Spot { // where a prop or a terrain is
        Vector2 place;
        int id;
    };
    Choice SelectSpot(std::vector<Spot> spots, const AitendencyData& row, const char* noneAtAll,
                      const char* noneOfThese) const;
    Choice SelectBySkill(const SkillTargetInfo& skillInfo, const AitendencyData& row) const;
};
