#include "engine/input/Input.h"

#include "engine/input/BoxCollider2D.h"
#include "engine/input/EventSystem.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/Handlers.h"
#include "engine/input/WindowEvents.h"
#include "engine/object/Game.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Taps.h"
#include "engine/ui/widgets/ScrollView.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>

namespace engine {

namespace {

// ---- which object handles an event
bool HasEntry(Component& component, std::initializer_list<PointerKind> kinds) {
    EventTrigger* trigger = As<EventTrigger>(&component);
    return trigger && std::ranges::any_of(kinds, [trigger](PointerKind kind) { return trigger->Has(kind); });
}
bool TakesPress(Component& c) { return As<PressHandler>(&c) || HasEntry(c, {PointerKind::Down, PointerKind::Up}); }
bool TakesClick(Component& c) { return As<ClickHandler>(&c) || HasEntry(c, {PointerKind::Click}); }
bool TakesDrag(Component& c) {
    return As<DragHandler>(&c) || HasEntry(c, {PointerKind::BeginDrag, PointerKind::Drag, PointerKind::EndDrag});
}
bool TakesColliderRelease(Component& c) { return As<ColliderReleaseHandler>(&c); }

SceneObject* Nearest(SceneObject* from, bool (*takes)(Component&)) {
    for (SceneObject* at = from; at; at = at->Parent())
        for (Component* component : at->Components())
            if (component->ActiveAndEnabled() && takes(*component)) return at;
    return nullptr;
}

// The object that gets the events of a press. Once deactivated, it gets no more, even if it is active again: a list may
// have reused it for another row.
struct Target {
    Ref<SceneObject> object;
    uint32_t activation = 0;

    Target() = default;
    Target(SceneObject* o) : object(o), activation(o ? o->Activations() : 0) {}
    SceneObject* Get() const {
        return object && object->ActiveInHierarchy() && object->Activations() == activation ? object.get() : nullptr;
    }
};

template <class H> void Tell(const Target& target, PointerEvent& event, void (H::*call)(PointerEvent&), int kind = -1) {
    SceneObject* object = target.Get();
    if (!object) return;
    auto components = object->Components();
    for (Ref<Component> component : std::vector<Ref<Component>>(components.begin(), components.end())) {
        if (!component || !component->ActiveAndEnabled() || !target.Get()) continue;
        try {
            if (H* handler = As<H>(component.get())) (handler->*call)(event);
        } catch (...) { LogException("a touch of \"" + object->Name() + "\""); }
        EventTrigger* trigger = kind >= 0 && component ? As<EventTrigger>(component.get()) : nullptr;
        if (trigger) trigger->Call(PointerKind(kind), event);
    }
}

struct Hit {
    SceneObject* object = nullptr;
    Camera* camera = nullptr;
};
Hit HitAt(Vector2 point) {
    if (EventSystem::Suspended()) return {};
    if (Graphic* graphic = GraphicAt(point)) {
        Canvas* canvas = graphic->GetCanvas();
        return {&graphic->Owner(), canvas ? canvas->ViewCamera() : nullptr};
    }
    auto seen = CollidersAt(point);
    return seen.empty() ? Hit() : Hit{&seen.front().collider->Owner(), seen.front().camera};
}

// The nearest list that can still scroll takes it, so that a short list inside a long one doesn't block it.
void TurnWheel(Vector2 point, float notches) {
    for (SceneObject* at = HitAt(point).object; at; at = at->Parent())
        if (auto* list = at->Get<ScrollView>(); list && list->ActiveAndEnabled() && list->Wheel(notches)) return;
}

// ---- one pointer
struct Pointer {
    PointerEvent event;
    Target pressed, clicked, dragged, colliderListener;
    int64_t finger = 0;

    void Down(Vector2 position, bool second);
    void Move(Vector2 position);
    void Up(bool lost);
};

struct Click {
    Target widget;
    Vector2 place;

    // Whether it still exists and isn't covered.
    bool StillThere() const {
        SceneObject* object = widget.Get();
        return object && Nearest(HitAt(place).object, TakesClick) == object;
    }
};

struct Happening {
    enum Kind {
        Press,
        Move,
        Release,
        Wheel,
        FingerDown,
        FingerMove,
        FingerUp,
        KeyDown,
        KeyUp,
        Type,
        Compose,
        LoseFocus
    } kind;
    int64_t which = 0; // button, finger, key or character
    Vector2 position;
    std::string text;
    bool second = false; // of a double click
};

struct State {
    std::vector<Happening> waiting;
    std::map<int, Pointer> pointers;                  // by id
    std::optional<Click> lastClick;                   // cleared by the next press of any pointer
    std::array<int64_t, 3> pressedIn{}, releasedIn{}; // the frame, by button
    std::map<Key, int64_t> keyPressedIn, keyReleasedIn;
    std::vector<Key> held;
    Vector2 position;
    bool multiTouch = false;
    Ref<Component> focus;
    bool escapeTaken = false; // whether the focused component keeps the press of Escape for itself

