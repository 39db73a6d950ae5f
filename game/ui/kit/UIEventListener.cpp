#include "game/ui/kit/UIEventListener.h"

#include "engine/input/Input.h"
#include "engine/object/Time.h"
#include "engine/ui/Image.h"
#include "game/battle/director/BattleCache.h"
#include "game/config/Settings.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/FeatureLock.h"
#include "game/story/guide/HighLightShowMono.h"
#include "game/ui/kit/WaitPanelMono.h"

CLASS(UIEventListener, Base<BaseMono>,
      KEEPS(UIEventListener, onDragEnd, m_isClickScale, m_isPlay, m_scale, startTime, longWait, m_btnState,
            m_sysConfigId, m_condition, m_state, m_languageId, m_startPoint),
      Call<&UIEventListener::GuideClick>, Call<&UIEventListener::CheckCondition>);

enum { Open = 0, Hidden = -2 };

bool& UIEventListener::isPlaySound() {
    static PerGame<std::optional<bool>> plays;
    if (!*plays) *plays = true;
    return **plays;
}

UIEventListener& UIEventListener::Get(SceneObject& widget, bool isClickScale) {
    HOOK_RETURN(widget, isClickScale);
    auto& listener = widget.GetOrAdd<UIEventListener>();
    listener.m_isClickScale = isClickScale;
    if (auto* image = widget.Get<engine::Image>()) image->SetTakesTaps(true);
    listener.m_btnState = true;
    return listener;
}

void UIEventListener::Remove(SceneObject& widget) {
    auto* listener = widget.Get<UIEventListener>();
    if (!listener) return;
    if (listener->m_state == 1) BtnState(widget, true, true);
    if (auto* image = widget.Get<engine::Image>()) image->SetTakesTaps(false);
    engine::DestroyNow(listener);
}

// ---- what is open to the player

UIEventListener& UIEventListener::Get(SceneObject& widget, int sysId, bool isClickScale) {
    HOOK_RETURN(widget, sysId, isClickScale);
    auto& listener = Get(widget, isClickScale);
    if (sysId < 1) return listener;
    auto& row = Tol::inst().GetExcelData<SysconfData>(sysId);
    const auto parts = row ? BaseData::SplitToInt32ListError(row->value, '|', 0) : std::vector<int>();
    if (parts.size() < 3) {
        engine::LogError("{0}: the function switch {1} needs a condition, a display and a word", widget.Name(), sysId);
        return listener;
    }
    const bool exists = Tol::VersionOpen(row->versionOpen);
    widget.SetActive(exists);
    listener.m_sysConfigId = sysId;
    listener.m_condition = exists ? parts[0] : int(Hidden);
    listener.m_state = parts[1];
    listener.m_languageId = parts[2];
    listener.CheckCondition();
    return listener;
}

void UIEventListener::CheckCondition() {
    HOOK(this);
    auto& switches = Tol::inst().dataCache->functionSwitcher;
    if (auto given = switches.find(m_sysConfigId); given != switches.end()) m_condition = given->second;
    Owner().SetActive(m_condition != Hidden);
    if (m_condition == Open) m_btnState = true;
    if (m_condition == Open || m_condition == Hidden) return;

    m_btnState = FeatureLock{m_condition}.IsMet();
    const auto again = Action<>::Of<&UIEventListener::CheckCondition>(this);
    Tol::inst().m_sysBtnConfig.Remove(again); // so that it is in there only once
    Tol::inst().m_sysBtnConfig.Add(again);
    if (m_state == 1) BtnState(Owner(), m_btnState, true);
}

// ---- touches

static Ref<SceneObject>& Clicking() {
    static PerGame<Ref<SceneObject>> widget;
    return *widget;
}

SceneObject* UIEventListener::Clicked() { return Clicking().get(); }

bool UIEventListener::Shielded() { return DataCache::shieldClickevent() || BattleCache::Inst().m_terrainClick; }

void UIEventListener::OnPointerDown(engine::PointerEvent& event) {
    HOOK(this, event);
    m_startPoint = event.position;
    if (engine::Input::TouchCount() <= 1) BattleCache::Inst().m_terrainClick = false;
    if (Shielded()) return;
    if (!m_btnState) {
        FeatureLock{m_condition}.Tell(m_languageId);
        return;
    }
    startTime = engine::Time::RealNow();
    if (m_isClickScale && !m_isPlay && (onClick || onLongClick)) Enlarge();
    if (onLongClick) longWait = StartRoutineSafeExt(WaitLongClick());
}

void UIEventListener::Enlarge() {
    m_isPlay = true;
    m_scale = GetTransform().LocalScale();
    scaling_ = engine::Tween::Scale(GetTransform(), m_scale * 1.05f, 0.05f);
}

Routine UIEventListener::WaitLongClick() {
    HOOK_ROUTINE(this);
    co_await engine::RealSeconds(Tol::inst().m_longClickTime());
    if (!onLongClick) co_return;
    if (isPlaySound()) SoundPlay_SysConfig(settings::LongClickSound);
    onLongClick(Owner());
}

// Even while clicks are blocked, a release ends what the press began.
void UIEventListener::OnPointerUp(engine::PointerEvent& event) {
    HOOK(this, event);
    if (m_isPlay) {
        scaling_.Kill();
        scaling_ =
            engine::Tween::Scale(GetTransform(), m_scale, 0.05f).OnComplete({this, [this] { m_isPlay = false; }});
    }
    if (engine::Time::RealNow() - startTime < double(Tol::inst().m_longClickTime())) std::exchange(longWait, {}).Stop();
    OnPointMoveEnd(event);
}

void UIEventListener::OnPointMoveEnd(engine::PointerEvent& event) {
    HOOK(this, event);
    onDragEnd(event.position - m_startPoint);
}

void UIEventListener::OnPointerClick(engine::PointerEvent& event) {
    HOOK(this, event);
    if (!m_btnState || Shielded()) return;
    if (onLongClick && engine::Time::RealNow() - startTime >= double(Tol::inst().m_longClickTime())) return;
    if (event.second && asked_) return; // a double click buys once, however fast the answer came
    if (Owner().Get<HighLightShowMono>())
        Owner().Send("GuideClick");
    else
        GuideClick();
    asked_ = WaitPanelMono::AwaitsAnswer();
}

void UIEventListener::GuideClick() {
    HOOK(this);
    if (!onClick) return;
    if (isPlaySound()) SoundPlay_SysConfig(settings::ClickSound);
    struct Handled {
        Ref<SceneObject> outer;
        ~Handled() { Clicking() = outer; }
    } handled{std::exchange(Clicking(), &Owner())};
    onClick(Owner());
}

void UIEventListener::OnDisable() {
    HOOK(this);
    std::exchange(longWait, {}).Stop();
    if (!std::exchange(m_isPlay, false)) return;
    scaling_.Kill();
    GetTransform().SetLocalScale(m_scale);
}

void UIEventListener::OnDestroy() {
    HOOK(this);
    BaseMono::OnDestroy();
    if (m_sysConfigId > 0) Tol::inst().m_sysBtnConfig.Remove(Action<>::Of<&UIEventListener::CheckCondition>(this));
}
