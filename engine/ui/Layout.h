// Sets the sizes and places of widgets. Layout runs once a frame, after all callbacks, and only for what has changed
// since; `Now` runs it at once.
#pragma once
#include "engine/object/Component.h"
#include "engine/ui/Measured.h"

#include <cstdint>
#include <vector>

namespace engine {

class UIRect;

class Layout {
public:
    // Call this when the preferred size of something on `rect` has changed, or a setting of its layout. Changes of
    // size, children and activity are noticed without it.
    static void Mark(UIRect& rect);
    static void Now(UIRect& rect); // lays out all that has changed, and `rect` in any case
    static void All();             // called each frame

    struct Counts {
        int layouts; // times that a group or a fitter was applied
        int lists;   // times that a canvas listed its graphics
        int meshes;  // times that a graphic built its mesh
        int batches; // times that a canvas built its batches
    };
    inline static Counts counts{}; // since the start, for tests and measurements
};

// The base of layout groups and fitters. Applied to one axis after the other, outer ones first.
class LayoutPart : public Component {
public:
    void SetChanged(); // call it after writing a field directly
    virtual void Apply(Axis axis) = 0;

    void OnEnable() override;
    void OnDisable() override;
    void OnSettings() override { SetChanged(); }

protected:
    UIRect& Rect() const;
    struct Seen { // the size of a rectangle
        int id;
        float size;
        bool operator==(const Seen&) const = default;
    };
    // Lists all sizes that the result depends on. If one of them differs from the last layout, Apply runs again.
    virtual void Watch(Axis axis, std::vector<Seen>& sizes) const;
    static Seen See(const UIRect& rect, Axis axis);

private:
    friend class Layout;
    friend struct LayoutRun;
    std::vector<Seen> seen_[2];
};

} // namespace engine
