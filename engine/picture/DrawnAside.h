// An SVG that other threads draw while the main thread goes on to the next: what one screen shows is drawn on several
// cores at once. Whoever wants one that nobody has begun draws it at once, so that no other job holds it up.
#pragma once
#include "engine/picture/PixelRuns.h"

#include <memory>
#include <string>

namespace engine {

class DrawnAside {
public:
    DrawnAside() = default; // none
    DrawnAside(std::string svg, float scale, PixelRuns::Part part);
    explicit operator bool() const { return work_ != nullptr; }
    std::shared_ptr<const PixelRuns> Runs() const; // waits for them; none if it can't be drawn

private:
    struct Work;
    std::shared_ptr<Work> work_;
};

} // namespace engine
