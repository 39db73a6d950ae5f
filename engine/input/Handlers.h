// Interfaces for components that react to touches. An event goes to the nearest object, at or above the one under the
// pointer, that handles it, and there to all active components that do. An error in one is logged, and the others are
// still called.
#pragma once
#include "engine/base/Rect.h"

#include <string>

namespace engine {

class PointerEvent;
enum class Key : int;

// The object that takes the press also gets the pointer's release, wherever that happens. If something else starts to
// be dragged, the release comes at once.
class PressHandler {
public:
    virtual ~PressHandler() = default;
    virtual void OnPointerDown(PointerEvent&) {}
    virtual void OnPointerUp(PointerEvent&) {}
};

// A click is a release over the widget that was pressed, unless something else was dragged in between.
class ClickHandler {
public:
    virtual ~ClickHandler() = default;
    virtual void OnPointerClick(PointerEvent&) = 0;
};

// A press becomes a drag after `dragDistance` pixels.
class DragHandler {
public:
    static constexpr float dragDistance = 10;
    virtual ~DragHandler() = default;
    virtual void OnMayDrag(PointerEvent&) {} // pressed; a drag may or may not follow
    virtual void OnBeginDrag(PointerEvent&) {}
    virtual void OnDrag(PointerEvent&) {} // on each move
    virtual void OnEndDrag(PointerEvent&) {}
};

// Called when a pointer is released that went down over a 2D collider on its object or below, even if the interface in
// front took the press. Comes last, after the click and the end of a drag.
class ColliderReleaseHandler {
public:
    virtual ~ColliderReleaseHandler() = default;
    virtual void OnColliderRelease(PointerEvent&) = 0;
};

// Gets what is typed while it has the focus, see Input::SetFocus. A press elsewhere takes the focus away.
class TypingHandler {
public:
    virtual ~TypingHandler() = default;
    virtual void OnTyped(const std::string& text) = 0;
    virtual void OnKey(Key key) = 0; // again each time a held key repeats
    virtual void OnFocusLost() = 0;
    // Whether Escape now only ends the typing. If not, it also goes back, as it does when nothing has the focus.
    virtual bool KeepsEscape() const { return true; }

    // An input method composes text from several keys, as for Japanese, Chinese and Korean. OnComposing gets the text
    // so far and the character before which its caret is, and "" at the end. The result goes to OnTyped. While
    // Composing(), keys do nothing else. After TakeComposed, OnComposing gets no more of that text.
    virtual void OnComposing(const std::string& /*composed*/, int /*caret*/) {}
    virtual bool Composing() const { return false; }
    virtual void TakeComposed() {}                    // takes the text so far as typed
    virtual Rect CaretOnScreen() const { return {}; } // the candidates are shown beside it
};

} // namespace engine
