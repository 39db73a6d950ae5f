// Whether a frame would show what is there already. Then it isn't drawn: a screen at which the player only looks costs
// next to nothing.
//
// A digest stands for all that goes into the picture. What a texture holds is not in it, only whether the card has that
// already; so a texture that was written, or made anew at the place of another, is drawn.
#include "engine/picture/GraphicsCard.h"

#include "engine/base/Hash.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"

#include <utility>

namespace engine {

using namespace graphics;

void Digest::Bytes(const void* data, size_t size) {
    const uint64_t both[] = {value, HashBytes(data, size)};
    value = HashBytes(both, sizeof both);
}

void Graphics::Add(Digest& digest, const Texture* texture) {
    digest.Values(texture);
    if (texture) digest.Values(texture->smooth, texture->repeat);
}

void Graphics::Add(Digest& digest, const Material& material) {
    digest.Text(material.shader_);
    for (auto& [name, value] : material.values_) digest.Text(name), digest.Values(value);
    for (auto& [name, texture] : material.textures_) digest.Text(name), Add(digest, texture.get());
    for (auto& keyword : material.keywords_) digest.Text(keyword);
    digest.Values(material.offset_);
}

Digest Graphics::LookOf(const std::vector<Drawing>& drawings) {
    Digest digest, look;
    const Material* known = nullptr; // many pieces in a row have the same
    digest.Values(Display::Size());
    for (const Drawing& drawing : drawings) {
        digest.Values(drawing.pieces.size());
        if (const Camera* camera = drawing.camera) {
            digest.Values(camera->viewport, camera->TargetSize(), camera->clearing, camera->background,
                          camera->orthographic, camera->Projection() * camera->View());
            Add(digest, camera->target.get());
            if (camera->effect) Add(digest, *camera->effect);
        }
        for (const Piece& piece : drawing.pieces) {
            digest.List(piece.mesh->vertices);
            digest.List(piece.mesh->indices);
            if (piece.world) digest.Values(*piece.world);
            if (piece.material && piece.material != known) {
                known = piece.material, look = {};
                Add(look, *known);
            }
            digest.Values(piece.material ? look.value : 0, piece.alpha, piece.stencil, piece.role, piece.copies);
            Add(digest, piece.texture);
            if (!piece.instances) continue;
            digest.List(piece.instances->places, piece.copies);
            digest.List(piece.instances->turns, piece.copies);
            digest.List(piece.instances->colors, piece.copies);
        }
    }
    return digest;
}

// Some are never sent, because they lie beside the screen. So it isn't enough to ask whether any is left.
Digest Graphics::StateOfTextures(const std::vector<Drawing>& drawings) {
    Digest digest;
    const Texture* last = nullptr;
    const auto look = [&](const Texture* texture) {
        if (texture && texture != std::exchange(last, texture))
            digest.Values(texture->card_, texture->changedFrom_, texture->changedTo_);
    };
    const auto lookAll = [&](const Material* material) {
        if (material)
            for (auto& [name, texture] : material->textures_) look(texture.get());
    };
    for (const Drawing& drawing : drawings) {
        if (drawing.camera) look(drawing.camera->target.get()), lookAll(drawing.camera->effect.get());
        for (const Piece& piece : drawing.pieces) look(piece.texture), lookAll(piece.material);
    }
    return digest;
}

} // namespace engine
