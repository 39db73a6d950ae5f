// The values that a unit has by itself, before buffs: a hero's from the player's record, a monster's from its row and
// its level. The hero screens make one too, to show a unit's values.
#pragma once
#include "game/Common.h"
#include "game/data/PropertyDic.h"

class HeroInfo;
struct ActorData;

class RoleProperty {
public:
    void Init(const ActorData& _actor, int _lv, HeroInfo* _HeroInfo);
    float Item(PROPERTY id) const; // the four shown values include their percentages; 0 for what it lacks
    void SetItem(PROPERTY id, float value);
    static float StrToFloatProperty(const std::string& _value, int _lv); // "100", or "100|10" with its growth per level

    PropertyDic dic_property;
    using Members = MEMBERS(RoleProperty, dic_property);
};
