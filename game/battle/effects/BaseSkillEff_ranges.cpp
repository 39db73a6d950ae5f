// Which cells an effect reaches, and whom it picks there.
#include "engine/base/Random.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/effects/SkillTools.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"

enum { LastAttacker = 1, TargetsOfTheCast = 2, Killer = 3 };     // target
enum { CellsOfTheBoard = 1 };                                    // postionType
enum { AnyOne = 1, Weakest = 2, Healthiest = 3 };                // extractType
enum { Units = 0, AnyCells = 1, FreeCells = 2, EmptyCells = 3 }; // targetType
enum { OtherSides = 1, OwnSide = 2 };                            // targetGroup

void BaseSkillEff::InitRange() {
    HOOK(this);
    ReadRanges(*m_skillEff());
}

void BaseSkillEff::CheckRange(Vector2 place, bool currentToRight, bool firstCurrentToRight, bool all) {
    HOOK(this, place, currentToRight, firstCurrentToRight, all);
    rangeState.clear();
    m_targetList.clear();
    m_targetPlaceList.clear();
    m_targetRoleList.clear();
    m_limitPlaceList.clear();

    const bool isHPCheck = !all;
    const auto consider = [&](RoleNews* unit) {
        if (unit && unit->isLive() && CheckTarget(unit, isHPCheck)) m_targetRoleList.insert(unit);
    };
    if (target == TargetsOfTheCast) {
        if (!m_raiderRole) return;
        for (const SkillTarget& remembered : m_raiderRole->m_lastTarget) consider(remembered.role);
        m_targetPlaceList = m_raiderRole->m_lastTargetPlace;
    } else if (target == Killer) {
        if (m_raiderRole && m_raiderRole->killerNewsId() > 0)
            consider(Tol::inst().battleManager->GetRoleNews(m_raiderRole->killerNewsId()));
    } else if (all)
        CollectInRange(currentToRight ? toRightRange : toLeftRange, place, isHPCheck);
    else if (currentToRight == firstCurrentToRight)
        CollectInRange(firstCurrentToRight ? toRightFrontRange : toLeftFrontRange, place, isHPCheck);
    else
        CollectInRange(firstCurrentToRight ? toRightBackRange : toLeftBackRange, place, isHPCheck);
    SelectTargets();
}

void BaseSkillEff::CollectInRange(const OrderedSet<Vector2>& range, Vector2 place, bool isHPCheck) {
    const auto consider = [&](RoleNews* unit, Vector2 cell) {
        if (!unit || !unit->isLive() || !CheckTarget(unit, isHPCheck)) return;
        m_targetPlaceList.insert(cell);
        m_targetRoleList.insert(unit);
    };
    const BattleCache& cache = BattleCache::Inst();
    const int stoppedBy = m_skillEff()->speciality1;
    for (Vector2 offset : range) {
        const Vector2 at = postionType == CellsOfTheBoard ? offset : offset + place;
        if (!TolvanExtensions::IsValidPlace(at)) continue;
        const bool reached = SkillTools::inst().CheckPlace(m_raiderGroup, place, at, stoppedBy);
        rangeState[at] = reached;
        const TerrainNews* cell = reached ? cache.GetTerrainNews(at) : nullptr;
        if (!cell) continue;
        if (targetType == Units)
            consider(cell->m_roleNews, at);
        else if (targetType == AnyCells || (targetType == FreeCells && cell->isEnter()) ||
                 (targetType == EmptyCells && cell->IsCanRefreshProp()))
            m_limitPlaceList.insert(at);
    }
    // The board may have the user elsewhere: while it is dragged, or while the computer tries out a cell.
    if (targetType == Units && range.contains({0, 0}) && !m_targetRoleList.contains(m_raiderRole))
        consider(m_raiderRole, place);
}

template <class T>
static void TakeAllOrAny(const OrderedSet<T>& found, bool anyOne, std::vector<SkillTarget>& targets) {
    if (anyOne && !found.empty())
        targets.emplace_back(*found.nth(size_t(engine::ruleRandom.Int(0, int(found.size())))));
    else
        targets.assign(found.begin(), found.end());
}

