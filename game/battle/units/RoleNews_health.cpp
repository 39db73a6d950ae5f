// A unit's health, its death, and what happens to it every half-round.
#include "game/battle/units/RoleNews.h"

#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/director/BattleStatistics.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/facade/NotifyConst.h"
#include "game/net/wire/BattleRecords.h"

void RoleNews::HPChange(int _hpValue, bool l_effect) {
    HOOK(this, _hpValue, l_effect);
    auto& tol = Tol::inst();
    if (!l_effect) {
        m_fightUnit->Hp = _hpValue;
    } else {
        if (Hp() == 0) return;
        const int64_t left = int64_t(Hp()) + _hpValue;
        if (left < 1) GotoDead(true);
        m_fightUnit->Hp = left < 1 ? 0 : int(std::min<int64_t>(left, HpMax()));
        if (tol.m_battleStatistics) tol.m_battleStatistics->MinHp(newsID(), Hp());
    }
    if (m_roleMono) m_roleMono->PlayHpBar(true);
    tol.Notify(NotifyConst::HP_CHANGE, {newsID()});
}

void RoleNews::ShieldChange(int _shieldValue, float _maxPer) {
    HOOK(this, _shieldValue, _maxPer);
    int shield = ShieldValue() + _shieldValue;
    if (_shieldValue >= 1 && _maxPer > 0) {
        const float most = float(HpMax()) * _maxPer;
        if (most < float(ShieldValue())) return;
        if (most < float(shield)) shield = int(std::floor(most));
    }
    m_fightUnit->ShieldValue = std::max(shield, 0);
    if (m_roleMono) m_roleMono->PlayShieldBar(true);
    Tol::inst().Notify(NotifyConst::SHIELD_CHANGE, {newsID()});
}

void RoleNews::GotoDead(bool _isTrigger) {
    HOOK(this, _isTrigger);
    m_isDead = true;
    Tol::inst().battleManager->RoleGoToDead(newsID(), _isTrigger);
    if (!_isTrigger) Lose();
}

void RoleNews::Killer(int _newsId, int _skillEffSource) {
    HOOK(this, _newsId, _skillEffSource);
    SetkillerNewsId(_newsId);
    if (_newsId > 0) Tol::inst().battleManager->KillTriggerCheck(_newsId, _skillEffSource);
}

void RoleNews::Win() {
    HOOK(this);
    if (m_roleMono) m_roleMono->Ani_Win();
}

void RoleNews::Lose() {
    HOOK(this);
    if (m_roleMono) m_roleMono->Ani_Lose();
}

// ---- half-rounds

void RoleNews::RoundStart() {
    HOOK(this);
    SetactionTimes(actor->actionTimes);
    CheckRoundMoveRange();
}

void RoleNews::UniqueCD() {
    HOOK(this);
    if (uniqueSkill && group() == BattleCache::Inst().actGroup()) SetcdTime(cdTime() + CDUpNum);
}

void RoleNews::RoundEnd() {
    HOOK(this);
    const float now = BattleCache::Inst().m_halfRound;
    ForgetTargets();
    if (ID_4000 > 0 && m_duration_4000 > 0 && now >= m_startRound_4000 + m_duration_4000) {
        ChangeBodyEnd(); // buffs and passives that are over now stay until the next RoundEnd
    } else {
        m_lastSkillNameId = 0;
        SkillEffRoundEnd();
    }
    if (duration() > 0 && now - startRound() == duration()) GotoDead(true);
}

void RoleNews::ResetInitCD() {
    HOOK(this);
    SetcdTime(actor->initialPower);
}
