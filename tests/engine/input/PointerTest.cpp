#include "engine/base/Log.h"
#include "engine/input/BoxCollider2D.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/Handlers.h"
#include "engine/input/Input.h"
#include "engine/input/WindowEvents.h"
#include "engine/object/Class.h"
#include "tests/engine/ui/Widgets.h"

#include <SDL.h>

using namespace engine;

namespace {

std::string diary;
std::string Read() { return std::exchange(diary, ""); }
void Note(const Component& who, const char* what) { diary += who.Name() + ":" + what + " "; }

struct Presses : Component, PressHandler {
    Ref<PointerEvent> event;
    void OnPointerDown(PointerEvent& e) override { event = &e, Note(*this, "down"); }
    void OnPointerUp(PointerEvent&) override { Note(*this, "up"); }
};
struct Clicks : Component, ClickHandler {
    void OnPointerClick(PointerEvent&) override { Note(*this, "click"); }
};
struct Drags : Component, DragHandler {
    void OnBeginDrag(PointerEvent&) override { Note(*this, "begin"); }
    void OnDrag(PointerEvent&) override { Note(*this, "drag"); }
    void OnEndDrag(PointerEvent&) override { Note(*this, "end"); }
};
struct Releases : Component, ColliderReleaseHandler {
    void OnColliderRelease(PointerEvent&) override { Note(*this, "release"); }
};
struct Fails : Component, PressHandler {
    void OnPointerDown(PointerEvent&) override { throw std::runtime_error("oops"); }
};
CLASS(Presses, Base<Component>);
CLASS(Clicks, Base<Component>);
CLASS(Drags, Base<Component>);
CLASS(Releases, Base<Component>);
CLASS(Fails, Base<Component>);

struct Pointers : UITest {
    SceneObject& canvas = MakeCanvas();

