#include "game/screens/rewards/RewardPanelMono.h"

#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"
#include "game/facade/NotifyConst.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/rewards/Reveal.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

SCREEN(RewardPanelMono, KEEPS(RewardPanelMono, isClickType, m_reorderlist, maxShow, FinishCallback),
       Call<&RewardPanelMono::OnClickSkip>);

void RewardPanelMono::Demand(const ViewItems& items) {
    HOOK(this, items);
    for (auto& item : items) {
        auto entry = std::ranges::find(m_reorderlist, item->Id, &std::pair<int, int>::first);
        if (entry == m_reorderlist.end())
            m_reorderlist.emplace_back(item->Id, item->Count);
        else
            entry->second += item->Count;
    }
}

void RewardPanelMono::Start() {
    HOOK(this);
    UIEventListener::Get(Owner(), false).onClick = [this](SceneObject&) { OnClickSkip(); };
    Init();
}

void RewardPanelMono::Init() {
    HOOK(this);
    ShowItem();
}

void RewardPanelMono::OnOpened() {
    HOOK(this);
    Screen::OnOpened();
    if (auto hero = GUIScreenManager::GetScreenFromName("CallPanel"))
        GetTransform().SetSiblingIndex(hero->GetTransform().SiblingIndex());
}

void RewardPanelMono::ShowItem() {
    HOOK(this);
    isClickType = Building;
    SceneObject& grid = *n.rewardItemGrid.SceneObject();
    while (grid.ChildCount() > 0) engine::DestroyNow(&grid.Child(0));
    maxShow = std::min(int(m_reorderlist.size()), MAX_SHOW_ITEM);
    grid.GetOrAdd<engine::LayoutElement>().SetPreferredHeight(-1);
    auto& layout = grid.GetOrAdd<engine::GridLayout>();
    // A row that isn't full is centred, too.
    layout.SetConstraint(engine::GridConstraint::FixedColumnCount, std::clamp(maxShow, 1, MAX_SHOW_ONEROW));
    layout.SetEnabled(true);
    for (int i = 0; i < maxShow; ++i)
        reveal::ShowIcon(n.rewardItemGrid, i, m_reorderlist[size_t(i)].first, m_reorderlist[size_t(i)].second);
    m_reorderlist.erase(m_reorderlist.begin(), m_reorderlist.begin() + maxShow);
    StartRoutineSafeExt(PlayMove());
}

Routine RewardPanelMono::PlayMove() {
    HOOK_ROUTINE(this);
    const auto grid = n.rewardItemGrid.SceneObject();
    engine::Layout::Now(*n.rewardItemGrid.UIRect());
    engine::Layout::Now(*n.layout_fill.UIRect());
    grid->Get<engine::LayoutElement>()->SetPreferredHeight(n.rewardItemGrid.UIRect()->Size().y);
    co_await EndOfFrame();
    const int icons = grid->ChildCount();
    WaitPlay(icons);
    reveal::SlideIn(*grid, {this, [this] { WaitPlay(0); }});
    isClickType = icons > 0 ? Sliding : Ready;
}

void RewardPanelMono::WaitPlay(int _doNum) {
    HOOK(this, _doNum);
    if (_doNum > 0)
        slides_ = _doNum;
    else if (slides_-- == 1)
        isClickType = Ready;
}

void RewardPanelMono::OnClickSkip() {
    HOOK(this);
    if (isClickType == Sliding) return engine::Tween::CompleteAll();
    if (isClickType == Ready) {
        if (m_reorderlist.empty())
            CloseThis();
        else
            ShowItem();
    }
}

void RewardPanelMono::CloseThis() {
    HOOK(this);
    if (std::exchange(ended_, true)) return;
    Screen::CloseThis();
    if (FinishCallback) FinishCallback();
    Notify(NotifyConst::UI_REWARD_CLOSE);
}
