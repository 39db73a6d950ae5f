// One weapon. It belongs to a hero from the start, but the player may not own it yet.
#pragma once
#include "game/data/PropertyDic.h"

#include "game/Common.h"

struct WeaponData;

namespace Tolvan::W5::Common {
struct ProtoWeapon;
}

class WeaponInfo {
public:
    WeaponInfo(Ptr<WeaponData> conf, int level, int skillLevel);
    WeaponInfo(Ptr<WeaponData> conf, int level, int skillLevel, int heroId);

    int Id = 0; // its row
    int Level = 0, Exp = 0, SkillLevel = 0;
    float Atk = 0; // at its level
    Ptr<WeaponData> Prototype;
    int HeroId = 0;
    bool IsLocked = true;           // not the player's
    bool noInit = false;            // the server has reported it
    int LastExp = 0, LastLevel = 0; // before the server's last report

    void Refresh(const Tolvan::W5::Common::ProtoWeapon& proto);
    void SaveCurrent();
    float LevelAtk(int _lv) const;
    // What it gives to the heroes that it is linked to.
    float operator[](PROPERTY prop) const;

    const PropertySet& Properties() const { return given_.Keys(); }

    struct Members;

private:
    PropertyDic given_;
};

using WeaponDic = OrderedMap<int, Ptr<WeaponInfo>>; // by row
