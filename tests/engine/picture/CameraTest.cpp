// Everything here runs without a picture.
#include "engine/picture/Camera.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/object/Transform.h"
#include "engine/picture/Display.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/SpriteRenderer.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct WithoutPicture : testing::Test {
    Game game;
    Camera& camera = SceneObject::Make("camera").Add<Camera>();
    WithoutPicture() { Display::Open(Display::Mode::None, 1000, 500); }
    ~WithoutPicture() override { Display::Open(Display::Mode::None); }
};

void ExpectNear(Vector3 a, Vector3 b) { EXPECT_LT((a - b).Length(), 0.01f) << ToText(a) << " " << ToText(b); }

TEST_F(WithoutPicture, ScreenPointsAreThePixelsOfWorldPoints) {
    camera.GetTransform().SetPosition({1, 2, -10});
    ExpectNear(camera.WorldToScreen({1, 2, 0}), {500, 250, 10});
    ExpectNear(camera.WorldToScreen({11, 7, 5}), {1000, 500, 15}); // 5 units are half the height
    camera.viewport = {0.5f, 0, 0.5f, 0.5f};
    EXPECT_FLOAT_EQ(camera.Aspect(), 2);
    ExpectNear(camera.WorldToScreen({-9, -3, 0}), {500, 0, 10});

    camera.viewport = {0, 0, 1, 1};
    camera.orthographic = false;
    camera.fieldOfView = 90;
    ExpectNear(camera.WorldToScreen({1, 12, 0}), {500, 500, 10});
    ExpectNear(camera.WorldToScreen({1, 12, 10}), {500, 375, 20});
}

TEST_F(WithoutPicture, PointsAndRaysLeadBackFromTheScreen) {
    camera.GetTransform().SetPosition({3, -2, 4});
    camera.GetTransform().SetLocalEuler({20, 130, 10});
    camera.viewport = {0.1f, 0.2f, 0.5f, 0.7f};
    for (bool flat : {true, false}) {
        camera.orthographic = flat;
        for (Vector3 point : {Vector3(120, 130, 0.5f), Vector3(400, 300, 7), Vector3(599, 101, 90)}) {
            Vector3 world = camera.ScreenToWorld(point);
            ExpectNear(camera.WorldToScreen(world), point);
            Ray ray = camera.ScreenRay(point.XY());
            ExpectNear(ray.At(Dot(world - ray.origin, ray.direction)), world);
        }
    }
}

TEST_F(WithoutPicture, TheMainCameraIsTheMarkedOneOrTheFirst) {
    auto& second = SceneObject::Make("second").Add<Camera>();
    second.depth = -1;
    EXPECT_EQ(Camera::Main(), &second);
    EXPECT_EQ(Camera::All().front(), &second);
    camera.main = true;
    EXPECT_EQ(Camera::Main(), &camera);
    camera.Owner().SetActive(false);
    EXPECT_EQ(Camera::Main(), &second);
}

TEST_F(WithoutPicture, ParticlesComeAndGoOnGameTime) {
    auto& object = SceneObject::Make("box");
    auto& sparks = SceneObject::Make("sparks", &object).Add<ParticleSystem>();
    sparks.rate = 20, sparks.life = 0.5f;
    game.Run(2, 0.02f);
    EXPECT_NEAR(sparks.Count(), 10, 1);
    game.Step(100); // after one long step there are as many sparks as after short ones
    EXPECT_NEAR(sparks.Count(), 10, 1);
    sparks.emitting = false;
    game.Run(0.25f, 0.01f);
    EXPECT_NEAR(sparks.Count(), 5, 1);
    game.Run(0.5f);
    EXPECT_TRUE(sparks.Count() == 0 && sparks.Playing());
    sparks.emitting = true;
    ParticleSystem::StopBelow(object);
    game.Run(1);
    EXPECT_FALSE(sparks.Playing());

    sparks.burst = 7, sparks.rate = 0, sparks.duration = 0.1f;
    ParticleSystem::PlayBelow(object);
    EXPECT_EQ(sparks.Count(), 7);
    Time::SetScale(0);
    game.Run(1);
    EXPECT_EQ(sparks.Count(), 7);
    sparks.Restart();
    EXPECT_EQ(sparks.Count(), 7);
    Time::SetScale(2);
    game.Run(0.3f);
    EXPECT_FALSE(sparks.Playing());
}

TEST_F(WithoutPicture, APlaceThatIsNoNumberSpoilsNoOthers) {
    auto picture = Sprite::Packed(MakeAsset<Texture>("", 4, 4, std::vector<Color32>(16)), "dot");
    for (int i = 0; i < 300; ++i) {
        auto& object = SceneObject::Make("sprite");
        object.GetTransform().SetPosition({0, 0, i % 3 ? float(i * 7 % 997) : NAN});
        object.Add<SpriteRenderer>().sprite = picture;
    }
    Drawing drawing(&camera);
    drawing.Collect();
    float last = INFINITY;
    for (auto& piece : drawing.pieces) {
        EXPECT_LE(piece.distance, last);
        last = piece.distance;
    }
}

} // namespace
