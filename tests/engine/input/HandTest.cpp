#include "engine/input/Hand.h"

#include "engine/content/Template.h"
#include "engine/input/Handlers.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "tests/engine/content/Fixture.h"

using namespace engine;

namespace {

struct Buy : Component, ClickHandler, PressHandler {
    std::string diary;
    void OnPointerDown(PointerEvent&) override { diary += "down "; }
    void OnPointerUp(PointerEvent&) override { diary += "up "; }
    void OnPointerClick(PointerEvent&) override { diary += "click "; }
};
CLASS(Buy, Base<Component>, Implements<ClickHandler>, Implements<PressHandler>);
struct ShopScreen : Component {};
CLASS(ShopScreen, Base<Component>);

struct PlayerTest : ContentTest {
    SceneObject& Show(const std::string& widgets) {
        Write("star.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='8' height='8'/>");
        Write("Shop.xml", "<ui><ShopScreen/><Canvas/><TapTester/>" + widgets + "</ui>");
        SceneObject& shop = Assets::Load<Template>("Shop")->Copy();
        game.Step(0.01f);
        return shop;
    }
    std::string Diary(const Widget& widget) { return std::exchange(hand.Find(widget)->Get<Buy>()->diary, ""); }
    Hand hand;
};

TEST_F(PlayerTest, FindsWidgetsByNameAndUsesThem) {
    EXPECT_FALSE(hand.Tap("btn_buy"));
    SceneObject& first = Show(R"(<ui name="btn_buy"><Buy/><ui name="icon"><Image sprite="star" fill="0.5"/></ui></ui>
        <ui name="lbl_gold" at="200 0"><Image/><Buy enabled="false"/></ui>
        <ui name="hidden" active="false"><ui name="btn_close"><Buy/></ui></ui>)");
    SceneObject& second = first.Copy();
    second.SetName("Other");
    second.Find("btn_buy")->Rect()->SetAnchoredPosition({0, 200});
    game.Step(0.01f);
    EXPECT_EQ(hand.All("ShopScreen"), (std::vector<std::string>{"Shop", "Other"}));

    EXPECT_TRUE(hand.Tap("icon")) << hand.Why(); // a tap on something on a button taps the button
    EXPECT_EQ(hand.Get("Other/btn_buy", "none"), Value());
    EXPECT_EQ(Diary({second, "btn_buy"}), "down up click ");
    EXPECT_EQ(Diary({first, "btn_buy"}), "");
    EXPECT_TRUE(hand.Tap("Shop/btn_buy"));
    EXPECT_EQ(Diary({first, "btn_buy"}), "down up click ");

    EXPECT_FALSE(hand.Tap("lbl_gold")); // switched off
    EXPECT_FALSE(hand.Visible("btn_close"));
    EXPECT_FALSE(hand.Tap("btn_close"));
    EXPECT_TRUE(hand.Find("btn_close", true));

    EXPECT_EQ(hand.Sprite("btn_buy"), "star");
    EXPECT_EQ(hand.Fill("btn_buy"), 0.5f);
    EXPECT_TRUE(hand.Set("Shop/icon", "fill", 0.25f));
    EXPECT_EQ(hand.Fill("Shop/btn_buy"), 0.25f);
    EXPECT_EQ(hand.Fill("Other/btn_buy"), 0.5f);
    EXPECT_EQ(hand.Text("btn_buy"), "");
}

TEST_F(PlayerTest, PressesOnlyWhatAPersonCouldAndSaysWhyNot) {
    Show(R"(<ui name="covered"><Image/><Buy/></ui> <ui name="sheet" size="120 120"><Image/></ui>
        <ui name="away" at="2000 0"><Image/><Buy/></ui>
        <ui at="300 0"><Mask/><Image takesTaps="false"/><ui name="clipped" at="0 200"><Image/><Buy/></ui></ui>
        <ui name="gone" active="false"><Image/><Buy/></ui>)");
    for (auto [name, why] : {std::pair{"covered", "would go to Shop/sheet"},
                             {"away", "off the screen"},
                             {"clipped", "nothing there takes a press"},
                             {"sheet", "nothing there listens"},
                             {"gone", "is hidden"},
                             {"never", "isn't there"}}) {
        EXPECT_FALSE(hand.Tap(name));
        EXPECT_NE(hand.Why().find(why), std::string::npos) << hand.Why();
    }
    EXPECT_EQ(Diary("covered"), "");
}

TEST_F(PlayerTest, ScrollsAListToAWidgetAndBack) {
    Show(R"(<ui name="list" size="200 300"><Image/><Mask/><ScrollView content="content" horizontal="false"/>
        <ui name="content" dock="top" size="200 1500">
          <ui name="first" dock="top"><Image/><Buy/></ui><ui name="last" dock="bottom"><Image/><Buy/></ui></ui></ui>)");
    for (const char* name : {"last", "first"}) {
        EXPECT_FALSE(hand.Reachable(name));
        ASSERT_TRUE(hand.ScrollTo("list", name)) << hand.Why();
        Diary(name);
        EXPECT_TRUE(hand.Tap(name));
        EXPECT_EQ(Diary(name), "down up click ");
    }
    EXPECT_FALSE(hand.ScrollTo("list", "never"));
}

} // namespace
