// Shows a sprite in the world, with its pivot at the object's place.
#pragma once
#include "engine/picture/Renderer.h"
#include "engine/picture/Sprite.h"

namespace engine {

class SpriteRenderer : public Renderer {
public:
    Held<Sprite> sprite; // null shows nothing, or with a material a square of one unit
    Color color{1, 1, 1, 1};
    MirrorSide mirrorAt = MirrorSide::None;

    void Draw(Drawing& drawing) override;

private:
    Mesh mesh_;
};

} // namespace engine
