#include "engine/cutscene/MotionPlayer.h"
#include "engine/cutscene/MotionStates.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/ui/Image.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

MotionLine Line(MotionKind kind, float from, float to, SceneObject* object = nullptr, float seconds = 1) {
    return {object, kind, Curve::Linear(0, from, seconds, to)};
}

TEST(Motion, PlaysFromTheBeginningWheneverItIsSwitchedOn) {
    Game game;
    auto& panel = SceneObject::MakeUI("panel");
    auto& title = SceneObject::MakeUI("title", &panel);
    title.Rect()->SetAnchors({1, 1}, {1, 1});
    auto& image = title.Add<Image>();
    auto& player = panel.Add<MotionPlayer>();
    player.SetEnabled(false);
    player.lines = {Line(MotionKind::X, 10, 20, &title), Line(MotionKind::Alpha, 0, 1, &title),
                    Line(MotionKind::Scale, 0, 2), Line(MotionKind::Turn, 0, 90)};
    game.Step(0.5f);
    EXPECT_FLOAT_EQ(image.color.a, 1);
    for (int i = 0; i < 2; ++i) {
        player.SetEnabled(true);
        EXPECT_FLOAT_EQ(image.color.a, 0);
        game.Step(0.5f);
        EXPECT_FLOAT_EQ(image.color.a, 0.5f);
        EXPECT_FLOAT_EQ(title.Rect()->AnchoredPosition().x, 15);
        EXPECT_FLOAT_EQ(panel.GetTransform().LocalScale().x, 1);
        EXPECT_NEAR(panel.GetTransform().LocalEuler().z, 45, 1e-3f);
        game.Run(2, 0.5f);
        EXPECT_FLOAT_EQ(image.color.a, 1);
        EXPECT_FALSE(player.Playing());
        image.SetColor({1, 1, 1, 0.3f}); // after its end, the motion leaves it alone
        game.Step(0.5f);
        EXPECT_FLOAT_EQ(image.color.a, 0.3f);
        player.SetEnabled(false);
    }
}

TEST(Motion, StatesFollowByThemselvesOrByTrigger) {
    Game game;
    auto& map = SceneObject::Make("map");
    map.SetActive(false);
    auto& motion = map.Add<MotionStates>();
    motion.states = {{.name = "truetest", .next = "wait"}, // has no length at all
                     {.name = "wait"},
                     {.name = "travel", .lines = {Line(MotionKind::X, 0, 10)}, .next = "wait", .trigger = "Move"}};
    std::vector<std::string> left;
    motion.left.Add([&](std::string name) { left.push_back(name); });
    map.SetActive(true);
    EXPECT_EQ(motion.Present(), "truetest");
    game.Step(0.1f);
    EXPECT_EQ(motion.Present(), "wait");
    motion.SetTrigger("Move");
    motion.ResetTrigger("Move");
    game.Step(0.1f);
    EXPECT_EQ(motion.Present(), "wait");
    motion.SetTrigger("Move");
    game.Run(0.6f, 0.1f);
    EXPECT_NEAR(map.GetTransform().Position().x, 5, 1e-3f);
    motion.SetTrigger("Move"); // starts again from the beginning
    game.Step(0.1f);
    EXPECT_EQ(map.GetTransform().Position().x, 0);
    game.Run(1.2f, 0.1f);
    EXPECT_EQ(motion.Present(), "wait");
    EXPECT_EQ(left, std::vector<std::string>({"truetest", "wait", "travel", "travel"}));
    motion.SetEnabled(false);
    motion.SetEnabled(true);
    EXPECT_EQ(motion.Present(), "truetest");
}

} // namespace
