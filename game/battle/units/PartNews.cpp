#include "game/battle/units/PartNews.h"

#include "engine/script/HookKept.h"
#include "game/assets/loading/LoadEvent.h"
#include "game/assets/loading/ResManager.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/director/BattleStatistics.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"

CLASS(PartNews,
      KEEPS(PartNews, m_news, m_bossPart, m_partPos_toRight, m_partPos_toLeft, m_right_pos, m_left_pos,
            isFirstPlayBoom),
      Member<&PartNews::m_breakValue>, Member<&PartNews::m_maxBreakValue>, Call<&PartNews::isPart>,
      Call<&PartNews::AttackPart>);

PartNews::PartNews(RoleNews* news, int partID, int hpMax) : m_news(news) { Init(partID, hpMax); }

void PartNews::Init(int partID, int hpMax) {
    m_bossPart = Tol::inst().GetExcelData<BosspartData>(partID);
    if (!m_bossPart) throw std::runtime_error(Format("the boss part {0} is missing", partID));
    m_breakValue = m_maxBreakValue = int(std::floor(m_bossPart->breakVaule * float(hpMax)));
    m_right_pos = Strict::Point(m_bossPart->pos).XY();
    m_left_pos = {0 - m_right_pos.x, m_right_pos.y}; // not -x, which would turn 0 into -0; the same below
    m_partPos_toRight = TolvanExtensions::StrToHashSetRangeV2(m_bossPart->part, true);
    for (Vector2 offset : m_partPos_toRight) m_partPos_toLeft.insert({0 - offset.x, offset.y});
    PerLoad();
}

void PartNews::PerLoad() {
    HOOK(this);
    auto resources = Tol::inst().resManager;
    if (!resources || m_bossPart->breakpart < 1) return; // one that nothing breaks has no gauge
    for (const char* picture : {"battle_destroyBg_{0}", "battle_destroyPro_{0}"})
        resources->LoadRes(Format(picture, m_bossPart->breakpart), engine::New<LoadEvent>(), LoadingPriority::MIDDLE);
}

const OrderedSet<Vector2>& PartNews::partPositions() const {
    HOOK_RETURN_KEPT(OrderedSet<Vector2>, this);
    return m_news->currentToRight() ? m_partPos_toRight : m_partPos_toLeft;
}

Vector2 PartNews::hitPos() const {
    HOOK_RETURN(this);
    return m_news->currentToRight() ? m_right_pos : m_left_pos;
}

bool PartNews::isPart(Vector2 offset) const {
    HOOK_RETURN(this, offset);
    return partPositions().contains(offset);
}

bool PartNews::m_isBreaked() const {
    HOOK_RETURN(this);
    return m_breakValue < 1;
}

bool PartNews::AttackPart(int breakType, int breakValue, Vector2 offset) {
    HOOK_RETURN(this, breakType, breakValue, offset);
    if (m_news->actor->Isplug != 1 || breakType < 1 || breakValue >= 0) return false;
    if (m_isBreaked() || !isPart(offset) || breakType != m_bossPart->breakpart) return false;
    auto& tol = Tol::inst();
    m_breakValue += breakValue;
    if (m_isBreaked()) {
        m_breakValue = 0;
        isFirstPlayBoom = true;
        tol.battleManager->PartNewBreak(m_news->newsID());
        if (tol.m_battleStatistics) tol.m_battleStatistics->BossBreak(m_bossPart->id);
    }
    tol.Notify(NotifyConst::BREAK_CHANGE, {m_news->newsID()});
    return true;
}
