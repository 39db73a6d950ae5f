#include "engine/picture/Texture.h"

#include "engine/picture/Display.h"
#include "engine/picture/DrawnAhead.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Patchwork.h"
#include "engine/picture/SharedTexture.h"
#include "engine/picture/SvgPicture.h"

#include <SDL_image.h>

#include <algorithm>
#include <utility>

namespace engine {

Texture::Texture(int width, int height, std::vector<Color32> pixels)
    : width_(width), height_(height), pixels_(std::move(pixels)), changedTo_(height) {
    // The texture that replaces the screen may be larger than `largest`.
    if (width < 1 || height < 1 || width > Display::largest || height > Display::largest)
        throw std::invalid_argument("no texture can be that large or small");
    if (!pixels_.empty()) pixels_.resize(size_t(width) * size_t(height));
}

Texture::~Texture() { Graphics::Forget(*this); }

void Texture::Write(int x, int y, int width, int height, const Color32* pixels) {
    if (x < 0 || y < 0 || width < 0 || height < 0 || x + width > width_ || y + height > height_)
        throw std::out_of_range("writing beside the texture \"" + name + "\"");
    if (pixels_.empty()) Pixels();
    drawing_.clear();
    aside_ = {};
    // Memory is initialised as the rows come: clearing a whole page at once would delay the first picture on it.
    if (const size_t rows = size_t(y + height); pixels_.size() < size_t(width_) * rows) {
        pixels_.reserve(size_t(width_) * size_t(height_));
        pixels_.resize(size_t(width_) * rows);
    }
    for (int row = 0; row < height; ++row)
        std::copy_n(pixels + row * width, width, pixels_.begin() + (y + row) * width_ + x);
    bool clean = changedFrom_ == changedTo_;
    changedFrom_ = clean ? y : std::min(changedFrom_, y);
    changedTo_ = clean ? y + height : std::max(changedTo_, y + height);
}

// ---- pictures in files. Their size is checked first, so that a false header can't use up memory.
namespace {
struct Size {
    double width = 0, height = 0;
};

uint32_t NumberAt(std::string_view bytes, size_t at) {
    uint32_t value = 0;
    for (char byte : bytes.substr(at, 4)) value = value << 8 | uint8_t(byte);
    return value;
}

// Returns only the chunks of the picture itself. The names of all others begin in lower case; the library would unpack
// even texts in them: gigabytes from a small file. Empty if the end is missing, for which the library would wait for
// ever.
std::string PartsOfPng(std::string_view bytes) {
    std::string parts(bytes.substr(0, 8));
    for (size_t at = 8, size = 0; at + 12 <= bytes.size(); at += size) {
        size = 12 + size_t(NumberAt(bytes, at));
        const std::string_view name = bytes.substr(at + 4, 4);
        if (name == "tRNS" || !(name[0] & 32)) parts += bytes.substr(at, size);
        if (name == "IEND") return parts;
    }
    return "";
}

Size PngSize(std::string_view parts) {
    if (parts.size() < 33 || parts.substr(12, 4) != "IHDR") return {}; // the library would also accept a later one
    return {double(NumberAt(parts, 16)), double(NumberAt(parts, 20))};
}

// A progressive JPEG has about ten scans. Each takes as long as the whole picture, but may have only 33 bytes.
bool HasTooManyScans(std::string_view jpeg) {
    constexpr int most = 100;
    int scans = 0;
    for (size_t at = 0; scans <= most && (at = jpeg.find("\xff\xda", at)) != jpeg.npos; at += 2) ++scans;
    return scans > most;
}

Size JpegSize(std::string_view bytes) {
    auto byte = [&](size_t i) { return i < bytes.size() ? uint8_t(bytes[i]) : 0; };
    for (size_t at = 2; at + 9 < bytes.size() && byte(at) == 0xff;) {
        int kind = byte(at + 1);
        if (kind >= 0xc0 && kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc)
            return {double(byte(at + 7) << 8 | byte(at + 8)), double(byte(at + 5) << 8 | byte(at + 6))};
        const bool bare = kind <= 1 || (kind >= 0xd0 && kind <= 0xd7); // it has no data, so no length follows
        at += kind == 0xff ? 1 : bare ? 2 : 2 + size_t(byte(at + 2) << 8 | byte(at + 3));
    }
    return {};
}

bool Fits(Size size) {
    return size.width >= 1 && size.height >= 1 && size.width <= Texture::largest && size.height <= Texture::largest;
}

Held<Texture> Take(SDL_Surface* loaded, SDL_RWops* source) {
    SDL_RWclose(source);
    SDL_Surface* surface = loaded ? SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
    SDL_FreeSurface(loaded);
    if (!surface) return nullptr;
    const int width = surface->w, height = surface->h;
    std::vector<Color32> pixels(size_t(width) * size_t(height));
    for (int row = 0; row < height; ++row) {
        auto* line = reinterpret_cast<const Color32*>(static_cast<const char*>(surface->pixels) + row * surface->pitch);
        std::copy_n(line, width, pixels.begin() + (height - 1 - row) * width);
    }
    SDL_FreeSurface(surface);
    return MakeAsset<Texture>("", width, height, std::move(pixels));
}
} // namespace

Held<Texture> Texture::Decode(std::string_view bytes) {
    const bool png = bytes.starts_with("\x89PNG\r\n\x1a\n");
    const std::string parts = png ? PartsOfPng(bytes) : "";
    if (png) bytes = parts;
    if (!Fits(png ? PngSize(bytes) : bytes.starts_with("\xff\xd8") ? JpegSize(bytes) : Size())) return nullptr;
    if (!png && HasTooManyScans(bytes)) return nullptr;
    SDL_RWops* source = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
    return Take(png ? IMG_LoadPNG_RW(source) : IMG_LoadJPG_RW(source), source);
}

static std::vector<Color32> Unpacked(const PixelRuns& runs) {
    std::vector<Color32> pixels(size_t(runs.width) * size_t(runs.height));
    runs.Unpack(pixels.data(), runs.width);
    return pixels;
}

static Held<Texture> DrawNow(std::string_view text, float scale) {
    if (const auto ready = DrawnAhead::Find(text, scale, PixelRuns::Whole))
        return MakeAsset<Texture>("", ready->width, ready->height, Unpacked(*ready));
    const SvgPicture picture(text, scale);
    if (!picture) return nullptr;
    std::vector<Color32> pixels;
    pixels.reserve(size_t(picture.Width()) * size_t(picture.Height()));
    for (int y = 0; y < picture.Height(); ++y)
        pixels.insert(pixels.end(), picture.Row(y).begin(), picture.Row(y).end());
    return MakeAsset<Texture>("", picture.Width(), picture.Height(), std::move(pixels));
}

// A picture drawn ahead stays as runs, which are sent to the card: a large picture's pixels are rarely needed.
Held<Texture> Texture::DrawSvg(std::string_view text, float scale) {
    if (scale == 1 && DrawnAhead::Has(text, 1, PixelRuns::Whole)) return DrawSvgLater(text);
    const auto [width, height] = SvgPicture::SizeOf(text, scale);
    if (scale == 1 && Graphics::Ready() && !SharedTexture::Takes(width, height)) {
        auto texture = DrawSvgLater(text);
        texture->aside_ = DrawnAside(texture->drawing_, 1, PixelRuns::Whole);
        return texture;
    }
    auto texture = DrawNow(text, scale);
    if (texture && scale == 1) texture->drawing_ = text;
    return texture;
}

Held<Texture> Texture::DrawSvgLater(std::string_view text) {
    const auto [width, height] = SvgPicture::SizeOf(text);
    if (!width) return nullptr;
    auto texture = MakeAsset<Texture>("", width, height);
    texture->drawing_ = text;
    return texture;
}

std::shared_ptr<const PixelRuns> Texture::Drawn() const {
    return aside_ ? aside_.Runs() : DrawnAhead::Find(drawing_, 1, PixelRuns::Whole);
}

const std::vector<Color32>& Texture::Pixels() const {
    if (const auto* whole = pixels_.empty() ? dynamic_cast<const Patchwork*>(this) : nullptr) {
        pixels_.resize(size_t(width_) * size_t(height_));
        for (auto& [runs, left, bottom] : whole->patches)
            runs->Unpack(&pixels_[size_t(bottom * width_ + left)], width_);
    }
    if (!pixels_.empty()) pixels_.resize(size_t(width_) * size_t(height_)); // a page may not be full yet
    if (!pixels_.empty() || drawing_.empty()) return pixels_;
    if (aside_ && aside_.Runs())
        pixels_ = Unpacked(*aside_.Runs());
    else if (auto drawn = DrawNow(drawing_, 1))
        pixels_ = std::move(drawn->pixels_);
    pixels_.resize(size_t(width_) * size_t(height_));
    return pixels_;
}

Held<Texture> Texture::Halved() const {
    const bool kept = !pixels_.empty();
    const auto& all = Pixels();
    std::vector<Color32> row(size_t(width_ / 2));
    const auto rowAt = [&](int y) {
        for (size_t x = 0; x < row.size(); ++x) {
            const Color32 *low = &all[size_t(2 * y * width_) + 2 * x], *high = low + width_;
            row[x] = low[0];
            if (low[0] == low[1] && low[0] == high[0] && low[0] == high[1]) continue; // most of our flat art
            const int alpha = low[0].a + low[1].a + high[0].a + high[1].a;
            const auto mean = [&](uint8_t Color32::* part) { // clear pixels have no colour
                const int sum = low[0].*part * low[0].a + low[1].*part * low[1].a + high[0].*part * high[0].a +
                                high[1].*part * high[1].a;
                return uint8_t(alpha ? sum / alpha : 0);
            };
            row[x] = {mean(&Color32::r), mean(&Color32::g), mean(&Color32::b), uint8_t(alpha / 4)};
        }
        return std::span<const Color32>(row);
    };
    const auto runs = std::make_shared<PixelRuns>(height_ / 2, rowAt, PixelRuns::Whole);
    if (!kept) pixels_ = std::vector<Color32>(); // rarely needed again; a mere {} would keep the memory
    return MakeAsset<Patchwork>(name, runs->width, runs->height, std::vector<Patchwork::Patch>{{runs}});
}

std::vector<Color32> Texture::RowsFromTop() const {
    std::vector<Color32> rows(Pixels().size());
    for (int row = 0; row < height_ && !rows.empty(); ++row)
        std::copy_n(pixels_.begin() + (height_ - 1 - row) * width_, width_, rows.begin() + row * width_);
    return rows;
}

std::string Texture::EncodePng() const {
    std::vector<Color32> rows = RowsFromTop();
    if (rows.empty()) return "";
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(rows.data(), width_, height_, 32, width_ * 4, SDL_PIXELFORMAT_RGBA32);
    std::string bytes(rows.size() * 5 + 4096, 0);
    SDL_RWops* target = SDL_RWFromMem(bytes.data(), int(bytes.size()));
    bool written = surface && IMG_SavePNG_RW(surface, target, 0) == 0;
    bytes.resize(written ? size_t(SDL_RWtell(target)) : 0);
    SDL_RWclose(target);
    SDL_FreeSurface(surface);
    return bytes;
}

} // namespace engine
