// The list that ends a presentation: the loose items, ten to a page. A tap lands the icons, the next one turns the page
// or closes it, which is told by "ui_reward_close".
#pragma once
#include "game/screens/rewards/RewardManager.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(RewardpanelNode, "rewardPanel", rewardItemGrid, layout_fill);

class RewardPanelMono : public Screen<RewardPanelMono, RewardpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "rewardPanel", .layer = GUILayerType::Second, .music = Tol::SYS_bgm_home};
    static constexpr int MAX_SHOW_ITEM = 10, MAX_SHOW_ONEROW = 5;
    enum { Building, Sliding, Ready };

    void Demand(const ViewItems& items); // on a list that is open they follow what is still to come
    void Init();
    void ShowItem();
    Routine PlayMove();
    void WaitPlay(int _doNum); // counts slides: so many begin, or with 0 one has ended
    void OnClickSkip();

    using Screen::CloseThis;
    void CloseThis() override; // also by the back key
    void Start() override;
    void OnOpened() override;

    std::vector<std::pair<int, int>> m_reorderlist; // ids and counts that haven't been shown
    int maxShow = MAX_SHOW_ITEM;
    int isClickType = Building;
    Action<> FinishCallback;

private:
    int slides_ = 0;
    bool ended_ = false;
};
