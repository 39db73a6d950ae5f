#include "engine/input/WindowEvents.h"

#include "engine/input/Handlers.h"
#include "engine/input/Input.h"
#include "engine/object/ClassInfo.h"
#include "engine/object/Component.h"
#include "engine/object/Game.h"
#include "engine/object/PerGame.h"
#include "engine/object/Time.h"
#include "engine/picture/Display.h"
#include "engine/picture/Graphics.h"

#include <SDL.h>

#include <algorithm>
#include <climits>
#include <utility>
#include <vector>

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
    return event.which != SDL_TOUCH_MOUSEID && event.button <= SDL_BUTTON_RIGHT; // fingers have their own events
}

// Whether a press is the second of a double click or double tap. SDL only counts those of the mouse, and gives presses
// during a slow frame the time of its end.
bool IsSecond(Vector2 place) {
    struct Press {
        Vector2 place;
        double at = 0;
        int number = 0; // its place in a quick series of presses, from 1
    };
    static PerGame<Press> last;
    const bool follows =
        Time::RealNow() - Time::RealDelta() - last->at < 0.5 && Distance(place, last->place) < Display::Size().y / 15;
    *last = {place, Time::RealNow(), follows ? last->number + 1 : 1};
    return last->number == 2;
}

constexpr SDL_Keycode FirstBeyondLatin = 0x370; // Greek; before it come letters like the Turkish "ı" and "ö"

Key KeyOf(const SDL_Keysym& key) {
    switch (SDL_Keycode code = key.sym) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::Escape;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return Key::Enter;
    case SDLK_BACKSPACE: return Key::Backspace;
    case SDLK_INSERT: return Key::Insert;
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
    default: // for shortcuts, a letter of another script counts as the Latin one on the same key
        if (code >= FirstBeyondLatin && code < SDLK_SCANCODE_MASK) code = SDLK_a + (key.scancode - SDL_SCANCODE_A);
        return code >= SDLK_a && code <= SDLK_z ? Key(int(Key::A) + code - SDLK_a) : Key::None;
    }
}

// Passes on what the input method composes; the caret is after the part being converted.
bool composing = false;
void Compose(const char* text, int start, int length) {
    composing = *text;
    Input::Compose(text, start < 0 ? INT_MAX : start + std::max(length, 0));
}

// A key that the input method passes on ends a composition: Enter, "1" or Left after a Korean syllable, say. SDL
// reports the key and its text before the syllable, so they have to wait for that.
bool WaitsForSyllable(const SDL_Event& event) {
    return composing && (event.type == SDL_KEYDOWN || event.type == SDL_KEYUP ||
                         (event.type == SDL_TEXTINPUT && uint8_t(*event.text.text) < 0x80));
}

TypingHandler* Typing() { return Input::Focus() ? As<TypingHandler>(Input::Focus()) : nullptr; }

// Text input is only on while something wants it, since it shows the keyboard on a phone. It is also off while the
// window has no focus, and briefly after TakeComposed, to make the input method drop its composition.
void FollowTyping() {
    const TypingHandler* typing = Typing();
    const bool wanted = typing && SDL_GetKeyboardFocus() && typing->Composing() == composing;
    if (wanted != bool(SDL_IsTextInputActive())) {
        if (wanted)
            SDL_StartTextInput();
        else
            SDL_StopTextInput();
        composing = false;
        SDL_PumpEvents();
        SDL_FlushEvents(SDL_TEXTEDITING, SDL_TEXTINPUT); // drops its last events
    }
    if (!wanted) return;
    const Rect caret = typing->CaretOnScreen(), place = Display::Place();
    const Vector2 scale = place.Size() / Display::Size(), size = caret.Size() * scale;
    const Vector2 corner = place.Min() + Vector2(caret.x, caret.Max().y) * scale;
    static SDL_Rect told;
    const SDL_Rect now{int(corner.x), int(Display::WindowSize().y - corner.y), int(size.x), int(size.y)};
    if (SDL_RectEquals(&now, &told)) return;
    told = now;
    SDL_SetTextInputRect(&told);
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
    // In a layout without Latin letters a shortcut also types text, which SDL reports right after its key. But composed
    // text may also arrive while Control is held.
    static bool shortcut = false;
    const bool ofShortcut = std::exchange(shortcut, event.type == SDL_KEYDOWN && event.key.keysym.mod & KMOD_CTRL &&
                                                        KeyOf(event.key.keysym) != Key::Control);
    PointerButton button;
    Vector2 place;
    switch (event.type) {
    case SDL_QUIT: return Game::Quit();
    case SDL_APP_LOWMEMORY: return Game::LowMemory();
    case SDL_WINDOWEVENT: return HandleWindow(event.window);
    case SDL_MOUSEBUTTONDOWN:
        if (!ButtonOf(event.button, button)) return;
        place = Point(float(event.button.x), float(event.button.y));
        return Input::Press(place, button, IsSecond(place));
    case SDL_MOUSEBUTTONUP:
        if (!ButtonOf(event.button, button)) return;
        Input::Move(Point(float(event.button.x), float(event.button.y)));
        return Input::Release(button);
    case SDL_MOUSEMOTION:
        if (event.motion.which != SDL_TOUCH_MOUSEID) Input::Move(Point(float(event.motion.x), float(event.motion.y)));
        return;
    case SDL_MOUSEWHEEL: return Input::Wheel(event.wheel.preciseY - event.wheel.preciseX);
    case SDL_FINGERDOWN:
        place = Point(event.tfinger);
        return Input::FingerDown(event.tfinger.fingerId, place, IsSecond(place));
    case SDL_FINGERMOTION: return Input::FingerMove(event.tfinger.fingerId, Point(event.tfinger));
    case SDL_FINGERUP:
        Input::FingerMove(event.tfinger.fingerId, Point(event.tfinger));
        return Input::FingerUp(event.tfinger.fingerId);
    case SDL_KEYDOWN:
        if (Key key = KeyOf(event.key.keysym); key != Key::None) Input::KeyDown(key);
        return;
    case SDL_KEYUP:
        if (Key key = KeyOf(event.key.keysym); key != Key::None) Input::KeyUp(key);
        return;
    case SDL_TEXTINPUT:
        if (ofShortcut && !composing) return;
        composing = false;
        return Input::Type(event.text.text);
    case SDL_TEXTEDITING: return Compose(event.edit.text, event.edit.start, event.edit.length);
    case SDL_TEXTEDITING_EXT:
        Compose(event.editExt.text, event.editExt.start, event.editExt.length);
        SDL_free(event.editExt.text);
        return;
    }
}

void WindowEvents::Pump() {
    FollowTyping();
    const bool sleep = Game::ScreenSleep();
    if (sleep != bool(SDL_IsScreenSaverEnabled())) {
        if (sleep)
            SDL_EnableScreenSaver();
        else
            SDL_DisableScreenSaver();
    }
    std::vector<SDL_Event> waiting;
    const auto goOn = [&waiting] {
        for (const SDL_Event& event : std::exchange(waiting, {})) Handle(event);
    };
    for (SDL_Event event; SDL_PollEvent(&event);) {
        if (WaitsForSyllable(event)) {
            waiting.push_back(event);
            continue;
        }
        Handle(event);
        if (event.type == SDL_TEXTINPUT) goOn();
    }
    goOn();
}

} // namespace engine
