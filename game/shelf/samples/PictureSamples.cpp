// Samples of what the engine draws: films, copies of objects, many copies in one call, a repacked skin.
#include "engine/base/Random.h"
#include "engine/content/Assets.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Sprite.h"
#include "engine/skeleton/FigureRenderer.h"
#include "engine/video/FullScreenMovie.h"
#include "game/devtools/GuiComponent.h"
#include "game/platform/PlatformTools.h"

#include <numbers>

using engine::InstanceRenderer, engine::MovieControl, engine::MovieScaling, engine::Quaternion;

static float Between(float from, float to) { return engine::effectRandom.Float(from, to); }
static Vector3 InsideSphere(float radius) {
    Vector3 point;
    do { point = {Between(-1, 1), Between(-1, 1), Between(-1, 1)}; } while (Dot(point, point) > 1);
    return point * radius;
}
static Quaternion AnyTurn() { return Quaternion::Look(InsideSphere(1), InsideSphere(1)); }

class TestFullScreenMovie : public GuiComponent {
public:
    void OnGUI() override {
        HOOK(this);
        if (engine::FullScreenMovie::Playing()) return;
        using enum MovieControl;
        using enum MovieScaling;
        if (Button(20, 0, "PLAY ControlMode.CancelOnTouch")) Play(CancelOnInput, AspectFit);
        if (Button(20, 1, "PLAY ControlMode.Full")) Play(Full, AspectFit);
        if (Button(20, 2, "PLAY ControlMode.Hidden")) Play(Hidden, AspectFit);
        if (Button(20, 3, "PLAY ControlMode.Minimal")) Play(Minimal, AspectFit);
        if (Button(300, 0, "PLAY ScalingMode.AspectFill")) Play(CancelOnInput, AspectFill);
        if (Button(300, 1, "PLAY ScalingMode.AspectFit")) Play(CancelOnInput, AspectFit);
        if (Button(300, 2, "PLAY ScalingMode.Fill")) Play(CancelOnInput, Fill);
        if (Button(300, 3, "PLAY ScalingMode.None")) Play(CancelOnInput, None);
        auto finish = [] { engine::LogInfo("PlayFinish"); };
        if (Button(600, 0, "Test Tol Skip ")) PlatformTools::PlayMovie(File, true, finish);
        if (Button(600, 1, "Test Tol")) PlatformTools::PlayMovie(File, false, finish);
    }

private:
    static constexpr const char* File = "test.mp4";
    static bool Button(float x, int row, const char* text) {
        return Gui::Button(text, Rect{x, 10 + 80 * float(row), 200, 60});
    }
    static void Play(MovieControl control, MovieScaling scaling) {
        engine::FullScreenMovie::Play(File, control, scaling,
                                      [](bool played) { engine::LogInfo("PlayFinish : {0}", played); });
    }
};
CLASS(TestFullScreenMovie, Base<Component>);

class TestSpineRePack : public Component {
public:
    void OnSettings() override { OnValidate(); }
    void OnValidate() {
        HOOK(this);
        if (!sourceMaterial && !Figure().materials.empty()) sourceMaterial = Figure().materials[0];
    }

    void Start() override {
        HOOK(this);
        OnValidate();
        CallAfter(1, Action<>::Of<&TestSpineRePack::Apply>(this));
    }

    void Apply() {
        HOOK(this);
        customSkin = engine::New<engine::Skin>({.name = "custom skin"});
        if (repack)
            Repack();
        else
            Figure().GetPose().SetSkin(customSkin);
        Figure().GetPose().SetUp();
        Figure().GetTracks().Advance(0);
        engine::Assets::UnloadUnused();
    }

    std::string templateAttachmentsSkin = "base";
    bool repack = true;
    Held<engine::Material> sourceMaterial, runtimeMaterial;
    Held<engine::Texture> runtimeAtlas;
    Ptr<engine::Skin> customSkin;

private:
    engine::FigureRenderer& Figure() { return *engine::Checked(Owner().Get<engine::FigureRenderer>()); }

    void Repack() {
        auto& figure = Figure();
        const auto skin = engine::New(*figure.skeleton->DefaultSkin());
        skin->name = "repacked skin";
        if (const auto more = figure.skeleton->FindSkin(templateAttachmentsSkin))
            for (auto& entry : more->entries) skin->Set(entry.slot, entry.name, entry.attachment);
        const auto repacked = figure.skeleton->Repacked(skin, 1024, 2);
        if (!repacked) return engine::LogError("The skin doesn't fit on one texture");
        runtimeAtlas = repacked->Picture()->texture;
        runtimeMaterial = sourceMaterial->Copy();
        runtimeMaterial->SetTexture("_MainTex", runtimeAtlas);
        figure.skeleton = repacked;
        figure.materials = {runtimeMaterial};
        figure.GetPose().SetSkin(skin);
        figure.Play(0, figure.animation, true);
    }
};
CLASS(TestSpineRePack, Base<Component>, Member<&TestSpineRePack::templateAttachmentsSkin>,
      Member<&TestSpineRePack::repack>, Member<&TestSpineRePack::sourceMaterial>,
      Member<&TestSpineRePack::runtimeAtlas>);

