// Tags, lights, meshes and the statistics of pings.
#include "engine/object/Game.h"
#include "engine/picture/MeshRenderer.h"
#include "game/framework/core/FrameSynchr.h"
#include "game/framework/extensions/CombineMeshAndMaterials.h"
#include "game/framework/extensions/LightExtensions.h"
#include "game/framework/extensions/MediaExtensions.h"

using namespace TolvanEngine::Extensions;

namespace {

struct RareHelpers : testing::Test {
    engine::Game game;
    SceneObject& top = SceneObject::Make("top");
};

TEST_F(RareHelpers, ATaggedObjectAnswersForAllBelowIt) {
    SceneObject &bare = SceneObject::Make("bare", &top), &lit = SceneObject::Make("lit", &bare);
    for (SceneObject* one : {&bare, &lit}) one->Add<engine::ObjectFlags>().tag = "lamp";
    const Ref<Light> light = &lit.Add<Light>();
    EXPECT_FALSE(GetComponentInChildrenWithTag<Light>(top, "lamp"));
    EXPECT_EQ(GetComponentsInParentsWithTag<Light>(top, "lamp"), (std::vector<Ref<Light>>{nullptr, light}));
}

TEST_F(RareHelpers, LightsShineOnTheirLayerInTheirDirection) {
    const auto lights = CreateThreePointLights("UI");
    EXPECT_EQ(lights[1]->kind, engine::LightKind::Point);
    EXPECT_EQ(lights[0]->mask, 1 << lights[0]->Owner().Layer());
    EXPECT_NEAR((lights[2]->GetTransform().Rotation() * Vector3(0, 0, 1)).y, -0.7071f, 1e-3f);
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
