#include "game/data/Growth.h"

#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/Tol.h"
#include "game/net/wire/PlayerRecords.h"

#include <algorithm>

static Ptr<ActorbreachData> StarRow(const HeroInfo& hero) {
    if (const auto rows = Tol::inst().GetExcelDic<ActorbreachData>())
        for (auto& [id, row] : *rows)
            if (row->actorId == hero.Id && row->breachLevel == hero.Star) return row;
    return nullptr;
}

bool growth::CanLevelUp(const HeroInfo& hero) {
    const auto row = StarRow(hero);
    return row && hero.Level < row->maxLevel;
}

bool growth::HasBetterEquipment(const HeroInfo& hero) {
    auto& owned = DataCenter::Instance()->Equips;
    const auto rowOf = [](const Ptr<EquipInfo>& piece) {
        return Tol::inst().dataManager.TryGet<EquipmentData>(piece->EquipmentId);
    };
    const std::string* worn[] = {&hero.Belt, &hero.Armor, &hero.Emblem}; // by type
    for (int type = 0; type < 3; ++type) {
        std::vector<Ptr<EquipInfo>> fitting;
        for (auto& [id, piece] : owned)
            if (const auto row = rowOf(piece); row && row->type == type && row->demandLevel <= hero.Level &&
                                               (piece->HeroId == 0 || piece->HeroId == hero.Id))
                fitting.push_back(piece);
        if (fitting.empty()) continue;
        if (!owned.contains(*worn[type])) return true;
        const auto best =
            std::ranges::min(fitting, {}, [&](auto& piece) { return std::pair(rowOf(piece)->order, -piece->Level); });
        const EquipInfo& own = *owned.at(*worn[type]);
        if (best->EquipmentId != own.EquipmentId || best->Level > own.Level) return true;
    }
    return false;
}

bool growth::CanTakeMark(const HeroInfo& hero) {
    auto& bags = DataCenter::Instance()->ItemCache;
    const auto marks = bags.find(DataCenter::ItemGroup::Stigmata);
    const auto row = StarRow(hero);
    if (!row || marks == bags.end() ||
        std::ranges::none_of(marks->second, [](auto& mark) { return mark.second->Count > 0; }))
        return false;
    for (int hole = 0; hole < row->stigmataNum; ++hole)
        if (!hero.StigmataInfo.IsStigmataPlugIn(hole)) return true;
    return false;
}

bool growth::CanRaiseWeaponSkill(const HeroInfo& hero) {
    auto& row = Tol::inst().dataManager.TryGet<WeaponData>(hero.Weapon);
    if (!row || !hero.WeaponInfomation) return false;
    return std::ranges::any_of(BaseData::SplitToInt32List(row->MaxWeaponSkillLevel, '|'), [&](auto& step) {
        return step.second == hero.WeaponInfomation->Level && step.first >= hero.WeaponInfomation->SkillLevel;
    });
}
