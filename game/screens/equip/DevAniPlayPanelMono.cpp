#include "game/screens/equip/DevAniPlayPanelMono.h"

#include "engine/tween/Tween.h"
#include "game/config/BaseData.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/rewards/Reveal.h"
#include "game/ui/kit/UIEventListener.h"

SCREEN(DevAniPlayPanelMono, Call<&DevAniPlayPanelMono::Demand>);

namespace {
enum { GoodSound = 86001031, RareSound = 86001032, RarestSound = 86001033, PlainSound = 86001035 };
} // namespace

void DevAniPlayPanelMono::Demand(Ptr<Tolvan::W5::Net::Request> request) {
    HOOK(this, request);
    m_Request = request;
    const bool granted = request && request->Res && !request->Res->ViewItems.empty();
    m_base = granted ? Tol::inst().GetBaseData(request->Res->ViewItems.front()->Id) : nullptr;
    Init();
    if (m_base) {
        EquipItemShow(n.EquipItemParent.SceneObject().get(), m_base->id, 0);
        n.lbl_weaponName.text(m_base->NameByQualityWord()).color({1, 1, 1, 0});
    }
    if (IsOpen()) Play();
}

void DevAniPlayPanelMono::Init() {
    HOOK(this);
    reveal::Play(n.ui_eff_nameplate, "close");
    for (auto* widget : {&n.ui_eff_revealquality, &n.ui_eff_revealquality_1, &n.lbl_weaponName}) widget->hide();
    if (n.lbl_weaponName) engine::Tween::Kill(*n.lbl_weaponName.SceneObject());
    reveal_.Stop();
    UIEventListener::Get(Owner(), false).onClick = nullptr;
}

void DevAniPlayPanelMono::OnOpened() {
    HOOK(this);
    Screen::OnOpened();
    Play();
}

void DevAniPlayPanelMono::Play() {
    HOOK(this);
    if (!m_base) return OnClickClose();
    PlayQualitySound();
    reveal_ = StartRoutineSafeExt(YieldPlay());
}

void DevAniPlayPanelMono::PlayQualitySound() {
    HOOK(this);
    if (m_base->period >= 1) return;
    switch (m_base->quality) {
    case 2: return SoundPlay(GoodSound);
    case 3:
    case 4: return SoundPlay(RareSound);
    case 5: return SoundPlay(RarestSound);
    default: return SoundPlay(PlainSound);
    }
}

Routine DevAniPlayPanelMono::YieldPlay() {
    HOOK_ROUTINE(this);
    if (m_base->baseDataType == DataEnum::Equipment && m_base->period >= 1) {
        reveal::Play(n.ui_eff_excellentmaking, m_base->period == 1 ? "in20" : "in10");
        reveal::Play(n.ui_eff_excellentmaking_1, m_base->period == 1 ? "in21" : "in11");
        co_await Seconds(6.5f);
    } else {
        n.ui_eff_excellentmaking.hide();
    }
    if (const int grade = m_base->PumpingCard2; grade >= 1) {
        reveal::Play(n.ui_eff_revealquality, Format("quality_{0}_0", grade));
        reveal::Play(n.ui_eff_revealquality_1, Format("quality_{0}_1", grade), Format("loop{0}", grade));
        co_await Seconds(0.3f);
    }
    reveal::Play(n.ui_eff_nameplate, Format("in{0}", m_base->star), Format("loop{0}", m_base->star));
    co_await Seconds(0.8f);
    if (n.lbl_weaponName.show()) engine::Tween::Color(*n.lbl_weaponName.SceneObject(), {1, 1, 1, 1}, 0.5f);
    UIEventListener::Get(Owner(), false).onClick = {this, [this](SceneObject&) { OnClickClose(); }};
}

void DevAniPlayPanelMono::OnClickClose() {
    HOOK(this);
    if (auto request = std::exchange(m_Request, nullptr)) Tol::inst().ShowReward(request, false);
    CloseThis();
}
