// A weapon grows out of its line drawing. The next tap leads on to the hero who carries it.
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(WeapondevanipanelNode, "WeaponDevAniPanel", ui_eff_develop, ui_eff_develop_line, ui_eff_develop_show,
           spr_fake, spr_fakeweaponmask, spr_true, spr_trueweaponmask, ui_eff_nameplate, lbl_weaponName,
           obj_deveffect_ray, ui_eff_weaponLight_parent, forgemiddle, lbl_forgename);

struct WeaponData;

class WeaponDevAniPanelMono : public Screen<WeaponDevAniPanelMono, WeapondevanipanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "WeaponDevAniPanel", .layer = GUILayerType::Second};

    void Demand(int _weaponID);
    std::vector<std::string> Check() const; // the names of its two pictures
    std::vector<std::string> PreloadAssets() const override;
    void PreloadAssetComplete() override;
    void OnOpened() override;
    Routine PlayLine();
    void ClickQuitForge();

    Ptr<WeaponData> m_weaponData;

private:
    bool prepared_ = false, left_ = false;
};
