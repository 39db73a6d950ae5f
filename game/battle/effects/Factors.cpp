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

static float ByKind(const RoleNews* unit, int skillPlus, PROPERTY ofNormal, PROPERTY ofUnique) {
    return skillPlus == BaseSkillEff::NormalAttack  ? Of(unit, ofNormal)
           : skillPlus == BaseSkillEff::UniqueSkill ? Of(unit, ofUnique)
                                                    : 0;
}

float HurtSkill(const RoleNews* raider, const RoleNews* target, int skillPlus) {
    return Of(raider, SKILLPLUS) +
           (ByKind(raider, skillPlus, NORMALSKILLPLUS, ZXCPLUS1) - ByKind(target, skillPlus, NORMALSKILLDEF, ZXCDEF1));
}

float HelpSkill(const RoleNews* raider, const RoleNews* target, int skillPlus) {
    return Of(raider, HELPPLUS) + Of(target, BEARHELPPLUS) + Of(raider, SKILLPLUS) +
           ByKind(raider, skillPlus, NORMALSKILLPLUS, ZXCPLUS1);
}

static float ByRace(const RoleNews* unit, const RoleNews* other, const std::array<PROPERTY, 3>& races) {
    const int race = other ? other->actor->race : 0;
    return race >= 1 && race <= 3 ? Of(unit, races[size_t(race - 1)]) : 0;
}

float General(const RoleNews* raider, const RoleNews* target) {
    return Of(raider, HURTPLUS) - Of(target, HURTDEF) +
           ByRace(raider, target, {HUMANPLUS, MACHINEPLUS, BIOCHEMISTRYPLUS}) -
           ByRace(target, raider, {HUMANDEF, MACHINEDEF, BIOCHEMISTRYDEF});
}

float Draw(RoleNews* raider) {
    if (raider) return raider->RandomValue();
    const auto director = Tol::inst().battleManager;
    return director ? director->RandomValue() : 0;
}

int Whole(float value) { return std::isnan(value) ? 0 : int(std::clamp(value, -1e9f, 1e9f)); }

} // namespace Factors
