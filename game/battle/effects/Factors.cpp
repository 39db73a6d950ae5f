#include "game/battle/effects/Factors.h"

#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"
#include "game/facade/Tol.h"

#include <cmath>

namespace Factors {
using enum PROPERTY;

float Of(const RoleNews* unit, PROPERTY property) { return unit ? unit->Property(property) : 0; }

float Limited(float bonus) { return std::clamp(bonus, -0.75f, 3.0f); }

static float ByKind(Reader of, RoleNews* unit, int skillPlus, PROPERTY ofNormal, PROPERTY ofUnique) {
    return skillPlus == BaseSkillEff::NormalAttack  ? of(unit, ofNormal)
           : skillPlus == BaseSkillEff::UniqueSkill ? of(unit, ofUnique)
                                                    : 0;
}

float HurtSkill(Reader of, RoleNews* raider, RoleNews* target, int skillPlus) {
    return of(raider, SKILLPLUS) + (ByKind(of, raider, skillPlus, NORMALSKILLPLUS, ZXCPLUS1) -
                                    ByKind(of, target, skillPlus, NORMALSKILLDEF, ZXCDEF1));
}

float HelpSkill(Reader of, RoleNews* raider, RoleNews* target, int skillPlus) {
    return of(raider, HELPPLUS) + of(target, BEARHELPPLUS) + of(raider, SKILLPLUS) +
           ByKind(of, raider, skillPlus, NORMALSKILLPLUS, ZXCPLUS1);
}

static float ByRace(Reader of, RoleNews* unit, const RoleNews* other, const std::array<PROPERTY, 3>& races) {
    const int race = other ? other->actor->race : 0;
    return race >= 1 && race <= 3 ? of(unit, races[size_t(race - 1)]) : 0;
}

float General(Reader of, RoleNews* raider, RoleNews* target) {
    return of(raider, HURTPLUS) - of(target, HURTDEF) +
           ByRace(of, raider, target, {HUMANPLUS, MACHINEPLUS, BIOCHEMISTRYPLUS}) -
           ByRace(of, target, raider, {HUMANDEF, MACHINEDEF, BIOCHEMISTRYDEF});
}

float Draw(RoleNews* raider) {
    if (raider) return raider->RandomValue();
    const auto director = Tol::inst().battleManager;
    return director ? director->RandomValue() : 0;
}

int Whole(float value) { return std::isnan(value) ? 0 : int(std::clamp(value, -1e9f, 1e9f)); }

} // namespace Factors
