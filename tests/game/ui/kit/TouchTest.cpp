// Widgets that are touched, locked and pointed at.
#include "tests/game/ui/GameScreens.h"

#include "engine/input/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/input/PointerEvent.h"
#include "engine/picture/Display.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Taps.h"
#include "game/config/rows/MissionRows.h"
#include "game/story/guide/HighLightShowMono.h"
#include "game/ui/kit/UIEventListener.h"

namespace {

struct Marked_ : HighLightShowMono {
    void GuideClick() { ++clicks; }
    int clicks = 0;
};
CLASS(Marked_, Base<Component>, Call<&Marked_::GuideClick>);

struct Touch : GameScreens {
    Touch() {
        button = &SceneObject::MakeUI("button", &GUIScreenManager::RootCanvas()->Owner());
        button->Add<engine::Image>();
        tol.p_longClickTime = 0.5f;
        auto& listener = UIEventListener::Get(*button);
        listener.onClick = [this](SceneObject&) { heard += "click "; };
        listener.onDragEnd = [this](Vector2 way) { dragged = way; };
    }
    UIEventListener& Listener() const { return *button->Get<UIEventListener>(); }
    void Press(Vector2 at = {0, 0}) {
        pointer.position = at;
        Listener().OnPointerDown(pointer);
    }
    void Release(bool over = true) {
        Listener().OnPointerUp(pointer);
        if (over) Listener().OnPointerClick(pointer);
    }
    float Scale() const { return button->GetTransform().LocalScale().x; }

    Ref<SceneObject> button;
    engine::PointerEvent pointer;
    std::string heard;
    Vector2 dragged;
};

TEST_F(Touch, NothingIsTouchedWhileTheEventSystemIsOff) {
    button->GetOrAdd<engine::Canvas>();
    button->GetOrAdd<engine::TapTester>();
    auto& events = GUIScreenManager::CreateUIEventSystem();
    EXPECT_EQ(&GUIScreenManager::CreateUIEventSystem(), &events);
    for (const bool on : {false, true}) {
        events.SetEnabled(on);
        game.Run(0.1f);
        player.TapAt(engine::Display::Size() / 2);
        EXPECT_EQ(heard, on ? "click " : "");
    }
}

TEST_F(Touch, AShortPressClicksAndALongOneHolds) {
    Press({10, 10});
    game.Run(0.1f);
    EXPECT_FLOAT_EQ(Scale(), 1.05f);
    pointer.position = {13, 14};
    Release();
    game.Run(0.1f);
    EXPECT_FLOAT_EQ(Scale(), 1);
    EXPECT_EQ(dragged, Vector2(3, 4));
    EXPECT_EQ(heard, "click ");

    Listener().onLongClick = [this](SceneObject&) { heard += "hold "; };
    Press();
    game.Run(0.2f);
    Release();
    game.Run(1);
    EXPECT_EQ(heard, "click click ");
    Press();
    game.Run(0.7f);
    Release();
    EXPECT_EQ(heard, "click click hold ");
}

TEST_F(Touch, AHandlerCanAskWhatWasClicked) {
    Ref<SceneObject> clicked;
    Listener().onClick = [&](SceneObject&) { clicked = UIEventListener::Clicked(); };
    Press();
    Release();
    EXPECT_EQ(clicked, button);
    EXPECT_FALSE(UIEventListener::Clicked());
}

TEST_F(Touch, AReleaseEndsThePressWhateverShieldsTheClicks) {
    Listener().onLongClick = [this](SceneObject&) { heard += "hold "; };
    Press();
    game.Run(0.1f);
    {
        ClickShield shield;
        Release();
        game.Run(1);
    }
    EXPECT_EQ(heard, "");
    EXPECT_FLOAT_EQ(Scale(), 1);
    Press();
    Release();
    EXPECT_EQ(heard, "click ");

    Press();
    game.Run(0.1f);
    button->SetActive(false); // its screen is hidden under the finger
    button->SetActive(true);
    game.Run(1);
    EXPECT_FLOAT_EQ(Scale(), 1);
    EXPECT_EQ(heard, "click ");
}

TEST_F(Touch, TheGuideTakesTheClickOver) {
    auto& mark = button->Add<Marked_>();
    Press();
    Release();
    EXPECT_EQ(mark.clicks, 1);
    EXPECT_EQ(heard, "click "); // once
}

TEST_F(Touch, AFunctionSwitchHidesOrLocksTheWidget) {
    Rows<SysconfData>(R"([
        {"id": 1, "value": "0|1|5", "versionOpen": "2002"}, {"id": 2, "value": "0|1|5", "versionOpen": "0"},
        {"id": 3, "value": "30|1|5", "versionOpen": "2002"}, {"id": 4, "value": "-1|1|5", "versionOpen": "2002"},
        {"id": 5, "value": "21000011|0|5", "versionOpen": "2002"}, {"id": 6, "value": "30", "versionOpen": "2002"}])");
    Rows<MissionData>(R"([{"id": 21000011, "subtitleId": "1-2", "nameId": 0}])");
    std::string tip;
    tol.AddNotifyListener(NotifyConst::TIPS_TEXT_BIG_SHOW, [&](const Value::List& a) { tip = a.at(5).Describe(); });
    auto& user = *DataCenter::Instance()->User;
    auto& store = *DataCenter::Instance();
    struct {
        int id, level;
        bool visible, open;
    } const cases[] = {{1, 1, true, true},  {2, 1, false, true},  {3, 29, true, false},
                       {3, 30, true, true}, {4, 99, true, false}, {5, 99, true, false}};
    for (auto& c : cases) {
        user.Level = c.level;
        heard.clear(), tip.clear();
        UIEventListener::Get(*button, c.id);
        EXPECT_EQ(button->Active(), c.visible) << c.id;
        Press();
        Release();
        if (c.visible) EXPECT_EQ(heard, c.open ? "click " : "") << c.id;
        EXPECT_EQ(tip.empty(), c.open) << c.id << tip;
        if (c.id == 3 || c.id == 4) EXPECT_EQ(bool(button->Get<engine::Image>()->material), !c.open) << c.id;
        if (!c.open) EXPECT_NE(tip.find(c.id == 3 ? "30" : c.id == 4 ? "-1" : "1-2"), tip.npos) << tip;
    }
    store.sectionSnapshot[21000011] = 1; // cleared meanwhile
    tol.Refresh_SysBtnConfig();
    Press();
    Release();
    EXPECT_EQ(heard, "click ");

    tol.dataCache->functionSwitcher[2] = 0; // the server opens it all the same
    UIEventListener::Get(*button, 2);
    EXPECT_TRUE(button->Active());

    engine::LogCapture log;
    UIEventListener::Get(*button, 6);
    EXPECT_TRUE(log.Contains("function switch 6"));
}

} // namespace
