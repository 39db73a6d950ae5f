// Finds what is under a pointer. A canvas takes taps only with a TapTester beside it.
#pragma once
#include "engine/base/Vector.h"
#include "engine/object/Component.h"

#include <vector>

namespace engine {

class Graphic;

class TapTester : public Component {};

// A component that decides whether its object and all below take a tap: holes in a guide's mask, round buttons.
class TapFilter {
public:
    virtual ~TapFilter() = default;
    virtual bool TakesTap(Vector2 screenPoint) const = 0;
};

// A graphic is hit when it is active, enabled and takes taps, the point is in its rectangle and in its masks, no group
// above has blocking off, and every tap filter on it and above agrees. Its colour doesn't matter.
std::vector<Graphic*> GraphicsAt(Vector2 screenPoint); // topmost first
Graphic* GraphicAt(Vector2 screenPoint);               // the topmost; it blocks everything behind it

} // namespace engine
