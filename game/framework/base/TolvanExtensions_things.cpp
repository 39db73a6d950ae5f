// What many screens ask about the player's things, and which skill or look a hero has.
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/wire/CampaignRecords.h"

// ---- what can be bought, and what taking equipment apart yields

bool TolvanExtensions::isCanBuy(const Tolvan::W5::Common::ProtoCharge& charge) {
    HOOK_RETURN(charge);
    auto& row = Tol::inst().dataManager.TryGet<RechargeData>(charge.Id);
    return row && charge.Times < row->frequency;
}

OrderedMap<int, int> TolvanExtensions::GetSplitedMaterial(const EquipInfo& equip) {
    HOOK_RETURN(equip);
    auto& row = Tol::inst().dataManager.TryGet<EquipmentData>(equip.EquipmentId);
    if (!row) return {};
    auto left = BaseData::SplitToDict<int, int>(row->decompose, '|', '*');
    for (auto& [level, box] : BaseData::SplitToInt32List(row->strengthenCost, '|')) { // three quarters of what it cost
        auto& cost = Tol::inst().dataManager.TryGet<ItemboxData>(box);
        if (level >= equip.Level || !cost) continue;
        for (auto& [item, count] : BaseData::SplitToDict<int, int>(cost->itemId, '|', '*'))
            left[item] += std::max(1, int(int64_t(count) * 3 / 4));
    }
    return left;
}

OrderedMap<int, int> TolvanExtensions::GetSplitedMaterialByEquips(const std::vector<std::string>& equipIds) {
    HOOK_RETURN(equipIds);
    OrderedMap<int, int> left;
    auto& owned = DataCenter::Instance()->Equips;
    for (auto& id : equipIds)
        if (auto equip = owned.find(id); equip != owned.end())
            for (auto& [item, count] : GetSplitedMaterial(*equip->second)) left[item] += count;
    return left;
}

// ---- skills and looks

Ptr<SkilleffData> TolvanExtensions::Skill(const WeaponData& weapon, const HeroInfo* heroInfo) {
    HOOK_RETURN(weapon, heroInfo);
    if (weapon.skillId < 1) return nullptr;
    const int level = heroInfo && heroInfo->WeaponInfomation ? heroInfo->WeaponInfomation->SkillLevel : 1;
    return Main(Tol::inst().GetExcelData<SkillData>(weapon.skillId + level).get());
}

bool TolvanExtensions::GetFashionData(const ActorData* actor, Ptr<FashionData>& fashion) {
    HOOK_RETURN(actor, engine::hook::Out(fashion));
    fashion = nullptr;
    if (!actor) return false;
    auto& heroes = DataCenter::Instance()->Heros;
    const auto hero = heroes.find(actor->id);
    int id = hero == heroes.end() ? 0 : hero->second->FashionId;
    if (id <= 0)
        if (auto& show = Tol::inst().GetExcelData<ActorshowData>(actor->actorShowId)) id = show->fashionID;
    if (id <= 0) return false;
    fashion = Tol::inst().GetExcelData<FashionData>(id);
    return true;
}
