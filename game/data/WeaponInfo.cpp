#include "game/data/WeaponInfo.h"

#include "game/config/rows/EquipRows.h"
#include "game/net/wire/PlayerRecords.h"

struct WeaponInfo::Members
    : MEMBERS(WeaponInfo, Id, Level, Exp, SkillLevel, Atk, HeroId, IsLocked, LastExp, LastLevel) {};
RECORDS(WeaponInfo);

WeaponInfo::WeaponInfo(Ptr<WeaponData> conf, int level, int skillLevel)
    : WeaponInfo(conf, level, skillLevel, conf->user) {}

WeaponInfo::WeaponInfo(Ptr<WeaponData> conf, int level, int skillLevel, int heroId)
    : Id(conf->id), Level(level), SkillLevel(skillLevel), Prototype(std::move(conf)), HeroId(heroId) {
    Atk = LevelAtk(Level);
    for (auto& [id, value] : BaseData::SplitToSingleDict(Prototype->unlockAttr, '|', '*'))
        if (engine::IsListed<PROPERTY>(id)) given_[PROPERTY(id)] = value;
}

void WeaponInfo::Refresh(const Tolvan::W5::Common::ProtoWeapon& proto) {
    HOOK(this, proto);
    if (noInit) SaveCurrent();
    Level = proto.Level;
    Exp = proto.Exp;
    SkillLevel = proto.SkillLevel;
    Atk = LevelAtk(Level);
    IsLocked = false;
    if (!noInit) SaveCurrent();
    noInit = true;
}

void WeaponInfo::SaveCurrent() {
    HOOK(this);
    LastExp = Exp;
    LastLevel = Level;
}

float WeaponInfo::LevelAtk(int _lv) const {
    HOOK_RETURN(this, _lv);
    return Prototype->attack + Prototype->attack_g * float(_lv - 1);
}

float WeaponInfo::operator[](PROPERTY prop) const {
    HOOK_RETURN(this, prop);
    return given_.Get(prop);
}
