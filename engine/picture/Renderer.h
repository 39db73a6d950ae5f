// The base of what draws itself in the world: sprites, skeleton meshes, particles.
#pragma once
#include "engine/object/Component.h"
#include "engine/picture/Drawing.h"

namespace engine {

class Renderer : public Component, public Drawable {
public:
    int drawLayer = 0;
    int order = 0;                         // sorting order within the draw layer
    std::vector<Held<Material>> materials; // shared with others

    Held<Material> OwnMaterial(); // copies the first material once, so that a change concerns only this renderer

    void OnEnable() override { ShowDrawable(); }
    void OnDisable() override { HideDrawable(); }

private:
    Held<Material> own_;
};

} // namespace engine
