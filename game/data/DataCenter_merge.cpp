// Merges the game server's messages into the player's data.
#include "engine/io/Preferences.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/data/UserInfo.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/net/Request.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"

#include <algorithm>
#include <ranges>

using namespace Tolvan::W5::Common;

// A listener's error doesn't stop the merging, or the server would be asked again and again.
static void Tell(const char* key, const Value::List& arguments = {}) {
    try {
        Tol::inst().Notify(key, arguments);
    } catch (...) { engine::LogException(key); }
}

// A record is complete and replaces the old one; a deleted one removes it.
template <class K, class T> static void Merge(OrderedMap<K, Ptr<T>>& target, const OrderedMap<K, Ptr<T>>& source) {
    if (target.empty()) target.reserve(source.size());
    for (auto& [key, record] : source) {
        if (record->Status == ObjectStatus::Deleted)
            target.erase(key);
        else
            target.insert_or_assign(key, record);
    }
}

void DataCenter::RequestCallback(Ptr<Request> req) {
    HOOK(this, req);
    if (!req) return;
    req->IsClientProccessed = true;
    OnProccessRequestFinish.Guarded("DataCenter.OnProccessRequestFinish", req);
    Tol::inst().DataProccessCallBack(req);
}

// Heroes whose values a message changes although it doesn't name them: those who wore one of its pieces until now, and
// those linked to a weapon that comes or goes.
static OrderedSet<int> AlsoAffected(const DataCenter& player, const OpInfo& info) {
    OrderedSet<int> heroes;
    for (auto& [id, piece] : info.Equiments)
        if (auto own = player.Equips.find(id); own != player.Equips.end()) heroes.insert(own->second->HeroId);
    for (auto& [id, weapon] : info.Weapons) {
        if (player.Weapons.contains(id) && weapon->Status != ObjectStatus::Deleted) continue;
        if (auto& row = Tol::inst().dataManager.TryGet<WeaponData>(id))
            for (auto& [hero, record] : player.Heros)
                if (row->IsLinkedTo(hero)) heroes.insert(hero);
    }
    return heroes;
}

// After a lost connection the login reports everything again, right after the answer that was awaited. The progress in
// that answer hasn't been shown yet, so this restores the `LastLevel` and `LastExp` of heroes and weapons.
template <class Thing> class GrowthBefore {
public:
    GrowthBefore(const OpInfo& info, const OrderedMap<int, Ptr<Thing>>& things) {
        if (info.OpCode != OperationCode::Login) return;
        for (auto& [id, thing] : things)
            if (thing->noInit) all_.push_back({thing, thing->Level, thing->Exp, thing->LastLevel, thing->LastExp});
    }
    ~GrowthBefore() {
        for (auto& [thing, level, exp, lastLevel, lastExp] : all_) {
            if (thing->Level != level || thing->Exp != exp) continue;
            thing->LastLevel = lastLevel;
            thing->LastExp = lastExp;
        }
    }

private:
    struct Growth {
        Ptr<Thing> thing;
        int level, exp, lastLevel, lastExp;
    };
    std::vector<Growth> all_;
};

