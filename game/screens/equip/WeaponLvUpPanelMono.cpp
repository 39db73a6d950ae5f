// Celebrates a weapon's new level after a battle: the weapon slides in from the left, its values from the right.
#include "engine/picture/Renderer.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/HeroInfo.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/ui/kit/LevelUpPopup.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/kit/UIEventListener.h"

#include <cmath>

WIDGET_MAP(WeaponlvuppanelNode, "WeaponLvUpPanel", btn_mask, weaponAnimParent, rightContent, lbl_lv1, lbl_lv2, lbl_atk1,
           lbl_atk2, lbl_tips, lbl_weaponName, ui_eff_masterylight_parent, ui_eff_breaklight_parent);

using engine::Tween;

static constexpr int MasteryReached = 80410017;

class WeaponLvUpPanelMono : public Screen<WeaponLvUpPanelMono, WeaponlvuppanelNode>, public LevelUpPopup {
public:
    static constexpr ScreenInfo Info{.asset = "WeaponLvUpPanel", .layer = GUILayerType::Second};

    Ptr<HeroInfo> m_currentHero;
    Action<> m_closeBackAct;
    OrderedMap<int, int> m_upLv; // the levels at which the weapon's skill can rise
    Ref<SceneObject> eff_lvUp, eff_break;
    bool m_showTips = false; // announces such a level; the game leaves it off, a script may set it before Init

    void Init(int heroId, Action<> closeBack) override {
        HOOK(this, heroId, closeBack);
        m_closeBackAct = closeBack;
        m_currentHero = GetHeroInfo(heroId);
        UIEventListener::Get(*n.btn_mask.SceneObject(), false).onClick = {this, [this](auto&) { OnClickCloseThis(); }};
        n.lbl_tips.hide();
        const auto weapon = Weapon();
        if (!weapon) return;

        AddChild(Format("m_w_{0}", weapon->Prototype->code), n.weaponAnimParent.SceneObject()->Find("stand"),
                 {this, [this](Ref<SceneObject> figure, auto&) {
                      Setlayer(*figure, LayerConst::UI);
                      if (auto* renderer = figure->Get<engine::Renderer>())
                          renderer->order = TolvanExtensions::GetCanvaOrder(Owner()) + 1;
                      PlaySkeletonAni(figure.get(), 0, AniConst::IDLE1, true);
                  }});
        m_upLv = BaseData::SplitToInt32List(weapon->Prototype->MaxWeaponSkillLevel, '|');
        n.lbl_weaponName.text(weapon->Prototype->NameByWord());
        n.lbl_lv1.text(std::to_string(weapon->LastLevel));
        n.lbl_lv2.text(std::to_string(weapon->Level));
        n.lbl_atk1.text(std::to_string(std::lround(weapon->LevelAtk(weapon->LastLevel))));
        n.lbl_atk2.text(std::to_string(std::lround(weapon->Atk)));
        const auto step = std::ranges::find_if(m_upLv, [&](auto& one) { return one.second == weapon->Level; });
        hasTip_ = step != m_upLv.end() && step->first >= 1;
        if (hasTip_) n.lbl_tips.text(MasteryReached, step->first);
        LoadEffect(*this, "ui_eff_masterylight__cn", n.ui_eff_masterylight_parent, eff_lvUp);
        if (m_showTips) LoadEffect(*this, "ui_eff_breaklight", n.ui_eff_breaklight_parent, eff_break);
    }

    void OnOpened() override {
        HOOK(this);
        Screen::OnOpened();
        const float place = n.weaponAnimParent.show().Transform()->LocalPosition().x;
        Tween::LocalX(*n.weaponAnimParent.SceneObject(), place - SlideWay, SlideSeconds).From();
        SlideValuesIn(*this, n.rightContent, eff_lvUp);
        if (m_showTips && hasTip_) StampTip(*this, n.lbl_tips, eff_break);
    }

    void OnClickCloseThis() {
        HOOK(this);
        if (const auto weapon = Weapon()) weapon->SaveCurrent();
        Screen::CloseThis();
        std::exchange(m_closeBackAct, {})();
    }

    // The victory screen waits for this popup, even if the back key closes it.
    using Screen::CloseThis;
    void CloseThis() override {
        HOOK(this);
        OnClickCloseThis();
    }

private:
    Ptr<WeaponInfo> Weapon() const { return m_currentHero ? m_currentHero->WeaponInfomation : nullptr; }

    bool hasTip_ = false;
};
SCREEN(WeaponLvUpPanelMono,
       KEEPS(WeaponLvUpPanelMono, m_showTips, m_currentHero, m_closeBackAct, m_upLv, eff_lvUp, eff_break));
