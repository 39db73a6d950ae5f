#include "engine/picture/GraphicsCard.h"

#include "engine/content/Memory.h"
#include "engine/object/Time.h"
#include "engine/picture/Display.h"
#include "engine/picture/DrawnAhead.h"
#include "engine/picture/Patchwork.h"
#include "engine/picture/SharedTexture.h"
#include "engine/picture/SvgPicture.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace engine {

using namespace graphics;

namespace {
// Multiplies each colour by the alpha, rounded. Red and blue are computed together in one number, without dividing.
constexpr auto Multiplied = [](Color32 color) {
    static_assert(std::endian::native == std::endian::little);
    const auto all = std::bit_cast<uint32_t>(color);
    auto times = [alpha = all >> 24](uint32_t pair) {
        pair = pair * alpha + 0x0080'0080;
        return (pair + (pair >> 8 & 0x00ff'00ff)) >> 8 & 0x00ff'00ff;
    };
    return std::bit_cast<Color32>(times(all & 0x00ff'00ff) | times(all >> 8 & 0xff) << 8 | (all & 0xff00'0000));
};

constexpr int pixelsOfABand = 64 * 1024;

// Sends rows of a texture in bands, so that a large picture needs no full second copy.
void Send(const Texture& texture, const std::vector<Color32>& pixels, int from, int to) {
    const int width = texture.Width();
    auto& band = card->band;
    for (int rows = 0; from < to; from += rows) {
        rows = std::min(to - from, pixelsOfABand / width);
        band.resize(size_t(rows * width));
        std::transform(pixels.begin() + from * width, pixels.begin() + (from + rows) * width, band.begin(), Multiplied);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, width, rows, GL_RGBA, GL_UNSIGNED_BYTE, band.data());
    }
}

void Send(int width, int height, const std::vector<Patchwork::Patch>& patches) {
    auto& band = card->band;
    std::vector<size_t> nextRuns(patches.size());
    for (int from = 0, rows = 0; from < height; from += rows) {
        rows = std::min(height - from, pixelsOfABand / width);
        band.assign(size_t(rows * width), Color32());
        for (size_t i = 0; i < patches.size(); ++i) {
            auto& [runs, left, bottom] = patches[i];
            const int low = std::max(from, bottom), high = std::min(from + rows, bottom + runs->height);
            if (low < high)
                nextRuns[i] =
                    runs->UnpackRows(nextRuns[i], high - low, &band[size_t((low - from) * width + left)], width);
        }
        std::ranges::transform(band, band.begin(), Multiplied);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, width, rows, GL_RGBA, GL_UNSIGNED_BYTE, band.data());
    }
}

// While a drawing is still being drawn ahead for a larger screen, its texture stays as it is.
int DensityOf(const Texture& texture, int present) {
    const int wanted = Graphics::Density();
    if (wanted == 1 || std::max(texture.Width(), texture.Height()) * wanted > Texture::largest) return 1;
    const auto* shared = dynamic_cast<const SharedTexture*>(&texture);
    const auto awaited = [wanted](const std::string& svg) {
        return !svg.empty() && DrawnAhead::Awaited(svg, float(wanted), PixelRuns::Whole);
    };
    if (!shared && texture.Drawing().empty()) return 1;
    if (present == wanted) return wanted;
    if (!shared) return awaited(texture.Drawing()) ? present : wanted;
    const auto drawn = [](const SharedTexture::Placed& one) { return !one.svg.empty(); };
    if (std::ranges::none_of(shared->placed, drawn)) return 1;
    // Asks about every drawing, because those that are asked for are drawn first.
    return std::ranges::count_if(shared->placed, awaited, &SharedTexture::Placed::svg) ? present : wanted;
}

size_t SizeOf(const Texture& texture, int density) {
    return size_t(texture.Width()) * size_t(texture.Height()) * size_t(density * density) * sizeof(Color32);
}
size_t SizeOf(const Uploaded& one) { return one.texture ? SizeOf(*one.texture, one.density) : 0; }

// Returns one picture of a shared texture enlarged twofold, in the same way as the card would.
std::vector<Color32> Doubled(const Texture& page, const SharedTexture::Placed& one) {
    const auto at = [&](int x, int y) {
        x = one.left + std::clamp(x, 0, one.width - 1);
        y = one.bottom + std::clamp(y, 0, one.height - 1);
        return Multiplied(page.Pixels()[size_t(y * page.Width() + x)]);
    };
    std::vector<Color32> pixels;
    pixels.reserve(size_t(one.width * one.height) * 4);
    for (int y = 0; y < one.height * 2; ++y)
        for (int x = 0; x < one.width * 2; ++x) {
            const int besideX = x / 2 + x % 2 * 2 - 1, besideY = y / 2 + y % 2 * 2 - 1;
            const Color32 a = at(x / 2, y / 2), b = at(besideX, y / 2), c = at(x / 2, besideY),
                          d = at(besideX, besideY);
            const auto mixed = [&](uint8_t Color32::* part) {
                return uint8_t((a.*part * 9 + b.*part * 3 + c.*part * 3 + d.*part + 8) / 16);
            };
            pixels.push_back({mixed(&Color32::r), mixed(&Color32::g), mixed(&Color32::b), mixed(&Color32::a)});
        }
    return pixels;
}

void SendDoubled(const SharedTexture& page, const SharedTexture::Placed& one) {
    const auto picture = one.svg.empty() ? nullptr : Texture::DrawSvg(one.svg, 2);
    if (!picture) {
        glTexSubImage2D(GL_TEXTURE_2D, 0, one.left * 2, one.bottom * 2, one.width * 2, one.height * 2, GL_RGBA,
                        GL_UNSIGNED_BYTE, Doubled(page, one).data());
        return;
    }
    auto pixels = SharedTexture::WithMargin(*picture);
    std::ranges::transform(pixels, pixels.begin(), Multiplied);
    glTexSubImage2D(GL_TEXTURE_2D, 0, one.left * 2 + 1, one.bottom * 2 + 1, picture->Width() + 2, picture->Height() + 2,
                    GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
}

// Sends the pictures of a texture twice as large.
void SendDrawings(const Texture& texture, Uploaded& there) {
    if (const auto* shared = dynamic_cast<const SharedTexture*>(&texture)) {
        while (there.placed < shared->placed.size()) SendDoubled(*shared, shared->placed[there.placed++]);
        return;
    }
    auto runs = DrawnAhead::Find(texture.Drawing(), 2, PixelRuns::Whole);
    if (!runs) runs = std::make_shared<PixelRuns>(SvgPicture(texture.Drawing(), 2).Runs(PixelRuns::Whole));
    const int width = texture.Width() * 2, height = texture.Height() * 2;
    if (runs->width <= width && runs->height <= height) Send(width, height, {{runs}});
}
} // namespace

int Graphics::Density() {
    if (!card) return 1;
    constexpr float unseen = 1.1f; // up to this enlargement a picture looks as sharp as the letters
    const Vector2 size = Display::Size() / Vector2(1334, 750);
    if (card->density == 1 && std::min(size.x, size.y) > unseen) {
        card->density = 2;
        DrawnAhead::DrawLarger();
    }
    return card->density;
}

// Binds a texture, and sends the pixels that the card doesn't have yet.
uint32_t Graphics::Bind(Texture& texture, bool scrolled) {
    const int present = texture.card_ ? card->textures[texture.card_ - 1].density : 1;
    int density = DensityOf(texture, present);
    // Enlarges only one per frame, so that the game doesn't freeze when its window has grown.
    if (texture.card_ && density > present && std::exchange(card->grewIn, Time::Frame()) == Time::Frame())
        density = present;
    if (density != present) Forget(texture);
    const bool fresh = !texture.card_;
    if (fresh) {
        MakeRoom(mostOnCard - std::min(mostOnCard, SizeOf(texture, density)));
        auto free = std::ranges::find(card->textures, nullptr, &Uploaded::texture);
        if (free == card->textures.end()) free = card->textures.emplace(free);
        free->texture = &texture;
        glGenTextures(1, &free->name);
        texture.card_ = uint32_t(free - card->textures.begin()) + 1;
    }
    Uploaded& there = card->textures[texture.card_ - 1];
    there.drawnIn = Time::Frame();
    glBindTexture(GL_TEXTURE_2D, there.name);
    const bool sends = fresh || texture.changedFrom_ != texture.changedTo_;
    if (sends) there.state = ++card->states;
    if (fresh) {
        there.density = density;
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, texture.width_ * density, texture.height_ * density);
        texture.changedFrom_ = 0;
        texture.changedTo_ = texture.height_;
    }
    if (there.smooth != texture.smooth) {
        there.smooth = texture.smooth;
        for (GLenum kind : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, kind, there.smooth ? GL_LINEAR : GL_NEAREST);
    }
    if (const bool repeat = texture.repeat || scrolled; there.repeat != repeat) {
        there.repeat = repeat;
        for (GLenum kind : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
            glTexParameteri(GL_TEXTURE_2D, kind, repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    }
    if (sends) SendPixels(texture, there, fresh);
    texture.changedFrom_ = texture.changedTo_ = 0;
    return texture.card_ - 1;
}

void Graphics::SendPixels(Texture& texture, Uploaded& there, bool fresh) {
    const auto runs = fresh && there.density == 1 ? texture.Drawn() : nullptr;
    if (there.density > 1)
        SendDrawings(texture, there);
    else if (runs && runs->width == texture.width_ && runs->height == texture.height_)
        Send(texture.width_, texture.height_, {{runs}});
    else if (auto* whole = fresh && texture.pixels_.empty() ? dynamic_cast<Patchwork*>(&texture) : nullptr)
        Send(texture.width_, texture.height_, whole->patches);
    else if (texture.changedFrom_ != texture.changedTo_) {
        if (texture.pixels_.empty()) texture.Pixels();
        const int written = int(texture.pixels_.size()) / texture.width_; // rows; a shared texture fills up from below
        if (written)
            Send(texture, texture.pixels_, texture.changedFrom_, std::min(texture.changedTo_, written));
        else // nothing has been drawn into it yet: a card would show old memory
            Send(texture.width_, texture.height_, {});
    }
    if (texture.drawing_.empty()) return;
    texture.pixels_ = std::vector<Color32>(); // rarely needed again; a mere {} would keep the memory
    texture.aside_ = {};
}

void Graphics::DrawInto(Texture* target) {
    if (!target) {
        if (DrawsIntoWindow()) return glBindFramebuffer(GL_FRAMEBUFFER, 0);
        const int width = int(Display::Size().x), height = int(Display::Size().y);
        if (!card->memory || card->memory->Width() != width || card->memory->Height() != height)
            card->memory = MakeAsset<Texture>("screen", width, height);
        target = card->memory.get();
    }
    Uploaded& there = card->textures[Bind(*target)];
    if (!there.framebuffer) {
        glGenFramebuffers(1, &there.framebuffer);
        glGenRenderbuffers(1, &there.stencil);
        glBindRenderbuffer(GL_RENDERBUFFER, there.stencil);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, target->width_, target->height_);
        glBindFramebuffer(GL_FRAMEBUFFER, there.framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, there.name, 0);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, there.stencil);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, there.framebuffer);
}

