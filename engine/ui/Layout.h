// Keeps sizes and places of widgets in order. Layout runs once a frame, after all callbacks, and only for what has
// changed since; "now" runs it inside the call.
#pragma once
#include "engine/object/Component.h"
#include "engine/ui/Measured.h"

#include <cstdint>
#include <vector>

namespace engine {

class UIRect;

class Layout {
public:
    // The preferred size of something on `rect` has changed, or a setting of its layout. Changed sizes, children and
    // activity are noticed without it.
    static void Mark(UIRect& rect);
    static void Now(UIRect& rect); // settles all that has changed, and `rect` in any case, before it returns
    static void All();             // what the frame does

    struct Counts {
        int layouts; // groups and fitters that were applied
        int lists;   // canvases whose graphics were listed anew
        int meshes;  // graphics that were meshed
        int batches; // canvases whose batches were put together anew
    };
    inline static Counts counts{}; // since the start, for tests and measurements
};

// What sets sizes or places: layout groups and fitters. Applied along one axis after the other, outer ones first.
class LayoutPart : public Component {
public:
    void SetChanged(); // after writing a field directly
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
    // Lists all sizes on which the result depends. When one of them is another than after the last layout, it runs
    // again.
    virtual void Watch(Axis axis, std::vector<Seen>& sizes) const;
    static Seen See(const UIRect& rect, Axis axis);

private:
    friend class Layout;
    friend struct LayoutRun;
    std::vector<Seen> seen_[2];
};

} // namespace engine
