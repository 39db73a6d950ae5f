#include "engine/picture/DrawnAhead.h"

#include "engine/base/Hash.h"
#include "engine/base/Log.h"
#include "engine/content/FolderSource.h"
#include "engine/io/Codec.h"
#include "engine/object/Unlisted.h"
#include "engine/picture/SvgPicture.h"
#include "engine/picture/Texture.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/skeleton/SkeletonFile.h"

#include <cstring>
#include <map>
#include <mutex>
#include <set>
#include <tuple>

namespace engine {

namespace {
constexpr int largeSprite = 256 * 256, largeFigure = 384 * 384; // pixels; what is smaller takes about a millisecond

using Key = std::tuple<uint64_t, float, PixelRuns::Part>;
std::mutex guard;
std::map<Key, std::shared_ptr<const std::string>> drawn; // packed: they take a quarter of their size

Key KeyOf(std::string_view svg, float scale, PixelRuns::Part part) {
    return {HashBytes(svg.data(), svg.size()), scale, part};
}

// ---- the file

constexpr size_t largestFile = 64 << 20;

struct Stamp { // other files or another program have another one
    uint64_t program = 0, content = 0;
};
struct Entry { // and so many bytes
    uint64_t hash = 0;
    float scale = 1;
    uint32_t part = 0;
    uint64_t size = 0;
};
template <class T> std::string_view BytesOf(const T& value) {
    return {reinterpret_cast<const char*>(&value), sizeof value};
}
template <class T> bool Take(std::string_view& bytes, T& value) {
    if (bytes.size() < sizeof value) return false;
    std::memcpy(&value, bytes.data(), sizeof value);
    bytes.remove_prefix(sizeof value);
    return true;
}

Stamp StampOf(const FolderSource& content) {
    std::string files;
    const auto add = [&](const std::string& path) {
        files += Format("{0} {1} {2}\n", path, FileSize(path), LastWriteUtc(path).ticks);
    };
    add("/proc/self/exe");
    const uint64_t program = HashBytes(files.data(), files.size());
    for (auto& path : content.Files()) add(content.Where() + path);
    return {program, HashBytes(files.data(), files.size())};
}

// Answers of which content it is; 0 if nothing could be taken over.
uint64_t ReadKept(const std::string& file, uint64_t program) {
    std::string all;
    uint64_t sum = 0;
    if (file.empty() || !ReadFile(file, all, largestFile) || all.size() < sizeof sum) return 0;
    std::string_view end = std::string_view(all).substr(all.size() - sizeof sum), rest = all;
    rest.remove_suffix(sizeof sum);
    Stamp stamp;
    if (!Take(end, sum) || sum != HashBytes(rest.data(), rest.size())) return 0;
    if (!Take(rest, stamp) || stamp.program != program) return 0;
    std::lock_guard lock(guard);
    for (Entry entry; Take(rest, entry) && entry.size <= rest.size(); rest.remove_prefix(entry.size))
        drawn[{entry.hash, entry.scale, PixelRuns::Part(entry.part)}] =
            std::make_shared<std::string>(rest.substr(0, entry.size));
    return stamp.content;
}

void Keep(const std::string& file, const Stamp& stamp) {
    std::string all(BytesOf(stamp));
    {
        std::lock_guard lock(guard);
        for (auto& [key, packed] : drawn) {
            const auto& [hash, scale, part] = key;
            if (all.size() + packed->size() > largestFile - 1024) break;
            all.append(BytesOf(Entry{hash, scale, part, packed->size()})).append(*packed);
        }
    }
    const uint64_t sum = HashBytes(all.data(), all.size());
    if (!WriteFile(file, all.append(BytesOf(sum)))) LogWarning("The pictures drawn ahead can't be kept in {0}", file);
}

// ---- drawing

std::set<Key> wanted; // by the content as it is now

void Draw(std::string_view svg, float scale, PixelRuns::Part part, int from) {
    const auto [width, height] = SvgPicture::SizeOf(svg, scale);
    if (width * height <= from) return;
    const Key key = KeyOf(svg, scale, part);
    wanted.insert(key);
    if (DrawnAhead::Has(svg, scale, part)) return;
    const SvgPicture picture(svg, scale);
    if (!picture) return;
    auto packed = std::make_shared<std::string>(GzipCompress(picture.Runs(part).ToBytes()));
    std::lock_guard lock(guard);
    drawn[key] = std::move(packed);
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

void Forget(bool (*which)(const Key&)) {
    std::lock_guard lock(guard);
    std::erase_if(drawn, [which](auto& entry) { return which(entry.first); });
}
} // namespace

DrawnAhead::DrawnAhead(std::string folder, std::string file)
    : thread_([this, folder = std::move(folder), file = std::move(file)](std::stop_token stop) {
          const UnlistedObjects figures;
          try {
              const FolderSource content(folder);
              Stamp stamp = StampOf(content);
              if (ReadKept(file, stamp.program) != stamp.content) {
                  wanted.clear();
                  DrawAll(content, stop);
                  if (stop.stop_requested())
                      stamp.content = 0; // the next start draws the others
                  else
                      Forget([](const Key& key) { return !wanted.contains(key); });
                  if (!file.empty()) Keep(file, stamp);
              }
          } catch (...) { LogException("drawing ahead"); }
          done_ = true;
      }) {}

DrawnAhead::~DrawnAhead() {
    thread_.request_stop();
    thread_.join();
    Forget([](const Key&) { return true; });
}

bool DrawnAhead::Has(std::string_view svg, float scale, PixelRuns::Part part) {
    const Key key = KeyOf(svg, scale, part);
    std::lock_guard lock(guard);
    return drawn.contains(key);
}

std::shared_ptr<const PixelRuns> DrawnAhead::Find(std::string_view svg, float scale, PixelRuns::Part part) {
    const Key key = KeyOf(svg, scale, part);
    std::shared_ptr<const std::string> packed;
    {
        std::lock_guard lock(guard);
        const auto found = drawn.find(key);
        if (found == drawn.end()) return nullptr;
        packed = found->second;
    }
    constexpr size_t most = size_t(Texture::largest) * Texture::largest * 5;
    std::string bytes;
    auto runs = std::make_shared<PixelRuns>();
    return GzipDecompress(*packed, most, bytes) && runs->FromBytes(bytes) ? runs : nullptr;
}

} // namespace engine
