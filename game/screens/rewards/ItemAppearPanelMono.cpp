#include "game/screens/rewards/ItemAppearPanelMono.h"

#include "engine/cutscene/MotionPlayer.h"
#include "engine/tween/Tween.h"
#include "game/facade/NotifyConst.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/rewards/Reveal.h"

SCREEN(ItemAppearPanelMono, KEEPS(ItemAppearPanelMono, m_base), Call<&ItemAppearPanelMono::OnClickNext>,
       Call<&ItemAppearPanelMono::OnClickSkip>);

static constexpr int PeriodSound = 86001034;

void ItemAppearPanelMono::RegisterCallBack() {
    HOOK(this);
    Screen::RegisterCallBack();
    reveal::Tap(n.btn_nextshow, [this] { OnClickNext(); });
    n.btn_skip.click([this] { OnClickSkip(); });
}

void ItemAppearPanelMono::Demand(Ptr<Tolvan::W5::Common::ProtoViewItem> _vitem) {
    HOOK(this, _vitem);
    m_base = Tol::inst().GetBaseData(_vitem->Id);
    Init();
    if (!m_base) return;
    EquipItemShow(n.itemParent.SceneObject().get(), _vitem->Id, _vitem->Count);
    n.lbl_weaponName.text(m_base->NameByQualityWord()).color({1, 1, 1, 0});
    if (IsOpen()) Play();
}

void ItemAppearPanelMono::Init() {
    HOOK(this);
    reveal::Play(n.ui_eff_nameplate, "close");
    n.btn_nextshow.show();
    for (auto* widget : {&n.ui_eff_revealquality, &n.ui_eff_revealquality_1, &n.lbl_weaponName}) widget->hide();
    namePlate_.Stop();
    if (n.lbl_weaponName) engine::Tween::Kill(*n.lbl_weaponName.SceneObject());
}

void ItemAppearPanelMono::OnOpened() {
    HOOK(this);
    Screen::OnOpened();
    if (m_base) Play();
}

void ItemAppearPanelMono::Play() {
    HOOK(this);
    PlayQualitySound();
    const int quality = m_base->quality, grade = m_base->PumpingCard2;
    n.mask.color(QualityBg[size_t(quality) < QualityBg.size() ? size_t(quality) : 0]);
    const bool flashes = reveal::MayFlash();
    reveal::Play(n.ui_eff_callItem, flashes ? Format("quality_{0}0", quality) : "", Format("loop_{0}0", quality));
    if (grade > 0) reveal::PlayGrade(n.ui_eff_revealquality, n.ui_eff_revealquality_1, grade, flashes);
    auto* leap = n.itemParent ? n.itemParent.SceneObject()->Get<engine::MotionPlayer>() : nullptr;
    if (leap && flashes) leap->Restart();
    namePlate_.Stop();
    namePlate_ = StartRoutineSafeExt(YieldPlay());
}

void ItemAppearPanelMono::PlayQualitySound() {
    HOOK(this);
    SoundPlay(m_base->period >= 1 ? PeriodSound : reveal::QualitySound(m_base->quality));
}

Routine ItemAppearPanelMono::YieldPlay() {
    HOOK_ROUTINE(this);
    co_await Seconds(0.3f);
    co_await reveal::ShowName(n.ui_eff_nameplate, n.lbl_weaponName, m_base->star);
}

void ItemAppearPanelMono::OnClickNext() {
    HOOK(this);
    if (!isReadyToDestroy) Notify(NotifyConst::NEXT_ITEM);
}

void ItemAppearPanelMono::OnClickSkip() {
    HOOK(this);
    if (!isReadyToDestroy) Notify(NotifyConst::NEXT_ITEM, {true});
}
