// What follows from the player's data and the tables.
#include "game/config/Settings.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCenter.h"
#include "game/data/DataTool.h"
#include "game/data/UserInfo.h"
#include "game/facade/BaseExtensions.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/PlayerRecords.h"

#include <algorithm>
#include <numeric>

using namespace Tolvan::W5::Common;

static constexpr int NoHero = 10000000; // no row has it

static const DataManager& Tables() { return Tol::inst().dataManager; }

// The value of a key, or null.
template <class M> static auto* In(M& map, const typename M::key_type& key) {
    auto at = map.find(key);
    return at == map.end() ? nullptr : &at->second;
}

// ---- counts

int Owned(int id) {
    const auto player = DataCenter::Instance();
    return player ? player->GetXCount(id, false) : 0;
}

int DataCenter::GetXCount(int id, bool total) const {
    HOOK_RETURN(this, id, total);
    auto* row = In(Tables().DataCache, id);
    if (!row) return 0;
    auto inBag = [&](ItemGroup group) {
        auto* items = In(ItemCache, group);
        auto* item = items ? In(*items, id) : nullptr;
        return item ? (*item)->Count : 0;
    };
    switch ((*row)->baseDataType) {
    case DataEnum::Actor: {
        auto* hero = In(Heros, id);
        return hero && (*hero)->State == HeroState::Opened;
    }
    case DataEnum::Fashion: return Fashions.contains(id);
    case DataEnum::Headicon: return inBag(ItemGroup::HeadIcon);
    case DataEnum::Item: return inBag(ItemGroup::Item);
    case DataEnum::Equipment:
        return int(std::ranges::count_if(Equips, [id](auto& piece) { return piece.second->EquipmentId == id; }));
    case DataEnum::Weapon: return WeaponUnlock(id);
    case DataEnum::Stigmata: {
        int count = inBag(ItemGroup::Stigmata);
        if (count && total)
            for (auto& [hero, info] : Heros) count += int(std::ranges::count(info->StigmataInfo.dic_stigmata, id));
        return count;
    }
    case DataEnum::Task: {
        auto* quest = In(Quest, id);
        return quest && (*quest)->State != QuestState::InProcess;
    }
    default: engine::LogError("获取不识别ID: {0} 的数量", id); return 0;
    }
}

int DataCenter::CountOfTable(DataEnum kind) const {
    HOOK_RETURN(this, kind);
    int count = 0;
    for (auto& [group, items] : ItemCache)
        for (auto& [id, item] : items)
            if (Tables().IsTypeOf(id, kind)) count += item->Count;
    return count;
}

std::pair<int, int> DataCenter::GetMaxHeroIDAndStart() const {
    HOOK_RETURN(this);
    const HeroInfo* best = nullptr;
    for (auto& [id, hero] : Heros)
        if (!best || std::pair(hero->Level, hero->Star) > std::pair(best->Level, best->Star)) best = hero.get();
    return best ? std::pair(best->Id, best->Star) : std::pair(NoHero, 1);
}

int DataCenter::GetHeroIntimacy(int heroId) const {
    HOOK_RETURN(this, heroId);
    if (auto items = Tables().TryGetAll<ItemData>())
        for (auto& [id, row] : *items)
            if (row->type == int(ItemType::Likability) && row->location == heroId) return GetXCount(id, false);
    return 0;
}

// ---- room for equipment

std::vector<Ptr<CostData>> DataCenter::EquipMaxList() {
    HOOK_RETURN(this);
    if (p_equipMaxList.empty())
        if (auto costs = Tol::inst().GetExcelDic<CostData>()) {
            for (auto& [id, row] : *costs)
                if (row->warehouseCeilinge > 0) p_equipMaxList.push_back(row);
            std::ranges::stable_sort(p_equipMaxList, {}, &CostData::times);
        }
    return p_equipMaxList;
}

static Ptr<CostData> StepOf(const std::vector<Ptr<CostData>>& steps, int step) {
    if (steps.empty()) return {};
    return steps[size_t(std::clamp(step, 0, int(steps.size()) - 1))];
}

Ptr<CostData> DataCenter::CurrentEquipMax() {
    HOOK_RETURN(this);
    return StepOf(EquipMaxList(), User ? User->EquipMax : 0);
}

Ptr<CostData> DataCenter::NextEquipMax() {
    HOOK_RETURN(this);
    return StepOf(EquipMaxList(), (User ? User->EquipMax : 0) + 1);
}

bool DataCenter::EquipMaxHaveNext() {
    HOOK_RETURN(this);
    return (User ? User->EquipMax : 0) + 1 < int(EquipMaxList().size());
}

