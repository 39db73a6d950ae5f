#include "game/battle/effects/Outcome.h"

#include "game/battle/Battle.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleStatistics.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/hud/BattleHitNum.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/EffManager.h"
#include "game/battle/view/RoleMono.h"
#include "game/facade/Tol.h"

int TakeFromShield(RoleNews& unit, int damage) {
    const int taken = std::max(damage, -unit.ShieldValue());
    unit.ShieldChange(taken, 0);
    return taken;
}

void CreditKill(RoleNews& unit, RoleNews* killer, int skillSource, engine::Object* raider, int raiderExcelId) {
    if (unit.Hp() != 0 || unit.killerNewsId() != 0) return;
    unit.Killer(killer ? killer->newsID() : -1, skillSource);
    if (const auto statistics = Tol::inst().m_battleStatistics) statistics->Kill(unit.newsID(), raider, raiderExcelId);
}

void ShowOver(RoleNews& unit, VALUETYPE kind, int effectType, int value, const SkillbuffData* buff) {
    const auto number = unit.m_roleMono ? BattleCache::Inst().GetBattleHitNum() : nullptr;
    if (!number) return;
    number->Init(kind, &unit, EFFECT(effectType));
    number->ShowHitNum(value, 0, buff);
    number->HitEnd();
}

EffInfo* PlayEffOn(RoleNews& unit, int effID, Value target, Value raider, const std::string& bone) {
    if (!unit.m_roleMono) return nullptr;
    auto* eff = battle.New<EffInfo>(effID, unit.m_roleMono->effControl, std::move(target), std::move(raider));
    if (!bone.empty()) eff->m_boneName = bone;
    Tol::inst().effManager->PlayEff(eff);
    return eff;
}
