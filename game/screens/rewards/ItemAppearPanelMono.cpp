#include "game/screens/rewards/ItemAppearPanelMono.h"

#include "engine/cutscene/MotionPlayer.h"
#include "engine/tween/Tween.h"
#include "game/facade/NotifyConst.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/screens/rewards/Reveal.h"

SCREEN(ItemAppearPanelMono, Call<&ItemAppearPanelMono::OnClickNext>, Call<&ItemAppearPanelMono::OnClickSkip>);

namespace {
enum {
    GoodSound = 86001031,
    RareSound = 86001032,
    RarestSound = 86001033,
    PeriodSound = 86001034,
    PlainSound = 86001035
};
}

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
    reveal::Play(n.ui_eff_callItem, Format("quality_{0}0", quality), Format("loop_{0}0", quality));
    if (grade > 0) {
        reveal::Play(n.ui_eff_revealquality, Format("quality_{0}_0", grade));
        reveal::Play(n.ui_eff_revealquality_1, Format("quality_{0}_1", grade), Format("loop{0}", grade));
    }
    if (auto* leap = n.itemParent ? n.itemParent.SceneObject()->Get<engine::MotionPlayer>() : nullptr) leap->Restart();
    namePlate_.Stop();
    namePlate_ = StartRoutineSafeExt(YieldPlay());
}

void ItemAppearPanelMono::PlayQualitySound() {
    HOOK(this);
    const int quality = m_base->quality;
    SoundPlay(m_base->period >= 1            ? PeriodSound
              : quality == 2                 ? GoodSound
              : quality == 3 || quality == 4 ? RareSound
              : quality == 5                 ? RarestSound
                                             : PlainSound);
}

Routine ItemAppearPanelMono::YieldPlay() {
    HOOK_ROUTINE(this);
    co_await Seconds(0.3f);
    reveal::Play(n.ui_eff_nameplate, Format("in{0}", m_base->star), Format("loop{0}", m_base->star));
    co_await Seconds(0.8f);
    if (n.lbl_weaponName.show()) engine::Tween::Color(*n.lbl_weaponName.SceneObject(), {1, 1, 1, 1}, 0.5f);
}

void ItemAppearPanelMono::OnClickNext() {
    HOOK(this);
    if (!isReadyToDestroy) Notify(NotifyConst::NEXT_ITEM);
}

void ItemAppearPanelMono::OnClickSkip() {
    HOOK(this);
    if (!isReadyToDestroy) Notify(NotifyConst::NEXT_ITEM, {true});
}
