// One use of an effect: the events of its show, and what its hits do to their targets. Four counters keep track:
//
//   eventType1Num   the hits that its show has
//   ExecuteNum      how many of these this use has struck; the last one closes the numbers above the units
//   m_effUseNum     above 0 once a show has ended, until CheckUseNum counts the use at the end of the play
//   m_useNum        the uses counted so far; the row's effTime is their limit
#include "game/battle/Battle.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleStatistics.h"
#include "game/battle/effects/BaseAttack.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/effects/Factors.h"
#include "game/battle/effects/Outcome.h"
#include "game/battle/effects/SkillTexts.h"
#include "game/battle/hud/BattleHitNum.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"

#include <cmath>

static constexpr int LifeStealEff = 33030073, ShieldGainEff = 33030074;

void BaseSkillEff::Reset() {
    HOOK(this);
    if (!IsAllTargetCleared) m_lastAllTargetList.clear();
    IsAllTargetCleared = true;
    m_resultDic.clear();
    // Numbers whose last hit never came are back in the pool by now, and may be in use elsewhere.
    BattleHitNumDic.clear();
    m_raiderHitNum = nullptr;
    if (eventList.empty() && !isBroken) isBroken = !ReadGuarded("BaseSkillEff", [this] { InitSkillShowEvent(); });
    ExecuteNum = 0;
    CritAttack = false;
}

void BaseSkillEff::InitSkillShowEvent() {
    HOOK(this);
    eventList.clear();
    const auto& show = m_skillShow();
    if (!show) {
        eventList.emplace_back();
        return;
    }

    const auto add = [&](const std::string& text) {
        for (auto& event : Extension::ToSkillShowEvents(show->id, text)) eventList.push_back(event);
        std::ranges::stable_sort(eventList, [](auto& a, auto& b) { return a.CompareTo(b) < 0; });
    };
    add(show->eventGroup);
    MarkMainEvents();
    const bool hasEnd = std::ranges::count(eventList, SkillShowEvent::End, &SkillShowEvent::eventType) > 0;
    add(show->effEventGroup);
    add(show->sound);
    if (hasEnd) return;

    SkillShowEvent end;
    if (m_raiderRole && !show->fireAni.empty()) end.SetTime(m_raiderRole->GetAniDuration(show->fireAni));
    eventList.emplace_back(std::max(end.Frame, eventList.empty() ? 0 : eventList.back().Frame), SkillShowEvent::End);
}

void BaseSkillEff::MarkMainEvents() {
    eventType1Num = 0;
    if (eventList.empty()) return;
    SkillShowEvent *lastHit = &eventList.front(), *lastAction = lastHit;
    for (SkillShowEvent& event : eventList) {
        if (event.eventType != SkillShowEvent::End) lastAction = &event;
        if (event.eventType != SkillShowEvent::Hit) continue;
        event.Type1Start = eventType1Num == 0;
        ++eventType1Num;
        lastHit = &event;
    }
    lastHit->Type1End = true;
    lastAction->ExecuteFinal = true;
}

bool BaseSkillEff::UpdataEvent(int startIndex, float currentTime, int& index) {
    HOOK_RETURN(this, startIndex, currentTime, engine::hook::Out(index));
    bool ended = false;
    for (index = startIndex; index < int(eventList.size()) && currentTime >= eventList[size_t(index)].Time;) {
        const SkillShowEvent& event = eventList[size_t(index++)];
        RunEvent(event);
        ended |= event.eventType == SkillShowEvent::End;
    }
    return ended;
}

void BaseSkillEff::RunEvent(const SkillShowEvent& showEvent) {
    switch (showEvent.eventType) {
    case SkillShowEvent::End: return ExecuteEnd();
    case SkillShowEvent::Hit:
    case SkillShowEvent::Special:
    case SkillShowEvent::EffOnTargets: return ExecuteAll(showEvent.eventType, &showEvent);
    case SkillShowEvent::EffOnRaider: return PlayEffOnRaider(showEvent.Param_int0);
    case SkillShowEvent::Sound: return BaseMono::SoundPlay(showEvent.Param_int0);
    case SkillShowEvent::Ghost:
        if (m_raiderRole && m_raiderRole->m_roleMono && !m_skillShow()->fireAni.empty())
            m_raiderRole->m_roleMono->GhostAndPlay(m_skillShow()->fireAni, showEvent.Param_str0);
    }
}

// Of the enemies that the player strikes, the HUD shows the wave's main boss, else another boss, else the first.
static RoleNews* BetterFocus(RoleNews* focus, RoleNews* struck) {
    if (!focus) return struck;
    return struck->isBoss() && !BattleCache::Inst().IsMainBoss(focus->FirstActorID()) ? struck : focus;
}

