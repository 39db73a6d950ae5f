// A part of a texture that is drawn as one picture. Its name equals the name of its asset; the game compares names.
#pragma once
#include "engine/base/Rect.h"
#include "engine/base/Vector.h"
#include "engine/picture/Texture.h"

namespace engine {

class Sprite : public Asset {
public:
    Held<Texture> texture;
    Rect area;                 // in the texture's pixels, from its bottom-left corner
    Vector2 pivot{0.5f, 0.5f}; // 0..1 of the area
    Vector4 border;            // left, bottom, right, top: what a sliced image doesn't stretch
    float pixelsPerUnit = 100;

    static Held<Sprite> Whole(Held<Texture> texture, std::string name); // with its pivot in the centre
    // Like `Whole`, but a small picture is moved to a texture shared with others, so that many sprites can be drawn in
    // one call. Used for everything that is loaded as a sprite.
    static Held<Sprite> Packed(Held<Texture> picture, std::string name);

    Vector2 Size() const { return {area.width, area.height}; }
    Rect UV() const; // the area in texture coordinates, 0..1
};

} // namespace engine