void BaseSkillEff::SelectTargets() {
    if (targetType != Units) {
        if (m_raiderRole && m_skillEff()->type == int(EFFECT::MOVEJUMP))
            for (auto it = m_limitPlaceList.begin(); it != m_limitPlaceList.end();)
                it = m_raiderRole->IsCanEnter(*it) ? std::next(it) : m_limitPlaceList.erase(it);
        return TakeAllOrAny(m_limitPlaceList, extractType == AnyOne, m_targetList);
    }
    if (m_targetRoleList.empty() || (extractType != Weakest && extractType != Healthiest))
        return TakeAllOrAny(m_targetRoleList, extractType == AnyOne, m_targetList);
    const double sign = extractType == Weakest ? 1 : -1;
    const auto rank = [sign](const RoleNews* unit) { return sign * unit->Hp() / std::max(1, unit->HpMax()); };
    m_targetList.emplace_back(*std::min_element(m_targetRoleList.begin(), m_targetRoleList.end(),
                                                [&](auto* a, auto* b) { return rank(a) < rank(b); }));
}

void BaseSkillEff::CheckWholeRange(Vector2 place, bool toRight) { CheckRange(place, toRight, toRight, true); }

void BaseSkillEff::CheckRangeCurrentAll() {
    HOOK(this);
    if (m_raiderRole)
        CheckWholeRange(m_raiderRole->m_place, m_raiderRole->currentToRight());
    else
        CheckWholeRange(m_raiderPlace, true);
}

void BaseSkillEff::CheckRangeCurrentHalf(bool currentToRight, bool firstCurrentToRight) {
    HOOK(this, currentToRight, firstCurrentToRight);
    CheckRange(m_raiderRole ? m_raiderRole->m_place : m_raiderPlace, currentToRight, firstCurrentToRight, false);
}

bool BaseSkillEff::CheckTarget(RoleNews* unit, bool isHPCheck) const {
    HOOK_RETURN(this, unit, isHPCheck);
    if (!unit) return false;
    if (target == LastAttacker &&
        !(m_raiderRole && m_raiderRole->lastRaider() >= 1 && unit->newsID() == m_raiderRole->lastRaider()))
        return false;
    if (targetGroup == (unit->group() == m_raiderGroup ? OtherSides : OwnSide)) return false;

    const ActorData& actor = *unit->actor;
    if (!MeetsBuffConditions(*unit, targetBuffLevelList) || !Admits(targetIdsExcel, actor.id) ||
        !Admits(targetGroupExcel, actor.group) || (targetRace != 0 && actor.race != targetRace))
        return false;
    if (isHPCheck && !HPCompareControl(nullptr, unit)) return false;
    if (unit->IsHaveEffect(EFFECT::HIDE) && m_skillEff()->didden != 1) return false;
    if (skillSource == FromGround && unit->IsHaveEffect(EFFECT::FLY)) return false;
    return !((skillSource == FromGround || skillSource == FromProp) && unit->IsHaveEffect(EFFECT::PLANES));
}

OrderedSet<Vector2> BaseSkillEff::GetAtkRangeCurrent(Vector2 place) const {
    HOOK_RETURN(this, place);
    OrderedSet<Vector2> cells;
    const int stoppedBy = m_skillEff()->speciality1;
    const auto add = [&](const OrderedSet<Vector2>& range) {
        for (Vector2 offset : range)
            if (const Vector2 at = offset + place;
                TolvanExtensions::IsValidPlace(at) && SkillTools::inst().CheckPlace(-1, place, at, stoppedBy))
                cells.insert(at);
    };
    add(toRightRange);
    if (IsTurnTo) add(toLeftRange);
    return cells;
}

OrderedSet<Vector2> BaseSkillEff::GetAtkRangeAllMove() const {
    HOOK_RETURN(this);
    OrderedSet<Vector2> cells;
    if (m_raiderRole)
        for (Vector2 place : std::vector(m_raiderRole->RoundMoveRange))
            for (Vector2 cell : GetAtkRangeCurrent(place)) cells.insert(cell);
    return cells;
}

OrderedSet<Vector2> BaseSkillEff::GetSkillEffRange(Vector2 raiderPlace, bool currentToRight) const {
    HOOK_RETURN(this, raiderPlace, currentToRight);
    const auto& range = currentToRight ? toRightRange : toLeftRange;
    if (postionType == CellsOfTheBoard) return range;
    OrderedSet<Vector2> cells;
    for (Vector2 offset : range) cells.insert(offset + raiderPlace);
    return cells;
}

OrderedSet<Vector2> BaseSkillEff::GetTargetBody(RoleNews* unit) const {
    HOOK_RETURN(this, unit);
    if (!unit->isHavePart()) return {};
    if (target == TargetsOfTheCast && m_raiderRole)
        if (const auto found = m_raiderRole->m_lastTargetBodys.find(unit);
            found != m_raiderRole->m_lastTargetBodys.end())
            return found->second;
    return SkillTools::inst().GetTargetHurtPlace(unit, m_targetPlaceList, this);
}
