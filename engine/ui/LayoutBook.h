// The layout's own state. Only engine/ui uses it.
#pragma once
#include "engine/object/Transform.h"

#include <vector>

namespace engine {

class LayoutPart;

struct LayoutBook {
    static LayoutBook& Inst();
    std::vector<LayoutPart*> parts;  // active ones
    std::vector<Ref<UIRect>> marked; // to be laid out
    UIRect::Changes changes{0, 0};   // those that `parts` have been checked for
    uint32_t pass = 0;               // groups measure themselves once in each
    bool running = false, measuring = false;
};

} // namespace engine
