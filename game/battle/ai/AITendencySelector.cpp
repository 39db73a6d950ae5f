#include "game/battle/ai/AITendencySelector.h"

#include "engine/base/Strings.h"
#include "game/battle/ai/AILog.h"
#include "game/battle/ai/AIManager.h"
#include "game/battle/ai/AITendency.h"
#include "game/battle/ai/AIUnit.h"
#include "game/battle/ai/Highest.h"
#include "game/battle/ai/PositionTargetHelper.h"
#include "game/battle/board/PropNews.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/effects/SkillTargetInfo.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/units/RoleNewsExt.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"

namespace {
using Helper = PositionTargetHelper;
using Units = std::vector<RoleNews*>;
constexpr const char* logTag = AITendencySelector::logTag;

void Complain(const char* text, int rowId) { LogManager::AILogger().LogError(logTag, Format(text, rowId)); }

template <class E> std::string NameIn(E value, std::initializer_list<std::pair<int, const char*>> names) {
    for (auto [number, name] : names)
        if (number == int(value)) return name;
    return std::to_string(int(value));
}

std::string Describe(const AitendencyData& row) {
    return Format(
        "{0} {1} {2} {3}", NameIn(row.range, {{0, "SkillRange_In"}, {1, "ALLRange"}, {2, "SkillRange_Out"}}),
        NameIn(row.target, {{0, "SkillTarget"}, {1, "Prop"}, {2, "TerrainEff"}, {3, "Enemy"}}),
        NameIn(
            row.property,
            {{0, "TargetCount"}, {1, "ID"}, {2, "Distance"}, {20, "HP_Percent"}, {21, "ATK"}, {22, "SkillEff_TYPE"}}),
        row.value);
}

// 1 for a row that wants the highest, -1 for the lowest; 0 and an error in the log for any other.
float SignOf(const AitendencyData& row) {
    if (row.value == AITendency::AITendency_Value_MAX) return 1;
    if (row.value == AITendency::AITendency_Value_MIN) return -1;
    Complain("只支持 MAX MIN : {0}", row.id);
    return 0;
}

// The unit with the highest or lowest health or attack; the last of several equals.
Units Extreme(const Units& units, const AitendencyData& row) {
    const bool byHealth = row.property == AITendency_Property::HP_Percent;
    auto valueOf = [byHealth](RoleNews* unit) { return byHealth ? unit->HPPercent() : float(unit->Atk()); };
    for (RoleNews* unit : units)
        AI_LOG(logTag, " 目标  Name  : {0} 目标  Pos  : {1} 目标  {2}{3}", unit->actor->NameByWord(),
               ToText(unit->m_place), byHealth ? "HPPercent" : "Atk：", valueOf(unit));
    const float sign = SignOf(row);
    if (sign == 0 || units.empty()) return {};
    RoleNews* wanted = Highest(units, [&](RoleNews* unit) { return sign * valueOf(unit); }).back();
    AI_LOG(logTag, "{0} {1} : {2}", sign > 0 ? "Max" : "Min", byHealth ? "HPPercent" : "ATK", valueOf(wanted));
    return {wanted};
}

// The units that the row wants to hit; nullopt if the choice has failed.
std::optional<Units> Wanted(Units units, const AitendencyData& row) {
    using enum AITendency_Property;
    if (row.property == HP_Percent || row.property == ATK) return Extreme(units, row);
    int number = 0;
    if ((row.property != ID && row.property != SkillEff_TYPE) || !AITendencySelector::GetValueInt(row, number))
        return {};
    if (row.property == ID) {
        std::erase_if(units, [number](RoleNews* unit) { return unit->actor->id != number; });
        return units;
    }
    std::erase_if(units, [number](RoleNews* unit) { return !unit->IsHaveEffect(EFFECT(number)); });
    if (units.empty()) {
        const std::string name(engine::NameOfValue(EFFECT(number)));
        AI_LOG(logTag, "无敌方 有buff 目标 失败 Buff类型: {0}", name.empty() ? row.value : name);
        return {};
    }
    for (RoleNews* unit : units)
        AI_LOG(logTag, "找到 有 buff 敌方 id : {0} pos: {1}", unit->actor->NameByWord(), ToText(unit->m_place));
    return units;
}
} // namespace