int DataCenter::EquipMax() {
    HOOK_RETURN(this);
    auto step = CurrentEquipMax();
    return step ? step->warehouseCeilinge : 0;
}

// ---- quests and missions

bool DataCenter::IsTaskChapter(int chapterId) const {
    HOOK_RETURN(this, chapterId);
    return std::ranges::any_of(TaskMissionDic, [chapterId](auto& offered) {
        auto& mission = Tables().TryGet<MissionData>(offered.first);
        return mission && mission->chapter == chapterId;
    });
}

int DataCenter::OfferTaskId(int missionId) const {
    HOOK_RETURN(this, missionId);
    return TaskMissionDic.at(missionId);
}

bool DataCenter::CheckTaskStateByID(int taskID, int qs, bool checkShow) const {
    HOOK_RETURN(this, taskID, qs, checkShow);
    return CheckTaskState(Tol::inst().GetExcelData<TaskData>(taskID), qs, checkShow);
}

bool DataCenter::CheckTaskState(const Ptr<TaskData>& task, int qs, bool checkShow) const {
    HOOK_RETURN(this, task, qs, checkShow);
    if (!task || !Tol::VersionOpen(task->versionOpen)) return false;
    auto stateOf = [this](int id) {
        auto* quest = In(Quest, id);
        return quest ? (*quest)->State : QuestState::InProcess;
    };
    // A quest that the server hasn't named yet counts as running, but as nothing else.
    if (stateOf(task->id) != QuestState(qs)) return false;
    if (!checkShow || task->show.empty()) return true;

    constexpr int upToLevel = 1, afterQuest = 2, afterMission = 3;
    const int value = Lenient::Part<int>(task->show, 1, '*');
    switch (Lenient::Part<int>(task->show, 0, '*')) {
    case upToLevel: return value >= (User ? User->Level : 0);
    case afterQuest: return stateOf(value) == QuestState::Received;
    case afterMission: return IsSectionClear(value);
    default: return true;
    }
}

bool DataCenter::QuestHaveFinished(std::string_view displayPanels) const {
    HOOK_RETURN(this, displayPanels);
    const auto panels = BaseData::SplitToInt32ListError(displayPanels, '|', 0);
    auto tasks = Tol::inst().GetExcelDic<TaskData>();
    return tasks && std::ranges::any_of(*tasks, [&](auto& entry) {
               return std::ranges::count(panels, entry.second->displayPanel) &&
                      CheckTaskState(entry.second, int(QuestState::Finished), true);
           });
}

bool DataCenter::IsSectionClear(int missionId) const {
    HOOK_RETURN(this, missionId);
    auto* state = In(sectionSnapshot, missionId);
    return state && *state == 1;
}

bool DataCenter::IsSectionOpening(int missionId) const {
    HOOK_RETURN(this, missionId);
    if (sectionSnapshot.contains(missionId)) return true;
    auto& mission = Tables().TryGet<MissionData>(missionId);
    auto& chapter = Tables().TryGet<ChapterData>(mission ? mission->chapter : 0);
    return chapter && chapter->Is(ChapterType::FriendChallenge);
}

bool DataCenter::IsChapterDesc(int chapterID) const {
    HOOK_RETURN(this, chapterID);
    auto& row = Tables().TryGet<ChapterData>(chapterID);
    auto* chapter = In(Chapters, chapterID);
    return row && row->describeId2 != 0 && !(chapter && (*chapter)->Readed) && BaseExtensions::IsOpenChapter(chapterID);
}

// ---- weapons and the profile

bool DataCenter::WeaponUnlock(int weaponId) const {
    HOOK_RETURN(this, weaponId);
    auto* weapon = In(Weapons, weaponId);
    return weapon && !(*weapon)->IsLocked;
}

int DataCenter::WeaponSkillLevel(int weaponId) const {
    HOOK_RETURN(this, weaponId);
    return WeaponUnlock(weaponId) ? Weapons.at(weaponId)->SkillLevel : 1;
}

Ptr<HeadiconData> DataCenter::HeadData() const {
    HOOK_RETURN(this);
    return HeadDataOf(User ? User->HeadIcon : 0);
}

Ptr<HeadiconData> DataCenter::HeadDataOf(int headIcon) {
    if (auto& own = Tables().TryGet<HeadiconData>(headIcon)) return own;
    auto& setting = Tol::inst().GetExcelData<SysconfData>(settings::UsualPortrait);
    return setting ? Tol::inst().GetExcelData<HeadiconData>(engine::ToInt(setting->value)) : nullptr;
}

