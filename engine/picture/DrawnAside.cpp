#include "engine/picture/DrawnAside.h"

#include "engine/io/ThreadPool.h"
#include "engine/picture/DrawnAhead.h"
#include "engine/picture/SvgPicture.h"

#include <mutex>

namespace engine {

struct DrawnAside::Work {
    std::string svg; // empty if it was drawn ahead
    float scale = 1;
    PixelRuns::Part part = PixelRuns::Whole;
    std::once_flag begun;
    std::shared_ptr<const PixelRuns> runs;

    void Do() {
        std::call_once(begun, [this] {
            if (const SvgPicture picture(svg, scale); picture) runs = std::make_shared<PixelRuns>(picture.Runs(part));
        });
    }
};

DrawnAside::DrawnAside(std::string svg, float scale, PixelRuns::Part part) : work_(std::make_shared<Work>()) {
    work_->runs = DrawnAhead::Find(svg, scale, part);
    if (work_->runs) return;
    work_->svg = std::move(svg);
    work_->scale = scale;
    work_->part = part;
    RunJob([begun = std::weak_ptr(work_)] {
        if (const auto work = begun.lock()) work->Do();
    });
}

std::shared_ptr<const PixelRuns> DrawnAside::Runs() const {
    if (!work_) return nullptr;
    if (!work_->svg.empty()) work_->Do();
    return work_->runs;
}

} // namespace engine
