// The card of a weapon: a bar of light draws it in. It is used like ItemShowNormalMono.
#pragma once
#include "engine/base/Curve.h"
#include "game/ui/kit/Screen.h"

struct WeaponData;

WIDGET_MAP(Itemshow_weaponNode, "ItemShow_Weapon", spr_fake, spr_fakeweaponmask, spr_true, spr_trueweaponmask,
           obj_runlight, obj_deveffect_ray, ui_eff_develop, obj_forgetrueeff, eff_finishflash, eff_circleeff,
           ui_eff_weaponLight_parent, lbl_wapname, weaponwig_starGrid, forgemiddle, spr_getwap, lbl_forgename,
           spr_star_0, spr_star_1, spr_star_2, spr_star_3, spr_star_4, spr_star_5);

class ItemShowWeaponMono : public ScreenPart<ItemShowWeaponMono, Itemshow_weaponNode> {
public:
    void SetItem(int itemId);
    void HideShow();

    void Play();
    Routine PlayEndNext();

    Ptr<WeaponData> m_weaponData;
    bool IsPlaying = false; // until the weapon shines
    engine::Curve anicur = engine::Curve::Linear(0, 0, 1, 1);
    OrderedMap<std::string, Ref<SceneObject>> m_weaponEff; // the lights that have been loaded

private:
    void Finished();
    void Shine(Ref<SceneObject> light); // may be null
    void HideLights();
};
