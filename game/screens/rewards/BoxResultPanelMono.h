// Everything that one box held. For an ordinary box there is just OK. What a key has drawn isn't the player's yet: they
// keep it, or spend another key to draw again; the draw shop handles both answers.
#pragma once
#include "game/screens/rewards/RewardManager.h"
#include "game/ui/kit/Screen.h"

struct ItemData;

WIDGET_MAP(BoxresultpanelNode, "BoxResultPanel", equipItemGrid_one, MoreScrollView, equipItemGrid, btn_ok, reroll,
           btn_reroll, btn_confirm, lbl_tips, lbl_times);

class BoxResultPanelMono : public Screen<BoxResultPanelMono, BoxresultpanelNode> {
public:
    static constexpr ScreenInfo Info{
        .asset = "BoxResultPanel", .layer = GUILayerType::Popup, .music = Tol::SYS_bgm_home};

    void Demand(int _BoxID, const ::ViewItems& _pvis);
    void ShowItem();
    Routine PlayMove(Ref<SceneObject> _parent);
    void WaitPlay(int _doNum); // sets how many icons are sliding; 0 means that one has landed

    void RegisterCallBack() override;
    void OnClickClose() override;
    void OnClickReRoll();
    void OnClickConfirm();

    int BoxID = 0;
    Ptr<ItemData> Item;
    ::ViewItems ViewItems;
    int KeyID = 0;
    bool IsCanClick = false;

private:
    bool Landed(); // lands all icons at once; false if some were still sliding
    int slides_ = 0;
    bool refused_ = false; // the server has once refused to let the player keep the draw
    RoutineHandle moving_;
};
