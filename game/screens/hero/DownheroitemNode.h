// The cell of one hero in the rosters of the hero screens and of the line-up.
#pragma once
#include "game/ui/kit/BaseNode.h"

WIDGET_MAP(DownheroitemNode, "DownHeroItem", spr_headTx, spr_baseFrame, lbl_lv, spr_destroypart, spr_race, spr_star_1,
           spr_star_2, spr_star_3, spr_star_4, spr_star_5, spr_star_6, obj_ready, spr_ready, obj_choosed, starGrid);
