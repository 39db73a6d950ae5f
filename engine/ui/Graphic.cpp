#include "engine/ui/Graphic.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EmptyTap.h"
#include "engine/ui/Layout.h"
#include "engine/ui/MeshEffect.h"

namespace engine {

void Graphic::SetColor(Color value) {
    if (value.r == color.r && value.g == color.g && value.b == color.b && value.a == color.a) return;
    color = value;
    SetDirty();
}
void Graphic::SetMaterial(Held<Material> value) {
    if (value == material) return;
    material = std::move(value);
    SetDirty();
}
void Graphic::SetDirty() {
    dirty_ = true;
    ++meshChanges;
}
void Graphic::SetSizeChanged() {
    if (UIRect* rect = ActiveAndEnabled() ? Owner().Rect() : nullptr) Layout::Mark(*rect);
}

UIRect& Graphic::Rect() const {
    if (UIRect* rect = Owner().Rect()) return *rect;
    throw std::logic_error("\"" + Name() + "\" has no rectangle for its " + Class().name);
}
Canvas* Graphic::GetCanvas() const { return Owner().GetInParents<Canvas>(true); }

const Mesh& Graphic::GetMesh() {
    const engine::Rect area = Rect().Area();
    if (!dirty_ && area == builtFor_) return mesh_;
    dirty_ = false; // first, or an exception in BuildMesh would repeat in every frame
    builtFor_ = area;
    ++Layout::counts.meshes;
    mesh_.Clear();
    BuildMesh(mesh_);
    for (Component* component : Owner().Components())
        if (MeshEffect* effect = As<MeshEffect>(component); effect && component->ActiveAndEnabled())
            effect->ChangeMesh(mesh_);
    return mesh_;
}

void Graphic::OnEnable() {
    ++listChanges;
    SetAllDirty();
}
void Graphic::OnDisable() {
    ++listChanges;
    if (UIRect* rect = Owner().ActiveInHierarchy() ? Owner().Rect() : nullptr) Layout::Mark(*rect);
}

CLASS(Graphic, Base<Component>, Member<&Graphic::color>, Member<&Graphic::takesTaps>, Member<&Graphic::material>,
      Call<&Graphic::SetDirty>, Call<&Graphic::SetAllDirty>);
CLASS(EmptyTap, Base<Graphic>);

} // namespace engine