void DataCenter::ProccessRequestRes(Ptr<OpInfo> info) {
    HOOK(this, info);
    if (!info) return;
    const GrowthBefore heroes(*info, Heros);
    const GrowthBefore weapons(*info, Weapons);
    if (info->Time != engine::DateTime()) LocalServerTime = info->Time;
    if (!serverienum) serverienum = StartRoutine(StIenum());
    if (info->User) User = engine::New(UserInfo(*info->User));
    MergeViewItems(*info);

    const OrderedSet<int> alsoAffected = AlsoAffected(*this, *info);
    Merge(Activities, info->Activities);
    Merge(Fashions, info->Fashions);
    MergeWeapon(Weapons, info->Weapons);
    MergeEquip(Equips, info->Equiments);
    MergeItem(info->Items);
    UpdateHeroInfo(*info, alsoAffected);
    Merge(Chapters, info->Chapters);
    MergeSections(Sections, info->Sections);
    Merge(Teams, info->Teams);
    Merge(Quest, info->Quests);
    Merge(Mails, info->Mails);
    if (!info->Mails.empty()) Tell(NotifyConst::REFRESH_POINT_MAIL);
    Merge(Shops, info->Shops);
    Merge(Recharges, info->Charges);
    if (info->ExploreFloor) exploreFloor = info->ExploreFloor;
    if (info->FC) FC = info->FC;
    const bool strangers = info->OpCode == OperationCode::FriendFind || info->OpCode == OperationCode::FriendRecommend;
    if (!strangers && !info->Friends.empty()) { // strangers are shown only by the screen that asked for them
        Merge(friendDic, info->Friends);
        Tell(NotifyConst::REFRESH_FRIENDS);
    }
    if (!info->AIStrategy.empty()) AIStrategy = info->AIStrategy;

    if (!info->Quests.empty()) {
        RebuildTaskMissions();
        Tell(NotifyConst::REFRESH_TASK);
    }
    if (!info->Items.empty() || !info->DictI32.empty()) Tell(NotifyConst::UI_UPDATEMANUEL);
    bool buttons = !info->DictI32.empty() && MergeVary(info);
    buttons |= MergeSectionSnapShot(sectionSnapshot, info->DictI32);
    if (buttons) Tol::inst().Refresh_SysBtnConfig();

    for (auto& msg : info->Msgs) {
        msg->Time = LocalServerTime;
        Msgs[msg->Type].push_back(msg);
        if (msg->Type == ProtoMsg::Notice || msg->Type == ProtoMsg::PlainNotice) Tell(NotifyConst::SYS_NOTICE, {msg});
    }
    const bool kicked = info->OpCode == OperationCode::NOP && info->ReturnCode >= 1 && !info->Msgs.empty();
    if (kicked) Tell(NotifyConst::KickPush, {info->ReturnCode});
}

// Heroes who reached a new star have a screen of their own. Everything else is marked as new.
void DataCenter::MergeViewItems(OpInfo& info) {
    HOOK(this, info);
    if (info.ViewItems.empty()) return;
    HeroStateQueue.clear();
    auto& tol = Tol::inst();
    for (auto& item : info.ViewItems | std::views::reverse) {
        if (item->Origin == OriginType::HeroStarUp) {
            HeroStateQueue.emplace_back(item->Id, item->Count);
            continue;
        }
        const std::string id = item->S_0.value_or("");
        engine::Preferences::SetInt(Tol::NewKey(id.empty() ? std::to_string(item->Id) : id), 1);
        if (tol.dataManager.IsTypeOf(item->Id, DataEnum::Headicon)) tol.dataCache->newheadicon.push_back(item->Id);
    }
    std::erase_if(info.ViewItems, [](auto& item) { return item->Origin == OriginType::HeroStarUp; });
    if (HeroStateQueue.empty()) return;
    std::ranges::stable_sort(HeroStateQueue, [](auto a, auto b) { return HeroCallSort(a, b) < 0; });
    CallHeroIDs.clear();
    for (auto& [hero, star] : HeroStateQueue)
        if (star == 1) CallHeroIDs.insert(hero);
}

int DataCenter::HeroCallSort(std::pair<int, int> a, std::pair<int, int> b) {
    HOOK_RETURN(a, b);
    return (a > b) - (a < b);
}

// ---- what the hero wears, and the heroes

void DataCenter::MergeWeapon(WeaponDic& weapons, const OrderedMap<int, Ptr<ProtoWeapon>>& source) {
    HOOK(weapons, source);
    for (auto& [id, record] : source) {
        if (record->Status == ObjectStatus::Deleted)
            weapons.erase(id);
        else
            MergeWeapon(weapons, *record);
    }
}

Ptr<WeaponInfo> DataCenter::MergeWeapon(WeaponDic& weapons, const ProtoWeapon& record) {
    HOOK_RETURN(weapons, record);
    auto& row = Tol::inst().dataManager.TryGetE<WeaponData>(record.Id);
    if (!row) return {};
    auto& weapon = weapons[record.Id];
    if (!weapon) weapon = engine::New(WeaponInfo(row, record.Level, record.SkillLevel));
    weapon->Refresh(record);
    return weapon;
}

