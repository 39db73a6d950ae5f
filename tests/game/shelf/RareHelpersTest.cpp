// Lights, meshes, solid ground and the statistics of pings.
#include "engine/input/BoxCollider.h"
#include "engine/object/Game.h"
#include "engine/picture/MeshRenderer.h"
#include "game/framework/extensions/ScreenExtensions.h"
#include "game/framework/utils/Utils.h"
#include "game/shelf/CombineMeshAndMaterials.h"
#include "game/shelf/FrameSynchr.h"
#include "game/shelf/LightExtensions.h"
#include "game/shelf/SequenceExtensions.h"
#include "game/shelf/Utility.h"
#include "game/shelf/extensions/MediaExtensions.h"

using namespace TolvanEngine::Extensions;
using TolvanEngine::Utils::Utility;

namespace {

struct RareHelpers : testing::Test {
    engine::Game game;
    SceneObject& top = SceneObject::Make("top");

    engine::BoxCollider& Solid(Vector3 at, Vector3 scale, int layer = 0) {
        SceneObject& object = SceneObject::Make("solid", &top);
        object.GetTransform().SetPosition(at);
        object.GetTransform().SetLocalScale(scale);
        object.SetLayer(layer);
        return object.Add<engine::BoxCollider>();
    }
};

TEST_F(RareHelpers, LightsShineOnTheirLayerInTheirDirection) {
    const auto lights = CreateThreePointLights("UI");
    EXPECT_EQ(lights[1]->kind, engine::LightKind::Point);
    EXPECT_EQ(lights[0]->mask, 1 << lights[0]->Owner().Layer());
    EXPECT_NEAR((lights[2]->GetTransform().Rotation() * Vector3(0, 0, 1)).y, -0.7071f, 1e-3f);
}

TEST_F(RareHelpers, AMeshIsLitOnTheSideThatFacesALightOfItsLayer) {
    auto& wall = top.Add<engine::MeshRenderer>();
    wall.mesh = engine::MakeAsset<engine::MeshAsset>("wall");
    wall.mesh->AddQuad({0, 0, 2, 1}, {0, 0, 1, 1}, {255, 255, 255, 255});
    wall.mesh->normals.assign(4, {0, 0, -1});
    auto corner = [&](size_t i) { return wall.Lit().vertices[i].color; };
    EXPECT_EQ(CalcBounds(top, false)->size, Vector3(2, 1, 0));

    CreateDirectionalLight({0, 0, 1}, {0, 1, 0, 1}, "UI");
    EXPECT_EQ(corner(0), engine::Color32(255, 255, 255, 255));
    Light& sun = CreateDirectionalLight({0, 0, 1}, {1, 0, 0, 1}, "Default");
    EXPECT_EQ(corner(0), engine::Color32(255, 51, 51, 255));
    FlipNormals(*wall.mesh);
    EXPECT_EQ(corner(0), engine::Color32(51, 51, 51, 255));

    sun.SetEnabled(false);
    CreateSpotLight({0, 0, 2}, {0, 0, 0}, 10, 30, Color::White, "Default");
    EXPECT_EQ(corner(0).g, 255);
    EXPECT_EQ(corner(3).g, 51); // outside its cone
}

TEST_F(RareHelpers, TheGroundIsTheHighestSolidOfTheMask) {
    auto& floor = Solid({0, 0, 0}, {10, 2, 10});
    Solid({0, 5, 0}, {1, 1, 1}, 4);
    EXPECT_FLOAT_EQ(Utility::GetHeight({0, 0, 0}, -1), 5.5f);
    EXPECT_NEAR(Utility::ProjectGround({0, 9, 0}, 1).y, 1, 1e-3f);
    EXPECT_EQ(Utility::GetHeight({6, 7, 0}, -1), 7);
    EXPECT_EQ(Utility::ProjectCollision({-9, 0, 0}, {9, 0, 0}, -1), Vector3(-5, 0, 0));
    EXPECT_EQ(Utility::ProjectCollision({-9, 0, 0}, {-6, 0, 0}, -1), Vector3(-6, 0, 0));
    EXPECT_EQ(CalcBounds(top, true)->size, Vector3(10, 6.5f, 10));

    floor.GetTransform().SetRotation(Quaternion::Euler(0, 0, 30));
    EXPECT_NEAR(Utility::GetSlope({0, 1.2f, 0}, 1), 1 / 3.0f, 1e-4f);
    const Vector3 up = floor.GetTransform().Rotation() * Vector3::Up;
    EXPECT_EQ(Utility::GetNormal(up, up, floor, 0.5f, 1), up);
    EXPECT_EQ(Utility::GetNormal({0, 2, 0}, {0, 1, 0}, floor, 1, 1), up);
    floor.isTrigger = true;
    EXPECT_EQ(Utility::GetNormal({0, 1.2f, 0}, 1), Vector3::Up);

    SetCollisionRecursively(top, false);
    engine::LogCapture log;
    EXPECT_EQ(Utility::GetNormal(up, up, floor, 0.5f, 1), Vector3());
    EXPECT_TRUE(log.Contains("Could not compute normal for collider solid."));
}

TEST_F(RareHelpers, ASecondWalkGoesOnWhereTheFirstHasStopped) {
    const std::vector numbers{1, 2, 3};
    auto at = numbers.begin();
    for (const int number : AsEnumerable<int>(at, numbers.end()))
        if (number == 2) break;
    const auto twin = Clone(at);
    std::vector<float> rest;
    for (const float number : AsEnumerable<float>(at, numbers.end())) rest.push_back(number);
    EXPECT_EQ(rest, (std::vector<float>{2, 3}));
    EXPECT_EQ(*twin, 2);
}

TEST_F(RareHelpers, CombinedMeshesKeepTheirPlacesAndTheirColours) {
    const engine::Color32 colors[] = {{255, 0, 0, 255}, {0, 0, 255, 255}};
    for (const int i : {0, 1}) {
        auto& part = SceneObject::Make("part", &top).Add<engine::MeshRenderer>();
        part.GetTransform().SetPosition({5 * float(i), 0, 0});
        part.mesh = engine::MakeAsset<engine::MeshAsset>("quad");
        part.mesh->AddQuad({0, 0, 1, 1}, {0.25f, 0.25f, 0.5f, 0.5f}, colors[0]);
        part.OwnMaterial()->SetTexture("_MainTex",
                                       engine::MakeAsset<engine::Texture>("plain", 8, 8, std::vector(64, colors[i])));
    }
    top.Add<CombineMeshAndMaterials>().CombineMesh();
    const auto& whole = *top.Get<engine::MeshRenderer>();
    const auto atlas = whole.materials[0]->GetTexture();
    ASSERT_EQ(whole.mesh->indices.size(), 12u);
    for (const size_t i : {0u, 1u}) {
        const engine::Vertex& corner = whole.mesh->vertices[whole.mesh->indices[6 * i]];
        EXPECT_EQ(corner.position.x, 5 * float(i));
        EXPECT_EQ(atlas->Pixels()[size_t(corner.uv.y * 4096) * 4096 + size_t(corner.uv.x * 4096)].b, colors[i].b);
        EXPECT_FALSE(top.Child(int(i)).Active());
    }
}

TEST_F(RareHelpers, RoundTripsAreCountedWhileTheHeartBeats) {
    auto& frames = FrameSynchr::Instance();
    frames.StartSynchr();
    frames.SetSynchrRunning(true);
    frames.onRelaySvrPingMsg(1000);
    frames.m_SendHeartSeq = 1;
    for (const uint32_t ping : {100u, 300u, 500u}) frames.onRelaySvrPingMsg(ping);
    EXPECT_EQ(std::tuple(frames.m_MinPing, frames.m_AvePing, frames.m_MaxPing), std::tuple(100u, 300u, 500u));
    EXPECT_EQ(std::tuple(frames.m_ping150, frames.m_ping150to300, frames.m_ping300Count), std::tuple(1, 1, 1));
}

} // namespace
