// The state of Graphics, on the card and in memory. Only its own sources include this:
//
//   Graphics.cpp           opens the card and draws a frame, one camera after the other
//   Graphics_still.cpp     finds out which parts of the screen have changed and must be drawn
//   Graphics_ground.cpp    keeps a picture of everything behind what moves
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

struct Digest { // of everything added, in order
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

struct Uploaded { // a texture on the card; `Texture::card_` is its index, from 1
    Texture* texture = nullptr;
    GLuint name = 0, framebuffer = 0, stencil = 0; // the last two only for one that is drawn into
    int smooth = -1, repeat = -1;                  // as last set on the card
    int density = 1;                               // see Graphics::Density
    size_t placed = 0;                             // how many of a shared texture's pictures are there at that density
    uint32_t state = 0;                            // changes whenever pixels are sent
    int64_t drawnIn = 0;                           // the last frame that used it
};

struct Program { // a shader with some of its keywords on
    const ShaderInfo* shader = nullptr;
    std::vector<std::string> keywords;
    bool copies = false;
    GLuint name = 0;
    GLint projection = -1, offset = -1;
    std::vector<GLint> places; // of the shader's properties
};

struct Part { // a piece being sent to the card
    const Mesh* mesh;
    uint32_t firstVertex;
    Rect bounds; // on the screen, from -1 to 1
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
    std::vector<size_t> ends; // the end of its indices for each drawn area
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
    std::array<int, 8> frames{};     // how many frames each has stayed the same
    size_t pieces = 0;               // how many are in the picture; 0: it is out of date
    GLenum format = 0;
    Area screen; // the size of the picture
    GLuint texture = 0, framebuffer = 0;
};

struct Card {
    bool window = false;
    bool real = false;          // not a driver that draws in software
    bool keeps = false;         // the window still has its picture after it was shown
    int density = 1;            // see Graphics::Density
    size_t leftFree = 0;        // bytes of deleted textures; without a real card they stay unused in the heap
    int64_t grewIn = -1;        // the frame in which a texture was last replaced by a larger one
    Area view;                  // the area being drawn; nothing is drawn outside it
    Held<Texture> memory;       // the screen's picture, unless the window itself is drawn into
    Held<Texture> beforeEffect; // what a camera with an effect draws into first
    std::vector<Uploaded> textures;
    std::vector<Program> programs;
    GLuint array = 0, vertexBuffer = 0, indexBuffer = 0, white = 0, copyBuffers[3] = {};

    Tiles shown;               // what the picture was drawn from; empty after Spoil
    uint64_t targets = 0;      // a digest of what cameras have drawn into textures
    uint32_t states = 0;       // the last one given to a texture, see Uploaded
    std::vector<Area> changes; // on the screen since the last frame; they don't overlap
    std::vector<Area> drawn;   // the parts of the view to draw
    Ground ground;

    // Kept between frames to reuse their memory.
    std::vector<Vertex> vertices;
    std::vector<Vector2> places; // of the vertices on the screen, from -1 to 1
    std::vector<uint32_t> indices;
    std::vector<Color32> band;
    std::vector<Corner> corners;
    std::vector<Part> parts;
    std::vector<Batch> batches;
    size_t batchCount = 0;
    std::vector<Rect> openMasks; // the area visible through each and those around it
};
extern std::optional<Card> card; // empty before Open and after Close
extern Graphics::Count counted;  // in this frame

bool DrawsIntoWindow();            // false: it draws into `memory` instead
Area ViewOf(const Camera* camera); // null: the screen
Matrix4 ProjectionOf(const Camera* camera);
void Look(const Area& view, bool screen); // sets the area to draw; with `screen`, only its changed parts
void ClipTo(const Area& area);
void Clear(Color color);
Area Common(const Area& a, const Area& b);
Rect Common(const Rect& a, const Rect& b);
bool AsksForMask(const Material& material);
inline int Unsigned(float value) { return int(value + 0.5f); }

} // namespace engine::graphics