bool AITendencySelector::SelectTarget(Choice& result, Ptr<SkillTargetInfo> skillInfo, Ptr<AitendencyData> row) const {
    HOOK_RETURN(this, engine::hook::Out(result), skillInfo, row);
    result.reset();
    if (!skillInfo) skillInfo = m_Unit->CurrentSkillInfo;
    if (!row && skillInfo) row = skillInfo->m_TendencyData;
    if (!row) return false;
    AI_LOG(logTag, "AITendency 类型 : {0}", Describe(*row));

    std::vector<Spot> spots;
    switch (row->target) {
    case AITendency_Unit::Prop:
        for (PropNews* prop : Tol::inst().battleManager->GetAllPropNews())
            spots.push_back({prop->m_place(), prop->CurrentID()});
        result = SelectSpot(std::move(spots), *row, "无道具 失败", "无道具 符合条件 道具  失败 ID : {0}");
        break;
    case AITendency_Unit::TerrainEff:
        for (TerrainNews* cell : Tol::inst().battleManager->GetAllTerrainNewsWithEff())
            spots.push_back({cell->m_place(), cell->CurrentID()});
        result = SelectSpot(std::move(spots), *row, "无地形 失败", "无 符合 地形效果 失败 ID : {0}");
        break;
    case AITendency_Unit::SkillTarget:
        if (skillInfo)
            result = SelectBySkill(*skillInfo, *row);
        else
            LogManager::AILogger().LogError(logTag, "bug 不是 技能阶段用了 技能倾向");
        break;
    default: Complain("不支持 这种类的AI倾向 ID: {0}", row->id);
    }
    return result.has_value();
}

AITendencySelector::Choice AITendencySelector::SelectSpot(std::vector<Spot> spots, const AitendencyData& row,
                                                          const char* noneAtAll, const char* noneOfThese) const {
    if (row.range == AITendency_Range::SkillRange_In || row.range == AITendency_Range::SkillRange_Out) {
        const auto cells = row.range == AITendency_Range::SkillRange_In
                               ? m_Unit->m_MovableIndexs()
                               : RoleNewsExt::GetOutMovableIndexs(m_Unit->RoleNews());
        std::erase_if(spots, [&](const Spot& spot) { return !std::ranges::count(cells, spot.place); });
    }
    if (spots.empty()) {
        AI_LOG(logTag, noneAtAll);
        return {};
    }
    int id = 0;
    if (row.property != AITendency_Property::ID || !GetValueInt(row, id)) return {};
    std::erase_if(spots, [&](const Spot& spot) { return spot.id != id || !m_Unit->isCanEnterTerrain(spot.place); });
    if (spots.empty()) {
        AI_LOG(logTag, noneOfThese, id);
        return {};
    }
    const Vector2 place = AIManager::GetBattleRandom(spots).place;
    AI_LOG(logTag, "AITendency Result Pos :{0}", ToText(place));
    return PositionTarget(place, FaceDirection::Undecided);
}

AITendencySelector::Choice AITendencySelector::SelectBySkill(const SkillTargetInfo& skillInfo,
                                                             const AitendencyData& row) const {
    auto candidates = skillInfo.CalTargetByRange(row.range);
    if (!Helper::HasTargetInList(candidates)) {
        AI_LOG(logTag, "技能 所需范围 : {0}无目标 失败", row.range);
        return {};
    }

    const bool byCount = row.property == AITendency_Property::TargetCount;
    std::erase_if(candidates,
                  [byCount](auto& one) { return byCount ? !one.HasTarget() : one.RoleTargetList().empty(); });
    if (byCount || row.property == AITendency_Property::Distance) {
        const float sign = SignOf(row);
        if (sign == 0) return {};
        auto score = [&](auto& one) {
            return sign * (byCount ? float(one.VectorTargetList.size()) : Helper::DistanceTotal(one));
        };
        return Helper::RandomBestTargetSelect(Highest(candidates, score), *m_Unit);
    }
    const auto wanted = Wanted(Helper::GetUniqueRoles(candidates), row);
    if (!wanted) return {};
    const PositionTarget chosen =
        Helper::RandomBestTargetSelect(Helper::MaxContainTargetSelect(candidates, *wanted), *m_Unit);
    AI_LOG(logTag, "AITendency Result Pos :{0}", ToText(chosen.pos));
    return chosen;
}

AITendencySelector::Choice AITendencySelector::DefaultSelectTarget() const {
    HOOK_RETURN(this);
    Choice result;
    SelectTarget(result, m_Unit->CurrentSkillInfo, AITendency::DefaultAITendecyData());
    return result;
}

bool AITendencySelector::GetValueInt(const AitendencyData& row, int& value) {
    HOOK_RETURN(row, engine::hook::Out(value));
    value = -1;
    if (engine::TryParse(row.value, value)) return true;
    Complain("AitendencyData Value 解析错误 ID: {0}", row.id);
    return false;
}

bool AITendencySelector::isHaveTendency(const AitendencyData& row) {
    HOOK_RETURN(row);
    return row.target != AITendency_Unit::SkillTarget || row.range != AITendency_Range::SkillRange_In ||
           row.property != AITendency_Property::TargetCount || row.value != AITendency::AITendency_Value_MAX;
}
