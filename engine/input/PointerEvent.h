// A pointer from its press to its release: a mouse button or a finger. There is one object for each, which always has
// the pointer's current state, so a handler may keep a reference and read it later.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/base/Vector.h"
#include "engine/object/Object.h"

namespace engine {

class Camera;
class SceneObject;

ENUMERATION(PointerButton, int, Primary, Secondary, Middle);

class PointerEvent : public Object {
public:
    PointerButton button = PointerButton::Primary; // fingers act as the primary one
    int id = 0;                                    // fingers count from 0; the mouse's buttons are -1, -2 and -3
    Vector2 position;                              // pixels from the bottom-left corner
    Vector2 pressPosition;                         // where the press began
    Ref<Camera> pressCamera;                       // the one that sees the pressed object; null for an overlay
    Ref<SceneObject> under;                        // the topmost thing under the pointer now
    bool down = false;
    bool second = false; // the second press of a double click; it hits what the first has clicked
    bool dragging = false;
    bool clickCancelled = false; // set by a handler so that no click follows this press
};

} // namespace engine
