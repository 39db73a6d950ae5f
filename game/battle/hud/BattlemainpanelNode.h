// The widgets of the HUD: the player's card, its rune skill, the foe's card with three parts of a boss, the counters
// and the banner, the commands.
#pragma once
#include "game/ui/kit/BaseNode.h"

WIDGET_MAP(BattlemainpanelNode, "BattleMainPanel", spr_battle_myBg, spr_battle_mybg2, spr_headIcon_my, btn_MyHeroInfo,
           spr_details_my, str_details, str_details_skill, lbl_heroName, lbl_lv_my, spr_race_my, spr_hp_my,
           spr_hp_down_my, lbl_hpNum_my, spr_shield_bg_my, spr_Shield_my, lbl_ShieldNum_my, buff_grid_my,
           spr_destroypart_my, spr_attackType_my, btn_ai_setting, str_aiSetting, str_aiSetting_skill, btn_turnTo,
           spr_currentTurnTo, str_turnTo, str_turnTo_skill, spr_downLeft, spr_downRight,

           skillBtnGroup, btn_skill_cd, btn_skill_ing, btn_skill_no, btn_skill_ready, lbl_skillCD, str_unique,
           spr_skill_icon, ui_eff_skill, ui_eff_skilly, skill_arrow, btn_fire, btn_fire_no,

           enemyHead, btn_EnemyHeroInfo, headMask, spr_headIcon_enemy, lbl_enemyName, lbl_lv_enemy, spr_race_enemy,
           spr_hp_enemy, spr_hp_down_enemy, lbl_hpNum_enemy, spr_shield_bg_enemy, spr_Shield_enemy, lbl_ShieldNum_enemy,
           buff_grid_enemy, breakValue_dic_0, breakValueBg_dic_0, spr_breakValue_dic_0, spr_breakType_dic_0,
           breakValue_dic_1, breakValueBg_dic_1, spr_breakValue_dic_1, spr_breakType_dic_1, breakValue_dic_2,
           breakValueBg_dic_2, spr_breakValue_dic_2, spr_breakType_dic_2,

           lbl_round, lbl_wave, ui_eff_turn, leftRound, spr_round_left, spr_text_left, spr_rbNum0, spr_rbNum1,
           rightRound, spr_round_right, spr_text_right, spr_rrNum0, spr_rrNum1,

           action, btn_action, btn_action_no, btn_menu, btn_auto, ui_eff_onclicklight_auto, obj_lock, btn_speed,
           ui_eff_onclicklight_speed, lbl_speedValue, btn_battle_challenge, mask);