void DataCenter::MergeEquip(EquipDic& equips, const OrderedMap<std::string, Ptr<ProtoEquipment>>& source) {
    HOOK(equips, source);
    if (equips.empty()) equips.reserve(source.size());
    for (auto& [id, record] : source) {
        if (record->Status == ObjectStatus::Deleted) {
            equips.erase(id);
            continue;
        }
        if (!Tol::inst().dataManager.TryGetE<EquipmentData>(record->EquipmentId)) continue;
        if (auto known = equips.find(id); known != equips.end()) {
            known->second->Refresh(*record);
            continue;
        }
        auto piece = engine::New<EquipInfo>();
        piece->Refresh(*record);
        equips[piece->Id] = piece;
    }
}

void DataCenter::UpdateHeroInfo(const OpInfo& info, const OrderedSet<int>& alsoAffected) {
    HOOK(this, info, alsoAffected);
    OrderedSet<int> concerned;
    for (auto& [id, weapon] : info.Weapons)
        if (auto& row = Tol::inst().dataManager.TryGet<WeaponData>(id)) concerned.insert(row->user);
    for (auto& [id, piece] : info.Equiments) concerned.insert(piece->HeroId);
    for (auto& [id, hero] : info.Heros) concerned.insert(id);

    // Finds the equipment of all heroes in one pass.
    std::vector<std::pair<int, const EquipInfo*>> worn;
    worn.reserve(Equips.size());
    for (auto& [id, piece] : Equips)
        if (piece->HeroId) worn.emplace_back(piece->HeroId, piece.get());
    constexpr auto wearer = &std::pair<int, const EquipInfo*>::first;
    if (!std::ranges::is_sorted(worn, {}, wearer)) std::ranges::stable_sort(worn, {}, wearer);
    std::vector<const EquipInfo*> pieces;
    pieces.reserve(worn.size());
    for (auto& [hero, piece] : worn) pieces.push_back(piece);

    auto update = [&](int id) {
        auto hero = Heros.find(id);
        if (hero == Heros.end()) return;
        if (auto told = info.Heros.find(id); told != info.Heros.end()) hero->second->InitHero(told->second);
        auto own = std::ranges::equal_range(worn, id, {}, wearer);
        const HeroInfo::EquipList list(pieces.data() + (own.begin() - worn.begin()), own.size());
        hero->second->FinalUpgradeHero(&Equips, &Weapons, &list);
    };
    for (int id : concerned) update(id);
    for (int id : alsoAffected)
        if (!concerned.contains(id)) update(id);

    if (info.Heros.empty()) return;
    ConfirmCallHero(concerned);
    Tell(NotifyConst::UI_HEROINFO_REFRESH);
}

void DataCenter::ConfirmCallHero(const OrderedSet<int>& heroes) {
    HOOK(this, heroes);
    const auto called = std::exchange(CallHeroIDs, {});
    for (int id : heroes) {
        if (!called.contains(id)) continue;
        auto& actor = Tol::inst().dataManager.TryGet<ActorData>(id);
        if (actor && actor->sdkEventId >= 1) Tell(NotifyConst::TRACK_EVENT, {actor->sdkEventId});
    }
}

// ---- things, missions, quests

void DataCenter::MergeItem(const OrderedMap<int, Ptr<ProtoItem>>& source) {
    HOOK(this, source);
    auto& tables = Tol::inst().dataManager;
    for (auto& [id, record] : source) {
        const auto group = tables.TryGet<ItemData>(id)       ? ItemGroup::Item
                           : tables.TryGet<StigmataData>(id) ? ItemGroup::Stigmata
                                                             : ItemGroup::HeadIcon;
        if (group == ItemGroup::HeadIcon && !tables.TryGet<HeadiconData>(id)) continue;
        auto& items = ItemCache[group];
        if (items.empty()) items.reserve(source.size());
        if (record->Status == ObjectStatus::Deleted || record->Count < 1)
            items.erase(id);
        else
            items.insert_or_assign(id, record);
    }
}

