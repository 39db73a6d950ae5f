// The buttons around the board: the end of the turn, turning, auto play, speed, and the panels that they open.
#include "game/battle/hud/BattleMainMono.h"

#include "game/battle/BattleConfigExtra.h"
#include "game/battle/ai/AIManager.h"
#include "game/battle/ai/AISettingPanelMono.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/hud/BattlemainpanelNode.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/Settings.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/facade/NotifyConst.h"
#include "game/screens/hero/HeroInfoPanelMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

namespace {

enum AutoUse { NotSet, OffAtFirst, OnAtFirst, SwitchedOn, SwitchedOff };

// Somebody acts, or the computer plays this turn.
bool Busy() {
    const auto& cache = BattleCache::Inst();
    return Tol::inst().isAIEnable(cache.actGroup()) || cache.isActing();
}

bool PlayerCommands() { return BattleCache::Inst().actGroup() == RoleNews::PlayerSide && !Busy(); }

void OpenUnitCard(RoleNews* unit) {
    if (!PlayerCommands() || !unit || !unit->isLive()) return;
    Tol::inst().dataCache->m_currentNewsId = unit->newsID();
    HeroInfoPanelMono::Open(unit, unit->m_HeroInfo, unit->actor->id);
}

bool IsOpen(const UINode& button) {
    const auto* listener = button.SceneObject()->Get<UIEventListener>();
    return button.SceneObject()->Active() && listener && listener->m_btnState;
}

} // namespace

void BattleMainMono::BtnInit() {
    HOOK(this);
    auto& n = Node();
    auto& tol = Tol::inst();
    const auto& mission = tol.GetExcelData<MissionData>(tol.dataCache->missionID);
    n.btn_battle_challenge.show(mission && !mission->challengeIds.empty());
    if (tol.isSkipTest()) {
        UIEventListener::Get(*n.btn_MyHeroInfo.SceneObject(), false).onClick = [this](auto&) { OnClickRoleSelf(); };
        UIEventListener::Get(*n.btn_EnemyHeroInfo.SceneObject(), false).onClick = [this](auto&) { OnClickRoleEnemy(); };
        n.btn_menu.click([this] { OnClickMenu(); });
        m_isExam = BattleCache::Inst().IsCVC(tol.dataCache->missionID);
        n.obj_lock.show(m_isExam);
        if (!m_isExam) n.btn_auto.click(settings::AutoPlaySwitch, [this] { OnClickAuto(); });
        n.btn_speed.click(settings::BattleSpeedSwitch, [this] { OnClickSpeed(); });
        // If auto play stayed on after the server closed that feature, it could never be turned off.
        AutoExecute(m_isExam || (IsOpen(n.btn_auto) && tol.m_battleConfigExtra().m_auto()));
    } else {
        n.btn_auto.hide();
        n.btn_speed.hide();
        n.btn_menu.hide();
    }
    RefreshActionBtn();
    Notify(NotifyConst::BATTLE_MAIN_SHOW, {false});
}

// ---- the turn

void BattleMainMono::OnClickAction() {
    HOOK(this);
    if (!Busy()) Notify(NotifyConst::ROUND_CLEAR);
}

void BattleMainMono::RefreshActionBtn() {
    HOOK(this);
    const bool live = PlayerCommands() && BattleCache::Inst().m_halfRound >= 1;
    Node().btn_action.show(live);
    Node().btn_action_no.show(!live);
}

void BattleMainMono::OnClickTurnTo() {
    HOOK(this);
    RoleNews* unit = currentSelf();
    if (!unit || Busy()) return;
    unit->TurnAround(!unit->currentToRight());
    if (!BattleCache::Inst().IsReadyUniqueSkill) return unit->ShowAtkRange(true);
    unit->ShowSkillRange(false);
    CheckUniqueSkillBtnState();
}

// ---- auto play and speed

void BattleMainMono::OnClickAuto() {
    HOOK(this);
    AutoExecute(!Tol::inst().isAIEnable(RoleNews::PlayerSide));
}

void BattleMainMono::AutoExecute(bool on) {
    HOOK(this, on);
    if (on && BattleCache::Inst().IsReadyUniqueSkill) PowerClose(true); // or the map would stay dark during auto play
    Tol::inst().battleManager->AIManager().SetAIEnable(RoleNews::PlayerSide, on);
    Node().ui_eff_onclicklight_auto.show(on);
    // Where the player can't switch it, as in an exam, what they chose earlier is kept for other battles.
    if (IsOpen(Node().btn_auto)) Tol::inst().m_battleConfigExtra().Setm_auto(on);
    RefreshActionBtn();
    RefreshSkillState();
    int& use = BattleCache::Inst().AutoType;
    if (use == NotSet)
        use = on ? OnAtFirst : OffAtFirst;
    else
        use = on ? SwitchedOn : SwitchedOff;
}

void BattleMainMono::OnClickSpeed() {
    HOOK(this);
    if (BattleCache::Inst().m_checkBattleEndResult) return;
    Tol::inst().m_battleConfigExtra().ChangeSpeed();
    SpeedUpState();
}

void BattleMainMono::SpeedUpState() {
    HOOK(this);
    auto& settings = Tol::inst().m_battleConfigExtra();
    settings.speedIsOpen = IsOpen(Node().btn_speed);
    settings.Active();
    const float speed = settings.GetCurrentSpeed();
    Node().lbl_speedValue.text("X{0}", speed);
    Node().ui_eff_onclicklight_speed.show(speed != 1);
}

// ---- panels

void BattleMainMono::OnClickMenu() {
    HOOK(this);
    GUIScreenManager::ShowScreen("BattleMenuPanel");
}

void BattleMainMono::OnClickChallenge() {
    HOOK(this);
    GUIScreenManager::ShowScreen("BattleChallengePanel", [](Ref<GUIScreen> screen) {
        if (screen) screen->DemandOpen(std::to_string(Tol::inst().dataCache->missionID));
    });
}

void BattleMainMono::OnClickAISetting() {
    HOOK(this);
    RoleNews* unit = currentSelf();
    if (!unit || !unit->m_HeroInfo) return;
    GUIScreenManager::ShowScreen("AISettingPanel",
                                 {unit, [unit](Ref<GUIScreen> screen) {
                                      if (auto* plans = dynamic_cast<AISettingPanelMono*>(screen.get()))
                                          plans->DemandOpen(unit->FirstActorID(), unit->newsID(), 0);
                                  }});
}

void BattleMainMono::OnClickRoleSelf() {
    HOOK(this);
    OpenUnitCard(currentSelf());
}

void BattleMainMono::OnClickRoleEnemy() {
    HOOK(this);
    OpenUnitCard(currentEnemy());
}
