#include "game/data/DataCenter.h"

#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/data/UserInfo.h"
#include "game/facade/Tol.h"
#include "game/net/CSBehaviour.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"

CLASS(DataCenter, Base<Component>, engine::Kept<DataCenter::Private>,
      KEEPS(DataCenter, OnProccessRequestFinish, LocalServerTime, HeroStateQueue, boxlist, rechargelist, EnergyNextTime,
            CallHeroIDs),
      Member<&DataCenter::User>, Member<&DataCenter::Heros>, Member<&DataCenter::Equips>, Member<&DataCenter::Weapons>,
      Member<&DataCenter::Chapters>, Member<&DataCenter::Sections>, Member<&DataCenter::Teams>,
      Member<&DataCenter::Fashions>, Member<&DataCenter::Shops>, Member<&DataCenter::Recharges>,
      Member<&DataCenter::ItemCache>, Member<&DataCenter::Quest>, Member<&DataCenter::Mails>,
      Member<&DataCenter::sectionSnapshot>, Member<&DataCenter::friendDic>, Member<&DataCenter::GuideNoviceCache>,
      Member<&DataCenter::Activities>, Member<&DataCenter::VaryDic>, Member<&DataCenter::AIStrategy>,
      Member<&DataCenter::RequestedSections>, Member<&DataCenter::exploreFloor>, Member<&DataCenter::FC>,
      Member<&DataCenter::TaskMissionDic>, Call<&DataCenter::GetXCount>, Call<&DataCenter::IsSectionClear>,
      Call<&DataCenter::IsSectionOpening>, Call<&DataCenter::WeaponUnlock>, Call<&DataCenter::IsActivityOpening>,
      Call<&DataCenter::GetHeroAIStrategy>, Call<&DataCenter::EquipMax>);

DataCenter::DataCenter() = default;
DataCenter::~DataCenter() = default;

void DataCenter::OnEnable() {
    HOOK(this);
    CSBehaviour::RegisterRequestCallBack(Action<Ptr<Request>>::Of<&DataCenter::RequestCallback>(this));
}

void DataCenter::OnDisable() {
    HOOK(this);
    CSBehaviour::UnRegisterRequestCallBack(Action<Ptr<Request>>::Of<&DataCenter::RequestCallback>(this));
}

void DataCenter::RegisterDataProccessCallBack(Action<Ptr<Request>> callback) {
    HOOK(callback);
    if (auto store = isQuiting() ? nullptr : Instance()) store->OnProccessRequestFinish.Add(callback);
}

void DataCenter::UnRegisterDataProccessCallBack(const Action<Ptr<Request>>& callback) {
    HOOK(callback);
    if (hasInstance() && !isQuiting()) Instance()->OnProccessRequestFinish.Remove(callback);
}

int64_t DataCenter::UserId() {
    HOOK_RETURN();
    auto store = hasInstance() ? Instance() : nullptr;
    return store && store->User ? store->User->Id : 0;
}

void DataCenter::InitDataCenter() {
    HOOK(this);
    auto& tables = Tol::inst().dataManager;
    if (auto actors = Tol::inst().GetExcelDic<ActorData>())
        for (auto& [id, actor] : *actors) {
            if (!actor->IsHero() || !Tol::VersionOpen(actor->versionOpen)) continue;
            const auto weapon = BaseData::SplitToInt32List(actor->weaponId, '*'); // weapon, level, skill level
            if (weapon.size() != 3 || !weapon.contains(2)) continue;
            auto& row = tables.TryGet<WeaponData>(weapon.at(0));
            if (!row) continue;
            auto hero = engine::New(HeroInfo(actor));
            hero->WeaponInfomation = engine::New(WeaponInfo(row, weapon.at(1), weapon.at(2)));
            Weapons.insert_or_assign(row->id, hero->WeaponInfomation);
            hero->FinalUpgradeHero(&Equips, &Weapons);
            Heros.insert_or_assign(id, hero);
        }
    if (auto outfits = Tol::inst().GetExcelDic<FashionData>())
        for (auto& [id, outfit] : *outfits)
            if (outfit->open != 0 && Tol::VersionOpen(outfit->versionOpen))
                Fashions.insert_or_assign(id, engine::New<ProtoFashion>({.Id = id}));
}

void DataCenter::ClearAll() {
    HOOK(this);
    Destroy(&Owner());
}

Routine DataCenter::StIenum() {
    HOOK_ROUTINE(this);
    while (true) {
        co_await WaitOneSecond;
        LocalServerTime = LocalServerTime.AddSeconds(1);
    }
}
