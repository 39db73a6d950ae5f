// What turns on the screen while the client waits: for loads, for the server, for a purchase.
#pragma once
#include "game/ui/game/BaseNode.h"

WIDGET_MAP(WaitpanelNode, "waitPanel", spr_loading, lbl_loadTips, wait_mask, net_loading, net_loading_eff,
           net_loading_black, ui_eff_loading, res_Loading, res_loading_eff, spr_Animation);
