// Layouts for gear that no screen of the client opens. They are there for scripts, which find their widgets by name.
#include "game/ui/kit/BaseNode.h"

// A piece of equipment with its properties and its skill. The four rows' widgets are found by their numbers.
WIDGET_MAP(LeftequippanelNode, "LeftEquipPanel", control, left, obj_head, spr_head, str_stl_80130010, propertyGrid,
           propertyItem_1, propertyItem_2, propertyItem_3, propertyItem_4, obj_skillDesc, lbl_skillName, lbl_skill,
           lbl_name, lbl_typeName, spr_propertyValueBg_1, lbl_propertyValue_1, spr_propertyName_1, lbl_propertyName_1,
           spr_propertyValueBg_2, lbl_propertyValue_2, spr_propertyName_2, lbl_propertyName_2, spr_propertyValueBg_3,
           lbl_propertyValue_3, spr_propertyName_3, lbl_propertyName_3, spr_propertyValueBg_4, lbl_propertyValue_4,
           spr_propertyName_4, lbl_propertyName_4);

// A chain in a list, and whether the hero wears it.
WIDGET_MAP(WearstichainitemNode, "WearStiChainItem", spr_stibg_ray, lbl_chainname, obj_chaingrid,
           spr_stigmalvmark_dic_0, spr_stigmalvmark_dic_1, spr_stigmalvmark_dic_2, spr_stigmalvmark_dic_3,
           spr_stigmalvmark_dic_4, spr_stigmalvmark_dic_5, spr_stigmaicon_dic_0, spr_stigmaicon_dic_1,
           spr_stigmaicon_dic_2, spr_stigmaicon_dic_3, spr_stigmaicon_dic_4, spr_stigmaicon_dic_5,
           spr_stigmanohave_dic_0, spr_stigmanohave_dic_1, spr_stigmanohave_dic_2, spr_stigmanohave_dic_3,
           spr_stigmanohave_dic_4, spr_stigmanohave_dic_5, spr_chainactivemark, lbl_isactive, spr_selectline);

// A mark in a list.
WIDGET_MAP(ChangestigmaitemNode, "ChangeStigmaItem", spr_stibg_ray, spr_selectline, equipItemParent, lbl_stiname,
           lbl_stiprop);

// A hero's six holes. Beside them are either the marks' effects or the list of marks to choose from.
WIDGET_MAP(HistigmapanelNode, "HiStigmaPanel", obj_stigmahole, hole0, hole1, hole2, hole3, hole4, hole5, obj_holedesc,
           rightShow, obj_stigmaprops, btn_uninstall, btn_suitstigma, btn_caststigma, rightChange, changeStigmaGrid,
           btn_change, btn_unload, chooseTips, DownHeroPartParent);

// Makes marks from dust or takes them apart, any number at a time.
WIDGET_MAP(HerostigmascpanelNode, "HeroStigmaSCPanel", btn_sticompoundtag, btn_stisplittag, lbl_fragnumber,
           obj_stisplit, btn_split, obj_sticompound, btn_compound, lbl_getfrag, lbl_costfrag, lbl_donum, btn_min,
           btn_minusone, btn_addone, btn_max);
