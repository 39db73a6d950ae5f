#include "game/battle/hud/BattlePanelMono.h"

#include "engine/text/TextMesh.h"
#include "engine/tween/Tween.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/hud/BattleMainMono.h"
#include "game/battle/hud/BattleUIMono.h"
#include "game/battle/hud/PassiveSkillMono.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"

using engine::Tween;

SCREEN(BattlePanelMono, KEEPS(BattlePanelMono, battleMainMono, battleUIMono, m_passiveSkillMono, BattleMainPanel,
                              BattleUI, PassiveName, BreakMask, bossName, lbl_bossName));

static constexpr Vector3 PlatePlace{329, -300, 0}, NamePlace{63, 32, 0};
static constexpr float SlideTime = 0.6f;

std::vector<std::string> BattlePanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return {"spr_buff_icon"};
}

void BattlePanelMono::RegisterCallBack() {
    HOOK(this);
    GUIScreenBaseMono::RegisterCallBack();
    using Listener = Tol::NotifyDelegate;
    AddNotifyListener(NotifyConst::BATTLE_MAIN_SHOW, Listener::Of<&BattlePanelMono::BattleMainShow>(this));
    AddNotifyListener(NotifyConst::BATTLE_BOSS_NAME, Listener::Of<&BattlePanelMono::BattleBossName>(this));
    AddNotifyListener(NotifyConst::BREAK_BOSS_MASK, Listener::Of<&BattlePanelMono::BreakBossMask>(this));
}

void BattlePanelMono::PreloadAssetComplete() {
    HOOK(this);
    GUIScreenBaseMono::PreloadAssetComplete();
    BattleMainPanel = GetSelfChild("BattleMainPanel");
    BattleUI = GetSelfChild("BattleUI");
    PassiveName = GetSelfChild("PassiveName");
    bossName = GetSelfChild("bossName");
    BreakMask = GetSelfChild("BreakMask");
    lbl_bossName = bossName->Child(0).Get<engine::TextMesh>();
    battleMainMono = &BattleMainPanel->GetOrAdd<BattleMainMono>();
    battleUIMono = &BattleUI->GetOrAdd<BattleUIMono>();
    m_passiveSkillMono = &PassiveName->GetOrAdd<PassiveSkillMono>();
    ReplaceMultilanguage(*bossName);
    bossName->SetActive(false);
}

void BattlePanelMono::BattleMainShow(const Value::List& args) {
    HOOK(this, args);
    if (BattleCache::Inst().m_checkBattleEndResult || !battleMainMono) return;
    const bool shown = args.at(0).To<bool>();
    BattleMainPanel->SetActive(shown);
    if (shown) battleMainMono->SpeedUpState();
}

// The plate slides in at once, and the name follows a second later.
void BattlePanelMono::BattleBossName(const Value::List& args) {
    HOOK(this, args);
    if (!bossName) return;
    bossName->SetActive(args.at(0).To<bool>());
    if (!bossName->Active()) return;
    TolvanExtensions::SetTextExt(*lbl_bossName, args.at(1).To<std::string>());
    lbl_bossName->Owner().SetActive(false);

    Transform& plate = bossName->GetTransform();
    Tween::Kill(plate);
    auto placePlate = [this] { bossName->GetTransform().SetLocalPosition(PlatePlace); };
    Tween::LocalX(plate, 1000, SlideTime).From().OnStart({this, placePlate});
    Transform& name = lbl_bossName->GetTransform();
    Tween::Kill(name);
    auto showName = [this] {
        lbl_bossName->GetTransform().SetLocalPosition(NamePlace);
        lbl_bossName->Owner().SetActive(true);
    };
    Tween::LocalX(name, 500, SlideTime).From().Delay(1).OnStart({this, showName});
}

void BattlePanelMono::BreakBossMask(const Value::List& args) {
    HOOK(this, args);
    TolvanExtensions::SetActiveCheck(BreakMask, args.at(0).To<bool>());
}