std::vector<Color32> Graphics::Read(Texture* target) {
    if (!card) return {};
    // A window that doesn't keep its picture alternates between two: the one that could be read now is older.
    if (!target && DrawsIntoWindow() && !card->keeps) {
        Spoil();
        DrawFrame();
    }
    DrawInto(target);
    const int width = target ? target->width_ : int(Display::Size().x);
    const int height = target ? target->height_ : int(Display::Size().y);
    std::vector<Color32> pixels(size_t(width) * size_t(height));
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (auto& pixel : pixels) {
        if (!target) pixel.a = 255; // a screen is opaque
        if (pixel.a == 0 || pixel.a == 255) continue;
        for (uint8_t* part : {&pixel.r, &pixel.g, &pixel.b}) *part = uint8_t(std::min(*part * 255 / pixel.a, 255));
    }
    return pixels;
}

void Graphics::Forget(Texture& texture) {
    if (!card || !texture.card_) return;
    Uploaded& there = card->textures[texture.card_ - 1];
    card->leftFree += SizeOf(there);
    glDeleteTextures(1, &there.name);
    if (there.framebuffer) {
        glDeleteFramebuffers(1, &there.framebuffer);
        glDeleteRenderbuffers(1, &there.stencil);
    }
    there = {};
    texture.card_ = 0;
}

// Those not shown for longest go first, such as the pictures of closed screens. Textures that cameras have drawn into
// stay, since only the card has their pixels.
void Graphics::MakeRoom(size_t most) {
    constexpr int lasting = 30; // frames
    size_t all = 0;
    for (auto& one : card->textures) all += SizeOf(one);
    if (all <= most) return;
    std::vector<Uploaded*> unseen;
    for (auto& one : card->textures)
        if (one.texture && !one.framebuffer && one.drawnIn < Time::Frame() - lasting) unseen.push_back(&one);
    std::ranges::sort(unseen, {}, &Uploaded::drawnIn);
    for (Uploaded* one : unseen) {
        if (all <= most) break;
        all -= SizeOf(*one);
        Forget(*one->texture);
    }
}

void Graphics::GiveBackRoom() {
    constexpr size_t worth = 16 << 20; // bytes; giving back takes some milliseconds
    if (card->leftFree < worth) return;
    card->leftFree = 0;
    GiveBackFreeMemory();
}

} // namespace engine
