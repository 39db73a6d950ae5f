// Makes a carousel of the scroll view on the same object: after each drag one of the content's children comes to rest
// in the centre. Only active children count; after switching some on or off call RefreshAll.
//
//   snap.OnSnapCenter = {this, [this](Ref<SceneObject> banner) { Show(*banner); }};
//   snap.ForceSnapToElement(2, true);
#pragma once
#include "engine/base/Curve.h"
#include "engine/input/Handlers.h"
#include "game/Common.h"

namespace engine {
class ScrollView;
}

class MorloScrollSnap : public Component, public engine::DragHandler {
public:
    // ---- settings
    Ref<UIRect> _center;         // marks the centre; made if there is none
    Ref<UIRect> _scrollingPanel; // what moves; null means the content
    std::vector<Ref<SceneObject>> _arrayOfElements;
    int StartingIndex = 0;
    engine::Curve SnapPositionCurve = engine::Curve::Linear(0, 0, 1, 1);
    engine::Curve scaleCurve = engine::Curve::Linear(0, 1, 1, 0.3f); // by the distance from the centre, in the world
    Ref<SceneObject> NextButton, PrevButton;                         // shown while there is an element on that side
    bool UseFastSwipe = false;                                       // a short, fast drag goes one element further
    Vector2 FastSwipeThreshold{100, 100};                            // the minimum speed
    int fastSwipeTarget = 15;                                        // the maximum number of frames
    float SnapDuration = 0.2f;
    bool EnableSnap = true, EnableScale = false;
    Action<Ref<SceneObject>> OnSnapCenter; // an element has come to rest; after every drag
    Action<> OnDragBegin;

    // ---- elements
    int ElementCount() const;
    int CurrentElementIndex(); // -1 if there are none
    Ref<SceneObject> CurrentElement();
    int GetElementIndex(const SceneObject* obj) const; // -1 if it isn't one of them
    Ref<SceneObject> FindElement(int idx) const;
    bool Dragging() const;
    bool Snaping() const;

    // ---- moving. Nothing happens for an element that isn't there.
    void ForceSnapToElement(int element, bool UseLerp); // at once, or within SnapDuration
    void NextElement(bool UseLerp);
    void PreviousElement(bool UseLerp);
    void ForceToElement(); // the present one, at once
    void SnapToElement(int element, bool UseLerp);
    void SnapToPosition(Vector3 position, bool UseLerp); // one step of the movement

    void SetDirty();
    void RefreshElements();
    void RefreshAll();

    void OnBeginDrag(engine::PointerEvent& event) override;
    void OnEndDrag(engine::PointerEvent& event) override;
    void OnCreate() override;
    void Start() override;
    void Update() override;

    std::vector<float> distance; // of each element from the centre
    float _MaxDistance = 0, _MinDistance = 0;
    int minElementsNum = 0, LerpToElementIndex = 0; // the nearest one; the one it moves to
    bool _Dragging = false, _isSnaping = false, isDirty = true;
    float _currentSnapDuration = 0; // seconds since the movement began
    int _cacheAllChildCount = -1, _startDragElements = -1;
    Vector3 _startPosition;
    bool fastSwipeTimer = false;
    int fastSwipeCounter = 0;

private:
    static constexpr float SnapDistanceInterval = 0.005f;
    void Measure();
    void Rescale();
    void TweenStart();      // sets off for the nearest element
    bool OffCentre() const; // the present element isn't in the centre

    Ref<engine::ScrollView> scrollView_;
};