    Pointer& Of(int id) {
        Pointer& pointer = pointers[id];
        pointer.event.id = id;
        if (id < 0) pointer.event.button = PointerButton(-1 - id);
        return pointer;
    }
    Pointer* OfFinger(int64_t finger) {
        for (auto& [id, pointer] : pointers)
            if (id >= 0 && pointer.event.down && pointer.finger == finger) return &pointer;
        return nullptr;
    }
    void Handle(Happening& one);
    void HandleFingerDown(const Happening& one);
};
PerGame<State> state;

void Pointer::Down(Vector2 position, bool second) {
    if (event.down) Up(true); // its release was lost
    // A double click is meant for what its first press has clicked. If that is gone or covered by now, the second press
    // is ignored.
    const auto first = std::exchange(state->lastClick, {});
    if (second && first && !first->StillThere()) return;
    state->pressedIn[size_t(event.button)] = Time::Frame();
    const Hit hit = HitAt(position);
    event.position = event.pressPosition = position;
    event.down = true;
    event.dragging = event.clickCancelled = false;
    event.under = hit.object;
    event.pressCamera = hit.camera;
    pressed = Nearest(hit.object, TakesPress);
    clicked = Nearest(hit.object, TakesClick);
    event.second = second && first && first->widget.object == clicked.object;
    dragged = Nearest(hit.object, TakesDrag);
    auto seen = CollidersAt(position);
    colliderListener =
        !hit.object || seen.empty() ? nullptr : Nearest(&seen.front().collider->Owner(), TakesColliderRelease);

    if (Component* typing = Input::Focus())
        if (!hit.object || !hit.object->GetTransform().IsBelow(typing->GetTransform())) Input::SetFocus(nullptr);
    Tell(pressed, event, &PressHandler::OnPointerDown, int(PointerKind::Down));
    Tell(dragged, event, &DragHandler::OnMayDrag);
}

void Pointer::Move(Vector2 position) {
    if (event.position.SameKey(position)) return;
    event.position = position;
    if (!event.down) return;
    event.under = HitAt(position).object;
    if (!event.dragging) {
        if (!dragged.Get() || Distance(position, event.pressPosition) < DragHandler::dragDistance) return;
        event.dragging = true;
        Tell(dragged, event, &DragHandler::OnBeginDrag, int(PointerKind::BeginDrag));
        const bool otherPressed = pressed.object && pressed.object != dragged.object;
        if (otherPressed || clicked.object != dragged.object) clicked = {};
        if (otherPressed) Tell(std::exchange(pressed, {}), event, &PressHandler::OnPointerUp, int(PointerKind::Up));
    }
    Tell(dragged, event, &DragHandler::OnDrag, int(PointerKind::Drag));
}

void Pointer::Up(bool lost) {
    if (!event.down) return;
    state->releasedIn[size_t(event.button)] = Time::Frame();
    event.under = HitAt(event.position).object;
    SceneObject* over = Nearest(event.under.get(), TakesClick);
    event.down = false;
    Tell(pressed, event, &PressHandler::OnPointerUp, int(PointerKind::Up));
    if (!lost && !event.clickCancelled && over && over == clicked.object) {
        state->lastClick = {clicked, event.position};
        Tell(clicked, event, &ClickHandler::OnPointerClick, int(PointerKind::Click));
    }
    if (event.dragging) Tell(dragged, event, &DragHandler::OnEndDrag, int(PointerKind::EndDrag));
    event.dragging = false;
    Tell(colliderListener, event, &ColliderReleaseHandler::OnColliderRelease);
    pressed = clicked = dragged = colliderListener = {};
}

void State::HandleFingerDown(const Happening& one) {
    if (OfFinger(one.which)) return;
    int id = 0;
    while (pointers.contains(id) && pointers[id].event.down) ++id;
    if (id > 0 && !multiTouch) return;
    position = one.position;
    Pointer& pointer = Of(id);
    pointer.finger = one.which;
    pointer.Down(one.position, one.second);
}

TypingHandler* Typing() {
    Component* focus = Input::Focus();
    return focus && focus->ActiveAndEnabled() ? As<TypingHandler>(focus) : nullptr;
}

void State::Handle(Happening& one) {
    const int button = -1 - int(one.which);
    switch (one.kind) {
    case Happening::Press:
        position = one.position;
        for (int id : {-1, -2, -3}) Of(id).Move(position);
        return Of(button).Down(position, one.second);
    case Happening::Move:
        position = one.position;
        for (int id : {-1, -2, -3}) Of(id).Move(position);
        return;
    case Happening::Release: return Of(button).Up(false);
    case Happening::Wheel: return TurnWheel(position, one.position.y);
    case Happening::FingerDown: return HandleFingerDown(one);
    case Happening::FingerMove:
        if (Pointer* pointer = OfFinger(one.which)) {
            position = one.position;
            pointer->Move(position);
        }
        return;
    case Happening::FingerUp:
        if (Pointer* pointer = OfFinger(one.which)) pointer->Up(false);
        return;
    case Happening::KeyDown:
        if (Key(one.which) == Key::Escape && !Input::Held(Key::Escape)) {
            const TypingHandler* typing = Typing();
            escapeTaken = typing && typing->KeepsEscape();
        }
        if (!Input::Held(Key(one.which))) {
            held.push_back(Key(one.which));
            keyPressedIn[Key(one.which)] = Time::Frame();
        }
        if (TypingHandler* typing = Typing(); typing && !typing->Composing()) typing->OnKey(Key(one.which));
        return;
    case Happening::KeyUp:
        std::erase(held, Key(one.which));
        if (Key(one.which) == Key::Escape && std::exchange(escapeTaken, false)) return; // it has only ended an edit
        keyReleasedIn[Key(one.which)] = Time::Frame();
        return;
    case Happening::Type:
        if (TypingHandler* typing = Typing()) typing->OnTyped(one.text);
        return;
    case Happening::Compose:
        if (TypingHandler* typing = Typing()) typing->OnComposing(one.text, int(one.which));
        return;
    case Happening::LoseFocus:
        if (TypingHandler* typing = Typing()) typing->TakeComposed();
        held.clear();
        for (auto& [id, pointer] : pointers) pointer.Up(true);
    }
}

void Frame() {
    if (Display::Current() == Display::Mode::Window) WindowEvents::Pump();
    if (!state.Exists()) return;
    for (Happening& one : std::exchange(state->waiting, {})) {
        try {
            state->Handle(one);
        } catch (...) { LogException("input"); }
    }
}
[[maybe_unused]] const bool inFrame = [] {
    Game::SetPhase(Phase::Input, Frame);
    return true;
}();

void Happened(Happening::Kind kind, int64_t which, Vector2 position = {}, std::string text = "") {
    auto& waiting = state->waiting;
    const bool moves = kind == Happening::Move || kind == Happening::FingerMove;
    if (moves && !waiting.empty() && waiting.back().kind == kind && waiting.back().which == which) waiting.pop_back();
    waiting.push_back({kind, which, position, std::move(text)});
}
} // namespace

// ---- what happens
void Input::Press(Vector2 position, PointerButton button, bool second) {
    Happened(Happening::Press, int(button), position);
    state->waiting.back().second = second;
}
void Input::Move(Vector2 position) { Happened(Happening::Move, 0, position); }
void Input::Release(PointerButton button) { Happened(Happening::Release, int(button)); }
void Input::Wheel(float notches) { Happened(Happening::Wheel, 0, {0, notches}); }
void Input::FingerDown(int64_t finger, Vector2 position, bool second) {
    Happened(Happening::FingerDown, finger, position);
    state->waiting.back().second = second;
}
void Input::FingerMove(int64_t finger, Vector2 position) { Happened(Happening::FingerMove, finger, position); }
void Input::FingerUp(int64_t finger) { Happened(Happening::FingerUp, finger); }
void Input::KeyDown(Key key) { Happened(Happening::KeyDown, int(key)); }
void Input::KeyUp(Key key) { Happened(Happening::KeyUp, int(key)); }
void Input::Type(std::string text) { Happened(Happening::Type, 0, {}, std::move(text)); }
void Input::Compose(std::string text, int caret) { Happened(Happening::Compose, caret, {}, std::move(text)); }
void Input::LoseFocus() { Happened(Happening::LoseFocus, 0); }

// ---- the state in this frame
bool Input::PressedNow(PointerButton button) { return state->pressedIn[size_t(button)] == Time::Frame(); }
bool Input::ReleasedNow(PointerButton button) { return state->releasedIn[size_t(button)] == Time::Frame(); }
static bool Now(const std::map<Key, int64_t>& frames, Key key) {
    auto found = frames.find(key);
    return found != frames.end() && found->second == Time::Frame();
}
bool Input::PressedNow(Key key) { return Now(state->keyPressedIn, key); }
bool Input::ReleasedNow(Key key) { return Now(state->keyReleasedIn, key); }
bool Input::Held(Key key) { return std::ranges::find(state->held, key) != state->held.end(); }
Vector2 Input::Position() { return state->position; }
int Input::TouchCount() {
    return int(std::ranges::count_if(state->pointers,
                                     [](auto& entry) { return entry.first >= 0 && entry.second.event.down; }));
}
void Input::SetMultiTouch(bool allowed) { state->multiTouch = allowed; }

// ---- what a press would hit
SceneObject* Input::Under(Vector2 position) { return HitAt(position).object; }
SceneObject* Input::Listener(SceneObject* under) {
    return Nearest(under, [](Component& one) { return TakesPress(one) || TakesClick(one); });
}

// ---- typing
void Input::SetFocus(Component* component) {
    Component* before = Focus();
    if (before == component) return;
    state->focus = component;
    if (TypingHandler* handler = before ? As<TypingHandler>(before) : nullptr) {
        try {
            handler->OnFocusLost();
        } catch (...) { LogException("the end of typing"); }
    }
}
Component* Input::Focus() { return state->focus.get(); }

} // namespace engine
