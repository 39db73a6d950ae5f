// Describes a mark, with a link to the workshop that makes it. Its template is "Tips_Stigmata".
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(Tips_StigmataNode, "Tips_Stigmata", equipItemParent, lbl_equipName, lbl_typeName, lbl_suit, propertyGrid,
           suit, btn_create);

class TipsStigmataMono : public ScreenPart<TipsStigmataMono, Tips_StigmataNode> {
public:
    void ShowTips(int _stigmataId);
    void OnClickTurn();

    int m_tag = 0; // the workshop's tab for this mark, or 0
};
