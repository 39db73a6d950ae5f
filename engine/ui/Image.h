// Shows a sprite in its rectangle; without one, a plain area of its colour.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/picture/Sprite.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Measured.h"

namespace engine {

// Sliced keeps the corners and stretches the rest, tiled repeats the sprite, filled shows a part of it.
ENUMERATION(ImageMode, int, Simple, Sliced, Tiled, Filled);
ENUMERATION(FillMethod, int, Horizontal, Vertical, Radial);

class Image : public Graphic, public Measured {
public:
    Held<Sprite> sprite;
    ImageMode mode = ImageMode::Simple;
    FillMethod fillMethod = FillMethod::Horizontal;
    float fill = 1;            // 0 to 1
    bool fillReversed = false; // from the right, from the top, or anticlockwise; radial starts at the top
    bool fillCenter = true;    // only in mode Sliced
    bool keepAspect = false;
    MirrorSide mirrorAt = MirrorSide::None; // only in mode Simple

    void SetSprite(Held<Sprite> value);
    void SetMode(ImageMode value);
    void SetFill(float value);
    void SetNativeSize(); // one unit per pixel of the sprite

    float Preferred(Axis axis) const override;
    Texture* MainTexture() const override;
    void BuildMesh(Mesh& mesh) override;
};

} // namespace engine
