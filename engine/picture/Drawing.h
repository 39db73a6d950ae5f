// What a camera draws in one frame. Sprites, figures, particles and canvases all add their pieces here, and all share
// one order: draw layer, then sorting order, then distance (far ones first), then place in the tree, then order of
// adding. That is why a canvas gives all its pieces the same distance and place, and adds them from back to front.
//
// The last drawing in a frame has no camera. It is for overlay canvases, and its world units are the screen's pixels.
#pragma once
#include "engine/base/Matrix4.h"
#include "engine/base/Quaternion.h"
#include "engine/base/Rect.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"

#include <memory>
#include <vector>

namespace engine {

class Camera;
class Transform;

// Where to draw the copies of a mesh that is drawn many times in one call. Turns and colours may be left empty.
struct Instances {
    std::vector<Vector4> places; // x, y, z and the size
    std::vector<Quaternion> turns;
    std::vector<Color> colors;
};

struct Piece {
    const Mesh* mesh = nullptr;     // must live until the frame is drawn
    const Matrix4* world = nullptr; // must live until the frame is drawn; null: the vertices are in the world
    Material* material = nullptr;   // null: the default one
    Texture* texture = nullptr;     // the main texture unless the material has one; null is plain white
    int drawLayer = 0;              // id of the sorting layer
    int order = 0;                  // sorting order, any signed number
    float distance = 0;             // from the camera; filled in by Add when 0 and `world` is given
    uint32_t place = 0;             // in the tree, see PlaceOf
    float alpha = 1;                // of the groups above
    int stencil = 0;                // how many masks it is in; drawn only inside them
    uint32_t added = 0;             // filled in by Add
    // A mask is opened and closed by two pieces with its shape and its own depth; what it masks comes between them, one
    // deeper. A mask that is also visible adds a third piece to draw it.
    enum Role : uint8_t { Draws, OpensMask, ClosesMask } role = Draws;
    const Instances* instances = nullptr; // must live as long as the mesh
    uint32_t copies = 0;
};

class Drawing {
public:
    explicit Drawing(const Camera* camera) : camera(camera) {}
    const Camera* const camera; // null: over all cameras

    bool Sees(int layer) const;
    void Add(Piece piece);
    uint32_t PlaceOf(const Transform& transform); // parents before children, and children in their order
    void Collect();                               // asks every active drawable for its pieces and sorts them
    void Sort();
    std::vector<Piece> pieces;

private:
    std::vector<uint32_t> places_; // by slot
    void CountPlaces(const Transform& transform, uint32_t& count);
};

// The base of everything that can be drawn: renderers and canvases.
class Drawable {
public:
    virtual ~Drawable() { HideDrawable(); }
    virtual void Draw(Drawing& drawing) = 0; // called for every camera; must check its mask and target itself

protected:
    void ShowDrawable(); // call it from OnEnable, and HideDrawable from OnDisable
    void HideDrawable();

private:
    size_t index_ = 0; // among the shown ones, from 1; 0 while hidden
};

} // namespace engine
