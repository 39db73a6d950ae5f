// The widgets of small items that several screens copy: a row of the player's currencies, buttons of a group, tabs.
#pragma once
#include "game/ui/kit/BaseNode.h"

WIDGET_MAP(CoinitemNode, "CoinItem", spr_item_icon, lbl_item_name, lbl_item_count);
WIDGET_MAP(BtngroupitemNode, "BtnGroupItem", btn_choose, lbl_choose_gray, btn_choose_active, lbl_choose,
           btn_menu_actTips);
WIDGET_MAP(EquipitemNode, "EquipItem", newTips, spr_otherInfo, lbl_showTips, ui_eff_revealquality2, spr_icon, spr_piece,
           spr_item_period, lbl_count, spr_itemquality_frame, spr_itemquality_ray, lbl_topTips, spr_lv, lbl_lv, spr_up,
           lbl_up, obj_check, spr_choose, spr_lock, spr_source, starGrid, spr_star_1, spr_star_2, spr_star_3,
           spr_star_4, spr_star_5, spr_star_6);
WIDGET_MAP(TabitemNode, "TabItem", BG_OFF, lbl_name_off, BG_ON, lbl_name_on);