void BaseSkillEff::ExecuteAll(int eventType, const SkillShowEvent* showEvent) {
    HOOK(this, eventType, showEvent);
    const bool isHit = eventType == SkillShowEvent::Hit;
    if (isHit) {
        ++ExecuteNum;
        HurtTotalValue = 0;
    }
    const bool byPlayer = m_raiderRole && m_raiderRole->group() == RoleNews::PlayerSide;
    RoleNews* focus = nullptr;
    // A copy, because what happens to a target may check this effect's range anew.
    for (const SkillTarget& each : std::vector(m_targetList)) {
        m_lastAllTargetList.insert(each);
        if (showEvent && showEvent->Type1Start) Execute(each);
        if (isHit) ExecuteResult(each, showEvent);
        if (eventType == SkillShowEvent::Special && SpecialCheck(each)) {
            ExecuteSpecial(each);
            SelfExecuteSpecial(each);
        }
        if (eventType == SkillShowEvent::EffOnTargets) PlayEffToTarget(each, showEvent);
        if (each.IsCell()) continue;
        if (byPlayer && each.role->group() == RoleNews::EnemySide) focus = BetterFocus(focus, each.role);
        if (showEvent && showEvent->ExecuteFinal) NoteLastBlow(*each.role);
    }
    if (focus) Tol::inst().Notify(NotifyConst::CLICK_ROLE, {focus});
    if (isHit) RaiderHpUp(HurtTotalValue);
}

void BaseSkillEff::NoteLastBlow(RoleNews& unit) {
    if (IsDodgedBy(unit)) ++unit.dodgeLevel;
    if (Tol::inst().IsAtkSkillEff(*m_skillEff())) unit.SkillEffFight(false);
    if (skillSource == NormalAttack && m_raiderRole) unit.SetlastRaider(m_raiderRole->newsID());
}

bool BaseSkillEff::IsResistedBy(const RoleNews& unit) const {
    return m_skillEff()->effectLevel < unit.actor->effectLevel;
}

bool BaseSkillEff::IsDodgedBy(const RoleNews& unit) const {
    return m_skillEff()->dodge == 1 && unit.IsHaveEffect(EFFECT::DODGE);
}

namespace {
// The outcome of one hit on one unit.
struct Blow {
    VALUETYPE shown = VALUETYPE::NOPLAY;
    int toHealth = 0, toShield = 0;
    bool hurts = false;   // the unit flinches
    bool reaches = false; // nothing has blocked it
};
} // namespace

static Blow Receive(RoleNews& unit, const BaseAttack& attack, int value) {
    const auto kind = EFFECT(attack.m_skillAttack->type);
    if (kind == EFFECT::HELPONE || kind == EFFECT::HELPBIG) {
        const bool bleeds = unit.IsHaveEffect(EFFECT::BLEED);
        return {bleeds ? VALUETYPE::NOHELP : VALUETYPE::HELP, bleeds ? 0 : value, 0, false, true};
    }
    if (kind == EFFECT::SHIELD) {
        unit.ShieldChange(value, attack.m_skillAttack->parameterH);
        return {};
    }
    if (unit.IsHaveEffect(EFFECT::GOD)) return {.shown = VALUETYPE::GOD, .hurts = true};
    if (unit.ShieldValue() < 1 || kind == EFFECT::FORCEHURT)
        return {attack.m_isCrit ? VALUETYPE::CRIT : VALUETYPE::NORMAL, value, 0, true, true};
    const int taken = TakeFromShield(unit, value);
    return {VALUETYPE::ABSORPTION, value - taken, taken, true, true};
}

void BaseSkillEff::ExecuteResult(SkillTarget target, const SkillShowEvent* showEvent) {
    HOOK(this, target, showEvent);
    BaseAttack* attack = GetBaseAttack(target.role);
    if (!attack) return;
    RoleNews& unit = *target.role;
    const SkilleffData& row = *m_skillEff();
    const int value = attack->ResultValue(showEvent);

    Blow blow;
    if (IsResistedBy(unit))
        blow.shown = row.failureTips != 0 ? VALUETYPE::SKILLINVALID : VALUETYPE::NOPLAY;
    else if (IsDodgedBy(unit))
        blow.shown = VALUETYPE::DODGE;
    else
        blow = Receive(unit, *attack, value);

    if (blow.hurts) HurtTotalValue += blow.toHealth + blow.toShield;
    if (blow.toHealth != 0) unit.HPChange(blow.toHealth, true);
    std::string parts;
    if (blow.reaches && row.breakType > 0)
        for (Vector2 cell : GetTargetBody(&unit))
            if (const auto bone = unit.AttackPart(row.breakType, blow.toHealth, cell); parts.find(bone) == parts.npos)
                parts += "|" + bone;
    KillAbout(&unit);
    HitEffPlay(&unit, parts, blow.hurts, showEvent);

    if (blow.shown == VALUETYPE::NOPLAY || !unit.m_roleMono) return;
    Ref<BattleHitNum> number = BattleHitNumDic[&unit];
    if (!number) {
        number = BattleCache::Inst().GetBattleHitNum();
        if (number) {
            number->Init(blow.shown, &unit, EFFECT(attack->m_skillAttack->type));
            number->whenEnded = {this, [this, &unit, number] {
                                     if (BattleHitNumDic[&unit] == number) BattleHitNumDic.erase(&unit);
                                 }};
            BattleHitNumDic[&unit] = number;
        }
    }
    if (number) number->ShowHitNum(blow.toHealth, blow.toShield);
    if (!IsFinalExecuteType1()) return;
    if (number) number->HitEnd();
    BattleHitNumDic.erase(&unit);
}

