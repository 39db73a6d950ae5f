#include "game/battle/effects/SkillTargetInfo.h"

#include "game/battle/ai/AITendency.h"
#include "game/battle/ai/PositionTargetHelper.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/effects/SkillEffCache.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/units/RoleNewsExt.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/core/LogManager.h"

using Candidates = SkillTargetInfo::Candidates;

CLASS(SkillTargetInfo, Base<TargetInfo>, KEEPS(SkillTargetInfo, m_SkillData, m_TendencyData),
      Member<&SkillTargetInfo::m_SkillID>, Call<&SkillTargetInfo::isCanTurn>, Call<&SkillTargetInfo::CanUseNotNeedMove>,
      Call<&SkillTargetInfo::isCanUseNoTarget>, Call<&SkillTargetInfo::GetTurnBestDirection>);

template <class T> static const T& Told(const T& plain) { return plain; }
static std::string Told(Vector2 cell) { return Format("({0}, {1})", cell.x, cell.y); }

template <class... A> static void Tell(std::string_view pattern, const A&... arguments) {
    if (const Logger& log = LogManager::AILogger(); log.Passes(engine::LogLevel::Information))
        log.Log(TargetInfo::logTag, Format(pattern, Told(arguments)...));
}

SkillTargetInfo::SkillTargetInfo(RoleNews* _rn, int _SkillID)
    : TargetInfo(_rn), m_SkillData(Tol::inst().GetExcelData<SkillData>(_SkillID)), m_SkillID(_SkillID),
      m_TendencyData(m_SkillData && m_SkillData->tendency != 0
                         ? Tol::inst().GetExcelData<AitendencyData>(m_SkillData->tendency)
                         : AITendency::DefaultAITendecyData()) {}

void SkillTargetInfo::Cal() {
    HOOK(this);
    PositionTargets_InRange = CalPostionTargetsInRange(true);
    TargetInfo::Cal();
}

PositionTarget SkillTargetInfo::GetPositionTarget(Vector2 movePos, FaceDirection dir) const {
    HOOK_RETURN(this, movePos, dir);
    const bool toRight = RoleNewsExt::isTurnRight(m_roleNews, dir);
    std::vector<Vector2> cells;
    if (m_SkillData) cells = m_roleNews->CheckSkillTargets(movePos, *m_SkillData, toRight);
    Tell("CheckSkillTargets Pos: {0} isRight : {1} targetcount :{2}", movePos, toRight, int(cells.size()));
    for (Vector2 cell : cells) Tell("targetlist pos :{0}", cell);
    return {movePos, std::move(cells), dir};
}

Candidates SkillTargetInfo::GetPositionTargets(Vector2 movePos) const {
    HOOK_RETURN(this, movePos);
    if (!isCanTurn()) return {GetPositionTarget(movePos, FaceDirection::All)};
    return {GetPositionTarget(movePos, FaceDirection::Left), GetPositionTarget(movePos, FaceDirection::Right)};
}

Candidates SkillTargetInfo::CalPostionTargets(const std::vector<Vector2>& vectors, bool calAll) const {
    HOOK_RETURN(this, vectors, calAll);
    Candidates all;
    for (Vector2 cell : vectors) {
        Candidates here = GetPositionTargets(cell);
        if (calAll)
            std::ranges::move(here, std::back_inserter(all));
        else if (PositionTargetHelper::HasTargetInList(here))
            return here;
    }
    return all;
}

Candidates SkillTargetInfo::CalPostionTargetsInRange(bool calAll) const {
    HOOK_RETURN(this, calAll);
    return CalPostionTargets(m_roleNews->m_MovablesAndSelf, calAll);
}

Candidates SkillTargetInfo::CalPostionTargetsOutofRange(bool calAll) const {
    HOOK_RETURN(this, calAll);
    if (RoleNewsExt::isCanOnlyStand(m_roleNews)) return {};
    return CalPostionTargets(RoleNewsExt::GetOutMovableIndexs(m_roleNews), calAll);
}

Candidates SkillTargetInfo::CalTargetByRange(AITendency_Range range) const {
    HOOK_RETURN(this, range);
    Candidates found;
    if (range == AITendency_Range::SkillRange_In || range == AITendency_Range::ALLRange)
        found = PositionTargets_InRange;
    if (range == AITendency_Range::SkillRange_Out || range == AITendency_Range::ALLRange)
        for (auto& beyond : CalPostionTargetsOutofRange(true)) found.push_back(std::move(beyond));
    return found;
}

FaceDirection SkillTargetInfo::GetTurnBestDirection(Vector2 targetPos) const {
    HOOK_RETURN(this, targetPos);
    FaceDirection best = FaceDirection::All;
    if (!isCanTurn() || !HasTargetInRange()) return best;
    size_t most = 0;
    for (const PositionTarget& candidate : PositionTargets_InRange) {
        if (candidate.pos != targetPos || candidate.RoleTargetList().size() < most) continue;
        most = candidate.RoleTargetList().size();
        best = candidate.Dir;
    }
    return best;
}

PositionTarget SkillTargetInfo::GetWantToMoveOutofRangePosition() const {
    HOOK_RETURN(this);
    if (PositionTarget first; PositionTargetHelper::HasTargetInList(CalPostionTargetsOutofRange(false), first)) {
        Tell("范围外 找到目标点 能打到敌人 : {0}", first.pos);
        return first;
    }
    Tell("范围外也打不到人 悲剧啊");
    return {m_roleNews->m_place, FaceDirection::Undecided};
}

bool SkillTargetInfo::isCanTurn() const {
    HOOK_RETURN(this);
    return m_SkillData && m_SkillData->mainSkillEff >= 1 &&
           BattleCache::Inst().GetSkillEffCache(m_SkillData->mainSkillEff)->IsTurnTo;
}

bool SkillTargetInfo::CanUseNotNeedMove() const {
    HOOK_RETURN(this);
    const auto main = TolvanExtensions::Main(m_SkillData.get());
    return main && main->frontRange == "0*0" && main->backRange.empty();
}

bool SkillTargetInfo::isCanUseNoTarget(int _SkillID) {
    HOOK_RETURN(_SkillID);
    const auto main = TolvanExtensions::Main(Tol::inst().GetExcelData<SkillData>(_SkillID).get());
    const bool answer = main && main->isTarget == 0;
    Tell(" target 能否空放 ：{0}", answer);
    return answer;
}
