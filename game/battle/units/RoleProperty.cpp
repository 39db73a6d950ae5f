#include "game/battle/units/RoleProperty.h"

#include "engine/base/Strings.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/data/HeroInfo.h"

namespace {
using enum PROPERTY;
const std::pair<PROPERTY, std::string ActorData::*> columns[] = {
    {HP, &ActorData::hp},
    {HPPCT, &ActorData::hpPct},
    {ATK, &ActorData::atk},
    {ATKPCT, &ActorData::atkPct},
    {DEF, &ActorData::def},
    {DEFPCT, &ActorData::defPct},
    {MAGICDEF, &ActorData::magicDef},
    {MAGICDEFPCT, &ActorData::magicDefPct},
    {CRITCHANCE, &ActorData::critchance},
    {CRITCOEFFICIENT, &ActorData::critcoefficient},
    {CRITDEF, &ActorData::critdef},
    {CD, &ActorData::cd},
    {HURTMIN, &ActorData::hurtmin},
    {HURTPLUS, &ActorData::hurtplus},
    {HURTDEF, &ActorData::hurtdef},
    {PHURTPLUS, &ActorData::phurtplus},
    {PHURTDEF, &ActorData::phurtdef},
    {MHURTPLUS, &ActorData::mhurtplus},
    {MHURTDEF, &ActorData::mhurtdef},
    {HUMANPLUS, &ActorData::humanplus},
    {BIOCHEMISTRYPLUS, &ActorData::biochemistryplus},
    {MACHINEPLUS, &ActorData::machineplus},
    {HUMANDEF, &ActorData::humandef},
    {BIOCHEMISTRYDEF, &ActorData::biochemistrydef},
    {MACHINEDEF, &ActorData::machinedef},
    {HELPPLUS, &ActorData::helpplus},
    {BEARHELPPLUS, &ActorData::bearhelpplus},
    {SKILLPLUS, &ActorData::skillplus},
    {NORMALSKILLPLUS, &ActorData::normalskillplus},
    {ZXCPLUS1, &ActorData::zxcplus1},
    {NORMALSKILLDEF, &ActorData::normalskilldef},
    {ZXCDEF1, &ActorData::zxcdef1},
    {SHIELD, &ActorData::shield},
};
} // namespace

void RoleProperty::Init(const ActorData& _actor, int _lv, HeroInfo* _HeroInfo) {
    HOOK(this, _actor, _lv, _HeroInfo);
    if (_HeroInfo) return _HeroInfo->PropertyDicClone(dic_property);
    for (auto [id, column] : columns) dic_property[id] = StrToFloatProperty(_actor.*column, _lv);
}

float RoleProperty::Item(PROPERTY id) const {
    HOOK_RETURN(this, id);
    auto shown = [this](PROPERTY base, PROPERTY share) {
        return dic_property.Get(base) * (1 + dic_property.Get(share));
    };
    switch (id) {
    case HPSHOW: return shown(HP, HPPCT);
    case ATKSHOW: return shown(ATK, ATKPCT);
    case DEFSHOW: return shown(DEF, DEFPCT);
    case MAGICDEFSHOW: return shown(MAGICDEF, MAGICDEFPCT);
    default: return dic_property.Get(id);
    }
}

void RoleProperty::SetItem(PROPERTY id, float value) {
    HOOK(this, id, value);
    dic_property[id] = value;
}

float RoleProperty::StrToFloatProperty(const std::string& _value, int _lv) {
    HOOK_RETURN(_value, _lv);
    if (_value.empty()) return 0;
    const float growth = _value.find('|') == _value.npos ? 0 : Strict::Part<float>(_value, 1);
    return Strict::Part<float>(_value, 0) + growth * float(_lv - 1);
}