// ---- activities and messages

static bool IsOver(const ProtoActivity& activity, engine::DateTime now) {
    return now < activity.OpenTime || now > activity.CloseTime;
}

bool DataCenter::IsActivityOpening(int activityID) const {
    HOOK_RETURN(this, activityID);
    auto* activity = In(Activities, activityID);
    auto& row = Tables().TryGet<ActivitymainData>(activityID);
    if (!activity || !row || IsOver(**activity, LocalServerTime)) return false;
    if (row->type != 5 && row->type != 6) return true;
    return !std::ranges::all_of((*activity)->Data, // one without entries isn't open
                                [](auto& entry) { return entry.second->State == SignInHolidayType::Received; });
}

bool DataCenter::IsActivityTypeOpening(int activityType) const {
    HOOK_RETURN(this, activityType);
    auto rows = Tol::inst().GetExcelDic<ActivitymainData>();
    return rows && std::ranges::any_of(*rows, [&](auto& entry) {
               return entry.second->type == activityType && IsActivityOpening(entry.first);
           });
}

bool DataCenter::IsActivityOver() const {
    HOOK_RETURN(this);
    return std::ranges::any_of(Activities, [this](auto& entry) { return IsOver(*entry.second, LocalServerTime); });
}

std::vector<Ptr<ProtoMsg>>* DataCenter::GetMsgsByType(int type) {
    HOOK_RETURN(this, type);
    return In(Msgs, type);
}

// ---- lists

void DataCenter::RefreshBoxList() {
    HOOK(this);
    boxlist = DataTool::ToListByGroup(ItemCache, ItemGroup::Item, [](const ItemData& row, const ProtoItem& item) {
        return item.Count >= 1 && TolvanExtensions::isBoxItem(row);
    });
    std::ranges::stable_sort(boxlist, {}, [](auto& item) { return Tables().TryGet<ItemData>(item->Id)->seqencing; });
}

int DataCenter::BoxSupplyTotalCount() {
    HOOK_RETURN(this);
    RefreshBoxList();
    return std::accumulate(boxlist.begin(), boxlist.end(), 0, [](int sum, auto& item) { return sum + item->Count; });
}

void DataCenter::RefreshRechargeList() {
    HOOK(this);
    auto rowOf = [](int id) -> auto& { return Tables().TryGet<RechargeData>(id); };
    rechargelist.clear();
    for (auto& [id, charge] : Recharges)
        if (rowOf(id) && !TolvanExtensions::ProductIdentifier(*rowOf(id)).empty()) rechargelist.push_back(charge);
    std::ranges::stable_sort(rechargelist, {}, [&](auto& charge) { return rowOf(charge->Id)->sort; });
}

// ---- plans of the computer player

OrderedMap<int, int> DataCenter::AIPlanDetailDic() {
    HOOK_RETURN(this);
    if (p_AIPlanDetailDic.empty())
        if (auto& row = Tol::inst().GetExcelData<SysconfData>(settings::DefenceFactors))
            p_AIPlanDetailDic = BaseData::SplitToInt32List(row->value, '|');
    return p_AIPlanDetailDic;
}

std::array<int, 3> DataCenter::GetDefaultAIPlan(int actorID) {
    HOOK_RETURN(actorID);
    std::array<int, 3> plan{1, 1, 1};
    if (auto& actor = Tables().TryGet<ActorData>(actorID)) {
        const auto own = BaseData::SplitToInt32ListError(actor->initiative, '|', 0);
        std::copy_n(own.begin(), std::min(own.size(), plan.size()), plan.begin());
    }
    return plan;
}

int DataCenter::GetHeroAIStrategy(int heroId, int team, int index) {
    HOOK_RETURN(this, heroId, team, index);
    auto [plan, added] = AIStrategy[team].try_emplace(heroId, 0);
    if (added) {
        const auto own = GetDefaultAIPlan(heroId);
        plan->second = Array2AIStrategy(own[0], own[1], own[2]);
    }
    return plan->second >> 8 * (index & 3) & 0xFF;
}

bool DataCenter::IsHaveTaskMission() const {
    HOOK_RETURN(this);
    return !TaskMissionDic.empty();
}

bool DataCenter::IsTaskMission(int missionId) const {
    HOOK_RETURN(this, missionId);
    return TaskMissionDic.contains(missionId);
}

int DataCenter::Array2AIStrategy(int a, int b, int c) {
    HOOK_RETURN(a, b, c);
    return (a & 0xFF) | (b & 0xFF) << 8 | (c & 0xFF) << 16;
}
