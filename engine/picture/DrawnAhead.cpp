#include "engine/picture/DrawnAhead.h"

#include "engine/base/Hash.h"
#include "engine/base/Log.h"
#include "engine/content/FolderSource.h"
#include "engine/content/Memory.h"
#include "engine/io/Codec.h"
#include "engine/object/Unlisted.h"
#include "engine/picture/SvgPicture.h"
#include "engine/picture/Texture.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/skeleton/SkeletonFile.h"

#include <atomic>
#include <fstream>
#include <map>
#include <mutex>
#include <set>
#include <tuple>

namespace engine {

namespace {
using Key = std::tuple<uint64_t, float, PixelRuns::Part>;
struct Packed {                // takes a quarter of the picture's size
    std::string bytes;         // empty: it is in the file
    uint64_t at = 0, size = 0; // its place in the file
};
std::mutex guard;
std::map<Key, Packed> drawn;
std::map<Key, std::string> asked; // drawings that the screen waits for
std::atomic<int> atWork = 0;      // how many threads are drawing
DrawnAhead* present = nullptr;
bool larger = false;
std::ifstream kept; // the file that was checked, even if another run has replaced it since

Key KeyOf(std::string_view svg, float scale, PixelRuns::Part part) {
    return {HashBytes(svg.data(), svg.size()), scale, part};
}

// ---- the file

constexpr size_t largestFile = 64 << 20;

struct Stamp { // differs if the content or the program does
    uint64_t program = 0, content = 0;
    uint64_t larger = false; // whether it also has the sprites twice as large
};
struct Entry { // followed by its bytes. The last entry is empty, and a checksum follows
    uint64_t hash = 0;
    float scale = 1;
    uint32_t part = 0;
    uint64_t size = 0;
};
template <class T> std::string_view BytesOf(const T& value) {
    return {reinterpret_cast<const char*>(&value), sizeof value};
}

struct Sum { // a checksum of everything added, in order
    uint64_t value = 0;
    void Add(std::string_view bytes) {
        const uint64_t both[] = {value, HashBytes(bytes.data(), bytes.size())};
        value = HashBytes(both, sizeof both);
    }
};

bool Read(std::ifstream& file, std::string& bytes, uint64_t size) {
    bytes.resize(size);
    return bool(file.read(bytes.data(), std::streamsize(size)));
}
template <class T> bool Read(std::ifstream& file, T& value) {
    return bool(file.read(reinterpret_cast<char*>(&value), sizeof value));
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

// Registers the pictures in the file, which stay there, and returns its stamp; an empty one if it isn't valid.
Stamp ReadKept(const std::string& name, uint64_t program) {
    std::ifstream file(name, std::ios::binary);
    Stamp stamp;
    Sum sum;
    if (!Read(file, stamp) || stamp.program != program) return {};
    sum.Add(BytesOf(stamp));

    std::map<Key, Packed> found;
    std::string bytes;
    for (Entry entry;;) {
        if (!Read(file, entry) || entry.size > largestFile) return {};
        sum.Add(BytesOf(entry));
        if (!entry.size) break;
        found[{entry.hash, entry.scale, PixelRuns::Part(entry.part)}] = {"", uint64_t(file.tellg()), entry.size};
        if (!Read(file, bytes, entry.size)) return {};
        sum.Add(bytes);
    }
    if (uint64_t end = 0; !Read(file, end) || end != sum.value) return {};

    std::lock_guard lock(guard);
    std::erase_if(drawn, [](auto& one) { return one.second.bytes.empty(); }); // they were in the previous file
    found.merge(drawn); // not assigned: a string that becomes empty would keep its memory
    drawn = std::move(found);
    kept = std::move(file);
    return stamp;
}

std::string Bytes(const Packed& picture) { // call it with `guard` locked
    std::string bytes = picture.bytes;
    if (!bytes.empty()) return bytes;
    kept.clear();
    return kept.seekg(std::streamoff(picture.at)) && Read(kept, bytes, picture.size) ? bytes : "";
}

void Keep(const std::string& name, const Stamp& stamp) {
    Sum sum;
    std::string all;
    const auto add = [&](std::string_view bytes) {
        sum.Add(bytes);
        all += bytes;
    };
    add(BytesOf(stamp));
    {
        std::lock_guard lock(guard);
        for (auto& [key, picture] : drawn) {
            const auto& [hash, scale, part] = key;
            const std::string bytes = Bytes(picture);
            if (bytes.empty()) continue;
            if (all.size() + bytes.size() > largestFile - 1024) break;
            add(BytesOf(Entry{hash, scale, part, bytes.size()}));
            add(bytes);
        }
    }
    add(BytesOf(Entry()));
    all += BytesOf(sum.value);
    if (WriteFile(name, all))
        ReadKept(name, stamp.program); // so that they needn't be in memory, too
    else
        LogWarning("The pictures drawn ahead can't be kept in {0}", name);
}

// ---- drawing

std::set<Key> wanted; // everything in the current content

void Draw(std::string_view svg, float scale, PixelRuns::Part part) {
    const Key key = KeyOf(svg, scale, part);
    wanted.insert(key);
    if (DrawnAhead::Has(svg, scale, part)) return;
    const SvgPicture picture(svg, scale);
    if (!picture) return;
    std::string packed = GzipCompress(picture.Runs(part).ToBytes());
    std::lock_guard lock(guard);
    drawn[key] = {std::move(packed)};
}

void DrawAsked(const std::stop_token& stop) {
    while (!stop.stop_requested()) {
        decltype(asked)::node_type next;
        {
            std::lock_guard lock(guard);
            if (asked.empty()) return;
            next = asked.extract(asked.begin());
        }
        Draw(next.mapped(), std::get<float>(next.key()), std::get<PixelRuns::Part>(next.key()));
    }
}

void DrawAll(const FolderSource& content, bool larger, const std::stop_token& stop) {
    auto files = content.Contents();
    // A new player sees a film first, so pictures in films come first.
    std::string films, svg;
    for (auto& [path, name] : files)
        if (path.ends_with(".film") && content.Read(path, svg)) films += svg;
    const auto inFilms = [&films](auto& file) { return films.find('"' + file.name + '"'); };
    const auto others = std::ranges::partition(files, [&](auto& file) { return inFilms(file) != films.npos; });
    std::ranges::sort(files.begin(), others.begin(), {}, inFilms);

    const auto drawWhole = [&](std::string_view text) {
        DrawAsked(stop);
        Draw(text, 1, PixelRuns::Whole);
        if (larger) Draw(text, 2, PixelRuns::Whole);
    };
    const auto drawSprite = [&](const AssetSource::Place& file) {
        if (file.path.starts_with("sprites/") && file.path.ends_with(".svg") && content.Read(file.path, svg))
            drawWhole(svg);
    };
    const auto drawFigure = [&](const AssetSource::Place& file) {
        if (!file.path.ends_with(".skeleton")) return;
        if (const auto figure = ReadFigureAlone(content, file.name))
            for (auto& part : DrawingsOfParts(*figure)) {
                DrawAsked(stop);
                Draw(part, figure->sharpness, PixelRuns::Painted);
            }
    };
    for (auto file = files.begin(); file != others.begin() && !stop.stop_requested(); ++file) {
        drawSprite(*file);
        drawFigure(*file);
    }
    for (auto& file : files)
        if (!stop.stop_requested()) drawSprite(file);
    for (auto& file : files)
        if (!stop.stop_requested()) drawFigure(file);
    for (auto& path : content.Files())
        if (!stop.stop_requested() && path.ends_with(".portraits"))
            for (auto& portrait : DrawingsOfPortraits(content, path)) drawWhole(portrait);
}

void Forget(bool (*which)(const Key&)) {
    std::lock_guard lock(guard);
    std::erase_if(drawn, [which](auto& entry) { return which(entry.first); });
}
} // namespace

DrawnAhead::DrawnAhead(std::string folder, std::string file) : folder_(std::move(folder)), file_(std::move(file)) {
    present = this;
    Begin();
}

void DrawnAhead::DrawLarger() {
    larger = true;
    if (present) present->Begin();
}

void DrawnAhead::Begin() {
    ++atWork;
    auto work = [this, larger = larger, before = std::move(thread_)](const std::stop_token& stop) mutable {
        before = {}; // ends after its current picture
        Work(larger, stop);
    };
    thread_ = std::jthread(std::move(work));
}

void DrawnAhead::Work(bool larger, const std::stop_token& stop) {
    const UnlistedObjects figures;
    try {
        const FolderSource content(folder_);
        Stamp stamp = StampOf(content);
        stamp.larger = larger;
        const Stamp found = ReadKept(file_, stamp.program);
        if (found.content != stamp.content || (larger && !found.larger)) {
            wanted.clear();
            DrawAll(content, larger, stop);
            if (stop.stop_requested())
                stamp.content = 0; // so that the next start draws the rest
            else
                Forget([](const Key& key) { return !wanted.contains(key); });
            if (!file_.empty()) Keep(file_, stamp);
            GiveBackFreeMemory(); // drawing leaves it in many small pieces
        }
    } catch (...) { LogException("drawing ahead"); }
    --atWork;
    std::lock_guard lock(guard);
    asked.clear();
}

DrawnAhead::~DrawnAhead() {
    present = nullptr;
    thread_ = {};
    Forget([](const Key&) { return true; });
    kept = {};
}

bool DrawnAhead::Done() const { return !atWork; }

bool DrawnAhead::Has(std::string_view svg, float scale, PixelRuns::Part part) {
    const Key key = KeyOf(svg, scale, part);
    std::lock_guard lock(guard);
    return drawn.contains(key);
}

bool DrawnAhead::Awaited(std::string_view svg, float scale, PixelRuns::Part part) {
    if (!atWork) return false;
    const Key key = KeyOf(svg, scale, part);
    std::lock_guard lock(guard);
    const bool awaited = !drawn.contains(key);
    if (awaited) asked.try_emplace(key, svg);
    return awaited;
}

std::shared_ptr<const PixelRuns> DrawnAhead::Find(std::string_view svg, float scale, PixelRuns::Part part) {
    const Key key = KeyOf(svg, scale, part);
    std::string packed;
    {
        std::lock_guard lock(guard);
        const auto found = drawn.find(key);
        if (found == drawn.end()) return nullptr;
        packed = Bytes(found->second);
    }
    constexpr size_t most = size_t(Texture::largest) * Texture::largest * 5;
    // Allocating memory takes longer than unpacking a picture. So this buffer is reused, and so are the runs of a whole
    // picture once nothing else uses them.
    thread_local std::string bytes;
    thread_local std::shared_ptr<PixelRuns> last;
    auto runs = part == PixelRuns::Whole && last.use_count() == 1 ? last : std::make_shared<PixelRuns>();
    if (part == PixelRuns::Whole) last = runs;
    return GzipDecompress(packed, most, bytes) && runs->FromBytes(bytes) ? runs : nullptr;
}

} // namespace engine
