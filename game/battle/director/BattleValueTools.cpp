#include "game/battle/director/BattleValueTools.h"

#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCenter.h"
#include "game/data/DataTool.h"

#include <algorithm>

using engine::ToFloat, engine::ToInt;
using Properties = BattleValueTools::Properties;

namespace {
struct Shown {
    const char *label, *key, *extraKey;
    int factor; // its index among the mission's factors
    PROPERTY shown, flat, share;
    std::string ActorData::* flatText;
    std::string ActorData::* shareText;
    int (RoleNews::*extra)() const;
};
using enum PROPERTY;
constexpr Shown ShownValues[] = {
    {"ATK", "ra", "ea", 1, ATKSHOW, ATK, ATKPCT, &ActorData::atk, &ActorData::atkPct, &RoleNews::extraAtk},
    {"HP", "rh", "eh", 0, HPSHOW, HP, HPPCT, &ActorData::hp, &ActorData::hpPct, &RoleNews::extraMaxHp},
    {"DEF", "rd", "ed", 2, DEFSHOW, DEF, DEFPCT, &ActorData::def, &ActorData::defPct, &RoleNews::extraPdef},
    {"MDEF", "rm", "em", 3, MAGICDEFSHOW, MAGICDEF, MAGICDEFPCT, &ActorData::magicDef, &ActorData::magicDefPct,
     &RoleNews::extraMdef},
};
constexpr int Holes = 6;

void AddPairs(Properties& properties, const std::string& pairs, float factor = 1) {
    for (auto& pair : BaseData::SplitToStringList(pairs, '|'))
        for (auto& [property, value] : BaseData::SplitToSingleDict(pair, '|', '*'))
            BattleValueTools::AddProperty(properties, property, value * factor);
}

// Adds what a row gives: a weapon or a piece of equipment at the level `count`, or `count` stacks of a buff.
void AddRow(Properties& properties, const BaseData& row, int count) {
    if (row.baseDataType == DataEnum::Weapon) {
        auto& weapon = static_cast<const WeaponData&>(row);
        if (count > 0)
            BattleValueTools::AddProperty(properties, int(ATK), weapon.attack + weapon.attack_g * float(count - 1));
        AddPairs(properties, weapon.unlockAttr);
    } else if (row.baseDataType == DataEnum::Equipment) {
        auto& piece = static_cast<const EquipmentData&>(row);
        const auto factors = BaseData::SplitListToDict<float>(piece.strengthenValue, '|');
        const float factor = factors.contains(count + 1) ? factors.at(count + 1) : 1;
        for (auto* attribute : {&piece.attribute1, &piece.attribute2, &piece.attribute3, &piece.attribute4})
            AddPairs(properties, *attribute, factor);
    } else if (row.baseDataType == DataEnum::Skillbuff) {
        auto& buff = static_cast<const SkillbuffData&>(row);
        BattleValueTools::AddProperty(properties, buff.type,
                                      ToFloat(buff.parameterA) * float(buff.stackedSystem ? 1 : count));
    } else
        engine::LogError("{0}", row.baseDataType);
}
} // namespace

BattleValueTools::Snapshot BattleValueTools::Add(RoleNews& hero) {
    HOOK_RETURN(hero);
    Snapshot snapshot;
    auto put = [&](auto key, auto value) { snapshot[Format("{0}", key)] = Format("{0}", value); };
    for (int factor = 0; factor < 4; ++factor)
        put(Format("b{0}", factor), Tol::inst().battleManager->GetAttrPro(factor, RoleNews::PlayerSide));
    put("id", hero.actor->id);
    put("lv", hero.lv());
    for (auto& value : ShownValues) put(value.key, hero.Property(value.shown));
    for (auto& value : ShownValues) put(value.extraKey, (hero.*value.extra)());
    hero.ReadBuffToDic(snapshot);

    const DataCenter& player = *DataCenter::Instance();
    if (auto& info = hero.m_HeroInfo) {
        if (hero.weapon && info->WeaponInfomation) put(hero.weapon->id, info->WeaponInfomation->Level);
        for (auto* worn : {&info->Armor, &info->Belt, &info->Emblem})
            if (auto piece = player.Equips.find(*worn); piece != player.Equips.end())
                put(piece->second->EquipmentId, piece->second->Level);
        info->StigmataInfo.ReadStimataToDic(snapshot);
    }
    for (auto& [id, weapon] : player.Weapons)
        if (!weapon->IsLocked && weapon->Prototype->IsLinkedTo(hero.FirstActorID()))
            snapshot.emplace(std::to_string(id), "0");
    return snapshot;
}

int BattleValueTools::CheckRoleDic(const Snapshot& snapshot) {
    HOOK_RETURN(snapshot);
    Tol& tol = Tol::inst();
    auto text = [&](std::string_view key) { return snapshot.contains(key) ? snapshot.at(key) : ""; };
    auto& actor = tol.GetExcelData<ActorData>(ToInt(text("id")));
    if (!actor) return 1;

    Properties properties;
    for (auto& value : ShownValues) {
        AddProperty(properties, int(value.flat), StrToFloatProperty((*actor).*value.flatText, ToInt(text("lv"))));
        AddProperty(properties, int(value.share), StrToFloatProperty((*actor).*value.shareText, ToInt(text("lv"))));
    }
    std::array<int, Holes> marks{};
    for (int hole = 0; hole < Holes; ++hole) {
        const int id = ToInt(text(std::to_string(hole)));
        marks[size_t(hole)] = id;
        if (auto& mark = tol.GetExcelData<StigmataData>(id)) AddProperty(properties, mark->attribute, mark->value);
    }
    if (auto& chain = tol.GetExcelData<StigmatacombiData>(StigmataInfo::CheckChain(marks)))
        AddPairs(properties, chain->attribute);
    for (auto& [key, count] : snapshot)
        if (auto row = ToInt(key) >= Holes ? tol.GetBaseData(ToInt(key)) : nullptr)
            AddRow(properties, *row, ToInt(count));

    engine::LogError("{0} [{1}]", actor->NameByWord(), actor->id);
    for (auto& value : ShownValues) {
        const float computed = ToFloat(text(Format("b{0}", value.factor))) *
                               (properties[int(value.flat)] + ToFloat(text(value.extraKey))) *
                               (1 + properties[int(value.share)]);
        const float reported = ToFloat(text(value.key));
        engine::LogError("{0}: {1}==>>>{2}====>{3}%", value.label, computed, reported, (computed / reported - 1) * 100);
    }
    return 1;
}

float BattleValueTools::StrToFloatProperty(const std::string& text, int level) {
    HOOK_RETURN(text, level);
    return DataTool::StringToSingle(text, level);
}

void BattleValueTools::AddProperty(Properties& properties, int property, float value) {
    HOOK(properties, property, value);
    auto isOf = [&](const Shown& shown) { return property == int(shown.flat) || property == int(shown.share); };
    if (std::ranges::any_of(ShownValues, isOf)) properties[property] += std::max(0.0f, value);
}
