// Keeps sizes and places of widgets in order. Layout runs once a frame, after all callbacks, and only for what has
// changed since; "now" runs it inside the call.
#pragma once

namespace engine {

class UIRect;

class Layout {
public:
    // The preferred size of something on `rect` has changed, or a setting of its layout. Changed sizes, children and
    // activity are noticed without it.
    static void Mark(UIRect& rect);
    static void Now(UIRect& rect); // this one, all groups above that depend on it, and everything below
    static void All();             // what the frame does

    struct Counts {
        int layouts = 0; // groups and fitters that were applied
        int lists = 0;   // canvases whose graphics were listed anew
        int meshes = 0;  // graphics that were meshed
        int batches = 0; // canvases whose batches were put together anew
    };
    static Counts counts; // since the start, for tests and measurements
};

} // namespace engine
