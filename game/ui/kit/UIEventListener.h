// Handles touches of the game's widgets. It enlarges a pressed widget a little, plays the sound of a click, and locks
// what isn't open to the player yet.
//
//   UIEventListener::Get(button).onClick = [this](SceneObject&) { Buy(); };
//   UIEventListener::Get(button, settings::DuelSwitch).onClick = ...    only once the system settings say so
//
// Screens write n.btn_buy.click([this] { Buy(); }).
#pragma once
#include "engine/input/Handlers.h"
#include "engine/tween/Tween.h"
#include "game/framework/base/BaseMono.h"

class UIEventListener : public BaseMono, public engine::PressHandler, public engine::ClickHandler {
public:
    class VoidDelegate : public Signal<SceneObject&> { // several run in the order added
    public:
        VoidDelegate& operator=(Action<SceneObject&> only) {
            Clear();
            if (only) Add(std::move(only));
            return *this;
        }
    };
    using DragDelegate = Action<Vector2>; // the vector from press to release

    static UIEventListener& Get(SceneObject& widget, bool isClickScale = true);
    static UIEventListener& Get(SceneObject& widget, int sysId, bool isClickScale = true);
    // Removes it at once, with its handlers and its lock: taps reach what is behind the widget again.
    static void Remove(SceneObject& widget);

    // The widget whose click is being handled, or null. Scripts that replace a handler get it.
    static SceneObject* Clicked();

    VoidDelegate onClick, onLongClick;
    DragDelegate onDragEnd; // at every release

    // Checks again whether the widget is hidden, locked or can be clicked.
    void CheckCondition();
    void GuideClick();
    void OnPointMoveEnd(engine::PointerEvent& event);

    void OnPointerDown(engine::PointerEvent& event) override;
    void OnPointerUp(engine::PointerEvent& event) override;
    void OnPointerClick(engine::PointerEvent& event) override;
    void OnDisable() override; // a hidden widget gets no release
    void OnDestroy() override;

    static bool& isPlaySound(); // false while the screen of an update is open

    bool m_isClickScale = true; // a press enlarges it
    bool m_isPlay = false;      // enlarged now
    Vector3 m_scale;            // the widget's scale before the press
    double startTime = 0;       // real time of the last press, as a battle may run faster
    RoutineHandle longWait;
    bool m_btnState = true; // not locked
    int m_sysConfigId = 0;  // 0: always open
    // 0 open, -1 locked, -2 hidden, below 10000 the player's level, else a mission that must be cleared.
    int m_condition = 0;
    int m_state = 0;      // 1: grey while locked
    int m_languageId = 0; // the word that explains the lock; 0 says nothing
    Vector2 m_startPoint;

private:
    static bool Shielded();
    void Enlarge();
    Routine WaitLongClick();

    engine::Tween scaling_;
    bool asked_ = false; // the last click has asked a server or the channel for something
};
