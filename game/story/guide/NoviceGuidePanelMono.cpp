// From step to step, and the teacher.
#include "game/story/guide/NoviceGuidePanelMono.h"

#include "engine/base/Random.h"
#include "engine/picture/Renderer.h"
#include "engine/text/TextMesh.h"
#include "game/config/TextList.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCache.h"
#include "game/facade/BaseExtensions.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/RecordOf.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/RichTextExtension.h"
#include "game/net/Request.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/OperationCode.h"
#include "game/story/guide/GuideCheck.h"
#include "game/story/guide/GuideMask.h"
#include "game/story/guide/HighLightShowMono.h"
#include "game/story/sound/SoundManager.h"
#include "game/ui/stack/GUIScreenManager.h"

using engine::Tween;
using Kind = GuideCheck::BootType;

SCREEN(NoviceGuidePanelMono, KEEPS(NoviceGuidePanelMono, m_currentUI, currentInstanceID, HighLightCoroutine, m_spine,
                                   guideDescAnimation, talkDoTween, doTween_1));

static constexpr const char* Teacher = "m_skuld_1_30300";
static constexpr float VoiceDelay = 0.3f;

Ptr<GuidenoviceData> NoviceGuidePanelMono::m_guide() { return Session().m_guideNoviceData; }

void NoviceGuidePanelMono::LogStep(const char* what) {
    Tol::inst().Log(Format("{0} GuidenoviceData ID:{1}", what, Session().GuideProgressId()));
}

void NoviceGuidePanelMono::StopVoice() {
    auto sounds = Tol::inst().soundManager;
    if (auto step = m_guide(); sounds && step && step->guideAudio > 0) sounds->StopAudio(step->guideAudio);
}

bool NoviceGuidePanelMono::isCheckTopShow() const {
    HOOK_RETURN(this);
    return false;
}

bool NoviceGuidePanelMono::ManualClose() const {
    HOOK_RETURN(this);
    return true;
}

std::vector<std::string> NoviceGuidePanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return {HighLightShowMono::Ring, Teacher};
}

void NoviceGuidePanelMono::RegisterCallBack() {
    HOOK(this);
    using Self = NoviceGuidePanelMono;
    on(NotifyConst::NOVICE_GUIDE, Tol::NotifyDelegate::Of<&Self::SetGuide>(this));
    on(NotifyConst::UIGUIDE_NEXT, Tol::NotifyDelegate::Of<&Self::NextGuide>(this));
    on(NotifyConst::UIGUIDE_SKIP, Tol::NotifyDelegate::Of<&Self::GuideSkip>(this));
    on(NotifyConst::UIGUIDE_GOON, Tol::NotifyDelegate::Of<&Self::GuideGoon>(this));
    on(NotifyConst::OPERATION_REQUEST_ERROR, [this](auto&) { OnRequestRefused(); });
    reply(OperationCode::SaveGuideNovice, Tol::OnProccessRequestFinish::Of<&Self::SaveGuideNoviceBack>(this));
}

void NoviceGuidePanelMono::PreloadAssetComplete() {
    HOOK(this);
    m_spine = AddChildSync(Teacher, n.spine_parent.SceneObject().get());
    if (!m_spine) return;
    TolvanExtensions::SetChildLayer(*m_spine, LayerConst::GuideMeshRender);
    if (auto* figure = m_spine->Get<engine::Renderer>()) figure->order = LayerSortingOrder() + 1;
    if (m_spine->ActiveInHierarchy()) PlayIdle();
}

void NoviceGuidePanelMono::OnShowing() {
    HOOK(this);
    Screen::OnShowing();
    if (m_guide())
        GetShowUI(false);
    else
        HideControl();
}

// ---- from step to step

void NoviceGuidePanelMono::SetGuide(const Value::List& param) {
    HOOK(this, param);
    Session().SetGuideProgressId(RecordOf<GuidenoviceData>(param.at(0))->id);
    GetShowUI(false);
}

void NoviceGuidePanelMono::GuideGoon(const Value::List& param) {
    HOOK(this, param);
    if (auto step = m_guide(); step && step->waitType > 0 && step->waitType == param.at(0).To<int>()) GetShowUI(true);
}