class NormalTest : public Component {
public:
    void Start() override {
        HOOK(this);
        for (int i = 0; i < instanceCount; ++i) {
            SceneObject& copy = template_->CopyAt(InsideSphere(float(range)), AnyTurn());
            copy.GetTransform().SetLocalScale(Vector3(1, 1, 1) * Between(-2, 2));
        }
    }

    Ref<SceneObject> template_;
    int instanceCount = 0, range = 0;
};
CLASS(NormalTest, Base<Component>, Member<&NormalTest::template_>, Member<&NormalTest::instanceCount>,
      Member<&NormalTest::range>);

class DrawMeshInstancedTest : public Component {
public:
    void Update() override {
        HOOK(this);
        const auto& source = *engine::Checked(template_->Get<engine::MeshRenderer>());
        auto& renderer = Owner().GetOrAdd<InstanceRenderer>();
        renderer.mesh = source.mesh;
        renderer.materials = source.materials;
        renderer.instances = {};
        for (int i = 0; i < instanceCount; ++i) {
            const Vector3 at = InsideSphere(float(range));
            renderer.instances.places.push_back({at.x, at.y, at.z, Between(-2, 2)});
            renderer.instances.turns.push_back(AnyTurn());
        }
        renderer.arguments = {uint32_t(source.mesh->indices.size()), uint32_t(instanceCount)};
    }

    Ref<SceneObject> template_;
    int instanceCount = 0, range = 0;
};
CLASS(DrawMeshInstancedTest, Base<Component>, Member<&DrawMeshInstancedTest::template_>,
      Member<&DrawMeshInstancedTest::instanceCount>, Member<&DrawMeshInstancedTest::range>);

class DrawMeshInstancedIndirectTest : public GuiComponent {
public:
    void OnGUI() override {
        HOOK(this);
        std::string count = std::to_string(instanceCount);
        for (int at = int(count.size()) - 3; at > 0; at -= 3) count.insert(size_t(at), ",");
        Gui::Label("Instance Count: " + count, Rect{265, 12, 200, 30});
        instanceCount = int(Gui::Slider(float(instanceCount), 1, 5'000'000, Rect{25, 20, 200, 30}));
    }

    void Update() override {
        HOOK(this);
        if (cachedInstanceCount != instanceCount) UpdateBuffers();
    }

    void UpdateBuffers() {
        HOOK(this);
        cachedInstanceCount = instanceCount = std::max(instanceCount, 1);
        auto& renderer = Owner().GetOrAdd<InstanceRenderer>();
        renderer.mesh = instanceMesh;
        renderer.materials = {instanceMaterial};
        renderer.instances = {};
        auto& positionBuffer = renderer.instances.places;
        auto& colorBuffer = renderer.instances.colors;
        for (int i = 0; i < instanceCount; ++i) {
            const float angle = Between(0, 2 * std::numbers::pi_v<float>), distance = Between(20, 100);
            const float height = Between(-2, 2), size = Between(0.05f, 0.25f);
            positionBuffer.push_back({distance * std::sin(angle), height, distance * std::cos(angle), size});
            colorBuffer.push_back({Between(0, 1), Between(0, 1), Between(0, 1), 1});
        }
        renderer.arguments =
            args = {instanceMesh ? uint32_t(instanceMesh->indices.size()) : 0, uint32_t(instanceCount)};
    }

    void OnDisable() override {
        HOOK(this);
        GuiComponent::OnDisable();
        if (auto* renderer = Owner().Get<InstanceRenderer>()) renderer->instances = {};
        cachedInstanceCount = -1;
    }

    int instanceCount = 100'000, cachedInstanceCount = -1;
    Held<engine::MeshAsset> instanceMesh;
    Held<engine::Material> instanceMaterial;
    std::array<uint32_t, 5> args{};
};
CLASS(DrawMeshInstancedIndirectTest, Base<Component>, Member<&DrawMeshInstancedIndirectTest::instanceCount>,
      Member<&DrawMeshInstancedIndirectTest::instanceMesh>, Member<&DrawMeshInstancedIndirectTest::instanceMaterial>);
