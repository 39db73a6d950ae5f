// A box waits for a tap and bursts open. The better its contents, the longer it takes; a second tap cuts that short.
#pragma once
#include "game/screens/rewards/RewardManager.h"
#include "game/ui/kit/Screen.h"

struct ItemData;

namespace engine {
class FigureGraphic;
}

WIDGET_MAP(UnpackpanelNode, "UnPackPanel", spr_box, ui_eff_unpacking, btn_fingermark, stl_str_80969003);

class UnPackPanelMono : public Screen<UnPackPanelMono, UnpackpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "UnPackPanel", .layer = GUILayerType::Popup};
    static constexpr int WaitingChannel = 6, OpeningChannel = 7; // for its sounds

    void Demand(int _boxID, const ViewItems& _vItems);
    void RegisterCallBack() override;
    void OnOpened() override;
    Routine BoxFadeIn();
    void OnClickFinger();
    Routine BoxFadeOut(std::string _aniName);
    void OnClickSkip();
    void AnimationState_Complete();

    Ptr<ItemData> m_box;
    std::string aniName = "in0";
    int m_currentIndex = 0; // 1 once the box is tapped
    Ref<engine::FigureGraphic> m_ske;

private:
    bool ended_ = false;
};
