// The bonuses of one unit against another, which attacks and buffs share. A null unit has no properties.
#pragma once

class RoleNews;
enum class PROPERTY : int;

namespace Factors {

// Reads properties through the attack or buff that asks, as scripts can replace its `Property`.
class Reader {
public:
    template <class T>
    Reader(const T& asks)
        : asks_(&asks), read_([](const void* asks, RoleNews* unit, PROPERTY property) {
              return static_cast<const T*>(asks)->Property(unit, property);
          }) {}
    float operator()(RoleNews* unit, PROPERTY property) const { return read_(asks_, unit, property); }

private:
    const void* asks_;
    float (*read_)(const void*, RoleNews*, PROPERTY);
};

float Of(const RoleNews* unit, PROPERTY property);
float Limited(float bonus); // clamped to the limits of a bonus on damage
// `skillPlus` says whose bonus counts: 2 that of normal attacks, 0 that of unique skills, else neither.
float HurtSkill(Reader of, RoleNews* raider, RoleNews* target, int skillPlus);
float HelpSkill(Reader of, RoleNews* raider, RoleNews* target, int skillPlus);
float General(Reader of, RoleNews* raider, RoleNews* target); // the bonus on all damage, with those by race
float Draw(RoleNews* raider);                                 // the raider's next random number, or the battle's
int Whole(float value);                                       // towards 0, and within what hit points can hold

} // namespace Factors
