// The card of an item that isn't a weapon. Its owner keeps one, and calls HideShow and then SetItem for each item; the
// card sends "ui_call_playend" when it has shown it. A special item is announced first, and that can't be interrupted.
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(Itemshow_normalNode, "ItemShow_Normal", spr_normaltype, spr_getnormal, lbl_getname, spr_item_period,
           ui_eff_weaponup_parent, special_boteff, special_topeff, normalwig_starGrid, spr_star_1, spr_star_2,
           spr_star_3, spr_star_4, spr_star_5, spr_star_6, ui_eff_broken0, ui_eff_broken1, ui_eff_broken2,
           ui_eff_broken3, ui_eff_broken4, eff_lq0, eff_l1q0, eff_lq1, eff_l1q1, eff_lq2, eff_l1q2, eff_lq3, eff_l1q3,
           eff_lq4, eff_l1q4, eff_lq5, eff_l1q5);

class ItemShowNormalMono : public ScreenPart<ItemShowNormalMono, Itemshow_normalNode> {
public:
    static bool IsSpecial(const BaseData& row);

    void SetItem(int itemId);
    void HideShow();

    void NormalShowEff();
    void SetPlayEff(SceneObject& effect);
    void PlayWeaponUPEff(SceneObject& effect);
    Routine WaitNextBreak();
    void BreakEff();
    Routine NormalEffStepTwo(float wait);

    Ptr<BaseData> data;
    bool IsPlaying = false;
    Ref<SceneObject> eff_weaponup01, eff_weaponup; // announce a `specialShow` of 2, and of 3

private:
    const UINode& Part(std::string_view name, int number);
    void ShowGlows(int quality, bool both);
};
