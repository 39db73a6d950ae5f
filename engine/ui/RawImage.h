// Shows a texture or a part of it: a downloaded picture, a film, what a camera has drawn.
#pragma once
#include "engine/base/Rect.h"
#include "engine/ui/Graphic.h"

namespace engine {

class RawImage : public Graphic {
public:
    Held<Texture> texture;
    engine::Rect part{0, 0, 1, 1}; // of the texture, 0..1

    void SetTexture(Held<Texture> value);
    void SetNativeSize();

    Texture* MainTexture() const override { return texture.get(); }
    void BuildMesh(Mesh& mesh) override;
};

} // namespace engine
