// The card of an item that is no weapon. Its owner keeps one, and says HideShow and then SetItem for each item; the
// card says "ui_call_playend" when it has shown it. A special item is announced first, and may not be interrupted.
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(Itemshow_normalNode, "ItemShow_Normal", spr_normaltype, spr_getnormal, lbl_getname, spr_item_period,
           ui_eff_weaponup_parent, special_boteff, special_topeff, normalwig_starGrid);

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
    Ref<SceneObject> eff_weaponup01, eff_weaponup; // what announces a `specialShow` of 2, and of 3

private:
    UINode* Numbered(const char* pattern, int number);
    void ShowGlows(int quality, bool both);
};
