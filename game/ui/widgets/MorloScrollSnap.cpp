#include "game/ui/widgets/MorloScrollSnap.h"

#include "engine/input/PointerEvent.h"
#include "engine/object/Layers.h"
#include "engine/object/Time.h"
#include "engine/ui/widgets/ScrollView.h"
#include "game/framework/base/TolvanExtensions.h"

#include <algorithm>
#include <cmath>

CLASS(MorloScrollSnap, Base<Component>,
      KEEPS(MorloScrollSnap, OnSnapCenter, OnDragBegin, distance, _MaxDistance, _MinDistance, minElementsNum,
            LerpToElementIndex, _Dragging, _isSnaping, isDirty, _currentSnapDuration, _cacheAllChildCount,
            _startDragElements, _startPosition, fastSwipeTimer, fastSwipeCounter),
      Implements<engine::DragHandler>, Member<&MorloScrollSnap::_center>, Member<&MorloScrollSnap::_scrollingPanel>,
      Member<&MorloScrollSnap::_arrayOfElements>, Member<&MorloScrollSnap::StartingIndex>,
      Member<&MorloScrollSnap::SnapPositionCurve>, Member<&MorloScrollSnap::scaleCurve>,
      Member<&MorloScrollSnap::NextButton>, Member<&MorloScrollSnap::PrevButton>,
      Member<&MorloScrollSnap::UseFastSwipe>, Member<&MorloScrollSnap::FastSwipeThreshold>,
      Member<&MorloScrollSnap::fastSwipeTarget>, Member<&MorloScrollSnap::SnapDuration>,
      Member<&MorloScrollSnap::EnableSnap>, Member<&MorloScrollSnap::EnableScale>,
      Call<&MorloScrollSnap::ForceSnapToElement>, Call<&MorloScrollSnap::NextElement>,
      Call<&MorloScrollSnap::PreviousElement>, Call<&MorloScrollSnap::RefreshAll>);

void MorloScrollSnap::OnCreate() {
    HOOK(this);
    scrollView_ = Owner().Get<engine::ScrollView>();
    if (!scrollView_) {
        engine::LogError("{0}: a carousel needs a scroll view", Name());
        return SetEnabled(false);
    }
    if (UseFastSwipe) scrollView_->inertia = true;
    if (!_scrollingPanel) _scrollingPanel = scrollView_->content;
    if (scrollView_->movement == engine::ScrollMovement::Elastic) {
        engine::LogError("{0}: an elastic scroll view would pull against its carousel", Name());
        scrollView_->movement = engine::ScrollMovement::Unrestricted;
    }
    if (_center) return;
    engine::LogWarning("{0}: the carousel has no centre, so it gets one", Name());
    if (!_scrollingPanel) return;
    SceneObject& center = SceneObject::MakeUI("snapCenter");
    center.SetLayer(engine::LayerUI);
    center.GetTransform().SetParent(&scrollView_->Viewport(), false);
    _center = center.Rect();
}

void MorloScrollSnap::Start() {
    HOOK(this);
    if (_arrayOfElements.empty()) return engine::LogInfo("No child content found, exiting..");
    StartingIndex = std::max(StartingIndex, 0);
    if (StartingIndex < ElementCount()) {
        LerpToElementIndex = StartingIndex;
        ForceToElement();
    }
    Update();
}

// ---- elements

int MorloScrollSnap::CurrentElementIndex() {
    HOOK_RETURN(this);
    LerpToElementIndex = std::min(std::max(LerpToElementIndex, 0), ElementCount() - 1);
    return LerpToElementIndex;
}

Ref<SceneObject> MorloScrollSnap::CurrentElement() {
    HOOK_RETURN(this);
    return FindElement(CurrentElementIndex());
}

Ref<SceneObject> MorloScrollSnap::FindElement(int idx) const {
    HOOK_RETURN(this, idx);
    return idx >= 0 && idx < ElementCount() ? _arrayOfElements[size_t(idx)] : nullptr;
}

int MorloScrollSnap::GetElementIndex(const SceneObject* obj) const {
    HOOK_RETURN(this, obj);
    auto found = std::ranges::find_if(_arrayOfElements, [obj](auto& element) { return element == obj; });
    return !obj || found == _arrayOfElements.end() ? -1 : int(found - _arrayOfElements.begin());
}

void MorloScrollSnap::RefreshElements() {
    HOOK(this);
    if (!scrollView_ || !scrollView_->content) return;
    _arrayOfElements.clear();
    auto& children = scrollView_->content->Children();
    for (Transform* child : children)
        if (child->Owner().Active()) _arrayOfElements.push_back(&child->Owner());
    if (LerpToElementIndex >= ElementCount()) LerpToElementIndex = std::max(ElementCount() - 1, 0);
    _cacheAllChildCount = int(children.size());
}

void MorloScrollSnap::RefreshAll() {
    HOOK(this);
    RefreshElements();
    Measure();
}

void MorloScrollSnap::Measure() {
    distance.clear();
    if (!_center) return;
    float least = 0, most = 0;
    for (int i = 0; i < ElementCount(); ++i) {
        auto& element = _arrayOfElements[size_t(i)];
        const float away = element ? (element->GetTransform().Position() - _center->Position()).Length() : INFINITY;
        if (i == 0 || away <= least) { // of two equally near elements, the later one counts
            least = away;
            minElementsNum = i;
        }
        if (i == 0 || away > most) most = away;
        distance.push_back(away);
    }
    if (most != _MaxDistance || least != _MinDistance) isDirty = true;
    _MaxDistance = most;
    _MinDistance = least;
}

