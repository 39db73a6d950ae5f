#include "engine/ui/RawImage.h"

#include "engine/object/Class.h"
#include "engine/object/Transform.h"

namespace engine {

void RawImage::SetTexture(Held<Texture> value) {
    if (value == texture) return;
    texture = std::move(value);
    SetDirty();
}

void RawImage::SetNativeSize() {
    if (texture) Rect().SetSize(Vector2(float(texture->Width()), float(texture->Height())) * part.Size());
}

void RawImage::BuildMesh(Mesh& mesh) {
    const engine::Rect area = Rect().Area();
    const Vector2 a = area.Min(), b = area.Max(), u = part.Min(), v = part.Max();
    const Color32 tint = color.Bytes();
    mesh.AddQuad({{a.x, a.y}, {u.x, u.y}, tint}, {{a.x, b.y}, {u.x, v.y}, tint}, {{b.x, b.y}, {v.x, v.y}, tint},
                 {{b.x, a.y}, {v.x, u.y}, tint});
}

CLASS(RawImage, Base<Graphic>, Member<&RawImage::texture>, Member<&RawImage::part>, Call<&RawImage::SetNativeSize>);

} // namespace engine
