#include "game/shelf/RoutineHelpers.h"

#include "engine/object/Game.h"
#include "engine/object/Time.h"

using engine::Game;

static std::string path;
static Routine Walk() {
    path += "a";
    co_await Seconds(0.25f);
    path += "b";
}
struct Walker : Component {};

TEST(RoutineHelpersTest, StartersWaitFirst) {
    Game game;
    path.clear();
    Walker& walker = SceneObject::Make().Add<Walker>();
    RoutineExtensions::StartRoutine(walker, Walk(), 0.5f);
    RoutineExtensions::StartRoutine(walker, [&] { path += "!"; }, 0.25f);
    game.Run(0.625f, 0.125f);
    EXPECT_EQ(path, "!a");
    game.Run(0.5f, 0.125f);
    EXPECT_EQ(path, "!ab");
}

TEST(RoutineHelpersTest, ADelayedObjectShowsItselfWithAllBelow) {
    Game game;
    SceneObject& object = SceneObject::Make("object");
    SceneObject& child = SceneObject::Make("child", &object);
    child.SetActive(false);
    object.Add<Delay>().delayTime = 0.5f;
    game.Step(0.125f);
    EXPECT_FALSE(object.Active());
    game.Run(0.75f, 0.125f);
    EXPECT_TRUE(object.Active() && child.Active());
}

TEST(RoutineHelpersTest, AListIsDoneWithTimeBetween) {
    Game game;
    std::string done;
    auto task = [&](std::string name) { done += name + Format("{0} ", engine::Time::Now()); };
    SchedulerExtensions::DelayedForEach<std::string>({"a", "b", "c"}, task, 0.5f, [&] { done += "end"; });
    game.Run(2, 0.125f);
    EXPECT_EQ(done, "a0 b0.5 c1 end");

    done.clear();
    game.Run(1, 0.125f); // now it is 3
    SchedulerExtensions::DelayedForEach<std::string>({"a", "b", "c", "d"}, task, engine::Curve::Linear(0, 1, 1, 3),
                                                     0.5f);
    game.Run(4, 0.125f); // waits of 0.5, 0.75 and 1
    EXPECT_EQ(done, "a3 b3.5 c4.25 d5.25 ");
    SchedulerExtensions::DelayedForEach<std::string>({}, task, 0.5f, [&] { done = "nothing"; });
    EXPECT_EQ(done, "nothing");
}
