// Announces that a hero has gained levels, with the four main values before and after. Whoever opens it calls Init as
// soon as it is loaded.
#pragma once
#include "game/ui/kit/LevelUpPopup.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(RolelvuppanelNode, "RoleLvUpPanel", btn_mask, spr_skill_card, rightContent, ui_eff_levellight_parent,
           lbl_lv1, lbl_atk1, lbl_hp1, lbl_def1, lbl_mdef1, ui_eff_breaklight_parent, lbl_tips, lbl_lv2, lbl_atk2,
           lbl_hp2, lbl_def2, lbl_mdef2);

class RoleLvUpPanelMono : public Screen<RoleLvUpPanelMono, RolelvuppanelNode>, public LevelUpPopup {
public:
    static constexpr ScreenInfo Info{.asset = "RoleLvUpPanel", .layer = GUILayerType::Second};

    void Init(int heroId, Action<> closeBack) override;
    void OnOpened() override; // plays the entrance
    void OnClickClosePanel(); // the new level counts as seen
    using Screen::CloseThis;
    void CloseThis() override;

    int m_beforeLv = 0;
    Ptr<HeroInfo> m_currentHero;
    Action<> m_closeBackAct;
    Ref<SceneObject> eff_lvUp, eff_break; // null until they are loaded
    bool m_showTips = false;              // the hero has reached the highest level of all

private:
    void ShowValues();
};
