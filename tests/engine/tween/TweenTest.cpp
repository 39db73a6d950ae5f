#include "engine/tween/Tween.h"
#include "engine/base/Curve.h"
#include "engine/base/Log.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct TweenTest : testing::Test {
    Game game;
    SceneObject& object = SceneObject::Make("thing");
    Transform& place = object.GetTransform();
    std::string diary;
    auto Note(const char* what) {
        return [this, what] { diary += std::string(what) + " "; };
    }
    float X() const { return place.LocalPosition().x; }
    void Run(float seconds) { game.Run(seconds, 0.1f); }
};

TEST_F(TweenTest, MovesAfterItsDelayFromWhereTheTargetStandsThen) {
    Tween tween =
        Tween::LocalX(place, 10, 1).Delay(0.5f).Ease(Ease::Linear).OnStart(Note("start")).OnComplete(Note("complete"));
    Run(0.3f);
    place.SetLocalPosition({20, 3, 0});
    Run(0.7f);
    EXPECT_NEAR(X(), 15, 1e-4f);
    EXPECT_EQ(diary, "start ");
    EXPECT_TRUE(tween.Playing());
    object.SetActive(false); // goes on
    Run(0.5f);
    EXPECT_EQ(X(), 10);
    EXPECT_EQ(place.LocalPosition().y, 3);
    EXPECT_EQ(diary, "start complete ");
    EXPECT_FALSE(tween.Playing());
}

TEST_F(TweenTest, OfNoLengthActsAtTheNextStepAndNotInTheCall) {
    Tween::LocalX(place, 10, 0).OnComplete([this] { Tween::LocalX(place, 20, 0); });
    EXPECT_EQ(X(), 0);
    Run(0.1f);
    EXPECT_EQ(X(), 10);
    Run(0.1f);
    EXPECT_EQ(X(), 20);
}

TEST_F(TweenTest, HasEndedWhenARoutineHasWaitedForItsLength) {
    struct Host : Component {
        int seen = 0;
        void Start() override { StartRoutine(Slide()); }
        Routine Slide() {
            for (int i = 1; i <= 7; ++i) {
                Tween::LocalX(GetTransform(), float(i), 0.35f);
                co_await Seconds(0.35f);
                seen += GetTransform().LocalPosition().x == float(i);
            }
        }
    };
    auto& host = object.Add<Host>();
    game.Run(3);
    EXPECT_EQ(host.seen, 7);
}

TEST_F(TweenTest, FromStandsThereAtOnceAndComesBack) {
    place.SetLocalPosition({5, 0, 0});
    Tween::LocalX(place, 1000, 0.2f).Delay(1).From().OnComplete(Note("complete"));
    EXPECT_EQ(X(), 1000);
    Run(0.9f);
    EXPECT_EQ(X(), 1000);
    Tween::CompleteAll();
    EXPECT_EQ(X(), 5);
    EXPECT_EQ(diary, "complete ");

    // The callback at its start may change where it ends.
    Tween::LocalX(place, -10, 0.2f).From().By().OnStart([this] { place.SetLocalPosition({329, -300, 0}); });
    EXPECT_EQ(X(), -5);
    Run(0.2f);
    EXPECT_EQ(place.LocalPosition(), Vector3(329, -300, 0));
}

TEST_F(TweenTest, TheCurveDecidesWhereItEnds) {
    const Curve there = {{{0, 0, 0, 2}, {1, 0, -2, 0}}};
    Tween::Scale(place, {3, 3, 3}, 1).Ease(there);
    Run(0.5f);
    EXPECT_EQ(place.LocalScale(), Vector3(2, 2, 2));
    Run(0.5f);
    EXPECT_EQ(place.LocalScale(), Vector3(1, 1, 1));
}

TEST_F(TweenTest, EasingsEndExactlyAndPassTheMiddleAsTheyShould) {
    for (auto [ease, quarter, half] : {std::tuple{Ease::Linear, 0.25f, 0.5f},
                                       {Ease::OutQuad, 0.4375f, 0.75f},
                                       {Ease::InOutQuad, 0.125f, 0.5f},
                                       {Ease::InOutExpo, 0.015625f, 0.5f},
                                       {Ease::InBack, -0.06413656f, -0.0876975f},
                                       {Ease::OutBack, 0.8174097f, 1.0876975f}}) {
        place.SetLocalPosition({0, 0, 0});
        Tween::LocalX(place, 1, 1).Ease(ease);
        game.Step(0.25f);
        EXPECT_NEAR(X(), quarter, 1e-5f) << int(ease);
        game.Step(0.25f);
        EXPECT_NEAR(X(), half, 1e-5f) << int(ease);
        game.Step(0.5f);
        EXPECT_EQ(X(), 1) << int(ease);
    }
}

