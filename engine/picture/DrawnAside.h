// An SVG that other threads draw while the main thread goes on to the next, so that a screen's pictures are drawn on
// several cores. If no thread has started on it when it is needed, the caller draws it, so that no other job delays it.
#pragma once
#include "engine/picture/PixelRuns.h"

#include <memory>
#include <string>

namespace engine {

class DrawnAside {
public:
    DrawnAside() = default; // no SVG
    DrawnAside(std::string svg, float scale, PixelRuns::Part part);
    explicit operator bool() const { return work_ != nullptr; }
    std::shared_ptr<const PixelRuns> Runs() const; // waits for them; null if it can't be drawn

private:
    struct Work;
    std::shared_ptr<Work> work_;
};

} // namespace engine