    Pointers() { Read(); }
    SceneObject& Widget(const char* name, Rect area, SceneObject* parent = nullptr) {
        return Put(parent ? *parent : canvas, name, area).Owner();
    }
    SceneObject& MakeButton(const char* name, Rect area, SceneObject* parent = nullptr) {
        SceneObject& button = Widget(name, area, parent);
        button.Add<Presses>();
        button.Add<Clicks>();
        return button;
    }
    void Frame() { game.Step(0.02f); }
    // Presses at the first point, moves over the others, one in each frame, and releases at the last.
    std::string Gesture(std::vector<Vector2> points) {
        Input::Press(points[0]);
        Frame();
        for (size_t i = 1; i < points.size(); ++i) {
            Input::Move(points[i]);
            Frame();
        }
        Input::Release();
        Frame();
        return Read();
    }
};

TEST_F(Pointers, AGestureReachesWhoHandlesIt) {
    SceneObject& list = Widget("list", {100, 100, 400, 400});
    list.Add<Drags>();
    SceneObject& cell = MakeButton("cell", {0, 0, 200, 100}, &list);
    Widget("icon", {10, 10, 50, 50}, &cell);
    MakeButton("card", {600, 100, 100, 100}).Add<Drags>();
    MakeButton("button", {800, 100, 100, 100});
    MakeButton("covered", {1000, 100, 100, 100});
    Widget("cover", {1000, 100, 100, 100});
    SceneObject& sheet = Widget("sheet", {600, 300, 200, 100});
    sheet.Add<Clicks>();
    sheet.Add<Drags>();
    Widget("knob", {0, 0, 50, 50}, &sheet).Add<Presses>();

    struct {
        const char* what;
        std::vector<Vector2> points;
        const char* expected;
    } cases[] = {
        {"a tap on a part of the cell", {{120, 120}}, "cell:down cell:up cell:click "},
        {"a shaking finger still taps", {{150, 150}, {150, 159}}, "cell:down cell:up cell:click "},
        {"a drag moves the list and clicks nothing",
         {{150, 150}, {150, 180}, {150, 150}},
         "cell:down list:begin cell:up list:drag list:drag list:end "},
        {"what is dragged itself is clicked when it is released over itself",
         {{650, 150}, {650, 170}},
         "card:down card:begin card:drag card:up card:click card:end "},
        {"unless something on it was pressed",
         {{610, 310}, {610, 330}},
         "knob:down sheet:begin knob:up sheet:drag sheet:end "},
        {"and not elsewhere", {{650, 150}, {850, 150}}, "card:down card:begin card:drag card:up card:end "},
        {"a release elsewhere", {{850, 150}, {650, 150}}, "button:down button:up "},
        {"away and back again", {{850, 150}, {650, 150}, {850, 150}}, "button:down button:up button:click "},
        {"what lies on top shields, even if it listens to nothing", {{1050, 150}}, ""},
        {"a press on nothing", {{1300, 700}, {850, 150}}, ""},
    };
    for (auto& one : cases) EXPECT_EQ(Gesture(one.points), one.expected) << one.what;
}

TEST_F(Pointers, TheColliderUnderAPressHearsOfItsReleaseWhateverLiesInFront) {
    SceneObject::Make("camera").Add<Camera>().Owner().Add<ColliderTester>();
    SceneObject& board = SceneObject::Make("board");
    board.Add<Releases>();
    board.Add<Presses>();
    SceneObject::Make("cell", &board).Add<BoxCollider2D>().size = {2, 2};
    const Vector2 onBoard(667, 375), offBoard(10, 10);
    EXPECT_EQ(Gesture({onBoard, offBoard}), "board:down board:up board:release ");
    EXPECT_EQ(Gesture({offBoard, onBoard}), "");

    MakeButton("mask", {0, 0, 1334, 750});
    EXPECT_EQ(Gesture({onBoard, offBoard}), "mask:down mask:up mask:click board:release ");
    EXPECT_EQ(Gesture({offBoard, onBoard}), "mask:down mask:up mask:click ");
}

TEST_F(Pointers, WhatWasSwitchedOffOrDestroyedGetsNothingMore) {
    SceneObject& button = MakeButton("button", {0, 0, 100, 100});
    auto press = [&] {
        Input::Press({50, 50});
        Frame();
        EXPECT_EQ(Read(), "button:down ");
    };
    auto release = [&] {
        Input::Release();
        Frame();
        return Read();
    };
    press();
    button.SetActive(false);
    EXPECT_EQ(release(), "");
    button.SetActive(true);
    press();
    button.SetActive(false); // meanwhile a list has reused the cell for another row
    button.SetActive(true);
    EXPECT_EQ(release(), "");
    press();
    Destroy(&button);
    Frame();
    EXPECT_EQ(release(), "");
}

TEST_F(Pointers, AHandlerMayDestroyWhatIsTouched) {
    for (PointerKind kind : {PointerKind::Down, PointerKind::BeginDrag, PointerKind::Up, PointerKind::Click}) {
        SceneObject& button = MakeButton("button", {0, 0, 100, 100});
        button.Add<Drags>();
        auto& trigger = button.Add<EventTrigger>();
        trigger.Add(kind, [&](PointerEvent&) { DestroyNow(&button); });
        trigger.Add(kind, [&](PointerEvent&) { diary += "also "; }); // the second entry of the same event
        const std::string told = Gesture({{50, 50}, {50, 70}});
        EXPECT_TRUE(told.ends_with("also ")) << told;
    }
}

TEST_F(Pointers, ADoubleClickMeansOnlyWhatItsFirstPressHasClicked) {
    MakeButton("behind", {0, 0, 100, 100});
    SceneObject& close = MakeButton("close", {0, 0, 100, 100});
    SceneObject& buy = MakeButton("buy", {200, 0, 100, 100});
    SceneObject& question = MakeButton("question", {200, 0, 60, 100});
    MakeButton("other", {305, 0, 100, 100});
    close.Add<EventTrigger>().Add(PointerKind::Click, [&](PointerEvent&) { close.SetActive(false); });
    buy.Add<EventTrigger>().Add(PointerKind::Click, [&](PointerEvent&) { question.SetActive(true); });
    for (const bool finger : {false, true}) {
        const auto click = [&](float x) {
            SDL_Event event{};
            if (finger)
                event.tfinger.x = x / 1334, event.tfinger.y = 0.9f;
            else
                event.button.button = SDL_BUTTON_LEFT, event.button.x = int(x), event.button.y = 675;
            for (const uint32_t type :
                 {finger ? SDL_FINGERDOWN : SDL_MOUSEBUTTONDOWN, finger ? SDL_FINGERUP : SDL_MOUSEBUTTONUP}) {
                event.type = type;
                WindowEvents::Handle(event);
                Frame();
            }
            return Read();
        };
        for (const float slow : {0.02f, 0.8f}) { // the length of the frame in which the first click takes effect
            close.SetActive(true), question.SetActive(false);
            EXPECT_EQ(click(50), "close:down close:up close:click ");
            game.Step(slow);
            EXPECT_EQ(click(60), "");
            for (int more = 0; more < 2; ++more) // one press is lost, never two
                EXPECT_EQ(click(50), "behind:down behind:up behind:click ");
            game.Run(1);
            EXPECT_EQ(click(250), "buy:down buy:up buy:click ");
            game.Step(slow);
            EXPECT_EQ(click(250), "");
            EXPECT_EQ(click(250), "question:down question:up question:click ");
            game.Run(1);
            EXPECT_EQ(click(290), "buy:down buy:up buy:click ");
            EXPECT_EQ(click(310), "other:down other:up other:click "); // a neighbour's own click
            game.Run(1);
        }
        close.SetActive(true);
        EXPECT_EQ(click(50), "close:down close:up close:click ");
        game.Run(0.6f);
        EXPECT_EQ(click(50), "behind:down behind:up behind:click ");
        game.Run(1);
    }
}

TEST_F(Pointers, LosingTheWindowsFocusReleasesWithoutAClick) {
    MakeButton("card", {0, 0, 100, 100}).Add<Drags>();
    Input::Press({50, 50});
    Input::KeyDown(Key::Control);
    Frame();
    Input::Move({50, 70});
    Frame();
    EXPECT_TRUE(Input::Held(Key::Control));
    Input::LoseFocus();
    Frame();
    EXPECT_FALSE(Input::Held(Key::Control));
    Input::Release();
    Frame();
    EXPECT_EQ(Read(), "card:down card:begin card:drag card:up card:end ");
}

TEST_F(Pointers, TheEventTellsWhereThePointerIsNow) {
    Presses& presses = Widget("area", {0, 0, 100, 100}).Add<Presses>();
    Widget("other", {200, 0, 100, 100});
    Input::Press({50, 50});
    Frame();
    Ref<PointerEvent> kept = presses.event;
    Input::Move({250, 60});
    Frame();
    EXPECT_EQ(kept->position, Vector2(250, 60));
    EXPECT_EQ(kept->pressPosition, Vector2(50, 50));
    EXPECT_EQ(kept->under->Name(), "other");
    EXPECT_TRUE(kept->down);
    Input::Release();
    Frame();
    EXPECT_FALSE(kept->down);
    EXPECT_EQ(kept->position, Vector2(250, 60));
}

TEST_F(Pointers, ATriggerHandlesOnlyWhatItHasEntriesFor) {
    SceneObject& list = Widget("list", {0, 0, 400, 400});
    list.Add<Drags>();
    SceneObject& cell = MakeButton("cell", {0, 0, 100, 100}, &list);
    auto& trigger = Widget("inner", {0, 0, 100, 100}, &cell).Add<EventTrigger>();
    EXPECT_EQ(Gesture({{50, 50}}), "cell:down cell:up cell:click ");
    Action<PointerEvent&> down([](PointerEvent& event) { diary += "entry" + std::to_string(event.id) + " "; });
    trigger.Add(PointerKind::Down, down);
    trigger.Add(PointerKind::Down, [](PointerEvent&) { throw std::runtime_error("oops"); });
    trigger.Add(PointerKind::Down, down);
    LogCapture log;
    EXPECT_EQ(Gesture({{50, 50}, {50, 80}}), "entry-1 entry-1 list:begin list:drag list:end ");
    trigger.Clear();
    EXPECT_EQ(Gesture({{50, 50}}), "cell:down cell:up cell:click ");
}

TEST_F(Pointers, AnErrorInOneComponentKeepsNothingFromTheOthers) {
    SceneObject& button = Widget("button", {0, 0, 100, 100});
    button.Add<Fails>();
    button.Add<Presses>();
    LogCapture log;
    EXPECT_EQ(Gesture({{50, 50}}), "button:down button:up ");
}

TEST_F(Pointers, FingersHaveIdsAndFurtherOnesCountOnlyOnceAllowed) {
    Presses& left = Widget("left", {0, 0, 100, 100}).Add<Presses>();
    Presses& right = Widget("right", {200, 0, 100, 100}).Add<Presses>();
    for (bool multiTouch : {false, true}) {
        Input::SetMultiTouch(multiTouch);
        Input::FingerDown(7001, {50, 50});
        Input::FingerDown(7002, {250, 50});
        Frame();
        EXPECT_EQ(Input::TouchCount(), multiTouch ? 2 : 1);
        EXPECT_TRUE(Input::PressedNow());
        Input::FingerUp(7001);
        Frame();
        Input::FingerUp(7002);
        Frame();
        EXPECT_EQ(Input::TouchCount(), 0);
        EXPECT_EQ(Read(), multiTouch ? "left:down right:down left:up right:up " : "left:down left:up ");
    }
    EXPECT_EQ(left.event->id, 0);
    EXPECT_EQ(right.event->id, 1);
    EXPECT_EQ(right.event->button, PointerButton::Primary);
    Input::Press({50, 50});
    Frame();
    EXPECT_EQ(Input::TouchCount(), 0); // a mouse isn't a finger
}

TEST_F(Pointers, TheWindowsEventsArriveLikeInjectedOnes) {
    Display::SetSize(1334, 800); // room above the canvas' lower part
    Presses& presses = Widget("button", {0, 0, 100, 100}).Add<Presses>();
    SDL_Event event{};
    auto handle = [&](uint32_t type) {
        event.type = type;
        WindowEvents::Handle(event);
        Frame();
    };
    event.button.button = SDL_BUTTON_RIGHT, event.button.x = 20, event.button.y = 770; // from the top
    handle(SDL_MOUSEBUTTONDOWN);
    EXPECT_TRUE(Input::PressedNow(PointerButton::Secondary));
    EXPECT_FALSE(Input::PressedNow());
    ASSERT_TRUE(presses.event);
    EXPECT_EQ(presses.event->position, Vector2(20, 30));
    EXPECT_EQ(presses.event->button, PointerButton::Secondary);
    handle(SDL_MOUSEBUTTONUP);
    EXPECT_EQ(Read(), "button:down button:up ");
    EXPECT_TRUE(Input::ReleasedNow(PointerButton::Secondary));

    event = {};
    event.key.keysym.sym = SDLK_AC_BACK;
    handle(SDL_KEYDOWN);
    EXPECT_FALSE(Input::ReleasedNow(Key::Escape));
    handle(SDL_KEYUP);
    EXPECT_TRUE(Input::ReleasedNow(Key::Escape));
    Frame();
    EXPECT_FALSE(Input::ReleasedNow(Key::Escape));

    event = {};
    event.window.event = SDL_WINDOWEVENT_SIZE_CHANGED, event.window.data1 = 1024, event.window.data2 = 768;
    handle(SDL_WINDOWEVENT);
    EXPECT_EQ(Display::Size(), Vector2(1024, 768));
    EXPECT_EQ(canvas.Rect()->Size(), Vector2(1334, 1000.5f)); // in the same frame
    handle(SDL_QUIT);
    EXPECT_TRUE(Game::QuitAsked());
}

} // namespace
