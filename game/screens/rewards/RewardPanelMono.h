// The list that ends a presentation: the loose items, ten to a page. One tap makes the icons land, the next turns the
// page or closes the list, which sends "ui_reward_close".
#pragma once
#include "game/screens/rewards/RewardManager.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(RewardpanelNode, "rewardPanel", rewardItemGrid, layout_fill);

class RewardPanelMono : public Screen<RewardPanelMono, RewardpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "rewardPanel", .layer = GUILayerType::Second, .music = Tol::SYS_bgm_home};
    static constexpr int MAX_SHOW_ITEM = 10, MAX_SHOW_ONEROW = 5;
    enum { Building, Sliding, Ready };

    void Demand(const ViewItems& items); // if the list is open, they are added to those still to come
    void Init();
    void ShowItem();
    Routine PlayMove();
    void WaitPlay(int _doNum); // sets how many icons are sliding; 0 means that one has landed
    void OnClickSkip();

    using Screen::CloseThis;
    void CloseThis() override; // the back key calls it, too
    void Start() override;
    void OnOpened() override;

    std::vector<std::pair<int, int>> m_reorderlist; // ids and counts not shown yet
    int maxShow = MAX_SHOW_ITEM;
    int isClickType = Building;
    Action<> FinishCallback;

private:
    int slides_ = 0;
    bool ended_ = false;
};
