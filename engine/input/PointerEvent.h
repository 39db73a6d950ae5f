// A pointer from its press to its release: a mouse button or a finger. There is one object for each, and it always
// tells where the pointer is now; so whoever was pressed may keep a reference and look later.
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
    Ref<Camera> pressCamera; // through which the thing under the press is seen; none for an overlay
    Ref<SceneObject> under;  // the topmost thing under the pointer now
    bool down = false;
    bool second = false; // this press is the second of a double click, and meets what the first has clicked
    bool dragging = false;
    bool clickCancelled = false; // a handler may set it: no click follows this press
};

} // namespace engine
