// Pointer, keys and typed text. Events of the window and of tests come in through the same calls. They wait for the
// input phase of the next frame, in which all handlers run (see Handlers.h).
//
//   Input::Press({667, 375}); game.Step(dt); Input::Release(); game.Step(dt);   // a click in the middle
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/base/Vector.h"
#include "engine/input/PointerEvent.h"

#include <string>

namespace engine {

class Component;
class SceneObject;

ENUMERATION(Key, int, None, Escape, Enter, Backspace, Insert, Delete, Tab, Left, Right, Up, Down, Home, End, Shift,
            Control, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y,
            Z); // Escape is also the phone's back button

class Input {
public:
    // ---- what happens. Points are pixels from the bottom-left corner.
    // The `second` press of a double click or double tap only affects what the first has clicked.
    static void Press(Vector2 position, PointerButton button = PointerButton::Primary, bool second = false);
    static void Move(Vector2 position); // only the last of several in a row counts
    static void Release(PointerButton button = PointerButton::Primary);
    static void Wheel(float notches); // away from the player is positive; it scrolls the list under the mouse
    static void FingerDown(int64_t finger, Vector2 position, bool second = false); // `finger`: any number as its id
    static void FingerMove(int64_t finger, Vector2 position);
    static void FingerUp(int64_t finger);
    static void KeyDown(Key key); // called again for each repetition
    static void KeyUp(Key key);
    static void Type(std::string text);
    static void Compose(std::string text, int caret); // see TypingHandler
    static void LoseFocus(); // releases everything held, without a click; the text field keeps the focus

    // ---- the state in this frame
    static bool PressedNow(PointerButton button = PointerButton::Primary); // went down in this frame
    static bool ReleasedNow(PointerButton button = PointerButton::Primary);
    static bool PressedNow(Key key); // not when it repeats
    static bool ReleasedNow(Key key);
    static bool Held(Key key);
    static Vector2 Position(); // of the mouse or the first finger
    static int TouchCount();   // fingers down; 0 with a mouse

    // ---- what a press would hit
    static SceneObject* Under(Vector2 position);      // the topmost thing that takes presses there, or null
    static SceneObject* Listener(SceneObject* under); // the nearest at or above it that handles presses or clicks

    // Off by default: while one finger is down, others cause no events and don't count.
    static void SetMultiTouch(bool allowed);

    // ---- typing. The component must be a TypingHandler; null ends it.
    static void SetFocus(Component* component);
    static Component* Focus();
};

} // namespace engine
