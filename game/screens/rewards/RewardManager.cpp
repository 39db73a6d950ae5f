#include "game/screens/rewards/RewardManager.h"

#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "game/config/rows/ItemRows.h"
#include "game/facade/NotifyConst.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/rewards/BoxResultPanelMono.h"
#include "game/screens/rewards/ItemAppearPanelMono.h"
#include "game/screens/rewards/RewardPanelMono.h"
#include "game/screens/rewards/UnPackPanelMono.h"
#include "game/screens/rewards/WeaponDevAniPanelMono.h"
#include "game/story/sound/SoundManager.h"
#include "game/ui/kit/ShowScreen.h"

CLASS(RewardManager, Base<BaseMono>,
      KEEPS(RewardManager, VItemDic, VkeySort, Current, BoxID, ItemIndex, CurrentPlay, PlayItemAni, Skip,
            CurrentItemPlayMono),
      Call<&RewardManager::IsOpenAni>, Call<&RewardManager::ShowItem>, Call<&RewardManager::ShowFinal>);

void RewardManager::Start() {
    HOOK(this);
    AddNotifyListener(NotifyConst::NEXT_BOX, Tol::NotifyDelegate::Of<&RewardManager::NextBoxListener>(this));
    AddNotifyListener(NotifyConst::NEXT_ITEM, Tol::NotifyDelegate::Of<&RewardManager::NextItemListener>(this));
}

void RewardManager::SET(const ViewItems& _vi, bool _playItemAni) {
    HOOK(this, _vi, _playItemAni);
    PlayItemAni = _playItemAni;
    VItemGroup(_vi);
    endsHere_ = true;
    NextBoxListener({});
}

void RewardManager::VItemGroup(const ViewItems& _vi) {
    HOOK(this, _vi);
    constexpr size_t fewestShuffled = 5;
    VItemDic.clear();
    for (auto& item : _vi) {
        if (!Tol::inst().GetBaseData(item->Id)) continue; // GetBaseData logs it
        if (!IsOpenAni(item->OriginID)) item->OriginID = 0;
        VItemDic[item->OriginID].push_back(item);
    }
    VkeySort.clear();
    for (auto& [box, group] : VItemDic) {
        VkeySort.push_back(box);
        if (group.size() >= fewestShuffled) engine::effectRandom.Shuffle(group);
    }
    engine::SortBy(VkeySort, [](int box) {
        return box < 1 ? std::numeric_limits<int>::max() : Tol::inst().GetExcelData<ItemData>(box)->seqencing;
    });
}

bool RewardManager::IsOpenAni(int boxId) const {
    HOOK_RETURN(this, boxId);
    auto& box = Tol::inst().dataManager.TryGet<ItemData>(boxId);
    if (!box) return false;
    std::vector<int> fields;
    for (auto& field : engine::Split(box->isOpen, "|"))
        if (!engine::TryParse(field, fields.emplace_back())) return false;
    return fields.size() >= 2 && fields[1] == 1;
}

void RewardManager::NextBoxListener(const Value::List& args) {
    HOOK(this, args);
    Skip = false;
    if (VkeySort.empty() || VItemDic.empty()) {
        if (std::exchange(endsHere_, false)) Notify(NotifyConst::UI_REWARD_CLOSE);
        return;
    }
    BoxID = VkeySort.front();
    VkeySort.erase(VkeySort.begin());
    Current = VItemDic[BoxID];
    ItemIndex = 0;
    CurrentPlay = IsOpenAni(BoxID);
    OpenBoxAni();
}

void RewardManager::OpenBoxAni() {
    HOOK(this);
    if (!CurrentPlay) return ShowItem();
    ::ShowScreen<UnPackPanelMono>([box = BoxID, items = Current](auto& screen) { screen.Demand(box, items); });
}

void RewardManager::NextItemListener(const Value::List& args) {
    HOOK(this, args);
    CloseBoxAudio();
    if (!args.empty()) Skip = args[0].To<bool>();
    ShowItem();
}

void RewardManager::ShowItem() {
    HOOK(this);
    while (size_t(ItemIndex) < Current.size()) {
        const auto item = Current[size_t(ItemIndex++)];
        const auto row = Tol::inst().GetBaseData(item->Id);
        if (!row) continue;
        if (row->baseDataType == DataEnum::Weapon) {
            CloseItemReveal();
            return ::ShowScreen<WeaponDevAniPanelMono>([item](auto& screen) { screen.Demand(item->Id); });
        }
        if ((!CurrentPlay && !PlayItemAni) || row->PumpingCard2 == 0 || (Skip && row->PumpingCard2 % 10 == 0)) continue;
        if (CurrentItemPlayMono && !CurrentItemPlayMono->isReadyToDestroy) return CurrentItemPlayMono->Demand(item);
        return ::ShowScreen<ItemAppearPanelMono>([self = Ref<RewardManager>(this), item](auto& screen) {
            if (self) self->CurrentItemPlayMono = &screen;
            screen.Demand(item);
        });
    }
    ShowFinal();
}

void RewardManager::ShowFinal() {
    HOOK(this);
    CloseBoxAudio();
    CloseItemReveal();
    if (Current.empty()) return;
    if (CurrentPlay)
        return ::ShowScreen<BoxResultPanelMono>(
            [box = BoxID, items = Current](auto& screen) { screen.Demand(box, items); });
    endsHere_ = false;
    ::ShowScreen<RewardPanelMono>([items = Current](auto& screen) { screen.Demand(items); });
}

void RewardManager::CloseItemReveal() {
    GUIScreenManager::CloseScreen(std::exchange(CurrentItemPlayMono, nullptr).get());
}

void RewardManager::CloseBoxAudio() {
    HOOK(this);
    if (auto sounds = Tol::inst().soundManager)
        for (int channel : {UnPackPanelMono::WaitingChannel, UnPackPanelMono::OpeningChannel})
            sounds->StopPlayByType(channel);
}
