#include "game/screens/hero/RoleLvUpPanelMono.h"

#include "engine/tween/Tween.h"
#include "game/config/Settings.h"
#include "game/config/rows/ActorRows.h"
#include "game/data/DataTool.h"
#include "game/data/HeroInfo.h"
#include "game/screens/hero/HeroRules.h"

using engine::Tween;

SCREEN(RoleLvUpPanelMono,
       KEEPS(RoleLvUpPanelMono, m_beforeLv, m_currentHero, m_closeBackAct, eff_lvUp, eff_break, m_showTips),
       Call<&RoleLvUpPanelMono::Init>);

static constexpr int HighestLevelWord = 80410021, Jingle = 86001013;

void RoleLvUpPanelMono::Init(int heroId, Action<> closeBack) {
    HOOK(this, heroId, closeBack);
    m_closeBackAct = std::move(closeBack);
    m_currentHero = GetHeroInfo(heroId);
    if (!m_currentHero) return;
    m_beforeLv = m_currentHero->LastLevel;
    heroes::ShowPose(n.spr_skill_card, heroes::OutfitOf(*m_currentHero->Prototype).get());
    ShowValues();

    m_showTips = m_currentHero->Level >= heroes::Setting(settings::HighestHeroLevel);
    if (m_showTips) n.lbl_tips.text(HighestLevelWord);
    n.lbl_tips.hide();
    LoadEffect(*this, "ui_eff_levellight__cn", n.ui_eff_levellight_parent, eff_lvUp);
    if (m_showTips) LoadEffect(*this, "ui_eff_breaklight", n.ui_eff_breaklight_parent, eff_break);
}

void RoleLvUpPanelMono::ShowValues() {
    const HeroInfo& hero = *m_currentHero;
    const ActorData& actor = *hero.Prototype;
    const auto stars = heroes::Rows<ActorbreachData>(
        [&](auto& row) { return row.actorId == hero.Id && row.breachLevel == hero.Star; });
    const ActorbreachData bonus = stars.empty() ? ActorbreachData{} : *stars.front();

    auto column = [&](int level, auto& lv, auto& atk, auto& hp, auto& def, auto& magicDef) {
        auto value = [level](const std::string& base, float more, const std::string& percent) {
            return Format("{0:0}", (DataTool::StringToSingle(base, level) + more) *
                                       (DataTool::StringToSingle(percent, level) + 1));
        };
        lv.text(std::to_string(level));
        atk.text(value(actor.atk, bonus.atk, actor.atkPct));
        hp.text(value(actor.hp, bonus.hp, actor.hpPct));
        def.text(value(actor.def, bonus.def, actor.defPct));
        magicDef.text(value(actor.magicDef, bonus.magicDef, actor.magicDefPct));
    };
    column(m_beforeLv, n.lbl_lv1, n.lbl_atk1, n.lbl_hp1, n.lbl_def1, n.lbl_mdef1);
    column(hero.Level, n.lbl_lv2, n.lbl_atk2, n.lbl_hp2, n.lbl_def2, n.lbl_mdef2);
}

void RoleLvUpPanelMono::OnOpened() {
    HOOK(this);
    Screen::OnOpened();
    SoundPlay(Jingle);
    n.btn_mask.click([this] { OnClickClosePanel(); });

    auto card = n.spr_skill_card.show().UIRect();
    Tween::AnchoredX(*card, card->AnchoredPosition().x - SlideWay, SlideSeconds).From();
    SlideValuesIn(*this, n.rightContent, eff_lvUp);
    if (m_showTips) StampTip(*this, n.lbl_tips, eff_break);
}

void RoleLvUpPanelMono::OnClickClosePanel() {
    HOOK(this);
    if (m_currentHero) m_currentHero->SaveCurrent();
    Screen::CloseThis();
    if (const auto closeBack = std::exchange(m_closeBackAct, {})) closeBack();
}

// Whoever waits for this popup must be told even if the back key closes it.
void RoleLvUpPanelMono::CloseThis() {
    HOOK(this);
    OnClickClosePanel();
}