TEST_F(TweenTest, GoesRoundAndBackAndForth) {
    struct Case {
        int times;
        bool back;
        std::vector<float> seen; // every half second
    };
    for (auto& [times, back, seen] : std::vector<Case>{{2, false, {5, 0, 5, 10, 10}},
                                                       {2, true, {5, 10, 5, 0, 0}},
                                                       {3, true, {5, 10, 5, 0, 5, 10, 10}},
                                                       {Tween::Endless, true, {5, 10, 5, 0, 5, 10, 5}}}) {
        place.SetLocalPosition({0, 0, 0});
        Tween tween = Tween::LocalX(place, 10, 1).Ease(Ease::Linear);
        tween = back ? tween.BackAndForth(times) : tween.Loop(times);
        for (float x : seen) {
            game.Step(0.5f);
            EXPECT_NEAR(X(), x, 1e-4f) << times << back;
        }
        Tween::CompleteAll();
        EXPECT_EQ(tween.Playing(), times == Tween::Endless);
        tween.Kill();
    }
}

TEST_F(TweenTest, CompleteAllRunsCompletionsInsideAndLeavesWhatTheyStart) {
    Tween::LocalX(place, 1, 5).OnComplete([this] {
        diary += "first ";
        Tween::LocalY(place, 7, 1).OnComplete(Note("later"));
    });
    Tween::Count(object, 0, 2'000'000'001, 5, [this](int n) { diary += std::to_string(n) + " "; });
    Tween::CompleteAll();
    EXPECT_EQ(diary, "first 2000000001 ");
    EXPECT_EQ(place.LocalPosition().y, 0);
    Run(1);
    EXPECT_EQ(diary, "first 2000000001 later ");
}

TEST_F(TweenTest, CompletingItselfFromItsOwnStepCompletesOnce) {
    Tween::LocalX(place, 1, 5).OnStep([] { Tween::CompleteAll(); }).OnComplete(Note("complete"));
    Run(0.2f);
    EXPECT_EQ(X(), 1);
    EXPECT_EQ(diary, "complete ");
}

TEST_F(TweenTest, IsStoppedAndAskedForByItsTarget) {
    auto& other = SceneObject::Make("other");
    auto& sprite = object.Add<SpriteRenderer>();
    Tween::LocalX(place, 1, 1).OnComplete(Note("moved"));
    Tween::Alpha(sprite, 0, 1).OnComplete(Note("faded"));
    Tween::LocalX(other, 1, 1).OnComplete(Note("other"));
    Tween::Kill(sprite);
    EXPECT_FALSE(Tween::Playing(sprite));
    EXPECT_TRUE(Tween::Playing(place));
    EXPECT_TRUE(Tween::Playing(object)); // those of its components too
    Tween::Complete(object);
    EXPECT_EQ(diary, "moved ");
    EXPECT_FALSE(Tween::Playing(object));
    Run(1);
    EXPECT_EQ(diary, "moved other ");
}

TEST_F(TweenTest, PausesAndBeginsAgain) {
    Tween tween = Tween::LocalX(place, 10, 1).Ease(Ease::Linear).BackAndForth();
    Run(0.3f);
    tween.Pause();
    Run(0.3f);
    EXPECT_NEAR(X(), 3, 1e-4f);
    EXPECT_FALSE(tween.Playing());
    tween.Restart();
    Run(0.1f);
    EXPECT_NEAR(X(), 1, 1e-4f);
}

TEST_F(TweenTest, EndsWithItsTargetAndContainsErrors) {
    LogCapture log;
    auto& gone = SceneObject::Make("gone");
    Tween tween = Tween::Position(gone, {1, 0, 0}, 0.2f).OnStep([&] { DestroyNow(&gone); }).OnComplete(Note("moved"));
    Tween::LocalX(place, 1, 0.2f).OnStep([] { throw std::runtime_error("broken step"); }).OnComplete(Note("complete"));
    Tween::LocalY(place, 1, 0.1f).OnComplete([&] { tween.Complete(); });
    Run(0.5f);
    EXPECT_EQ(diary, "complete ");
    EXPECT_FALSE(tween.Playing());
    EXPECT_TRUE(log.Contains("broken step"));
}

TEST_F(TweenTest, HalfTurnsInARowGoOnTurning) {
    std::vector<float> angles;
    for (float degrees : {180, 360, 180, 360}) {
        Tween::LocalRotation(place, {0, 0, degrees}, 0.2f).Ease(Ease::Linear);
        for (int i = 0; i < 2; ++i) game.Step(0.1f), angles.push_back(std::round(place.LocalEuler().z));
    }
    EXPECT_EQ(angles, std::vector<float>({90, 180, 270, 0, 90, 180, 270, 0}));
}

TEST_F(TweenTest, ShakesAndComesBackToItsPlace) {
    place.SetLocalPosition({1, 2, -20});
    Tween::Shake(place, {0.2f, 0.2f}, 0.3f, 30, 40);
    float most = 0;
    for (int i = 0; i < 17; ++i) {
        game.Step(1 / 60.0f);
        const float away = (place.LocalPosition() - Vector3(1, 2, -20)).Length();
        EXPECT_LE(away, 0.2001f);
        most = std::max(most, away);
    }
    EXPECT_GT(most, 0.05f);
    game.Step(1 / 60.0f);
    EXPECT_TRUE(place.LocalPosition().SameKey({1, 2, -20}));
}

TEST_F(TweenTest, WritesATextWithoutItsTags) {
    auto& text = SceneObject::MakeUI("text").Add<TextMesh>();
    Tween typing = Tween::Typewriter(text, "<color=red>ab</color>cd", 0.4f).OnComplete(Note("written"));
    EXPECT_EQ(text.visible, 0);
    Run(0.3f);
    EXPECT_EQ(text.visible, 3);
    Run(0.1f);
    EXPECT_EQ(text.visible, -1); // a text that is set now is shown in full
    EXPECT_EQ(diary, "written ");
    typing = Tween::Typewriter(text, "again", 0.4f);
    Run(0.1f);
    typing.Kill();
    EXPECT_EQ(text.visible, -1);
}

TEST_F(TweenTest, FindsWhatItMovesOnTheTarget) {
    auto& widget = SceneObject::MakeUI("widget");
    auto& image = widget.Add<Image>();
    auto& group = SceneObject::MakeUI("group").Add<Group>();
    auto& camera = object.Add<Camera>();
    Tween::Fill(widget, 0.25f, 0.1f);
    Tween::Color(widget, {1, 0, 0, 0.5f}, 0.1f);
    Tween::Size(image, {180, 44}, 0.1f);
    Tween::AnchoredX(image, 7, 0.1f);
    Tween::Alpha(group, 0, 0.1f);
    Tween::CameraSize(object, 3, 0.1f);
    Tween::Height(object, 5, 0.1f);
    LogCapture log;
    Tween::Fill(object, 1, 0.1f).OnComplete(Note("nothing to fill"));
    auto material = MakeAsset<Material>("plain", "UI/Text");
    Tween::Shake(*material, {1, 1}, 0.1f, 30, 40).OnComplete(Note("nor to shake"));
    EXPECT_EQ(log.Count(LogLevel::Error), 2);
    Run(0.1f);
    EXPECT_EQ(image.fill, 0.25f);
    EXPECT_EQ(image.color, Color(1, 0, 0, 0.5f));
    EXPECT_EQ(widget.Rect()->Size(), Vector2(180, 44));
    EXPECT_EQ(widget.Rect()->AnchoredPosition(), Vector2(7, 0));
    EXPECT_EQ(group.alpha, 0);
    EXPECT_EQ(camera.size, 3);
    EXPECT_EQ(place.Position().y, 5);
    EXPECT_EQ(diary, "nothing to fill nor to shake ");
}

TEST_F(TweenTest, KeepsTheGameFromLeapingUnlessNobodyWaitsForIt) {
    Tween tween = Tween::LocalX(place, 10, 1);
    EXPECT_LT(game.Leap(5), 0.1f);
    tween.Kill();
    Tween::LocalX(place, 10, 1).BackAndForth();
    EXPECT_EQ(game.Leap(5), 5);
}

} // namespace
