// The bonuses of one unit against another, which attacks and buffs share. A unit that is none has no properties.
#pragma once

class RoleNews;
enum class PROPERTY : int;

namespace Factors {

float Of(const RoleNews* unit, PROPERTY property);
float Limited(float bonus); // to what a bonus on damage can be
// `skillPlus` says whose bonus counts: 2 that of normal attacks, 0 that of unique skills, else neither.
float HurtSkill(const RoleNews* raider, const RoleNews* target, int skillPlus);
float HelpSkill(const RoleNews* raider, const RoleNews* target, int skillPlus);
float General(const RoleNews* raider, const RoleNews* target); // the bonus on all damage, with those by race
float Draw(RoleNews* raider);                                  // its next random number, or the battle's
int Whole(float value);                                        // towards 0, and never beyond what hit points can hold

} // namespace Factors
