#include "engine/input/BoxCollider2D.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct Cast : testing::Test {
    Game game;

    BoxCollider2D& Box(const char* name, Vector3 place, Vector2 size = {1, 1}) {
        auto& object = SceneObject::Make(name);
        object.GetTransform().SetPosition(place);
        auto& box = object.Add<BoxCollider2D>();
        box.size = size;
        return box;
    }
    static std::string Names(const std::vector<Hit2D>& hits) {
        std::string names;
        for (auto& hit : hits) names += hit.collider->Name() + " ";
        return names;
    }
};

TEST_F(Cast, ARayMeetsAllCollidersInItsWayNearestFirst) {
    Box("far", {5, 0, 0});
    Box("near", {2, 0, 7}); // its depth doesn't matter
    Box("beside", {3, 2, 0});
    Box("behind", {-3, 0, 0});
    Box("turned", {8, 0.6f, 0}).GetTransform().SetLocalEuler({0, 0, 45}); // only its corner reaches down to the ray
    Box("mirrored", {10, 0, 0}).GetTransform().SetLocalScale({-1, 1, 1});
    Box("moved", {12, 9, 0}).offset = {0, -9};
    Box("off", {3, 0, 0}).SetEnabled(false);
    auto hits = CastRay2D(Vector2(0, 0), Vector2(3, 0));
    EXPECT_EQ(Names(hits), "near far turned mirrored moved ");
    EXPECT_NEAR(hits[0].distance, 1.5f, 1e-5f);
    EXPECT_EQ(Names(CastRay2D({2, 0}, {1, 0})).substr(0, 5), "near "); // it begins inside
}

TEST_F(Cast, ACameraLookingStraightAtTheBoardFindsWhatLiesUnderTheFinger) {
    Box("board", {0, 0, 0}, {8, 4});
    Box("cell", {1.5f, 0.5f, -1});
    auto& camera = SceneObject::Make("camera").Add<Camera>();
    camera.GetTransform().SetPosition({0, 0, -10});
    Vector2 finger = camera.WorldToScreen({1.6f, 0.4f, 0}).XY();
    EXPECT_EQ(Names(CastRay2D(camera.ScreenRay(finger))), "cell board ");
    finger = camera.WorldToScreen({-1.6f, 0.4f, 0}).XY();
    EXPECT_EQ(Names(CastRay2D(camera.ScreenRay(finger))), "board ");
}

TEST_F(Cast, APointerSeesCollidersThroughCamerasThatTestThem) {
    Box("board", {0, 0, 0}, {2, 2});
    Box("front", {0, 0, -1});
    Box("hidden", {0, 0, -2}).Owner().SetLayer(14);
    auto& camera = SceneObject::Make("camera").Add<Camera>();
    camera.mask = ~(1 << 14);
    const Vector2 middle(667, 375);
    auto names = [](Vector2 point) {
        std::string names;
        for (auto& seen : CollidersAt(point)) names += seen.collider->Name() + " ";
        return names;
    };
    EXPECT_EQ(names(middle), "");
    camera.Owner().Add<ColliderTester>();
    for (float z : {-10.0f, 0.0f}) { // at 0 the board is nearer than the near plane, and `front` behind the camera
        camera.GetTransform().SetPosition({0, 0, z});
        EXPECT_EQ(names(middle), "front board ") << z;
    }
    // In perspective the same pixel hits a deeper board farther out.
    camera.orthographic = false;
    camera.GetTransform().SetPosition({0, 0, -10});
    EXPECT_EQ(names(camera.WorldToScreen({0.9f, 0, 0}).XY()), "board ");
    EXPECT_EQ(names(camera.WorldToScreen({1.05f, 0, 0}).XY()), "");
    camera.viewport = {0.6f, 0, 0.4f, 1};
    EXPECT_EQ(names(middle), "");
}

} // namespace
