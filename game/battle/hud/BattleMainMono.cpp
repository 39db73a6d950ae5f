// The HUD's start, its counters and the banner of a turn.
#include "game/battle/hud/BattleMainMono.h"

#include "engine/ui/Image.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/hud/BattleWords.h"
#include "game/battle/hud/BattlemainpanelNode.h"
#include "game/config/Settings.h"
#include "game/config/rows/MissionRows.h"
#include "game/facade/NotifyConst.h"
#include "game/ui/kit/Numbered.h"

#include <algorithm>

using Hud = BattleMainMono;

CLASS(BattleMainMono, Base<BaseMono>, KEEPS(BattleMainMono, p_node, spr_breakValues, spr_breakTypes, spr_breakBgs),
      Member<&Hud::currentSelfNewsId>, Member<&Hud::currentEnemyNewsId>, Member<&Hud::m_isCanFire>,
      Member<&Hud::m_isExam>, Call<&Hud::RefreshMyHead>, Call<&Hud::RefreshEnemyHead>, Call<&Hud::RefreshWaveNum>,
      Call<&Hud::RefreshRound>, Call<&Hud::MaskManage>, Call<&Hud::AutoExecute>, Call<&Hud::SpeedUpState>,
      Call<&Hud::RefreshActionBtn>, Call<&Hud::RefreshSkillCD>, Call<&Hud::PowerOpen>, Call<&Hud::PowerClose>);

enum { OurTurnSound = 86001009, TheirTurnSound = 86001010 };
static constexpr int HighestRoundShown = 99;

BattlemainpanelNode& BattleMainMono::Node() {
    if (!p_node) p_node = &BaseNode::Of<BattlemainpanelNode>(Owner());
    return *p_node;
}

void BattleMainMono::Start() {
    HOOK(this);
    auto& n = Node();
    for (int i = 0; i < 3; ++i) {
        spr_breakValues[i] = Numbered(n, "spr_breakValue_dic_{0}", i).Image();
        spr_breakTypes[i] = Numbered(n, "spr_breakType_dic_{0}", i).Image();
        spr_breakBgs[i] = Numbered(n, "breakValueBg_dic_{0}", i).Image();
    }
    MaskManage(true);
    n.spr_battle_myBg.hide();
    n.enemyHead.hide();
    n.spr_round_left.sprite("rb_turn__cn");
    n.spr_text_left.sprite("rb_text__cn");
    n.spr_round_right.sprite("rr_turn__cn");
    n.spr_text_right.sprite("rr_text__cn");

    using Listener = Tol::NotifyDelegate;
    AddNotifyListener(NotifyConst::TURN_ROUND, Listener::Of<&Hud::OnTurnRound>(this));
    n.btn_action.click([this] { OnClickAction(); });
    n.btn_skill_ready.click([this] { OnClickSkill(); });
    n.btn_skill_ing.click([this] { OnClickSkillCancel(); });
    n.btn_battle_challenge.click([this] { OnClickChallenge(); });
    n.btn_fire.click([this] { OnClickFire(); });
    n.btn_turnTo.click([this] { OnClickTurnTo(); });
    n.btn_ai_setting.click(settings::PlansSwitch, [this] { OnClickAISetting(); });
    AddNotifyListener(NotifyConst::REFRESH_ACTIONBTN, [this](const Value::List&) { RefreshActionBtn(); });
    AddNotifyListener(NotifyConst::SHIELD_CHANGE, Listener::Of<&Hud::RefreshShield>(this));
    AddNotifyListener(NotifyConst::HP_CHANGE, Listener::Of<&Hud::RefreshHP>(this));
    AddNotifyListener(NotifyConst::BREAK_CHANGE, Listener::Of<&Hud::RefreshBreak>(this));
    AddNotifyListener(NotifyConst::CLICK_ROLE, Listener::Of<&Hud::ClickRole>(this));
}

void BattleMainMono::MaskManage(bool on) {
    HOOK(this, on);
    Node().mask.show(on);
}

// ---- counters

void BattleMainMono::RefreshWaveNum() {
    HOOK(this);
    auto& n = Node();
    n.lbl_wave.text(BattleWords::Wave(*Tol::inst().battleManager->m_mission()));
    currentSelfNewsId = currentEnemyNewsId = 0;
    n.spr_battle_myBg.hide();
    n.enemyHead.hide();
}

void BattleMainMono::RefreshRound() {
    HOOK(this);
    Node().lbl_round.show().text("{0}/{1}", BattleCache::Inst().Round(), Tol::inst().battleManager->m_tollgate->round);
}

void BattleMainMono::RoundZero() {
    HOOK(this);
    Node().lbl_round.text("0/{0}", Tol::inst().battleManager->m_tollgate->round);
}

// ---- the banner

// The director waits for the banner, so it must go on even if the HUD is hidden meanwhile.
void BattleMainMono::OnTurnRound(const Value::List& args) {
    HOOK(this, args);
    StartRoutineSafeExt(PlayTurnAni(args.at(0).To<int>(), args.at(1).To<int>()), true);
}

Routine BattleMainMono::PlayTurnAni(int group, int round) {
    HOOK_ROUTINE(this, group, round);
    const Ref<BattleManager> director = Tol::inst().battleManager;
    auto& n = Node();
    const bool ours = group == 0;
    const int shown = std::min(round, HighestRoundShown);
    const char* digit = ours ? "rbNum_{0}" : "rrNum_{0}";
    (ours ? n.spr_rbNum0 : n.spr_rrNum0).freshSprite(Format(digit, shown / 10));
    (ours ? n.spr_rbNum1 : n.spr_rrNum1).freshSprite(Format(digit, shown % 10));
    (ours ? n.leftRound : n.rightRound).show();
    SoundPlay(ours ? OurTurnSound : TheirTurnSound);
    co_await Seconds(0.2f);
    PlayUISkeletonAni(n.ui_eff_turn.SceneObject().get(), 0, ours ? "bule" : "red", false);
    co_await Seconds(0.75f);
    n.leftRound.hide();
    n.rightRound.hide();
    co_await Seconds(0.2f);
    if (!director) co_return; // the battle was left meanwhile
    RefreshRound();
    director->PlayRoundTurnAniEnd();
}
