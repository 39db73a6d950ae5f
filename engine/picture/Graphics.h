// The graphics card. It draws what the cameras see; only its source knows OpenGL. Everything else works without it.
#pragma once
#include "engine/base/Color.h"

#include <cstdint>
#include <vector>

namespace engine {

class Camera;
class Drawing;
class Material;
class Texture;
struct Digest;
struct Matrix4;
struct Piece;
namespace graphics {
struct Tiles;
struct Uploaded;
} // namespace graphics

class Graphics {
public:
    // The cost of the last drawn frame, mainly draw calls: pieces with the same material and texture can share one. It
    // counts once, even if it draws several changed areas.
    struct Count {
        int drawCalls = 0, triangles = 0, pieces = 0;
    };
    static const Count& LastFrame();

    static bool Open(bool window); // on the current context: draws to the window or to a picture in memory
    static void Close();           // textures are only pixels again
    static bool Ready();
    // How many pixels on the card, in each direction, one pixel of a drawing gets: 2 on a large screen, so that it
    // stays sharp, else 1. It doesn't go down when the window gets small again.
    static int Density();

    // Draws every camera, those with a target texture first, then the overlays. On the screen it only draws what has
    // changed; false if nothing has.
    static bool DrawFrame();
    static void Spoil(); // the picture is lost or must be drawn again: forces the next frame to be drawn
    // Removes textures that haven't been shown for half a second from the card, until the rest take at most `most`
    // bytes. They are sent again when next drawn. Called each frame, and before each new texture.
    static constexpr size_t mostOnCard = 224 << 20; // with 160, battles in a large window resend a lot
    static void MakeRoom(size_t most = mostOnCard);
    static std::vector<Color32> Read(Texture* target = nullptr); // straight alpha, bottom row first; null: the screen

private:
    friend class Texture;
    static void Forget(Texture& texture);
    static void GiveBackRoom(); // returns the memory of deleted textures to the system
    static uint32_t Bind(Texture& texture, bool scrolled = false);
    static void SendPixels(Texture& texture, graphics::Uploaded& there, bool fresh); // `fresh`: the card has none yet
    static void DrawInto(Texture* target);
    static void DrawCamera(Camera& camera, const Drawing& drawing, bool clears = true);
    static size_t CountStill(const Drawing& drawing);
    static bool LayGround(Drawing& drawing);
    static void SetMaterial(const Material& material, bool masks, bool copies, const Matrix4& projection);
    static void DrawPieces(const Drawing& drawing, const Matrix4& projection, bool flat);

    static void Add(Digest& digest, const Material& material);
    static void Add(Digest& digest, const Piece& piece, const Material& material);
    static void Touch(graphics::Tiles& tiles, const Drawing& drawing);
};

} // namespace engine
