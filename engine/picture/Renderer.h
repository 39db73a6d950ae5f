// The base of everything drawn in the world: sprites, skeleton meshes, particles. All renderers below an object,
// inactive ones too: object.GetAllInChildren<Renderer>(true).
#pragma once
#include "engine/object/Component.h"
#include "engine/picture/Drawing.h"

namespace engine {

class Renderer : public Component, public Drawable {
public:
    int drawLayer = 0;
    int order = 0;                         // sorting order within the draw layer
    std::vector<Held<Material>> materials; // shared with others; empty is the default

    Held<Material> OwnMaterial(); // copies the first material once, so that changes only affect this renderer

    void OnEnable() override { ShowDrawable(); }
    void OnDisable() override { HideDrawable(); }

protected:
    bool SeenBy(const Drawing& drawing) const; // by its camera's mask; overlays never see the world
    Piece MakePiece(Drawing& drawing, const Mesh& mesh, Texture* texture) const; // at its place, with its order

private:
    Held<Material> own_;
};

} // namespace engine
