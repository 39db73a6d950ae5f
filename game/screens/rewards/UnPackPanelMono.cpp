#include "game/screens/rewards/UnPackPanelMono.h"

#include "engine/skeleton/FigureGraphic.h"
#include "game/config/rows/ItemRows.h"
#include "game/facade/NotifyConst.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/rewards/Reveal.h"
#include "game/story/sound/SoundManager.h"

SCREEN(UnPackPanelMono, KEEPS(UnPackPanelMono, aniName, m_box, m_currentIndex, m_ske));

namespace {
enum { WaitingSound = 86001046, RattleSound = 86001047 };
constexpr struct Opening {
    std::string_view animation;
    int sound;
    float burstsAfter;
} openings[] = {{"in0", 86001036, 2}, {"in1", 86001037, 5.16f}, {"in2", 86001038, 8}, {"in3", 86001039, 9.1f}};
} // namespace

void UnPackPanelMono::Demand(int _boxID, const ViewItems& _vItems) {
    HOOK(this, _boxID, _vItems);
    m_box = Tol::inst().GetExcelData<ItemData>(_boxID);
    if (m_box) n.spr_box.sprite(m_box->model);
    int grade = 0;
    for (auto& item : _vItems)
        if (auto row = Tol::inst().GetBaseData(item->Id)) grade = std::max(grade, row->PumpingCard1);
    aniName = Format("in{0}", grade);
}

void UnPackPanelMono::RegisterCallBack() {
    HOOK(this);
    Screen::RegisterCallBack();
    if (n.ui_eff_unpacking) m_ske = n.ui_eff_unpacking.SceneObject()->Get<engine::FigureGraphic>();
    reveal::Tap(n.btn_fingermark, [this] { OnClickFinger(); });
}

void UnPackPanelMono::OnOpened() {
    HOOK(this);
    Screen::OnOpened();
    if (auto sounds = Tol::inst().soundManager) sounds->StopBgm();
    SoundPlay(WaitingSound);
    m_currentIndex = 0;
    reveal::Play(n.ui_eff_unpacking, "in", "loop");
    StartRoutineSafeExt(BoxFadeIn());
}

Routine UnPackPanelMono::BoxFadeIn() {
    HOOK_ROUTINE(this);
    n.spr_box.hide();
    co_await Seconds(0.5f);
    reveal::FadeIn(n.spr_box.show(), 0.3f);
    co_await Seconds(3.4f);
    if (m_currentIndex == 0) SoundPlay(RattleSound);
}

void UnPackPanelMono::OnClickFinger() {
    HOOK(this);
    if (m_currentIndex != 0) return;
    if (auto sounds = Tol::inst().soundManager) {
        sounds->StopAudio(WaitingSound);
        sounds->StopPlayByType(WaitingChannel);
    }
    m_currentIndex = 1;
    n.stl_str_80969003.hide();
    const bool plays = reveal::Play(n.ui_eff_unpacking, aniName) > 0;
    StartRoutineSafeExt(BoxFadeOut(aniName));
    reveal::Tap(n.btn_fingermark, [this] { OnClickSkip(); });
    if (plays && m_ske)
        m_ske->GetTracks().completed.Add({this, [this](auto) { AnimationState_Complete(); }});
    else
        AnimationState_Complete();
}

Routine UnPackPanelMono::BoxFadeOut(std::string _aniName) {
    HOOK_ROUTINE(this, _aniName);
    const auto* opening = std::ranges::find(openings, _aniName, &Opening::animation);
    const bool known = opening != std::end(openings);
    if (known) SoundPlay(opening->sound);
    co_await Seconds(known ? opening->burstsAfter : 1);
    n.spr_box.hide();
}

void UnPackPanelMono::OnClickSkip() {
    HOOK(this);
    if (m_currentIndex != 1) return;
    if (auto sounds = Tol::inst().soundManager) sounds->StopPlayByType(OpeningChannel);
    AnimationState_Complete();
}

void UnPackPanelMono::AnimationState_Complete() {
    HOOK(this);
    if (std::exchange(ended_, true)) return;
    CloseThis();
    Notify(NotifyConst::NEXT_ITEM);
}
