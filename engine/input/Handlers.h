// What a component implements to be touched. An event goes to the nearest object at or above the thing under the
// pointer that handles it, and there to all its active components that do. Each is called for itself: an error in one
// is logged and the others are called all the same.
#pragma once
#include "engine/base/Rect.h"

#include <string>

namespace engine {

class PointerEvent;
enum class Key : int;

// The object that takes the press gets the pointer's release, too, wherever that happens. When a drag of something else
// begins, it is released at once.
class PressHandler {
public:
    virtual ~PressHandler() = default;
    virtual void OnPointerDown(PointerEvent&) {}
    virtual void OnPointerUp(PointerEvent&) {}
};

// A click is a release over the widget that was pressed, unless something else was dragged meanwhile.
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
    virtual void OnMayDrag(PointerEvent&) {} // pressed; a drag may follow or not
    virtual void OnBeginDrag(PointerEvent&) {}
    virtual void OnDrag(PointerEvent&) {} // at each move
    virtual void OnEndDrag(PointerEvent&) {}
};

// Is told of the release of every pointer that went down over a 2D collider of its object or below it, even if the
// interface in front took the press. It comes last, after click and end of drag.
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
    virtual void OnKey(Key key) = 0; // also each time a held key repeats
    virtual void OnFocusLost() = 0;

    // An input method composes a text out of several keys, as one does for Japanese, Chinese and Korean. OnComposing
    // tells what stands there so far, and the character before which its caret is; "" at the end. The result comes to
    // OnTyped. No key means anything else while Composing(). Whoever takes it early hears no more of that text.
    virtual void OnComposing(const std::string& /*composed*/, int /*caret*/) {}
    virtual bool Composing() const { return false; }
    virtual void TakeComposed() {}                    // what stands there counts as typed
    virtual Rect CaretOnScreen() const { return {}; } // the candidates are shown beside it
};

} // namespace engine
