#include "engine/base/Log.h"
#include "engine/io/MainQueue.h"
#include "engine/object/ClassInfo.h"
#include "engine/object/Game.h"
#include "engine/object/Scene.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scheduler.h"
#include "engine/object/Time.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct Guard {
    std::string* diary;
    ~Guard() { *diary += "released "; }
};

struct Host : Component {
    std::string diary;
    RoutineHandle own;
    void Note(const std::string& what) { diary += what + " "; }
    std::string Read() { return std::exchange(diary, ""); }

    Routine AtOnce() {
        Note("ran");
        co_return;
    }
    Routine Steps() {
        for (int i = 0; i < 3; ++i) {
            Note(Format("{0:0.0}", Time::Now()));
            co_await Seconds(0.5f);
        }
    }
    Routine Zero() {
        co_await Seconds(0);
        Note("after");
    }
    Routine Guarded() {
        Guard guard{&diary};
        co_await Seconds(100);
    }
    Routine Waits(RoutineHandle other) {
        co_await other;
        Note("joined");
    }
    Routine Catches(RoutineHandle other) {
        try {
            co_await other;
        } catch (const BrokenOff&) { Note("told"); }
        co_await NextFrame();
        Note("on");
    }
    Routine Fails() {
        co_await NextFrame();
        throw std::runtime_error("failed step");
    }
    Routine Nested() {
        co_await Zero();
        co_await Zero();
        try {
            co_await Fails();
        } catch (const std::runtime_error& e) { Note(e.what()); }
    }
    Routine StopsItself() {
        co_await NextFrame();
        own.Stop();
        Note("still");
        co_await NextFrame();
        Note("never");
    }
    Routine Ends() {
        Note("now");
        co_await EndOfFrame();
        Note("end1");
        co_await EndOfFrame();
        Note("end2");
    }
};

struct Routines : testing::Test {
    Game game;
    SceneObject& object = SceneObject::Make("host");
    Host& host = object.Add<Host>();
    void Frames(int n) {
        for (int i = 0; i < n; ++i) game.Step(0.1f);
    }
};

TEST_F(Routines, WithoutWaitsItIsFinishedWhenStartReturns) {
    auto handle = host.StartRoutine(host.AtOnce());
    EXPECT_EQ(host.Read(), "ran ");
    EXPECT_TRUE(handle.Done() && handle.Completed());
}

TEST_F(Routines, TimedWaits) {
    host.StartRoutine(host.Steps());
    host.StartRoutine(host.Zero());
    EXPECT_EQ(host.Read(), "0.0 ");
    Frames(1);
    EXPECT_EQ(host.Read(), "after ");
    Frames(10);
    EXPECT_EQ(host.Read(), "0.5 1.0 ");
}

TEST_F(Routines, GameTimeObeysTheScaleAndRealTimeDoesNot) {
    struct Both : Host {
        Routine Game() { co_await Seconds(1), Note("game"); }
        Routine Real() { co_await RealSeconds(1), Note("real"); }
    };
    auto& both = object.Add<Both>();
    Time::SetScale(0.5f);
    both.StartRoutine(both.Game());
    both.StartRoutine(both.Real());
    Frames(10);
    EXPECT_EQ(both.Read(), "real ");
    Frames(10);
    EXPECT_EQ(both.Read(), "game ");
}

TEST_F(Routines, DeactivationEndsThemForGoodButNotTheTimers) {
    auto& child = SceneObject::Make("child", &object);
    auto& own = child.Add<Host>();
    auto handle = own.StartRoutine(own.Guarded());
    own.CallAfter(0.5f, [&own] { own.Note("timer"); }, "t");
    object.SetActive(false);
    EXPECT_EQ(own.Read(), "released ");
    EXPECT_TRUE(handle.Done() && !handle.Completed());
    LogCapture log;
    EXPECT_FALSE(own.StartRoutine(own.AtOnce()));
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
    EXPECT_TRUE(own.HasTimer("t"));
    Frames(6);
    EXPECT_EQ(own.Read(), "timer ");
    EXPECT_FALSE(own.HasTimer("t"));
}

TEST_F(Routines, AWaitingParentGoesOnInTheSamePass) {
    auto child = host.StartRoutine(host.Zero());
    host.StartRoutine(host.Waits(child));
    Frames(1);
    EXPECT_EQ(host.Read(), "after joined ");
    host.StartRoutine(host.Waits(child)); // already finished: costs nothing
    EXPECT_EQ(host.Read(), "joined ");
}

TEST_F(Routines, WhoeverWaitsForABrokenOffRoutineIsTold) {
    auto child = host.StartRoutine(host.Guarded());
    auto parent = host.StartRoutine(host.Waits(child));
    host.StartRoutine(host.Catches(child));
    child.Stop();
    LogCapture log;
    Frames(2);
    EXPECT_EQ(host.Read(), "released told on ");
    EXPECT_TRUE(parent.Done() && !parent.Completed());
    EXPECT_EQ(log.Count(LogLevel::Exception), 1);
}

TEST_F(Routines, AnInnerRoutineIsPartOfItsParent) {
    host.StartRoutine(host.Nested());
    Frames(3);
    EXPECT_EQ(host.Read(), "after after failed step ");
}

TEST_F(Routines, StoppedFromInsideItRunsOnToItsNextWait) {
    host.own = host.StartRoutine(host.StopsItself());
    Frames(3);
    EXPECT_EQ(host.Read(), "still ");
    EXPECT_TRUE(host.own.Done());
}

TEST_F(Routines, TheEndOfTheFrameComesOnceAFrame) {
    host.StartRoutine(host.Ends());
    Frames(1);
    EXPECT_EQ(host.Read(), "now end1 ");
    Frames(1);
    EXPECT_EQ(host.Read(), "end2 ");
}

