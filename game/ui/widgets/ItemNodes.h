// The widgets of small items that several screens copy: a row of the player's currencies, buttons of a group, tabs.
#pragma once
#include "game/ui/game/BaseNode.h"

WIDGET_MAP(CoinitemNode, "CoinItem", spr_item_icon, lbl_item_name, lbl_item_count);
WIDGET_MAP(BtngroupitemNode, "BtnGroupItem", btn_choose, lbl_choose_gray, btn_choose_active, lbl_choose,
           btn_menu_actTips);
WIDGET_MAP(TabitemNode, "TabItem", BG_OFF, lbl_name_off, BG_ON, lbl_name_on);