void NoviceGuidePanelMono::SaveGuideNoviceBack(Ptr<Tolvan::W5::Net::Request> request) { HOOK(this, request); }

void NoviceGuidePanelMono::GetShowUI(bool goon) {
    HOOK(this, goon);
    auto& tol = Tol::inst();
    const auto step = m_guide();
    if (!step || (step->waitType >= 1 && !goon)) return;

    if (step->clickName.empty()) {
        LogStep("GuideEnd");
        if (step->succ == 1) tol.SaveGuide(step);
        GuideEnd();
    } else if (step->bootType == Kind::BoardStep) {
        LogStep("ShowBattleGuide");
        Notify(NotifyConst::WAIT_SHOW);
        try {
            ShowBattleGuide();
        } catch (const std::exception& error) { Fail(error); }
    } else if (auto screen = GUIScreenManager::GetScreenFromName(step->uiName))
        m_currentUI = &screen->Owner();
    else {
        LogStep("HideControl");
        m_currentUI = nullptr;
        HideControl();
    }

    if (m_guide() && m_currentUI && currentInstanceID != m_currentUI->InstanceId()) {
        tol.Log(TolvanEngine::Extensions::RichTextExtension::Yellow(
            Format("HighLightShow GuidenoviceData ID:{0}", step->id)));
        Notify(NotifyConst::WAIT_SHOW);
        currentInstanceID = m_currentUI->InstanceId();
        showing_.Stop();
        HighLightCoroutine.Stop();
        HighLightCoroutine = StartRoutineSafeExt(HighLightShow());
    }

    if (step->turnTo.empty()) return;
    tol.Log(Format("TurnToOption GuidenoviceData ID:{0} TurnToOption {1}", Session().GuideProgressId(), step->turnTo));
    tol.m_extensions().TurnToOption(step->turnTo);
}

void NoviceGuidePanelMono::NextGuide(const Value::List& param) {
    HOOK(this, param);
    StopVoice();
    const auto step = m_guide();
    if (!step || param.at(0).To<int>() != step->id) return;
    if (step->sdkEventId > 0) Notify(NotifyConst::TRACK_EVENT, {step->sdkEventId});
    if (step->bootType == Kind::BoardStep) HideBoardSigns();
    if (step->succ == 1) Tol::inst().SaveGuide(step);
    if (step->nextId < 1) return GuideEnd();

    const bool wasDark = m_isShow && step->bootType == Kind::OverlayStep;
    HideControl();
    Session().SetGuideProgressId(step->nextId);
    const auto next = m_guide();
    if (wasDark && next && next->bootType == Kind::OverlayStep && next->waitType < 1) StayDark();
    if (next)
        GetShowUI(false);
    else
        GuideEnd();
}

// The next mask comes a few frames later, or when its screen has opened. Until then this keeps the picture as dark, so
// that it doesn't blink. It takes no taps, and fades away if the next step doesn't come soon.
void NoviceGuidePanelMono::StayDark() {
    if (!n.spr_darkness) return;
    SceneObject& darkness = *n.spr_darkness.show().SceneObject();
    Tween::Kill(darkness);
    n.spr_darkness.color(n.obj_back_ray.SceneObject()->GetOrAdd<GuideMask>().l_color2);
    Tween::Alpha(darkness, 0, 0.3f).Delay(0.3f).OnComplete({this, [this] { n.spr_darkness.hide(); }});
}

// The screen that the previous step led to doesn't open, so the player is shown that step once more. The server may
// keep the screen closed: after a second refusal the player can press anything else again.
void NoviceGuidePanelMono::OnRequestRefused() {
    const auto step = m_guide();
    const auto steps = Tol::inst().GetExcelDic<GuidenoviceData>();
    const auto isOpen = [](const GuidenoviceData& row) {
        return bool(GUIScreenManager::GetScreenFromName(row.uiName));
    };
    if (!step || !steps || isOpen(*step) || GUIScreenManager::Instance()->HasPrep()) return;
    if (std::exchange(refusedStep_, step->id) == step->id) return;
    for (auto& [id, before] : *steps)
        if (before->nextId == step->id && isOpen(*before)) {
            Session().SetGuideProgressId(id);
            return GetShowUI(false);
        }
}

