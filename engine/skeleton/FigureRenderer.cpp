#include "engine/skeleton/FigureRenderer.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Sprite.h"

namespace engine {

CLASS(FigureRenderer, Base<Renderer>, Implements<Figure>, Member<&FigureRenderer::skeleton>,
      Member<&FigureRenderer::skin>, Member<&FigureRenderer::animation>, Member<&FigureRenderer::loop>,
      Member<&FigureRenderer::speed>, Member<&FigureRenderer::pose>, Call<&FigureRenderer::Play>,
      Call<&FigureRenderer::Queue>, Call<&FigureRenderer::Wear>);

static std::vector<FigureRenderer*> all;

void FigureRenderer::OnCreate() {
    all.push_back(this);
    if (materials.empty()) materials.push_back(Material::DefaultUI());
}
void FigureRenderer::OnDestroy() { std::erase(all, this); }

void FigureRenderer::Update() {
    if (std::exchange(playedIn_, Time::Frame()) != Time::Frame()) GetTracks().Advance(Time::Delta());
}
void FigureRenderer::PlayHidden() {
    std::vector<Ref<FigureRenderer>> hidden;
    for (FigureRenderer* one : all)
        if (!one->Enabled() && one->Owner().ActiveInHierarchy()) hidden.emplace_back(one);
    for (auto& one : hidden)
        if (one) one->Update();
}

void FigureRenderer::Replace(Held<Material> source, Held<Material> with) {
    for (auto& [from, to] : replaced_)
        if (from == source) {
            to = std::move(with);
            return;
        }
    replaced_.emplace_back(std::move(source), std::move(with));
}

const Mesh& FigureRenderer::BuildMesh() {
    mesh_.Clear();
    GetPose().BuildMesh(mesh_);
    return mesh_;
}

void FigureRenderer::Draw(Drawing& drawing) {
    if (!skeleton || GetPose().GetColor().a <= 0 || !SeenBy(drawing) || BuildMesh().Empty()) return;
    Piece piece = MakePiece(drawing, mesh_, skeleton->Picture()->texture.get());
    if (const Camera& camera = *drawing.camera; camera.orthographic) {
        const float pixelsPerUnit = camera.PixelSize().y / (2 * camera.size) * std::abs(GetTransform().WorldScale().y);
        piece.texture = skeleton->TextureFor(pixelsPerUnit);
    }
    for (auto& [from, to] : replaced_)
        if (from.get() == piece.material && to) {
            piece.material = to.get();
            break;
        }
    drawing.Add(piece);
}

} // namespace engine