// A handler removes a component and starts a routine that gets or adds one at the end of the frame: it must be new.
TEST_F(Routines, DestroyedThingsAreGoneBeforeTheEndOfTheFrame) {
    struct Marker : Component {};
    struct Other : Host {
        Routine Renew() {
            co_await EndOfFrame();
            Note(std::to_string(Owner().GetOrAdd<Marker>().InstanceId()));
        }
    };
    auto& other = object.Add<Other>();
    auto& marker = object.Add<Marker>();
    int id = marker.InstanceId();
    Destroy(&marker);
    other.StartRoutine(other.Renew());
    Frames(1);
    EXPECT_NE(other.Read(), std::to_string(id) + " ");
}

TEST_F(Routines, AHostDestroyedMidwayReleasesItsGuards) {
    std::string diary;
    struct Far : Component {
        Routine Hold(std::string* diary) {
            Guard guard{diary};
            Destroy(&Owner());
            co_await NextFrame();
            co_await NextFrame();
            *diary += "never ";
        }
    };
    auto& far = SceneObject::Make("far").Add<Far>();
    far.StartRoutine(far.Hold(&diary));
    Frames(3);
    EXPECT_EQ(diary, "released ");
    EXPECT_TRUE(Scheduler::Inst().Waiting().empty());
}

TEST_F(Routines, ATestThatEndsTheHostEndsTheRoutine) {
    struct Tester : Component {
        std::string* diary;
        Routine Wait() {
            Guard guard{diary};
            co_await While([this, kept = std::string(100, 'x')] {
                if (Time::Frame() == 2) DestroyNow(&Owner());
                return kept.size() == 100;
            });
            *diary += "on ";
        }
    };
    auto& tester = SceneObject::Make("tester").Add<Tester>();
    tester.diary = &host.diary;
    host.StartRoutine(host.Catches(tester.StartRoutine(tester.Wait())));
    Frames(2);
    EXPECT_EQ(host.Read(), "released told ");
}

// Parents end before their children, which can still reach them in their own `OnDestroy`.
TEST_F(Routines, NothingStartsOnAHostThatHasEnded) {
    struct Child : Component {
        void OnDestroy() override {
            auto& host = *Owner().Parent()->Get<Host>();
            EXPECT_FALSE(host.StartRoutine(host.Guarded()));
        }
    };
    SceneObject::Make("child", &object).Add<Child>();
    LogCapture log;
    Destroy(&object);
    Frames(2);
    EXPECT_TRUE(Scheduler::Inst().Waiting().empty());
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

struct Walker : Component {
    Routine Walk(std::string* diary) {
        Guard guard{diary};
        co_await Seconds(100);
        *diary += "walked ";
    }
    Routine Watch(std::string* diary) {
        co_await While([this] { return Enabled(); });
        *diary += "watched ";
    }
    Routine Vanish() {
        co_await NextFrame();
        DestroyNow(&Owner());
    }
    Routine Leave(std::string* diary) {
        co_await Vanish();
        *diary += "left ";
    }
};
Routine Hits(Walker& target, std::string* diary) {
    co_await NextFrame();
    *diary += "hit " + target.Name();
}
Routine Awaits(Routine part, std::string* diary) {
    try {
        co_await std::move(part);
    } catch (const BrokenOff&) { *diary += "told "; }
    co_await NextFrame();
    *diary += "on ";
}

TEST_F(Routines, ItBreaksOffWithItsObjectsAndWhoeverWaitsIsTold) {
    auto make = []() -> Walker& { return SceneObject::Make("walker").Add<Walker>(); };
    std::string* diary = &host.diary;

    Walker* walker = &make();
    host.StartRoutine(Awaits(walker->Walk(diary), diary));
    Destroy(&walker->Owner());
    Frames(3);
    EXPECT_EQ(host.Read(), "released told on ");

    walker = &make(); // in the very frame in which they would go on
    host.StartRoutine(host.Catches(host.StartRoutine(Hits(*walker, diary))));
    host.StartRoutine(walker->Watch(diary));
    Routine late = walker->Walk(diary);
    DestroyNow(&walker->Owner());
    Frames(3);
    EXPECT_EQ(host.Read(), "told on ");
    host.StartRoutine(Awaits(std::move(late), diary));
    Frames(1);
    EXPECT_EQ(host.Read(), "told on ");

    host.StartRoutine(Awaits(make().Leave(diary), diary)); // destroyed by a part of its own
    Frames(4);
    EXPECT_EQ(host.Read(), "told on ");

    object.KeepOverScenes();
    const RoutineHandle walking = host.StartRoutine(make().Walk(diary));
    Scene::Define("next", [] {});
    Scene::Load("next");
    Frames(2);
    EXPECT_EQ(host.Read(), "released ");
    EXPECT_TRUE(walking.Done() && !walking.Completed());
}

TEST_F(Routines, ALeapWaitsForNothingThatTheNextFrameBrings) {
    bool ran = false;
    RunOnMain([&] { ran = true; });
    EXPECT_LT(game.Leap(10, 0.01f), 0.1f);
    EXPECT_TRUE(ran);
    Scene::Define("next", [] {});
    Scene::Load("next");
    EXPECT_LT(game.Leap(10, 0.01f), 0.1f);
    EXPECT_EQ(game.Leap(10, 0.01f), 10);
}

TEST_F(Routines, ALeapSkipsFramesInWhichNothingIsDue) {
    host.StartRoutine(host.Steps());
    float far = 0;
    int frames = 0;
    while (far < 1) far += game.Leap(10, 0.01f), ++frames;
    EXPECT_EQ(host.Read(), "0.0 0.5 1.0 ");
    EXPECT_LE(frames, 3);
}

} // namespace