bool BaseSkillEff::SpecialCheck(SkillTarget target) {
    HOOK_RETURN(this, target);
    if (target.IsCell()) return true;
    const SkilleffData& row = *m_skillEff();
    if (IsResistedBy(*target.role)) {
        if (row.failureTips != 0) ShowOver(*target.role, VALUETYPE::SKILLINVALID, row.type);
        return false;
    }
    if (!IsDodgedBy(*target.role)) return true;
    ShowOver(*target.role, VALUETYPE::DODGE, row.type);
    return false;
}

void BaseSkillEff::RaiderHpUp(int hurtValue) {
    HOOK(this, hurtValue);
    if (!m_raiderRole || hurtValue == 0 || !m_skillAttak) return;
    const float damage = std::abs(float(hurtValue));
    if (m_skillAttak->parameterI > 0) StealLife(damage);
    if (m_skillAttak->parameterJ > 0) {
        m_raiderRole->ShieldChange(Factors::Whole(m_skillAttak->parameterJ * damage), 1);
        PlayEffOn(*m_raiderRole, ShieldGainEff, m_raiderRole, m_raiderRole);
    }
}

void BaseSkillEff::StealLife(float damage) {
    RoleNews& user = *m_raiderRole;
    const bool bleeds = user.IsHaveEffect(EFFECT::BLEED);
    const int healed = bleeds ? 0 : Factors::Whole(m_skillAttak->parameterI * damage);
    if (healed > 0) {
        user.HPChange(healed, true);
        PlayEffOn(user, LifeStealEff, &user, &user);
    }
    if (user.m_roleMono && !m_raiderHitNum) {
        m_raiderHitNum = BattleCache::Inst().GetBattleHitNum();
        if (!m_raiderHitNum) return;
        m_raiderHitNum->Init(bleeds ? VALUETYPE::NOHELP : VALUETYPE::HELP2, &user, EFFECT::HELPONE,
                             user.actorShow ? user.actorShow->bone : "");
        m_raiderHitNum->whenEnded = {this, [this, number = m_raiderHitNum] {
                                         if (m_raiderHitNum == number) m_raiderHitNum = nullptr;
                                     }};
    }
    if (!m_raiderHitNum) return;
    m_raiderHitNum->ShowHitNum(healed);
    if (IsFinalExecuteType1()) std::exchange(m_raiderHitNum, nullptr)->HitEnd();
}

void BaseSkillEff::KillAbout(RoleNews* target) {
    HOOK(this, target);
    CreditKill(*target, m_raiderRole, skillSource, m_raider, m_raiderExcelId);
}

void BaseSkillEff::ExecuteEnd() {
    HOOK(this);
    m_effUseNum += 0.5f;
    if (!m_raiderRole) return;
    m_raiderRole->m_usedSkillEff.insert(m_skillEffID);
    if (CritAttack) ++m_raiderRole->criticalLevel;
    if (Tol::inst().IsAtkSkillEff(*m_skillEff())) m_raiderRole->SkillEffFight(true);
}

void BaseSkillEff::Execute(SkillTarget target) { HOOK(this, target); }
void BaseSkillEff::ExecuteSpecial(SkillTarget target) { HOOK(this, target); }
void BaseSkillEff::SelfExecuteSpecial(SkillTarget target) { HOOK(this, target); }

void BaseSkillEff::CheckUseNum() {
    HOOK(this);
    if (std::exchange(m_effUseNum, 0.0f) <= 0) return;
    ++m_useNum;
    if (const auto statistics = Tol::inst().m_battleStatistics) statistics->SkillEffTrigger(m_skillEffID);
    if (!HasUsesLeft()) {
        if (m_skillEff()->trigger > 0 && m_raiderRole) m_raiderRole->TriggerSkillRemove(m_skillEffID);
        DestoryPassiveEff();
    }
    IsAllTargetCleared = false;
}

void BaseSkillEff::AddAttack(int attackID, RoleNews* unit) {
    m_resultDic[unit] = battle.New<BaseAttack>(attackID, unit, m_raiderRole, int(m_targetList.size()), this,
                                               int(GetTargetBody(unit).size()), skillPlus);
}

BaseAttack* BaseSkillEff::GetBaseAttack(RoleNews* target) const {
    HOOK_RETURN(this, target);
    const auto found = m_resultDic.find(target);
    return found == m_resultDic.end() ? nullptr : found->second;
}

float BaseSkillEff::Property(RoleNews* role, PROPERTY property) const {
    HOOK_RETURN(this, role, property);
    return Factors::Of(role, property);
}

bool BaseSkillEff::IsFinalExecuteType1() const {
    HOOK_RETURN(this);
    return ExecuteNum >= eventType1Num;
}
