// A tab with a picture, used at the left of the draw shop and the events.
#pragma once
#include "game/ui/kit/BaseNode.h"

WIDGET_MAP(ActiveleftbtngroupitemNode, "ActiveLeftBtnGroupItem", btn_active, btn_wait, lbl_active, lbl_wait,
           lbl_active_sub, lbl_wait_sub, point_activity, spr_wait_mask);
WIDGET_MAP(ActivebtngroupitemNode, "ActiveBtnGroupItem", btn_choose, lbl_choose_gray, btn_choose_active, lbl_choose,
           point_activity);
