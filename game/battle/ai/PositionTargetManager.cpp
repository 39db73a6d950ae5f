#include "game/battle/ai/PositionTargetManager.h"

#include "engine/base/Sort.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/battle/ai/AIManager.h"
#include "game/battle/ai/Highest.h"
#include "game/battle/board/PropNews.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/units/RoleNewsExt.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/core/LogManager.h"
#include "game/framework/extensions/RichTextExtension.h"

using List = PositionTargetManager::List;

namespace {
bool IsCandidate(const RoleNews* unit, Vector2 cell) { return std::ranges::count(unit->m_MovablesAndSelf, cell) > 0; }

void Append(List& to, const List& more) { to.insert(to.end(), more.begin(), more.end()); }

// A reason against each of the unit's cells that an enemy's effect reaches, in the board's order.
List Exposed(RoleNews* unit, RoleNews* enemy, BaseSkillEff* effect, const OrderedSet<Vector2>& reach,
             const OrderedSet<Vector2>& counted = {}) {
    auto cells = unit->m_MovablesAndSelf;
    std::erase_if(cells, [&](Vector2 cell) { return !reach.contains(cell) || counted.contains(cell); });
    engine::SortBy(cells, [](Vector2 cell) { return std::pair(cell.x, cell.y); });
    List pts;
    for (Vector2 cell : cells) pts.push_back(std::make_shared<PositionTargetWithEnemy>(unit, cell, enemy, effect));
    return pts;
}
} // namespace

// ---- one cell

PositionTargetListWeight::PositionTargetListWeight(const PositionTargetIndex& first)
    : Owner(first.Owner), Pos(first.Pos) {
    AddPT(first);
}

void PositionTargetListWeight::AddPT(const PositionTargetIndex& pt) {
    HOOK(this, pt);
    for (auto& [dir, sum] : totalWeights)
        if (FaceDirection merged{}; PositionTargetManager::GetMergeDirection(dir, pt.Dir, merged)) {
            dir = merged;
            sum += pt.Weight;
            return;
        }
    totalWeights.emplace_back(pt.Dir, pt.Weight);
}

Ptr<PositionTargetIndex> PositionTargetListWeight::GetHighestWeight() const {
    HOOK_RETURN(this);
    if (totalWeights.empty()) return nullptr;
    const auto [dir, sum] = AIManager::GetBattleRandom(Highest(totalWeights, [](auto& entry) { return entry.second; }));
    return std::make_shared<PositionTargetIndex>(Owner, Pos, dir, sum);
}

// ---- the choice

PositionTargetManager::PositionTargetManager(const std::vector<List>& lists) {
    for (const List& list : lists) AddPts(list);
}

void PositionTargetManager::Clear() {
    HOOK(this);
    Pts.clear();
    ptlw_dic.clear();
    ptlw_dic_Highest.clear();
}

void PositionTargetManager::AddPts(const List& pts) {
    HOOK(this, pts);
    for (auto& pt : pts)
        if (pt->Weight != 0) Pts.push_back(pt);
}

Ptr<PositionTargetIndex> PositionTargetManager::GetBestPTIndex() {
    HOOK_RETURN(this);
    for (auto& pt : Pts)
        if (auto [table, isNew] = ptlw_dic.try_emplace(pt->Pos, *pt); !isNew) table->second.AddPT(*pt);
    List best;
    for (auto& [cell, table] : ptlw_dic) {
        best.push_back(table.GetHighestWeight());
        ptlw_dic_Highest[cell] = best.back();
    }
    return GetMaxWeightIndex(best);
}

Ptr<PositionTargetIndex> PositionTargetManager::GetGoodPTIndex(float leeway) const {
    HOOK_RETURN(this, leeway);
    List all, good;
    for (auto& [cell, pt] : ptlw_dic_Highest) all.push_back(pt);
    std::ranges::copy_if(all, std::back_inserter(good), [this](auto& pt) { return HitsAnOpponent(*pt); });
    if (good.empty()) good = all;
    if (good.empty()) return nullptr;
    const auto [worst, best] = std::ranges::minmax(good, {}, [](auto& pt) { return pt->Weight; });
    const float enough = best->Weight - leeway * (best->Weight - worst->Weight);
    std::erase_if(good, [enough](auto& pt) { return pt->Weight < enough; });
    return AIManager::GetBattleRandom(good);
}

bool PositionTargetManager::HitsAnOpponent(const PositionTargetIndex& place) const {
    return std::ranges::any_of(Pts, [&place](auto& pt) {
        auto* hit = dynamic_cast<const PositionTargetWithRole*>(pt.get());
        return hit && hit->Pos == place.Pos && (hit->Dir == place.Dir || hit->Dir == FaceDirection::All) &&
               std::ranges::any_of(hit->m_targetRoleList,
                                   [hit](RoleNews* target) { return target->group() != hit->Owner->group(); });
    });
}

Ptr<PositionTargetIndex> PositionTargetManager::GetMaxWeightIndex(const List& pts) {
    HOOK_RETURN(pts);
    return AIManager::GetBattleRandom(Highest(pts, [](auto& pt) { return pt->Weight; }));
}

Ptr<PositionTargetIndex> PositionTargetManager::GetBestWeightTarget(const List& pts) {
    HOOK_RETURN(pts);
    return GetMaxWeightIndex(pts);
}

