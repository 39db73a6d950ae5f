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
    if (color.a > 0) mesh.AddQuad(Rect().Area(), part, color.Bytes());
}

CLASS(RawImage, Base<Graphic>, Member<&RawImage::texture>, Member<&RawImage::part>, Call<&RawImage::SetNativeSize>);

} // namespace engine
