// One hero: what the server reports about it, and the values that follow from its level, its stars and what it wears.
//
//   hero.InitHero(record);
//   hero.FinalUpgradeHero(&store.Equips, &store.Weapons);
//   hero[PROPERTY::ATKSHOW]
#pragma once
#include "game/data/EquipInfo.h"
#include "game/data/StigmataInfo.h"
#include "game/data/WeaponInfo.h"
#include "game/net/wire/Enumerations.h"

#include <span>

struct ActorbreachData;
struct ActorData;
struct SuitData;

namespace Tolvan::W5::Common {
struct ProtoExploreFloorHero;
struct ProtoHero;
} // namespace Tolvan::W5::Common

class HeroInfo {
public:
    using EquipList = std::span<const EquipInfo* const>;
    using WeaponList = std::span<const WeaponInfo* const>;
    using EquipmentType = Tolvan::W5::Common::EquipmentType;
    using HeroState = Tolvan::W5::Common::HeroState;
    using ProtoExploreFloorHero = Tolvan::W5::Common::ProtoExploreFloorHero;
    using ProtoHero = Tolvan::W5::Common::ProtoHero;

    explicit HeroInfo(Ptr<ActorData> prototype); // as every player starts with it: locked

    Ptr<ActorData> Prototype;
    int Id = 0; // its actor row
    int Level = 0, Exp = 0;
    int Star = 0; // how often it has broken through
    HeroState State{};
    int Weapon = 0;                  // the row of the one it uses
    std::string Armor, Belt, Emblem; // ids of the pieces it wears
    int FashionId = 0;
    ::StigmataInfo StigmataInfo;
    bool noInit = false;                     // the server has reported it
    int LastExp = 0, LastLevel = 0;          // before the server's last report
    Ptr<ProtoExploreFloorHero> exploreFloor; // in the exploration
    Ptr<WeaponInfo> WeaponInfomation;        // of the weapon it uses
    std::vector<int> Suits;                  // ids of the complete suits that the hero wears
    PropertyDic dic_property;
    int AIStrage1 = 0, AIStrage2 = 0, AIStrage3 = 0; // plans of the computer player, for opponents

    // ---- the server's records. False for a record of another hero. The values aren't recomputed.
    bool InitHero(const Ptr<ProtoHero>& hero);
    void SaveCurrent();
    bool UpdateProtoFloorHero(const Ptr<ProtoExploreFloorHero>& _hero);
    void UpdateAIStrategy(int strategy); // three plans, a byte each; 0 is the hero's own

    // ---- values. Recomputes all of them from the pieces that name this hero as their wearer. Either map may be null.
    // `worn` are the hero's own pieces, if the caller already knows them.
    void FinalUpgradeHero(const EquipDic* allEquips, const WeaponDic* allWeapons, const EquipList* worn = nullptr);
    float operator[](PROPERTY key) const;
    void Set(PROPERTY key, float value) { dic_property[key] = value; }
    void PropertyDicClone(PropertyDic& _dic) const;
    float StringToSingle(std::string_view conf) const; // "base|growth" at its level
    // The sum of what the equipment, the weapons and the marks add.
    float CalculateProperty(PROPERTY property, EquipList equips, WeaponList weapons) const;
    float CalculateProperty_Min(PROPERTY property, float initValue, EquipList equips, WeaponList weapons,
                                float defaultValue) const;

    void SuitUp(const EquipDic* equips);
    using Worn = std::array<int, 4>; // rows of what is worn, by EquipmentType; 0 for nothing
    static bool SuitUp(const SuitData& suitConf, const Worn& dict);

    struct Members;

private:
    struct Growth {
        float base, growth;
    };
    std::vector<Growth> growths_;                // of each property, in the order of the list in the source
    std::vector<Ptr<ActorbreachData>> breaches_; // its rows
    std::vector<int> linkedWeapons_;             // rows of the weapons that strengthen the hero
};
