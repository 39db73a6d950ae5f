// Describes an item and where to find it, for a screen that shows this beside its list instead of in the popup. Its
// template is "Tips_item".
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(Tips_itemNode, "Tips_item", lbl_otherName, lbl_desc, OtherDetail, otherDesc, btn_goto1, btn_goto2, btn_goto3,
           lbl_gotoName1, lbl_gotoName2, lbl_gotoName3);

class TipsItemMono : public ScreenPart<TipsItemMono, Tips_itemNode> {
public:
    void ShowTips(int _id, Ref<GUIScreen> _guiScreen);
    void OnClickTurnTo(SceneObject& button);

    Ref<GUIScreen> parentGUIScreen; // closes when a link is followed

private:
    void ShowGetAddress(int itemId); // 0 has no links
};
