#include "engine/picture/Renderer.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"

namespace engine {

CLASS(Renderer, Base<Component>, Member<&Renderer::drawLayer>, Member<&Renderer::order>, Member<&Renderer::materials>);

Held<Material> Renderer::OwnMaterial() {
    if (materials.empty()) materials.push_back(Material::DefaultUI());
    if (!own_ || materials[0] != own_)
        materials[0] = own_ = (materials[0] ? materials[0] : Material::DefaultUI())->Copy();
    return own_;
}

bool Renderer::SeenBy(const Drawing& drawing) const { return drawing.camera && drawing.Sees(Owner().Layer()); }

Piece Renderer::MakePiece(Drawing& drawing, const Mesh& mesh, Texture* texture) const {
    return {.mesh = &mesh,
            .world = &GetTransform().LocalToWorld(),
            .material = materials.empty() ? nullptr : materials[0].get(),
            .texture = texture,
            .drawLayer = drawLayer,
            .order = order,
            .place = drawing.PlaceOf(GetTransform())};
}

} // namespace engine
