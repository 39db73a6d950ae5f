#include "engine/input/WindowEvents.h"

#include "engine/input/Input.h"
#include "engine/object/Game.h"
#include "engine/picture/Display.h"
#include "engine/picture/Graphics.h"

#include <SDL.h>

namespace engine {

namespace {
Vector2 Point(float x, float y) { return Display::PointAt({x, y}); }
Vector2 Point(const SDL_TouchFingerEvent& finger) {
    return Display::PointAt(Vector2(finger.x, finger.y) * Display::WindowSize());
}

bool ButtonOf(const SDL_MouseButtonEvent& event, PointerButton& button) {
    button = event.button == SDL_BUTTON_LEFT    ? PointerButton::Primary
             : event.button == SDL_BUTTON_RIGHT ? PointerButton::Secondary
                                                : PointerButton::Middle;
    return event.which != SDL_TOUCH_MOUSEID && event.button <= SDL_BUTTON_RIGHT; // fingers come by themselves
}

Key KeyOf(SDL_Keycode code) {
    switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::Escape;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return Key::Enter;
    case SDLK_BACKSPACE: return Key::Backspace;
    case SDLK_DELETE: return Key::Delete;
    case SDLK_TAB: return Key::Tab;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    case SDLK_LSHIFT:
    case SDLK_RSHIFT: return Key::Shift;
    case SDLK_LCTRL:
    case SDLK_RCTRL: return Key::Control;
    default: return code >= SDLK_a && code <= SDLK_z ? Key(int(Key::A) + code - SDLK_a) : Key::None;
    }
}

void HandleWindow(const SDL_WindowEvent& event) {
    static bool minimised = false;
    Graphics::Spoil(); // whatever has happened to the window, its picture may be gone
    switch (event.event) {
    case SDL_WINDOWEVENT_CLOSE: return Game::Quit();
    case SDL_WINDOWEVENT_SIZE_CHANGED: return Display::WindowChanged(event.data1, event.data2);
    case SDL_WINDOWEVENT_FOCUS_LOST: return Input::LoseFocus();
    case SDL_WINDOWEVENT_MINIMIZED:
        if (!std::exchange(minimised, true)) Game::Pause(true);
        return;
    case SDL_WINDOWEVENT_RESTORED:
        if (std::exchange(minimised, false)) Game::Pause(false);
        return;
    }
}
} // namespace

void WindowEvents::Handle(const SDL_Event& event) {
    PointerButton button;
    switch (event.type) {
    case SDL_QUIT: return Game::Quit();
    case SDL_APP_LOWMEMORY: return Game::LowMemory();
    case SDL_WINDOWEVENT: return HandleWindow(event.window);
    case SDL_MOUSEBUTTONDOWN: {
        const auto press = event.button.clicks > 1 ? Input::PressAgain : Input::Press;
        if (ButtonOf(event.button, button)) press(Point(float(event.button.x), float(event.button.y)), button);
        return;
    }
    case SDL_MOUSEBUTTONUP:
        if (!ButtonOf(event.button, button)) return;
        Input::Move(Point(float(event.button.x), float(event.button.y)));
        return Input::Release(button);
    case SDL_MOUSEMOTION:
        if (event.motion.which != SDL_TOUCH_MOUSEID) Input::Move(Point(float(event.motion.x), float(event.motion.y)));
        return;
    case SDL_MOUSEWHEEL: return Input::Wheel(event.wheel.preciseY - event.wheel.preciseX);
    case SDL_FINGERDOWN: return Input::FingerDown(event.tfinger.fingerId, Point(event.tfinger));
    case SDL_FINGERMOTION: return Input::FingerMove(event.tfinger.fingerId, Point(event.tfinger));
    case SDL_FINGERUP:
        Input::FingerMove(event.tfinger.fingerId, Point(event.tfinger));
        return Input::FingerUp(event.tfinger.fingerId);
    case SDL_KEYDOWN:
        if (Key key = KeyOf(event.key.keysym.sym); key != Key::None) Input::KeyDown(key);
        return;
    case SDL_KEYUP:
        if (Key key = KeyOf(event.key.keysym.sym); key != Key::None) Input::KeyUp(key);
        return;
    case SDL_TEXTINPUT: return Input::Type(event.text.text);
    }
}

void WindowEvents::Pump() {
    // Typed characters are asked for only while somebody wants them: on a phone this shows the keyboard.
    const bool typing = Input::Focus();
    if (typing != bool(SDL_IsTextInputActive())) typing ? SDL_StartTextInput() : SDL_StopTextInput();
    const bool sleep = Game::ScreenSleep();
    if (sleep != bool(SDL_IsScreenSaverEnabled())) sleep ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
    for (SDL_Event event; SDL_PollEvent(&event);) Handle(event);
}

} // namespace engine
