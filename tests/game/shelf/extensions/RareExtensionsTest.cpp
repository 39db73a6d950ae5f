// Tags, layers that ignore each other, stereo cameras, capitals of any script and the attributes of methods.
#include "engine/input/BoxCollider.h"
#include "engine/object/Game.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/picture/Light.h"
#include "engine/picture/StereoRig.h"
#include "game/shelf/extensions/CameraExtensions.h"
#include "game/shelf/extensions/MediaExtensions.h"
#include "game/shelf/extensions/StringExtensions.h"
#include "game/shelf/extensions/TypeExtensions.h"

using namespace TolvanEngine::Extensions;

namespace {

struct RareExtensions : testing::Test {
    engine::Game game;
    SceneObject& top = SceneObject::Make("top");
};

TEST_F(RareExtensions, ATaggedObjectAnswersForAllBelowIt) {
    SceneObject &bare = SceneObject::Make("bare", &top), &lit = SceneObject::Make("lit", &bare);
    for (SceneObject* one : {&bare, &lit}) one->Add<engine::ObjectFlags>().tag = "lamp";
    const Ref<engine::Light> light = &lit.Add<engine::Light>();
    EXPECT_FALSE(GetComponentInChildrenWithTag<engine::Light>(top, "lamp"));
    EXPECT_EQ(GetComponentsInParentsWithTag<engine::Light>(top, "lamp"),
              (std::vector<Ref<engine::Light>>{nullptr, light}));
}

TEST_F(RareExtensions, LayersThatIgnoreEachOtherLeaveEachOthersMask) {
    EXPECT_EQ(GetCollisionMask(top), -1);
    engine::SetLayersCollide(0, 4, false);
    EXPECT_EQ(GetCollisionMask(top), ~(1 << 4));
    EXPECT_EQ(GetCollisionMask(top, 4), ~1);
}

TEST_F(RareExtensions, WhatACameraSees) {
    engine::Display::SetSize(200, 100);
    auto& camera = top.Add<engine::Camera>();
    camera.orthographic = false;
    camera.fieldOfView = 90;
    EXPECT_EQ(GetProjectionExtents(&camera), Vector4(2, 1, 0, 0));
    EXPECT_EQ(GetProjectionExtents(&camera, 1, 1), Vector4(2, 1, 0.02f, 0.02f));
    EXPECT_EQ(GetProjectionExtents(nullptr), Vector4());
    for (int i = 0; i < 16; ++i)
        EXPECT_NEAR(GetProjectionMatrix(&camera).values[i], camera.Projection().values[i], 1e-4f);
    engine::Display::SetSize(1334, 750);
}

TEST_F(RareExtensions, EachEyeLooksALittleTowardsTheOther) {
    auto& camera = top.Add<engine::Camera>();
    camera.orthographic = false, camera.fieldOfView = 90;
    const Vector4 one = GetProjectionExtents(&camera, 3, 2);
    EXPECT_NEAR((GetProjectionExtents(camera, engine::Eye::Left, 3, 2) - one).Length(), 0, 1e-4f);

    auto& rig = top.Add<engine::StereoRig>();
    rig.separation = 2, rig.convergence = 10;
    EXPECT_NEAR(GetProjectionExtents(camera, engine::Eye::Left).z, 0.1f, 1e-4f);
    EXPECT_NEAR(GetProjectionExtents(camera, engine::Eye::Right).z, -0.1f, 1e-4f);
    EXPECT_NEAR(GetProjectionExtents(camera, engine::Eye::Right).x, one.x, 1e-4f);
}

TEST_F(RareExtensions, CapitalsAreThoseOfAnyScript) {
    EXPECT_EQ(UppercaseFirst("élan"), "Élan");
    EXPECT_EQ(LowercaseFirst("Ärger"), "ärger");
    EXPECT_EQ(ToSpacedCamelCase("überÄpfel B"), "Über Äpfel B");
}

struct Cheat {
    int level;
};
struct Console : Component {
    void Win() {}
    void Lose() {}
};
CLASS(Console, Base<Component>, engine::MarkedCall<&Console::Win, [] { return Cheat{2}; }>, Call<&Console::Lose>);

TEST_F(RareExtensions, AMethodCarriesItsOwnMarks) {
    EXPECT_EQ(GetAttribute<Cheat>(engine::ClassOf<Console>(), "Win")->level, 2);
    EXPECT_FALSE(GetAttribute<Cheat>(engine::ClassOf<Console>(), "Lose"));
    EXPECT_FALSE(GetAttribute<Cheat>(engine::ClassOf<Console>()));
}

} // namespace
