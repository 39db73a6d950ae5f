// What one canvas shows: its graphics in drawing order, and their triangles, in as few batches as that order allows.
// Both are cached until something changes.
#pragma once
#include "engine/base/Matrix4.h"
#include "engine/base/Rect.h"
#include "engine/object/Transform.h"
#include "engine/picture/Drawing.h"

#include <vector>

namespace engine {

class Canvas;
class Graphic;

class CanvasPicture {
public:
    explicit CanvasPicture(Canvas& canvas) : canvas_(canvas) {}

    struct Item {
        Graphic* graphic; // null: a mask without one, shaped like its rectangle
        UIRect* rect;
        Canvas* canvas; // the nearest one above, which decides about taps
        float alpha;    // of the groups above
        int masks;      // how many masks it is in
        int layer;
        Piece::Role role;
        bool takesTaps; // a mask's graphic may be listed three times, but takes taps once
        bool operator==(const Item&) const = default;
    };
    const std::vector<Item>& Items();

    void Draw(Drawing& drawing, int drawLayer, int order);

private:
    struct Key { // what can be drawn in one batch
        Held<Material> material;
        Held<Texture> texture;
        int masks = 0, layer = 0;
        Piece::Role role = Piece::Draws;
        bool operator==(const Key&) const = default;
    };
    struct Batch {
        Key key;
        bool textured = false;
        Mesh mesh;
        std::vector<Rect> parts, groups; // the areas of its graphics, single and in groups of 16
        void Cover(const Rect& area);
        bool Touches(const Rect& area) const;
    };
    struct Place { // where an item was when its batch was made
        Matrix4 inCanvas;
        uint32_t version = 0;
    };

    bool List();    // false if nothing has changed
    bool Changed(); // whether a mesh or a place within the canvas has changed
    void MakeBatches();
    void Add(const Item& item, const Matrix4& place);

    Canvas& canvas_;
    std::vector<Item> items_;
    std::vector<Place> places_;
    std::vector<Batch> batches_;
    size_t batchCount_ = 0;
    uint32_t treeSeen_ = 0, listSeen_ = 0, meshesSeen_ = 0, movesSeen_ = 0;
    bool batched_ = false;
};

} // namespace engine
