#include "game/data/HeroInfo.h"

#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCenter.h"
#include "game/data/DataTool.h"
#include "game/facade/Tol.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"

#include <algorithm>
#include <limits>

struct HeroInfo::Members
    : MEMBERS(HeroInfo, Id, Level, Exp, Star, State, Weapon, Armor, Belt, Emblem, FashionId, StigmataInfo, LastExp,
              LastLevel, WeaponInfomation, Suits, dic_property, AIStrage1, AIStrage2, AIStrage3) {};
RECORDS(HeroInfo);

namespace {
// The table columns of each stored property: the value that grows with the level, and what a new star adds.
struct Column {
    PROPERTY id;
    std::string ActorData::* actor;
    float ActorbreachData::* breach = nullptr;
};
constexpr Column Columns[] = {
    {PROPERTY::HP, &ActorData::hp, &ActorbreachData::hp},
    {PROPERTY::HPPCT, &ActorData::hpPct},
    {PROPERTY::ATK, &ActorData::atk, &ActorbreachData::atk},
    {PROPERTY::ATKPCT, &ActorData::atkPct},
    {PROPERTY::DEF, &ActorData::def, &ActorbreachData::def},
    {PROPERTY::DEFPCT, &ActorData::defPct},
    {PROPERTY::MAGICDEF, &ActorData::magicDef, &ActorbreachData::magicDef},
    {PROPERTY::MAGICDEFPCT, &ActorData::magicDefPct},
    {PROPERTY::CRITCHANCE, &ActorData::critchance},
    {PROPERTY::CRITCOEFFICIENT, &ActorData::critcoefficient},
    {PROPERTY::CRITDEF, &ActorData::critdef},
    {PROPERTY::CD, &ActorData::cd},
    {PROPERTY::HURTMIN, &ActorData::hurtmin},
    {PROPERTY::HURTPLUS, &ActorData::hurtplus, &ActorbreachData::hurtplus},
    {PROPERTY::HURTDEF, &ActorData::hurtdef, &ActorbreachData::hurtdef},
    {PROPERTY::PHURTPLUS, &ActorData::phurtplus},
    {PROPERTY::PHURTDEF, &ActorData::phurtdef},
    {PROPERTY::MHURTPLUS, &ActorData::mhurtplus},
    {PROPERTY::MHURTDEF, &ActorData::mhurtdef},
    {PROPERTY::HUMANPLUS, &ActorData::humanplus},
    {PROPERTY::BIOCHEMISTRYPLUS, &ActorData::biochemistryplus},
    {PROPERTY::MACHINEPLUS, &ActorData::machineplus},
    {PROPERTY::HUMANDEF, &ActorData::humandef},
    {PROPERTY::BIOCHEMISTRYDEF, &ActorData::biochemistrydef},
    {PROPERTY::MACHINEDEF, &ActorData::machinedef},
    {PROPERTY::HELPPLUS, &ActorData::helpplus},
    {PROPERTY::BEARHELPPLUS, &ActorData::bearhelpplus},
    {PROPERTY::SKILLPLUS, &ActorData::skillplus},
    {PROPERTY::NORMALSKILLPLUS, &ActorData::normalskillplus},
    {PROPERTY::ZXCPLUS1, &ActorData::zxcplus1},
    {PROPERTY::NORMALSKILLDEF, &ActorData::normalskilldef},
    {PROPERTY::ZXCDEF1, &ActorData::zxcdef1},
    {PROPERTY::SHIELD, &ActorData::shield},
};
static_assert(std::size(Columns) == 33);

} // namespace

