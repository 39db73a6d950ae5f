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
    // What the last drawn frame took. A draw call is what costs: pieces share one as long as material and texture
    // agree. It counts once, also if it draws in several places that have changed.
    struct Count {
        int drawCalls = 0, triangles = 0, pieces = 0;
    };
    static const Count& LastFrame();

    static bool Open(bool window); // on the present context: draws into the window or into a picture in memory
    static void Close();           // textures go back to being pixels only
    static bool Ready();
    // So many pixels, in each direction, the card has for one of a drawing: 2 on a large screen, so that it stays
    // sharp, else 1. A window that is made small again keeps what it has.
    static int Density();

    // Every camera, those with a target texture first, then what lies over all; of the screen only what has changed.
    // False if that is nothing.
    static bool DrawFrame();
    static void Spoil(); // the picture is lost, or somebody wants it anew: the next frame is drawn in any case
    // Textures that haven't been shown for half a second leave the card until all take no more bytes than that. They
    // are sent once more when they are drawn again. Each frame does so, and each new texture before it comes.
    static constexpr size_t mostOnCard = 224 << 20; // with 160, battles in a large window send much anew
    static void MakeRoom(size_t most = mostOnCard);
    static std::vector<Color32> Read(Texture* target = nullptr); // straight pixels from the bottom up; none: the screen

private:
    friend class Texture;
    static void Forget(Texture& texture);
    static void GiveBackRoom(); // to the system
    static uint32_t Bind(Texture& texture, bool scrolled = false);
    static void SendPixels(Texture& texture, graphics::Uploaded& there, bool fresh); // `fresh`: it has none yet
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
