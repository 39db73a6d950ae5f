// What Graphics keeps on the card and beside it. Only its own sources include this:
//
//   Graphics.cpp           opens the card and draws a frame, one camera after the other
//   Graphics_still.cpp     finds out what of the screen has changed, and so has to be drawn
//   Graphics_ground.cpp    keeps a picture of what lies behind everything that moves
//   Graphics_textures.cpp  sends textures there, and reads pictures back
//   Graphics_pieces.cpp    joins the pieces of a drawing into few draw calls
#pragma once
#include "engine/picture/Drawing.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Shaders.h"
#include "engine/picture/Texture.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <array>
#include <optional>
#include <string_view>

namespace engine {

struct Digest { // of all that has been added, in its order
    uint64_t value = 0;

    void Bytes(const void* data, size_t size);
    void Text(std::string_view text) { Bytes(text.data(), text.size()); }
    template <class T> void List(const std::vector<T>& list, size_t most = SIZE_MAX) {
        Bytes(list.data(), std::min(list.size(), most) * sizeof(T));
    }
    template <class... T> void Values(const T&... values) { (Bytes(&values, sizeof values), ...); }
};

} // namespace engine

namespace engine::graphics {

struct Uploaded { // a texture there; `Texture::card_` is its place among them, from 1
    Texture* texture = nullptr;
    GLuint name = 0, framebuffer = 0, stencil = 0; // the last two only of one that is drawn into
    int smooth = -1, repeat = -1;                  // as it was last told
    int density = 1;                               // see Graphics::Density
    size_t placed = 0;                             // so many of a shared texture's pictures are there larger
    uint32_t state = 0;                            // another one whenever pixels are sent there
    int64_t drawnIn = 0;                           // the last frame that used it
};

struct Program { // a shader with some of its keywords switched on
    const ShaderInfo* shader = nullptr;
    std::vector<std::string> keywords;
    bool copies = false;
    GLuint name = 0;
    GLint projection = -1, offset = -1;
    std::vector<GLint> places; // of the shader's properties
};

struct Part { // a piece on its way to the card
    const Mesh* mesh;
    uint32_t firstVertex;
    Rect bounds; // on the screen, whose sides are at -1 and 1
};

struct Batch { // what one draw call draws
    Piece::Role role = Piece::Draws;
    int stencil = 0;
    Material* material = nullptr;
    Texture* texture = nullptr;
    Rect bounds; // of all its parts
    const Instances* instances = nullptr;
    uint32_t copies = 0;
    std::vector<uint32_t> parts;
    std::vector<size_t> ends; // of its indices for each drawn area
};

struct Area { // of the target, in pixels
    int left = 0, bottom = 0, width = 0, height = 0;
    bool operator==(const Area&) const = default;
};

struct Tiles { // see Graphics_still.cpp
    int side = 0, across = 0, up = 0;
    std::vector<uint64_t> digests; // row by row

    Tiles() = default;
    Tiles(Vector2 size, int side);
    void Touch(const Rect& pixels, uint64_t look);
    std::vector<Area> ChangesSince(const Tiles& before) const;
};

struct Corner { // of a triangle
    Vector2 at; // in pixels
    uint64_t look;
};

struct Ground {                      // see Graphics_ground.cpp
    std::array<uint64_t, 8> looks{}; // digests of the rearmost piece, of the rearmost two, and so on
    std::array<int, 8> frames{};     // in so many each was the same
    size_t pieces = 0;               // so many are in the picture; none: it is out of date
    GLenum format = 0;
    Area screen; // it is as large
    GLuint texture = 0, framebuffer = 0;
};

struct Card {
    bool window = false;
    bool real = false;          // not a driver that draws in software
    bool keeps = false;         // the window has its picture still after it was shown
    int density = 1;            // see Graphics::Density
    size_t leftFree = 0;        // bytes of textures that are gone; without a real card they lie idle in the heap
    int64_t grewIn = -1;        // the frame in which a texture last gave way to a larger one
    Area view;                  // what is drawn into; nothing is drawn beside it
    Held<Texture> memory;       // the screen's picture, unless that is drawn into the window itself
    Held<Texture> beforeEffect; // what a camera with an effect draws into first
    std::vector<Uploaded> textures;
    std::vector<Program> programs;
    GLuint array = 0, vertexBuffer = 0, indexBuffer = 0, white = 0, copyBuffers[3] = {};

    Tiles shown;               // what the picture was drawn from; none once that is spoilt
    uint64_t targets = 0;      // a digest of what cameras have drawn into textures
    uint32_t states = 0;       // so many were given to textures, see Uploaded
    std::vector<Area> changes; // of the screen since the last frame; they don't overlap
    std::vector<Area> drawn;   // the parts of the view that are drawn anew
    Ground ground;

    // Kept from frame to frame for their memory.
    std::vector<Vertex> vertices;
    std::vector<Vector2> places; // the vertices' on the screen, whose sides are at -1 and 1
    std::vector<uint32_t> indices;
    std::vector<Color32> band;
    std::vector<Corner> corners;
    std::vector<Part> parts;
    std::vector<Batch> batches;
    size_t batchCount = 0;
    std::vector<Rect> openMasks; // what can be seen through each, and through those around it
};
extern std::optional<Card> card; // none until Open, and again after Close
extern Graphics::Count counted;  // in this frame

bool DrawsIntoWindow();            // false: it draws into `memory`
Area ViewOf(const Camera* camera); // none: the screen
Matrix4 ProjectionOf(const Camera* camera);
void Look(const Area& view, bool screen); // `screen`: only where that has changed
void ClipTo(const Area& area);
void Clear(Color color);
Area Common(const Area& a, const Area& b);
Rect Common(const Rect& a, const Rect& b);
bool AsksForMask(const Material& material);
inline int Unsigned(float value) { return int(value + 0.5f); }

} // namespace engine::graphics