void DataCenter::MergeSections(OrderedMap<int, Ptr<ProtoSection>>& sections,
                               const OrderedMap<int, Ptr<ProtoSection>>& source) {
    HOOK(this, sections, source);
    Merge(sections, source);
    for (auto& [id, section] : source) // its chapter is requested again when it is opened
        if (auto& mission = Tol::inst().dataManager.TryGet<MissionData>(id))
            std::erase(RequestedSections, mission->chapter);
}

bool DataCenter::MergeSectionSnapShot(OrderedMap<int, int>& snapshot, const OrderedMap<int, int>& source) {
    HOOK_RETURN(snapshot, source);
    bool changed = false;
    if (snapshot.empty()) snapshot.reserve(source.size());
    auto& tables = Tol::inst().dataManager;
    for (auto& [id, state] : source) {
        if (!tables.TryGet<MissionData>(id)) continue;
        auto [known, added] = snapshot.try_emplace(id, state);
        changed |= added || known->second != state;
        known->second = state;
    }
    return changed;
}

void DataCenter::RebuildTaskMissions() {
    HOOK(this);
    TaskMissionDic.clear();
    std::vector<int> unknown;
    for (auto& [id, quest] : Quest) {
        auto& row = Tol::inst().dataManager.TryGet<TaskData>(id);
        int mission = 0;
        if (!row)
            unknown.push_back(id);
        else if (row->type == TaskData::OfferedWithMission && quest->State == QuestState::InProcess &&
                 engine::TryParse(Lenient::Part(row->target, 0, '*'), mission))
            TaskMissionDic[mission] = id;
    }
    for (int id : unknown) Quest.erase(id);
}

// ---- single values

// Returns whether buttons may have opened or closed.
bool DataCenter::MergeVary(const Ptr<OpInfo>& info) {
    HOOK_RETURN(this, info);
    auto& session = *Tol::inst().dataCache;
    const auto& dict = info->DictI32;
    auto told = [&dict](int key) {
        auto at = dict.find(key);
        return at == dict.end() ? nullptr : &at->second;
    };
    bool buttons = false;
    if (User) {
        if (told(VaryType::Exp)) session.m_lastUserExp = User->Exp;
        User->MergeVaryData(dict);
    }
    if (told(VaryType::SyncActivity)) Tell(NotifyConst::TIPS_ACTIVITY_HOME);
    if (auto* mails = told(VaryType::Mails)) {
        VaryDic[VaryType::Mails] = *mails;
        Tell(NotifyConst::REFRESH_POINT_MAIL);
    }
    if (auto* seconds = told(VaryType::ReconverEnergy)) EnergyNextTime = LocalServerTime.AddSeconds(*seconds);
    if (told(VaryType::Exp)) Tell(NotifyConst::UPDATE_USER_EXP);
    if (told(VaryType::Level)) session.levelisup = buttons = true;
    if (auto* number = told(VaryType::CheckAssets)) GamePlayerInfomation::SetCheckAssetsRandomInt_New(*number);

    OrderedMap<int, int> switches;
    auto& tables = Tol::inst().dataManager;
    for (auto& [id, value] : dict) {
        if (tables.TryGet<RechargeData>(id)) {
            Tell(NotifyConst::TIPS_CHARGE_SUCCESS, {info});
            std::string all;
            for (auto& [key, number] : dict) all += Format(" {0}: {1}", key, number);
            engine::LogInfo("NotifyConst.TIPS_CHARGE_SUCCESS{0}", all);
        } else if (tables.TryGet<SysconfData>(id)) {
            switches[id] = value;
        } else if (tables.TryGet<GuidenoviceData>(id)) {
            GuideNoviceCache[id] = value;
        }
    }
    if (switches.empty()) return buttons;
    session.functionSwitcher = std::move(switches);
    return true;
}
