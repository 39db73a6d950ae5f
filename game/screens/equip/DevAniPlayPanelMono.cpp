#include "game/screens/equip/DevAniPlayPanelMono.h"

#include "engine/tween/Tween.h"
#include "game/config/BaseData.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/rewards/Reveal.h"
#include "game/ui/kit/UIEventListener.h"

SCREEN(DevAniPlayPanelMono, KEEPS(DevAniPlayPanelMono, m_base, m_Request), Call<&DevAniPlayPanelMono::Demand>);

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
    if (m_base->period < 1) SoundPlay(reveal::QualitySound(m_base->quality));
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
        reveal::PlayGrade(n.ui_eff_revealquality, n.ui_eff_revealquality_1, grade);
        co_await Seconds(0.3f);
    }
    co_await reveal::ShowName(n.ui_eff_nameplate, n.lbl_weaponName, m_base->star);
    UIEventListener::Get(Owner(), false).onClick = {this, [this](SceneObject&) { OnClickClose(); }};
}

void DevAniPlayPanelMono::OnClickClose() {
    HOOK(this, UIEventListener::Clicked());
    if (auto request = std::exchange(m_Request, nullptr)) Tol::inst().ShowReward(request, false);
    CloseThis();
}
