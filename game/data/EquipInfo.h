// One piece of equipment and what it gives to its wearer.
#pragma once
#include "game/data/PropertyDic.h"

#include "game/Common.h"

namespace Tolvan::W5::Common {
struct ProtoEquipment;
}

class EquipInfo {
public:
    EquipInfo() = default;
    explicit EquipInfo(const Tolvan::W5::Common::ProtoEquipment& info) { Refresh(info); }

    std::string Id;      // this particular piece's; "" for a preview
    int HeroId = 0;      // who wears it, or 0
    int EquipmentId = 0; // its row
    int Level = 0;
    bool IsLocked = false;
    std::pair<int, float> property1, property2, property3, property4; // property and value at level 0; {0, 0} is empty
    float levelPlus = 0;                                              // the factor that the level applies to them

    void Refresh(const Tolvan::W5::Common::ProtoEquipment& info);
    void CheckProperty();          // reads the properties and `levelPlus` from the piece's row
    void Makeup(int _equipmentId); // becomes the preview of such a piece
    float operator[](PROPERTY) const;
    PropertySet Properties() const; // the properties that it changes
    // Property 1 to 4, with its value times `_levelPlus`; 0 means the piece's own `levelPlus`. False if it is empty.
    bool PropertyIndex(int _index, std::pair<int, float>& _keyValue, float _levelPlus) const;
    std::string NameByQualityWord() const;

    struct Members;
};
struct EquipInfo::Members : MEMBERS(EquipInfo, Id, HeroId, EquipmentId, Level, IsLocked, levelPlus) {};

using EquipDic = OrderedMap<std::string, Ptr<EquipInfo>>; // by the id of the piece
