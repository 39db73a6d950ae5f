#include "engine/content/Player.h"

#include "engine/content/Layouts.h"
#include "engine/content/Template.h"
#include "engine/input/Handlers.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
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

struct PlayerTest : ContentTest {};

TEST_F(PlayerTest, FindsWidgetsByNameAndUsesThem) {
    Write("star.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='8' height='8'/>");
    Write("Shop.xml", R"(<ui><ShopScreen/>
        <ui name="btn_buy"><Buy/><ui name="icon"><Image sprite="star" fill="0.5"/></ui></ui>
        <ui name="lbl_gold"><Buy enabled="false"/></ui>
        <ui name="hidden" active="false"><ui name="btn_close"><Buy/></ui></ui></ui>)");
    Player player;
    EXPECT_FALSE(player.Tap("btn_buy"));
    auto shop = Assets::Load<Template>("Shop");
    SceneObject& first = shop->Copy();
    SceneObject& second = shop->Copy();
    second.SetName("Other");
    EXPECT_EQ(player.All("ShopScreen"), (std::vector<std::string>{"Shop", "Other"}));

    EXPECT_TRUE(player.Tap("icon")); // what lies on a button is the button
    EXPECT_EQ(player.Get("Other/btn_buy", "none"), Value());
    EXPECT_EQ(second.Find("btn_buy")->Get<Buy>()->diary, "down up click ");
    EXPECT_EQ(first.Find("btn_buy")->Get<Buy>()->diary, "");
    EXPECT_TRUE(player.Tap("Shop/btn_buy"));
    EXPECT_EQ(first.Find("btn_buy")->Get<Buy>()->diary, "down up click ");

    EXPECT_FALSE(player.Tap("lbl_gold")); // switched off
    EXPECT_FALSE(player.Visible("btn_close"));
    EXPECT_FALSE(player.Tap("btn_close"));
    EXPECT_TRUE(player.Find("btn_close", true));

    EXPECT_EQ(player.Sprite("btn_buy"), "star");
    EXPECT_EQ(player.Fill("btn_buy"), 0.5f);
    EXPECT_TRUE(player.Set("Shop/icon", "fill", 0.25f));
    EXPECT_EQ(player.Fill("Shop/btn_buy"), 0.25f);
    EXPECT_EQ(player.Fill("Other/btn_buy"), 0.5f);
    EXPECT_EQ(player.Text("btn_buy"), "");
}

} // namespace
