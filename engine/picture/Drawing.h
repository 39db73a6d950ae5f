// What a camera draws in one frame. Sprites, figures, particles and canvases all add their pieces here, and all share
// one order: draw layer, then sorting order, then distance, then place in the tree.
#pragma once
#include "engine/base/Matrix4.h"
#include "engine/base/Rect.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"

#include <memory>
#include <vector>

namespace engine {

class Camera;

struct Piece {
    const Mesh* mesh = nullptr;     // must live until the frame is drawn
    const Matrix4* world = nullptr; // none: the vertices are in the world already
    Material* material = nullptr;   // none: the default of its kind
    Texture* texture = nullptr;     // the main texture; a material's own wins
    int drawLayer = 0;              // id of the sorting layer
    int order = 0;                  // sorting order, any signed number
    float distance = 0;             // from the camera; filled in by Add when 0 and `world` is given
    uint32_t place = 0;             // in the tree, for what is equal otherwise
    float alpha = 1;                // of the groups above
    int stencil = 0;                // depth of the masks it lies in; drawn only inside them
    enum Role : uint8_t { Draws, OpensMask, ClosesMask } role = Draws;
};

class Drawing {
public:
    explicit Drawing(const Camera& camera) : camera(camera) {}
    const Camera& camera;
    void Add(Piece piece) { pieces.push_back(piece); }
    void Sort();
    std::vector<Piece> pieces;
};

// Whoever has something to draw is one of these while it is active: renderers and canvases.
class Drawable {
public:
    virtual ~Drawable() = default;
    virtual void Draw(Drawing& drawing) = 0; // called for every camera; looks at its mask and target itself

protected:
    void ShowDrawable(); // call them from OnEnable and OnDisable
    void HideDrawable();
};

} // namespace engine
