#include "engine/picture/DrawnAhead.h"

#include "engine/base/Hash.h"
#include "engine/base/Log.h"
#include "engine/content/FolderSource.h"
#include "engine/object/Unlisted.h"
#include "engine/picture/SvgPicture.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/skeleton/SkeletonFile.h"

#include <map>
#include <mutex>
#include <tuple>

namespace engine {

namespace {
constexpr int largeSprite = 256 * 256, largeFigure = 384 * 384; // pixels; what is smaller takes about a millisecond

using Key = std::tuple<uint64_t, float, PixelRuns::Part>;
std::mutex guard;
std::map<Key, std::shared_ptr<const PixelRuns>> drawn;

Key KeyOf(std::string_view svg, float scale, PixelRuns::Part part) {
    return {HashBytes(svg.data(), svg.size()), scale, part};
}

void Draw(std::string_view svg, float scale, PixelRuns::Part part, int from) {
    const auto [width, height] = SvgPicture::SizeOf(svg, scale);
    if (width * height <= from || DrawnAhead::Find(svg, scale, part)) return;
    const SvgPicture picture(svg, scale);
    if (!picture) return;
    auto runs = std::make_shared<PixelRuns>(picture.Runs(part));
    std::lock_guard lock(guard);
    drawn[KeyOf(svg, scale, part)] = std::move(runs);
}

void DrawAll(const FolderSource& content, const std::stop_token& stop) {
    const auto files = content.Contents();
    std::string svg;
    for (auto& [path, name] : files)
        if (!stop.stop_requested() && path.starts_with("sprites/") && path.ends_with(".svg") && content.Read(path, svg))
            Draw(svg, 1, PixelRuns::Whole, largeSprite);
    for (auto& [path, name] : files)
        if (!stop.stop_requested() && path.ends_with(".skeleton"))
            if (const auto figure = ReadFigureAlone(content, name))
                for (auto& part : DrawingsOfParts(*figure))
                    Draw(part, figure->sharpness, PixelRuns::Painted, largeFigure);
    for (auto& path : content.Files())
        if (!stop.stop_requested() && path.ends_with(".portraits"))
            for (auto& portrait : DrawingsOfPortraits(content, path)) Draw(portrait, 1, PixelRuns::Whole, largeSprite);
}
} // namespace

DrawnAhead::DrawnAhead(std::string content)
    : thread_([this, content = std::move(content)](std::stop_token stop) {
          const UnlistedObjects figures;
          try {
              DrawAll(FolderSource(content), stop);
          } catch (...) { LogException("drawing ahead"); }
          done_ = true;
      }) {}

DrawnAhead::~DrawnAhead() {
    thread_.request_stop();
    thread_.join();
    std::lock_guard lock(guard);
    drawn.clear();
}

std::shared_ptr<const PixelRuns> DrawnAhead::Find(std::string_view svg, float scale, PixelRuns::Part part) {
    const Key key = KeyOf(svg, scale, part);
    std::lock_guard lock(guard);
    const auto found = drawn.find(key);
    return found == drawn.end() ? nullptr : found->second;
}

} // namespace engine
