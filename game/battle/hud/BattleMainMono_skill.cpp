// The rune skill of the unit on the player's card: its button, aiming and firing.
#include "game/battle/hud/BattleMainMono.h"

#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/hud/BattlemainpanelNode.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/NotifyConst.h"

namespace {

enum class SkillState { Aiming, Ready, Charging, Blocked };

SkillState StateOf(const RoleNews& unit) {
    if (BattleCache::Inst().IsReadyUniqueSkill) return SkillState::Aiming;
    if (unit.IsCanSkill() && !Tol::inst().isAIEnable(RoleNews::PlayerSide)) return SkillState::Ready;
    return unit.cdTime() < unit.uniqueSkill->CD ? SkillState::Charging : SkillState::Blocked;
}

// The whole card takes other colours while the player aims.
void Dress(const BattlemainpanelNode& n, bool aiming) {
    const std::pair<const UINode*, const char*> looks[] = {
        {&n.spr_battle_myBg, "battle_myBg"},       {&n.spr_battle_mybg2, "battle_myBg2"},
        {&n.spr_currentTurnTo, "battle_turnTo"},   {&n.spr_hp_my, "battle_hp_my"},
        {&n.btn_ai_setting, "btn_ai_battle"},      {&n.spr_details_my, "battle_icon_detail"},
        {&n.spr_downLeft, "battle_down"},          {&n.spr_downRight, "battle_down"},
        {&n.spr_shield_bg_my, "battle_shield_bg"},
    };
    for (auto& [widget, sprite] : looks) widget->sprite(std::string(sprite) + (aiming ? "_skill" : ""));
    n.btn_turnTo.sprite(aiming ? "btn_skill_ing" : "btn_skill_cd");
    for (auto* text : {&n.str_turnTo_skill, &n.str_aiSetting_skill, &n.str_details_skill}) text->show(aiming);
    for (auto* text : {&n.str_turnTo, &n.str_aiSetting, &n.str_details}) text->show(!aiming);
}

void Glow(const UINode& glow, bool on) {
    if (!on)
        glow.hide();
    else if (!glow.SceneObject()->Active())
        BaseMono::PlayUISkeletonAni(glow.SceneObject().get(), 0, "in", false, "loop");
}

void ShowWhoIsInReach() {
    if (RoleNews* selected = Tol::inst().battleManager->currentRole()) selected->ShowATKInfoRoleDarkerTip();
}

} // namespace

void BattleMainMono::RefreshSkillCD() {
    HOOK(this);
    RefreshSkillState();
}

void BattleMainMono::RefreshSkillState() {
    HOOK(this);
    auto& n = Node();
    const RoleNews* unit = currentSelf();
    const bool hasSkill = unit && unit->uniqueSkill;
    n.skillBtnGroup.show(hasSkill);
    if (!hasSkill) return Dress(n, false);

    using enum SkillState;
    const SkillState state = StateOf(*unit);
    Dress(n, state == Aiming);
    n.btn_skill_ing.show(state == Aiming);
    n.btn_skill_ready.show(state == Ready);
    n.btn_skill_cd.show(state == Charging);
    n.btn_skill_no.show(state == Blocked);
    Glow(n.ui_eff_skilly, state == Aiming);
    if (state != Aiming) Glow(n.ui_eff_skill, state == Ready);

    // A skill that is ready has its icon on the button itself, so that both grow when pressed.
    Transform& icon = *n.spr_skill_icon.Transform();
    icon.SetParent((state == Ready ? n.btn_skill_ready : n.skillBtnGroup).Transform().get(), false);
    icon.SetLocalScale({0.5f, 0.5f, 0.5f});
    n.spr_skill_icon.show(state != Charging);
    n.str_unique.show(state == Charging);
    n.lbl_skillCD.show(state == Charging);
    if (state == Charging)
        n.lbl_skillCD.text(unit->isLive() ? std::to_string(unit->uniqueSkill->CD - unit->cdTime()) : "");
    else
        n.spr_skill_icon.freshSprite(unit->uniqueSkill->icon);
}

// ---- aiming

void BattleMainMono::OnClickSkill() {
    HOOK(this);
    RoleNews* unit = currentSelf();
    const BattleCache& state = BattleCache::Inst();
    // A second cast would replace the first one's next step on the director's stack. Auto play would go on during the
    // aim and end the turn, after which the skill could be fired in the middle of the foes' moves.
    if (state.isActing() || state.IsSkillTime || Tol::inst().isAIEnable(RoleNews::PlayerSide)) return;
    if (Tol::inst().battleManager->IsActRole(unit) && unit->IsCanSkill()) PowerOpen();
}

void BattleMainMono::OnClickSkillCancel() {
    HOOK(this);
    PowerClose(true);
}

void BattleMainMono::PowerOpen() {
    HOOK(this);
    RoleNews* unit = currentSelf();
    if (!unit) return;
    BattleCache::Inst().IsReadyUniqueSkill = true;
    Node().action.hide();
    Node().skill_arrow.show();
    CheckUniqueSkillBtnState();
    RefreshSkillState();
    Tol::inst().battleCenter->ShowBlackTime();
    if (unit->m_roleMono) unit->m_roleMono->PowerOpen();
    ShowWhoIsInReach();
    Notify(NotifyConst::SKILL_CLICK, {unit, true});
}

void BattleMainMono::PowerClose(bool cancel) {
    HOOK(this, cancel);
    BattleCache::Inst().IsReadyUniqueSkill = m_isCanFire = false;
    RefreshSkillState();
    Node().action.show();
    Node().skill_arrow.hide();
    Tol::inst().battleCenter->CloseBlackTime();
    RoleNews* unit = currentSelf();
    if (!unit) return;
    if (unit->m_roleMono) unit->m_roleMono->PowerClose();
    if (!cancel) return;
    Notify(NotifyConst::SKILL_CLICK, {unit, false});
    ShowWhoIsInReach();
}

// ---- firing

void BattleMainMono::CheckUniqueSkillBtnState() {
    HOOK(this);
    RoleNews* unit = currentSelf();
    if (!unit) return;
    m_isCanFire = unit->IsCanUseSkill(RoleNews::UniqueSkillId);
    Node().btn_fire.show(m_isCanFire);
    Node().btn_fire_no.show(!m_isCanFire);
}

void BattleMainMono::OnClickFire() {
    HOOK(this);
    const RoleNews* unit = currentSelf();
    if (!m_isCanFire || !unit) return;
    BattleManager& director = *Tol::inst().battleManager;
    MaskManage(true);
    director.HideAllTip();
    PowerClose(false);
    director.ActionNet(unit->newsID(), unit->m_place.x, unit->m_place.y, 1);
}

void BattleMainMono::FireComplete() {
    HOOK(this);
    if (RoleNews* unit = currentSelf()) Notify(NotifyConst::SKILL_CLICK, {unit, false});
    MaskManage(false);
}
