// The background behind everything that moves, such as the sky and the map of a battle. It is drawn once, and then only
// copied to where something has changed. Without a card that takes a fraction of the time.
#include "engine/picture/GraphicsCard.h"

#include "engine/picture/Camera.h"

#include <GLES2/gl2ext.h>

#include <algorithm>
#include <utility>

namespace engine {

using namespace graphics;

// How many of the rearmost pieces haven't changed lately.
size_t Graphics::CountStill(const Drawing& drawing) {
    constexpr int lasting = 30; // drawn frames without a change, after which none is expected
    auto& [looks, frames, pieces, format, screen, texture, framebuffer] = card->ground;
    const Camera* camera = drawing.camera;
    const bool fits = camera && camera->orthographic && !camera->effect && ViewOf(camera) == ViewOf(nullptr);
    Tiles all({1, 1}, 1);
    Drawing next(camera);
    size_t count = 0;
    for (; fits && count < std::min(looks.size(), drawing.pieces.size()); ++count) {
        const Piece& piece = drawing.pieces[count];
        if (piece.role != Piece::Draws || piece.stencil) break;
        next.pieces.assign(1, piece);
        Touch(all, next);
        const bool same = std::exchange(looks[count], all.digests[0]) == all.digests[0];
        frames[count] = same ? frames[count] + 1 : 0;
    }
    std::fill(frames.begin() + long(count), frames.end(), 0);
    return size_t(std::ranges::count_if(frames, [](int same) { return same >= lasting; }));
}

// Copies the ground to the areas being drawn, and removes its pieces from the drawing. False if there is none.
bool Graphics::LayGround(Drawing& drawing) {
    Ground& ground = card->ground;
    const size_t still = CountStill(drawing);
    const bool window = DrawsIntoWindow();
    const GLenum format = window ? GL_BGRA_EXT : GL_RGBA; // the screen's, so that bytes are simply copied
    if (ground.pieces && (!ground.frames[ground.pieces - 1] || ground.format != format)) ground.pieces = 0;
    const bool fresh = still > ground.pieces;
    if (!fresh && !ground.pieces) return false;

    const Area screen = ViewOf(nullptr);
    if (fresh) {
        ground.pieces = still;
        if (!ground.texture) {
            glGenTextures(1, &ground.texture);
            glGenFramebuffers(1, &ground.framebuffer);
        }
        if (ground.format != format || ground.screen != screen) { // reused otherwise: allocating is slow
            ground.format = format;
            ground.screen = screen;
            glBindTexture(GL_TEXTURE_2D, ground.texture);
            glTexImage2D(GL_TEXTURE_2D, 0, GLint(format), screen.width, screen.height, 0, format, GL_UNSIGNED_BYTE,
                         nullptr);
        }
        glBindFramebuffer(GL_FRAMEBUFFER, ground.framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, ground.texture, 0);
        card->changes = {screen};
    }
    DrawInto(nullptr);
    const auto end = drawing.pieces.begin() + long(ground.pieces);
    if (fresh) {
        Drawing back(drawing.camera);
        back.pieces.assign(drawing.pieces.begin(), end);
        Look(screen, true);
        const bool solid = back.camera->clearing == Camera::SolidColor;
        Clear(solid ? back.camera->background.WithAlpha(1) : Color::Black);
        DrawPieces(back, ProjectionOf(back.camera), true);
    }
    drawing.pieces.erase(drawing.pieces.begin(), end);

    glBindFramebuffer(fresh ? GL_DRAW_FRAMEBUFFER : GL_READ_FRAMEBUFFER, ground.framebuffer);
    glDisable(GL_SCISSOR_TEST);
    for (const Area& change : card->changes) {
        const auto [left, low, width, height] = Common(change, screen);
        const int right = left + width, high = low + height;
        // A window's rows are stored from the top down, so the ground's are then, too.
        const int from = window ? screen.height - low : low, to = window ? screen.height - high : high;
        if (fresh)
            glBlitFramebuffer(left, low, right, high, left, from, right, to, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        else
            glBlitFramebuffer(left, from, right, to, left, low, right, high, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    return true;
}

} // namespace engine