HeroInfo::HeroInfo(Ptr<ActorData> prototype)
    : Prototype(std::move(prototype)), Id(Prototype->id), Level(Lenient::Part<int>(Prototype->initial, 1, '*', 1)),
      Star(Lenient::Part<int>(Prototype->initial, 0, '*')), Weapon(Lenient::Part<int>(Prototype->weaponId, 0, '*')) {
    auto& tables = Tol::inst().dataManager;
    if (auto& show = tables.TryGet<ActorshowData>(Prototype->actorShowId)) FashionId = show->fashionID;

    // Parses the hero's columns only once, because every login recomputes all heroes.
    for (auto& column : Columns) {
        const std::string_view text = (*Prototype).*column.actor;
        growths_.push_back({Lenient::Part<float>(text, 0), Lenient::Part<float>(text, 1)});
    }
    if (auto breaches = tables.TryGetAll<ActorbreachData>())
        for (auto& [id, row] : *breaches)
            if (row->actorId == Id) breaches_.push_back(row);
    if (auto weapons = tables.TryGetAll<WeaponData>())
        for (auto& [id, row] : *weapons)
            if (!row->unlockAttr.empty() && row->IsLinkedTo(Id)) linkedWeapons_.push_back(id);
}

bool HeroInfo::InitHero(const Ptr<ProtoHero>& hero) {
    HOOK_RETURN(this, hero);
    if (!hero || hero->Id != Id) return false;
    if (noInit) SaveCurrent();
    Level = hero->Level;
    Exp = hero->Exp;
    Star = hero->Star;
    // If an update has removed its weapon or outfit, the hero has the first one until that is back.
    auto& tables = Tol::inst().dataManager;
    Weapon = tables.TryGet<WeaponData>(hero->Weapon) ? hero->Weapon : Lenient::Part<int>(Prototype->weaponId, 0, '*');
    Armor = hero->Armor.value_or("");
    Belt = hero->Belt.value_or("");
    Emblem = hero->Emblem.value_or("");
    auto& show = tables.TryGet<ActorshowData>(Prototype->actorShowId);
    FashionId = tables.TryGet<FashionData>(hero->FashionId) || !show ? hero->FashionId : show->fashionID;
    State = HeroState::Opened;
    StigmataInfo.Init(std::array{hero->Hole1StigmataId, hero->Hole2StigmataId, hero->Hole3StigmataId,
                                 hero->Hole4StigmataId, hero->Hole5StigmataId, hero->Hole6StigmataId});
    if (!noInit) SaveCurrent();
    noInit = true;
    return true;
}

void HeroInfo::SaveCurrent() {
    HOOK(this);
    LastExp = Exp;
    LastLevel = Level;
}

bool HeroInfo::UpdateProtoFloorHero(const Ptr<ProtoExploreFloorHero>& _hero) {
    HOOK_RETURN(this, _hero);
    if (!_hero || _hero->HeroID != Id) return false;
    exploreFloor = _hero;

    // It wears the outfit of the player's own hero in its group, and uses the player's weapon if they have it.
    auto& player = *DataCenter::Instance();
    auto& tables = Tol::inst().dataManager;
    if (auto actors = tables.TryGetAll<ActorData>())
        for (auto& [id, actor] : *actors) {
            auto own = actor->group == Prototype->group ? player.Heros.find(id) : player.Heros.end();
            if (own == player.Heros.end()) continue;
            FashionId = own->second->FashionId;
            break;
        }
    Weapon = tables.TryGet<WeaponData>(_hero->WeaponID) ? _hero->WeaponID : 0;
    int level = 1, skillLevel = 1;
    if (Weapon == 0) {
        Weapon = Lenient::Part<int>(Prototype->weaponId, 0, '*');
        level = Lenient::Part<int>(Prototype->weaponId, 1, '*', 1);
        skillLevel = Lenient::Part<int>(Prototype->weaponId, 2, '*', 1);
    }
    if (auto own = player.Weapons.find(Weapon); own != player.Weapons.end())
        WeaponInfomation = own->second;
    else if (auto& row = tables.TryGetE<WeaponData>(Weapon))
        WeaponInfomation = engine::New(WeaponInfo(row, level, skillLevel));
    return true;
}