void NoviceGuidePanelMono::GuideSkip(const Value::List& param) {
    HOOK(this, param);
    StopVoice();
    const auto step = Tol::inst().GetExcelData<GuidenoviceData>(param.at(0).To<int>());
    if (!step) return;
    if (step->succ == 1 && step->bootType == Kind::ScreenStep) Tol::inst().SaveGuide(step);
    if (m_guide() && m_guide()->id == step->id) GuideEnd();
}

void NoviceGuidePanelMono::GuideEnd() {
    HOOK(this);
    HideControl();
    if (auto step = m_guide()) Tol::inst().Log(Format("{0}>>> 引导结束", step->group));
    Session().SetGuideProgressId(0);
}

// The step stays the present one, but the player isn't locked out.
void NoviceGuidePanelMono::Fail(const std::exception& error) {
    engine::LogError("{0} >>> {1}", mark_, error.what());
    HideControl();
}

// ---- the teacher

Routine NoviceGuidePanelMono::ShowControl() {
    HOOK_ROUTINE(this);
    const auto step = m_guide();
    if (!step) co_return HideControl();
    try {
        if (n.spr_darkness) n.spr_darkness.hide(); // the template of an older update has none
        n.control.show();
        n.obj_back_ray.show(step->bootType != Kind::ScreenStep);
        if (step->bootType != Kind::ScreenStep) n.obj_back_ray.SceneObject()->Send("SetAllDirty");
        ShowPlayer();
    } catch (const std::exception& error) { co_return Fail(error); }
    currentInstanceID = 0;
    m_isShow = true;

    co_await Seconds(VoiceDelay);
    Notify(NotifyConst::WAIT_HIDE);
    if (step->guideAudio > 0 && step == m_guide()) SoundPlay(step->guideAudio);
}

void NoviceGuidePanelMono::HideControl() {
    HOOK(this);
    ResetScrollRect();
    currentInstanceID = 0;
    n.control.hide();
    m_isShow = false;
    Notify(NotifyConst::WAIT_HIDE);
}

void NoviceGuidePanelMono::ShowPlayer() {
    HOOK(this);
    const auto step = m_guide();
    const auto box = n.posControl.Transform();
    n.posControl.show(!step->position.empty());
    if (step->position.find('|') != std::string::npos) {
        box->SetParent(n.control.Transform().get());
        GetTransform().SetLocalScale({1, 1, 1});
        n.secord.hide();
        n.spinePlayer.hide();
        box->SetLocalPosition(Lenient::Point(step->position));
    } else if (!step->position.empty())
        PlaceTeacher(engine::ToInt(step->position));
    box->SetAsLast();

    guideDescAnimation.Kill();
    guideDescAnimation = TolvanExtensions::DoTextTypeWriter(*n.lbl_guideDesc.TextMesh(), step->DescribeByWord());
}

// In the odd slots she stands at the left and looks right.
void NoviceGuidePanelMono::PlaceTeacher(int slot) {
    n.secord.show();
    n.spinePlayer.show();
    PlayIdle();
    SetParentZero(n.posControl.SceneObject().get(), GetSelfChild(Format("pos_dic_{0}", slot)).get());
    SetParentZero(n.spinePlayer.SceneObject().get(), GetSelfChild(Format("spinePos_dic_{0}", slot)).get());
    const float side = slot % 2 ? 1 : -1;
    n.scaleControl.Transform()->SetLocalScale({side, 1, 1});
    Vector3 feet = n.spine_parent.Transform()->LocalPosition();
    feet.x = side * std::abs(feet.x);
    n.spine_parent.Transform()->SetLocalPosition(feet);

    if (!doTween_1.Playing()) {
        n.doTween_1.Transform()->SetLocalPosition({0, 135, 0});
        doTween_1 = Tween::LocalY(*n.doTween_1.Transform(), -110, 3).Snapping().Ease(engine::Ease::Linear).Loop();
    }
    if (!talkDoTween.Playing())
        talkDoTween =
            TolvanExtensions::DoTextTypeWriter(*n.lbl_talking.TextMesh(), Tol::inst().Word(words::Talking), 3).Loop();
}

void NoviceGuidePanelMono::PlayIdle() {
    PlaySkeletonAni(m_spine.get(), 0, engine::effectRandom.Int(0, 2) == 0 ? AniConst::IDLE1 : AniConst::IDLE2, true);
}