void MorloScrollSnap::Rescale() {
    for (int i = 0; i < ElementCount() && i < int(distance.size()); ++i) {
        const float scale = ElementCount() == 1 ? 1 : scaleCurve.At(distance[size_t(i)]);
        if (auto& element = _arrayOfElements[size_t(i)]) element->GetTransform().SetLocalScale({scale, scale, scale});
    }
}

bool MorloScrollSnap::OffCentre() const {
    const auto element = FindElement(LerpToElementIndex);
    return element && (element->GetTransform().Position() - _center->Position()).Length() > SnapDistanceInterval;
}

// ---- every frame

void MorloScrollSnap::Update() {
    HOOK(this);
    if (!_center || !scrollView_ || !scrollView_->content || scrollView_->content->ChildCount() == 0) return;
    const bool rebuilt = isDirty || scrollView_->content->ChildCount() != _cacheAllChildCount;
    if (rebuilt) RefreshElements();
    if (ElementCount() == 0) return;
    const int current = CurrentElementIndex();
    if (!scrollView_->velocity.SameKey({}) || _Dragging || current >= int(distance.size()) || OffCentre()) Measure();
    if (EnableScale && isDirty) Rescale();
    if (EnableSnap && !_Dragging && (isDirty || rebuilt || _isSnaping || OffCentre())) SnapToElement(current, true);
    isDirty = false;
    if (fastSwipeTimer) ++fastSwipeCounter;
}

// ---- snapping

void MorloScrollSnap::SnapToElement(int element, bool UseLerp) {
    HOOK(this, element, UseLerp);
    if (auto found = FindElement(element); found && _center && _scrollingPanel)
        SnapToPosition(_scrollingPanel->Position() + _center->Position() - found->GetTransform().Position(), UseLerp);
}

void MorloScrollSnap::SnapToPosition(Vector3 position, bool UseLerp) {
    HOOK(this, position, UseLerp);
    _currentSnapDuration += engine::Time::Delta();
    const float part = SnapDuration > 0 ? _currentSnapDuration / SnapDuration : 1;
    if (part < 1 && UseLerp && OffCentre()) {
        const Vector3 now = _scrollingPanel->Position();
        _scrollingPanel->SetPosition(now + (position - now) * SnapPositionCurve.At(part));
        _isSnaping = true;
        return;
    }
    _scrollingPanel->SetPosition(position);
    if (EnableScale) { // after a jump from end to end, nothing else would notice the movement
        Measure();
        Rescale();
    }
    if (scrollView_) scrollView_->velocity = {};
    _isSnaping = false;
    const int index = CurrentElementIndex();
    OnSnapCenter(CurrentElement());
    TolvanExtensions::SetActiveCheck(PrevButton, index > 0);
    TolvanExtensions::SetActiveCheck(NextButton, index < ElementCount() - 1);
}

void MorloScrollSnap::TweenStart() {
    HOOK(this);
    _currentSnapDuration = 0;
    LerpToElementIndex = minElementsNum;
}

void MorloScrollSnap::ForceSnapToElement(int element, bool UseLerp) {
    HOOK(this, element, UseLerp);
    if (element < 0 || element >= ElementCount()) return;
    if (UseLerp) TweenStart();
    LerpToElementIndex = element;
    RefreshAll();
    SnapToElement(LerpToElementIndex, UseLerp);
}

void MorloScrollSnap::NextElement(bool UseLerp) {
    HOOK(this, UseLerp);
    ForceSnapToElement(CurrentElementIndex() + 1, UseLerp);
}
void MorloScrollSnap::PreviousElement(bool UseLerp) {
    HOOK(this, UseLerp);
    ForceSnapToElement(CurrentElementIndex() - 1, UseLerp);
}
void MorloScrollSnap::ForceToElement() {
    HOOK(this);
    ForceSnapToElement(CurrentElementIndex(), false);
}

// ---- dragging

void MorloScrollSnap::OnBeginDrag(engine::PointerEvent& event) {
    HOOK(this, event);
    _Dragging = true;
    _startPosition = scrollView_->content->LocalPosition();
    _startDragElements = CurrentElementIndex();
    fastSwipeCounter = 0;
    fastSwipeTimer = true;
    OnDragBegin();
}

void MorloScrollSnap::OnEndDrag(engine::PointerEvent& event) {
    HOOK(this, event);
    _Dragging = false;
    _isSnaping = true; // so that an element is also reported after a drag that has moved nothing
    TweenStart();
    if (!UseFastSwipe) return;
    fastSwipeTimer = false;
    if (fastSwipeCounter > fastSwipeTarget) return;
    const Vector2 speed = scrollView_->velocity;
    const bool fast = (scrollView_->horizontal && std::abs(speed.x) > std::abs(FastSwipeThreshold.x)) ||
                      (scrollView_->vertical && std::abs(speed.y) > std::abs(FastSwipeThreshold.y));
    if (!fast) return;
    scrollView_->velocity = {};
    const Vector3 moved = scrollView_->content->LocalPosition() - _startPosition;
    ForceSnapToElement(_startDragElements + (moved.x < 0 || moved.y < 0 ? 1 : -1), true);
}

int MorloScrollSnap::ElementCount() const {
    HOOK_RETURN(this);
    return int(_arrayOfElements.size());
}

bool MorloScrollSnap::Dragging() const {
    HOOK_RETURN(this);
    return _Dragging;
}

bool MorloScrollSnap::Snaping() const {
    HOOK_RETURN(this);
    return _isSnaping;
}

void MorloScrollSnap::SetDirty() {
    HOOK(this);
    isDirty = true;
}