void HeroInfo::UpdateAIStrategy(int strategy) {
    HOOK(this, strategy);
    const auto plan = DataCenter::GetDefaultAIPlan(Id);
    auto choose = [&](int place) {
        const int told = strategy >> 8 * place & 0xFF;
        return told ? told : plan[size_t(place)];
    };
    AIStrage1 = choose(0);
    AIStrage2 = choose(1);
    AIStrage3 = choose(2);
}

// ---- values

void HeroInfo::FinalUpgradeHero(const EquipDic* allEquips, const WeaponDic* allWeapons, const EquipList* worn) {
    HOOK(this, allEquips, allWeapons);
    auto breach = std::ranges::find(breaches_, Star, [](auto& row) { return row->breachLevel; });

    static std::vector<const EquipInfo*> found; // lists for this call, which keep their memory for the next one
    static std::vector<const WeaponInfo*> weapons;
    found.clear();
    weapons.clear();
    if (allEquips && !worn)
        for (auto& [id, piece] : *allEquips)
            if (piece->HeroId == Id) found.push_back(piece.get());
    const EquipList equips = worn ? *worn : EquipList(found);
    if (allWeapons) {
        auto own = allWeapons->find(Weapon);
        if (own != allWeapons->end() && own->second != WeaponInfomation) WeaponInfomation = own->second;
        for (int id : linkedWeapons_)
            if (auto linked = allWeapons->find(id); linked != allWeapons->end())
                weapons.push_back(linked->second.get());
    }
    PropertySet given = StigmataInfo.dic_property.Keys(); // all others come from the hero alone
    for (auto* piece : equips) given.merge(piece->Properties());
    for (auto* weapon : weapons) given.merge(weapon->Properties());

    const bool scripts = engine::hook::loaded; // a script may have replaced steps that are otherwise skipped
    for (size_t i = 0; i < std::size(Columns); ++i) {
        const Column& column = Columns[i];
        float value = scripts ? StringToSingle((*Prototype).*column.actor)
                              : growths_[i].base + growths_[i].growth * float(Level - 1);
        if (column.breach && breach != breaches_.end()) value += (**breach).*column.breach;
        if (column.id == PROPERTY::ATK && WeaponInfomation) value += WeaponInfomation->Atk;
        if (column.id == PROPERTY::HURTMIN)
            value = CalculateProperty_Min(column.id, value, equips, weapons, std::numeric_limits<float>::max());
        else if (scripts || given.contains(column.id))
            value += CalculateProperty(column.id, equips, weapons);
        dic_property[column.id] = value;
    }
    if (allEquips) SuitUp(allEquips);
}

float HeroInfo::CalculateProperty(PROPERTY property, EquipList equips, WeaponList weapons) const {
    HOOK_RETURN(this, property, equips, weapons);
    return DataTool::GetPROPERTYValue(equips, property) + DataTool::GetPROPERTYValue(weapons, property) +
           StigmataInfo[property];
}

float HeroInfo::CalculateProperty_Min(PROPERTY property, float initValue, EquipList equips, WeaponList weapons,
                                      float defaultValue) const {
    HOOK_RETURN(this, property, initValue, equips, weapons, defaultValue);
    auto counted = [defaultValue](float value) { return value > 0 ? value : defaultValue; };
    return std::min({initValue, counted(DataTool::GetPROPERTYValue_Min(equips, property)),
                     counted(DataTool::GetPROPERTYValue_Min(weapons, property)), counted(StigmataInfo[property])});
}

float HeroInfo::operator[](PROPERTY key) const {
    HOOK_RETURN(this, key);
    auto raised = [this](PROPERTY value, PROPERTY share) {
        return dic_property.Get(value) * (1 + dic_property.Get(share));
    };
    switch (key) {
        using enum PROPERTY;
    case HPSHOW: return raised(HP, HPPCT);
    case ATKSHOW: return raised(ATK, ATKPCT);
    case DEFSHOW: return raised(DEF, DEFPCT);
    case MAGICDEFSHOW: return raised(MAGICDEF, MAGICDEFPCT);
    default: return dic_property.Get(key);
    }
}