void PositionTargetManager::MultiplyWeight(const List& pts, float factor) {
    HOOK(pts, factor);
    for (auto& pt : pts) pt->MultiplyWeigth(factor);
}

void PositionTargetManager::PositionTargetMultiplyWeigth(const List& pts, float factor) {
    HOOK(pts, factor);
    MultiplyWeight(pts, factor);
}

bool PositionTargetManager::GetMergeDirection(FaceDirection existing, FaceDirection added, FaceDirection& merged) {
    HOOK_RETURN(existing, added, engine::hook::Out(merged));
    auto isOneWay = [](FaceDirection dir) { return dir == FaceDirection::Left || dir == FaceDirection::Right; };
    merged = isOneWay(existing) || added == FaceDirection::Undecided ? existing : added;
    return !isOneWay(added) || merged == added;
}

// ---- the reasons

List PositionTargetManager::GetPositionTargets(RoleNews* unit, const Effects& effects,
                                               const std::vector<Vector2>& cells) {
    HOOK_RETURN(unit, effects, cells);
    List pts;
    for (Vector2 cell : cells)
        for (BaseSkillEff* effect : effects) Append(pts, GetPositionTargets(unit, effect, cell));
    return pts;
}

List PositionTargetManager::GetPositionTargets(RoleNews* unit, BaseSkillEff* effect, Vector2 cell) {
    HOOK_RETURN(unit, effect, cell);
    List pts;
    auto add = [&](FaceDirection dir) {
        if (auto pt = GetPositionTarget(unit, effect, cell, dir)) pts.push_back(pt);
    };
    if (effect->IsTurnTo) add(FaceDirection::Left);
    add(effect->IsTurnTo ? FaceDirection::Right : FaceDirection::All);
    return pts;
}

Ptr<PositionTargetIndex> PositionTargetManager::GetPositionTarget(RoleNews* unit, BaseSkillEff* effect, Vector2 cell,
                                                                  FaceDirection dir) {
    HOOK_RETURN(unit, effect, cell, dir);
    if (!effect->IsCanUseByOther() || !effect->IsCanUseByTarget(cell, RoleNewsExt::isTurnRight(unit, dir)))
        return nullptr;
    return std::make_shared<PositionTargetWithRole>(unit, cell, dir, effect);
}

List PositionTargetManager::GetPositionTargetsByEnemy(RoleNews* unit, RoleNews* enemy, const Effects& effects) {
    HOOK_RETURN(unit, enemy, effects);
    List pts;
    for (BaseSkillEff* effect : effects)
        if (effect->CheckTarget(unit, true)) Append(pts, Exposed(unit, enemy, effect, effect->GetAtkRangeAllMove()));
    return pts;
}

List PositionTargetManager::GetPositionTargetsByEnemy_NormalATK(RoleNews* unit, RoleNews* enemy,
                                                                const Effects& effects) {
    HOOK_RETURN(unit, enemy, effects);
    List pts;
    for (BaseSkillEff* effect : effects) {
        if (!effect->CheckTarget(unit, true)) continue;
        const auto atOnce = effect->GetAtkRangeCurrent(enemy->m_place);
        Append(pts, Exposed(unit, enemy, effect, atOnce));
        const List afterAMove = Exposed(unit, enemy, effect, effect->GetAtkRangeAllMove(), atOnce);
        MultiplyWeight(afterAMove, Tol::inst().m_battleConfigExtra().EnemyOutRangeFactor());
        Append(pts, afterAMove);
    }
    return pts;
}

List PositionTargetManager::GetPositionTargetsByTerrainAndProp(RoleNews* unit, const std::vector<TerrainNews*>& cells,
                                                               const std::vector<PropNews*>& props) {
    HOOK_RETURN(unit, cells, props);
    List pts;
    for (TerrainNews* cell : cells)
        if (!cell->SkillEffDic.empty() && IsCandidate(unit, cell->m_place()))
            for (auto& [id, effect] : cell->SkillEffDic)
                pts.push_back(std::make_shared<PositionTargetWithTerrain>(unit, cell->m_place(), effect));
    for (PropNews* prop : props)
        if (IsCandidate(unit, prop->m_place()))
            for (BaseSkillEff* effect : prop->GetBaseSkillEffAll())
                pts.push_back(std::make_shared<PositionTargetWithProp>(unit, prop->m_place(), effect));
    return pts;
}

// ---- for developers

void PositionTargetManager::DebugShowPTW() const {
    HOOK(this);
    Tol::inst().Notify(NotifyConst::DebugShowPTW, {Value::Of(ptlw_dic_Highest)});
}

void PositionTargetManager::Log() const {
    HOOK(this);
    List sorted = Pts;
    engine::SortBy(sorted, [](auto& pt) { return std::tuple(pt->Pos.x, pt->Pos.y, pt->Weight); });
    for (auto& pt : sorted) LogManager::DefaultLogger().Log(logTag, pt->ToString());
}

void PositionTargetManager::LogPos(Vector2 cell) const {
    HOOK(this, cell);
    const Logger& log = LogManager::DefaultLogger();
    log.Log(logTag, Format("------AI信息 坐标 {0} ------------:",
                           TolvanEngine::Extensions::RichTextExtension::Lightblue(ToText(cell))));
    for (auto& pt : Pts)
        if (pt->Pos == cell) log.Log(logTag, pt->ToString());
    log.Log(logTag, "------------- ------------------:");
}
