#include "engine/picture/SvgPicture.h"

#include "engine/picture/Texture.h"

#include <SDL_image.h>

#include <charconv>
#include <cmath>

namespace engine {

static std::pair<double, double> OwnSize(std::string_view text) {
    size_t from = text.find("<svg");
    if (from == text.npos) return {};
    std::string_view tag = text.substr(from, text.find('>', from) - from);
    auto numbers = [&](std::string_view attribute) {
        std::vector<double> found;
        size_t at = tag.find(attribute);
        if (at == tag.npos) return found;
        at += attribute.size();
        if (at >= tag.size()) return found;
        const char quote = tag[at++], *end = tag.data() + std::min(tag.find(quote, at), tag.size());
        for (const char* p = tag.data() + at; p < end;) {
            double value = 0;
            auto [next, error] = std::from_chars(p, end, value);
            if (error == std::errc()) found.push_back(value);
            p = next == p ? p + 1 : next;
        }
        return found;
    };
    auto width = numbers(" width="), height = numbers(" height="), box = numbers(" viewBox=");
    if (!width.empty() && !height.empty()) return {width[0], height[0]};
    return box.size() == 4 ? std::pair(box[2], box[3]) : std::pair(0.0, 0.0);
}

std::pair<int, int> SvgPicture::SizeOf(std::string_view text, float scale) {
    auto [width, height] = OwnSize(text);
    width = std::ceil(width * scale);
    height = std::ceil(height * scale);
    if (width >= 1 && height >= 1 && width <= Texture::largest && height <= Texture::largest)
        return {int(width), int(height)};
    return {};
}

SvgPicture::SvgPicture(std::string_view text, float scale) {
    const auto [width, height] = SizeOf(text, scale);
    if (!width) return;
    SDL_RWops* source = SDL_RWFromConstMem(text.data(), int(text.size()));
    surface_ = IMG_LoadSizedSVG_RW(source, width, height);
    SDL_RWclose(source);
    if (!surface_ || surface_->format->format == SDL_PIXELFORMAT_RGBA32) return;
    SDL_FreeSurface(std::exchange(surface_, SDL_ConvertSurfaceFormat(surface_, SDL_PIXELFORMAT_RGBA32, 0)));
}

SvgPicture::~SvgPicture() { SDL_FreeSurface(surface_); }

int SvgPicture::Width() const { return surface_ ? surface_->w : 0; }
int SvgPicture::Height() const { return surface_ ? surface_->h : 0; }

std::span<const Color32> SvgPicture::Row(int y) const {
    const char* row = static_cast<const char*>(surface_->pixels) + (surface_->h - 1 - y) * surface_->pitch;
    return {reinterpret_cast<const Color32*>(row), size_t(surface_->w)};
}

PixelRuns SvgPicture::Runs(PixelRuns::Part part) const {
    return {Height(), [this](int y) { return Row(y); }, part};
}

} // namespace engine