void HeroInfo::PropertyDicClone(PropertyDic& _dic) const {
    HOOK(this, _dic);
    for (auto& [id, value] : dic_property) _dic[id] = value;
}

float HeroInfo::StringToSingle(std::string_view conf) const {
    HOOK_RETURN(this, conf);
    return DataTool::StringToSingle(conf, Level);
}

// ---- suits

// Whether one of the numbers in a suit's list fits; anything that isn't a number is skipped.
static bool Lists(std::string_view listed, auto fits) {
    for (;;) {
        const size_t end = listed.find('|');
        if (int one = 0; engine::TryParse(listed.substr(0, end), one) && fits(one)) return true;
        if (end == listed.npos) return false;
        listed.remove_prefix(end + 1);
    }
}
static bool Asks(std::string_view listed) {
    // Nearly every list begins with a plain number, and this is called for every hero and every suit.
    const auto end = std::ranges::find_if(listed, [](char c) { return c < '0' || c > '9'; });
    const auto digits = end - listed.begin();
    if (digits > 0 && digits < 10 && (end == listed.end() || *end == '|')) return true;
    return Lists(listed, [](int) { return true; });
}

void HeroInfo::SuitUp(const EquipDic* equips) {
    HOOK(this, equips);
    auto suits = Tol::inst().dataManager.TryGetAll<SuitData>();
    if (!equips || !suits) return;
    auto rowOf = [&](const std::string& piece) { // 0 for one that another hero wears now
        auto at = piece.empty() ? equips->end() : equips->find(piece);
        return at == equips->end() || at->second->HeroId != Id ? 0 : at->second->EquipmentId;
    };
    const Worn worn{rowOf(Belt), rowOf(Armor), rowOf(Emblem), Weapon}; // in the order of EquipmentType
    // A piece only completes a suit that it belongs to.
    auto& tables = Tol::inst().dataManager;
    int own[4] = {};
    for (size_t i = 0; i < 3; ++i)
        if (auto& piece = tables.TryGet<EquipmentData>(worn[i])) own[i] = piece->suitId;
    if (auto& weapon = tables.TryGet<WeaponData>(Weapon)) own[3] = weapon->suitId;
    Suits.clear();
    for (auto& [id, suit] : *suits) {
        const bool asks = suit->weaponId || Asks(suit->clothesId) || Asks(suit->badgeId) || Asks(suit->ornamentId);
        if ((!asks || std::ranges::count(own, id)) && SuitUp(*suit, worn)) Suits.push_back(id);
    }
}

// Whether the piece is one of those listed, and belongs to the suit. A list without a number requires none.
static bool Completes(int suit, std::string_view listed, int worn) {
    if (!Asks(listed)) return true;
    auto& row = Tol::inst().dataManager.TryGet<EquipmentData>(worn);
    return row && row->suitId == suit && Lists(listed, [worn](int one) { return one == worn; });
}

bool HeroInfo::SuitUp(const SuitData& suitConf, const Worn& dict) {
    HOOK_RETURN(suitConf, dict);
    if (suitConf.weaponId != 0) {
        if (dict[size_t(EquipmentType::Weapon)] != suitConf.weaponId) return false;
        auto& weapon = Tol::inst().dataManager.TryGet<WeaponData>(suitConf.weaponId);
        if (!weapon || weapon->suitId != suitConf.id) return false;
    }
    return Completes(suitConf.id, suitConf.clothesId, dict[size_t(EquipmentType::Armor)]) &&
           Completes(suitConf.id, suitConf.badgeId, dict[size_t(EquipmentType::Emblem)]) &&
           Completes(suitConf.id, suitConf.ornamentId, dict[size_t(EquipmentType::Belt)]);
}
