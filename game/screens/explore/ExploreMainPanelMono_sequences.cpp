// How the exploration shows each change of a run: the gate, and what follows a choice.
#include "game/screens/explore/ExploreMainPanelMono.h"

#include "engine/tween/Tween.h"
#include "game/data/DataCache.h"
#include "game/facade/NotifyConst.h"
#include "game/net/Request.h"
#include "game/net/wire/SocialRecords.h"
#include "game/ui/kit/UIEventListener.h"

using Tolvan::W5::Common::ExploreFloorState;

static constexpr float GateOpens = 3.4f, GateCloses = 3.3f; // seconds

static void Resize(const UINode& panel, float from, float to, engine::Ease ease) {
    panel.Transform()->SetLocalScale({from, from, from});
    engine::Tween::Scale(*panel.Transform(), {to, to, to}, 1).Ease(ease);
}

void ExploreMainPanelMono::WaitPlay(bool on) {
    HOOK(this, on);
    n.spr_enjoin.show(on);
}

void ExploreMainPanelMono::ShowMenu(bool shown) {
    menuHidden_ = !shown;
    Notify(NotifyConst::UI_ACTIVEMANUAL, {shown});
}

Routine ExploreMainPanelMono::PlayUIOpenEff() {
    HOOK_ROUTINE(this);
    const int state = Run().Status;
    const bool fromHome = std::exchange(Tol::inst().dataCache->IsFromHome, false);
    if (state == ExploreFloorState::Init)
        PlayUISkeletonAni(n.ui_eff_irongate.SceneObject().get(), 0, "idle", false);
    else if (fromHome && (state == ExploreFloorState::Selection || state == ExploreFloorState::PreFight))
        co_await PlayOpenGataAni();
    PlayShowOptionEff();
}

Routine ExploreMainPanelMono::PlayOpenGataAni() {
    HOOK_ROUTINE(this);
    ShowMenu(false);
    PlayUISkeletonAni(n.ui_eff_irongate.SceneObject().get(), 0, "open", false);
    co_await Seconds(GateOpens);
    n.ui_eff_irongate.hide();
    ShowMenu(true);
}

void ExploreMainPanelMono::ExploreFloorEnterBack(Ptr<Request> request) {
    HOOK(this, request);
    Resize(n.start, 1, 0, engine::Ease::InBack);
    StartRoutineSafeExt(EnterBackPlay());
}

Routine ExploreMainPanelMono::EnterBackPlay() {
    HOOK_ROUTINE(this);
    co_await Seconds(1.1f);
    ActiveShowManage();
    RefreshSelfHero(); // there are no heroes yet, only the markers of the places
    co_await PlayOpenGataAni();
    PlayShowOptionEff();
}

void ExploreMainPanelMono::ExploreFloorChooseBack(Ptr<Request> request) {
    HOOK(this, request);
    WaitPlay(true);
    UpdateExploreHeroInfo();
    StartRoutineSafeExt(ChooseBackPlay());
}

Routine ExploreMainPanelMono::ChooseBackPlay() {
    HOOK_ROUTINE(this);
    for (int card = 0; card < Cards; ++card)
        if (card + 1 != currentIndex) StartRoutineSafeExt(Wait(card, false, 0));
    co_await Seconds(0.5f);
    RefreshSelfHero();
    while (m_loadingModelNum >= 1) co_await EndOfFrame();
    const bool marches = Run().Status == ExploreFloorState::PreFight;
    if (marches) co_await Seconds(0.5f);
    HideChooseEffs();
    ActiveShowManage();
    if (marches)
        PlayMoveAni();
    else
        PlayShowOptionEff();
}

void ExploreMainPanelMono::ResetBackHome() {
    HOOK(this);
    StartRoutineSafeExt(BackStartPlay());
}

Routine ExploreMainPanelMono::BackStartPlay() {
    HOOK_ROUTINE(this);
    UIEventListener::Remove(*n.btn_backHome.SceneObject());
    ShowMenu(false);
    PlayUISkeletonAni(n.ui_eff_irongate.SceneObject().get(), 0, "close", false, "idle");
    co_await Seconds(GateCloses);
    ShowMenu(true);
    ActiveShowManage();
    Resize(n.start, 0, 1, engine::Ease::OutBack);
}
