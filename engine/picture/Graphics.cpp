#include "engine/picture/Graphics.h"

#include "engine/base/Log.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/DrawnAhead.h"
#include "engine/picture/Patchwork.h"
#include "engine/picture/Shaders.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <bit>
#include <cstddef>
#include <optional>

namespace engine {

namespace {

struct Card { // a texture there
    Texture* texture = nullptr;
    GLuint name = 0, framebuffer = 0, stencil = 0; // the last two only of one that is drawn into
    int smooth = -1, repeat = -1;                  // as it was last told
};

struct Program {
    const ShaderInfo* shader = nullptr;
    std::vector<std::string> keywords;
    bool copies = false;
    GLuint name = 0;
    GLint projection = -1, offset = -1;
    std::vector<GLint> places; // of the shader's properties
};

struct Batch { // what one draw call draws
    Piece::Role role = Piece::Draws;
    int stencil = 0;
    Material* material = nullptr;
    Texture* texture = nullptr;
    Rect bounds;
    const Instances* instances = nullptr;
    uint32_t copies = 0;
    std::vector<uint32_t> parts;
};

struct Part { // a piece on its way to the card
    const Mesh* mesh;
    uint32_t firstVertex;
    Rect bounds;
};

struct Device {
    bool window = false;
    Held<Texture> memory;       // stands for the screen without a window
    Held<Texture> beforeEffect; // what a camera with an effect draws into first
    std::vector<Card> cards;
    std::vector<Program> programs;
    GLuint array = 0, vertexBuffer = 0, indexBuffer = 0, white = 0, copyBuffers[3] = {};

    // Kept from frame to frame for their memory.
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Color32> band;
    std::vector<Part> parts;
    std::vector<Batch> batches;
    size_t batchCount = 0;
};
std::optional<Device> device;
Graphics::Count counted;

GLuint Compile(GLenum kind, const std::string& text) {
    GLuint shader = glCreateShader(kind);
    const char* start = text.c_str();
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    GLint fine = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
    if (!fine) {
        char message[1000] = "";
        glGetShaderInfoLog(shader, sizeof message, nullptr, message);
        LogError("A shader does not compile: {0}", message);
    }
    return shader;
}

const Program& ProgramFor(const ShaderInfo& shader, const std::vector<std::string>& keywords, bool copies = false) {
    for (auto& program : device->programs)
        if (program.shader == &shader && program.keywords == keywords && program.copies == copies) return program;
    Program program{&shader, keywords, copies, glCreateProgram()};
    const std::string head = "#version 300 es\nprecision highp float;\n";
    std::string fragment = head;
    for (std::string_view keyword : shader.keywords)
        if (std::ranges::count(keywords, keyword)) fragment.append("#define ").append(keyword).append("\n");
    fragment += "in vec2 uv;\nin vec4 color;\nin vec2 extra;\nuniform sampler2D _MainTex;\nout vec4 result;\n";
    GLuint parts[] = {
        Compile(GL_VERTEX_SHADER, head + (copies ? "#define COPIES\n" : "") + std::string(ShaderInfo::Vertex())),
        Compile(GL_FRAGMENT_SHADER, fragment + std::string(shader.fragment))};
    for (GLuint part : parts) glAttachShader(program.name, part);
    glLinkProgram(program.name);
    for (GLuint part : parts) glDeleteShader(part);
    program.projection = glGetUniformLocation(program.name, "projection");
    program.offset = glGetUniformLocation(program.name, "offset");
    for (auto& property : shader.properties)
        program.places.push_back(glGetUniformLocation(program.name, std::string(property.name).c_str()));
    return device->programs.emplace_back(std::move(program));
}

// Each colour times the alpha, rounded. Red and blue are reckoned side by side in one number, and nothing is divided.
constexpr auto Multiplied = [](Color32 color) {
    static_assert(std::endian::native == std::endian::little);
    const auto all = std::bit_cast<uint32_t>(color);
    auto times = [alpha = all >> 24](uint32_t pair) {
        pair = pair * alpha + 0x0080'0080;
        return (pair + (pair >> 8 & 0x00ff'00ff)) >> 8 & 0x00ff'00ff;
    };
    return std::bit_cast<Color32>(times(all & 0x00ff'00ff) | times(all >> 8 & 0xff) << 8 | (all & 0xff00'0000));
};

int Unsigned(float value) { return int(value + 0.5f); }

bool Joins(const Batch& batch, const Piece& piece, Texture* texture) {
    return batch.role == Piece::Draws && !batch.instances && !piece.instances && batch.stencil == piece.stencil &&
           (batch.texture == texture || !texture || !batch.texture) &&
           (batch.material == piece.material || batch.material->LooksLike(*piece.material));
}

} // namespace

const Graphics::Count& Graphics::LastFrame() { return counted; }
bool Graphics::Ready() { return device.has_value(); }

bool Graphics::Open(bool window) {
    device.emplace();
    device->window = window;
    glGenVertexArrays(1, &device->array);
    glGenBuffers(1, &device->vertexBuffer);
    glGenBuffers(1, &device->indexBuffer);
    glBindVertexArray(device->array);
    glBindBuffer(GL_ARRAY_BUFFER, device->vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, device->indexBuffer);
    auto attribute = [](GLuint index, int count, GLenum type, size_t at) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, count, type, type != GL_FLOAT, sizeof(Vertex), reinterpret_cast<void*>(at));
    };
    attribute(0, 3, GL_FLOAT, offsetof(Vertex, position));
    attribute(1, 2, GL_FLOAT, offsetof(Vertex, uv));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    attribute(3, 2, GL_FLOAT, offsetof(Vertex, extra));

    const Color32 white{255, 255, 255, 255};
    glGenTextures(1, &device->white);
    glBindTexture(GL_TEXTURE_2D, device->white);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (glGetError() == GL_NO_ERROR) return true;
    device.reset();
    return false;
}

void Graphics::Close() {
    if (!device) return;
    for (auto& card : device->cards)
        if (card.texture) card.texture->card_ = 0; // the context takes the rest with it
    device->memory = nullptr;
    device.reset();
    counted = {};
}

void Graphics::Forget(Texture& texture) {
    if (!device || !texture.card_) return;
    Card& card = device->cards[texture.card_ - 1];
    glDeleteTextures(1, &card.name);
    if (card.framebuffer) glDeleteFramebuffers(1, &card.framebuffer), glDeleteRenderbuffers(1, &card.stencil);
    card = {};
    texture.card_ = 0;
}

// ---- textures
namespace {
constexpr int pixelsOfABand = 64 * 1024;

// In bands, so that a large picture needs no second one beside it.
void Send(const Texture& texture, const std::vector<Color32>& pixels, int from, int to) {
    const int width = texture.Width();
    auto& band = device->band;
    for (int rows = 0; from < to; from += rows) {
        rows = std::min(to - from, pixelsOfABand / width);
        band.resize(size_t(rows * width));
        std::transform(pixels.begin() + from * width, pixels.begin() + (from + rows) * width, band.begin(), Multiplied);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, width, rows, GL_RGBA, GL_UNSIGNED_BYTE, band.data());
    }
}

void Send(const Texture& texture, const std::vector<Patchwork::Patch>& patches) {
    const int width = texture.Width();
    auto& band = device->band;
    std::vector<size_t> nextRuns(patches.size());
    for (int from = 0, rows = 0; from < texture.Height(); from += rows) {
        rows = std::min(texture.Height() - from, pixelsOfABand / width);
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
} // namespace

// Binds it, and sends what the card hasn't got yet.
uint32_t Graphics::Bind(Texture& texture, bool scrolled) {
    const bool fresh = !texture.card_;
    if (fresh) {
        auto free = std::ranges::find(device->cards, nullptr, &Card::texture);
        if (free == device->cards.end()) free = device->cards.emplace(free);
        free->texture = &texture;
        glGenTextures(1, &free->name);
        texture.card_ = uint32_t(free - device->cards.begin()) + 1;
    }
    Card& card = device->cards[texture.card_ - 1];
    glBindTexture(GL_TEXTURE_2D, card.name);
    if (fresh) {
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, texture.width_, texture.height_);
        texture.changedFrom_ = 0, texture.changedTo_ = texture.height_;
    }
    if (card.smooth != texture.smooth) {
        card.smooth = texture.smooth;
        for (GLenum kind : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, kind, card.smooth ? GL_LINEAR : GL_NEAREST);
    }
    if (const bool repeat = texture.repeat || scrolled; card.repeat != repeat) {
        card.repeat = repeat;
        for (GLenum kind : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
            glTexParameteri(GL_TEXTURE_2D, kind, repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    }
    const auto runs = fresh ? DrawnAhead::Find(texture.undrawn_, 1, PixelRuns::Whole) : nullptr;
    if (runs && runs->width == texture.width_ && runs->height == texture.height_)
        Send(texture, {{runs}});
    else if (auto* whole = fresh && texture.pixels_.empty() ? dynamic_cast<Patchwork*>(&texture) : nullptr)
        Send(texture, whole->patches);
    else if (texture.changedFrom_ != texture.changedTo_ && !texture.Pixels().empty())
        Send(texture, texture.pixels_, texture.changedFrom_, texture.changedTo_);
    texture.changedFrom_ = texture.changedTo_ = 0;
    return texture.card_ - 1;
}

void Graphics::DrawInto(Texture* target) {
    if (!target) {
        if (device->window) return glBindFramebuffer(GL_FRAMEBUFFER, 0);
        const int width = int(Display::Size().x), height = int(Display::Size().y);
        if (!device->memory || device->memory->Width() != width || device->memory->Height() != height)
            device->memory = MakeAsset<Texture>("screen", width, height);
        target = device->memory.get();
    }
    Card& card = device->cards[Bind(*target)];
    if (!card.framebuffer) {
        glGenFramebuffers(1, &card.framebuffer);
        glGenRenderbuffers(1, &card.stencil);
        glBindRenderbuffer(GL_RENDERBUFFER, card.stencil);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, target->width_, target->height_);
        glBindFramebuffer(GL_FRAMEBUFFER, card.framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, card.name, 0);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, card.stencil);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, card.framebuffer);
}

std::vector<Color32> Graphics::Read(Texture* target) {
    if (!device) return {};
    DrawInto(target);
    const int width = target ? target->width_ : int(Display::Size().x);
    const int height = target ? target->height_ : int(Display::Size().y);
    std::vector<Color32> pixels(size_t(width) * size_t(height));
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (auto& pixel : pixels) {
        if (!target) pixel.a = 255; // nothing shines through a screen
        if (pixel.a == 0 || pixel.a == 255) continue;
        for (uint8_t* part : {&pixel.r, &pixel.g, &pixel.b}) *part = uint8_t(std::min(*part * 255 / pixel.a, 255));
    }
    return pixels;
}

// ---- drawing
namespace {

// Takes the vertices into the world and finds the batch in which the piece can be drawn. That may be an earlier one as
// long as nothing drawn since lies under the piece, so the backgrounds of a list's cells share a call, and their texts.
void Gather(const Piece& given, const Matrix4& projection, bool flat) {
    static const Held<Material> usual = Material::DefaultUI();
    Piece piece = given;
    if (!piece.material) piece.material = usual.get();
    Texture* texture = piece.texture;
    if (auto own = piece.material->GetTexture()) texture = own.get();

    auto& vertices = device->vertices;
    const size_t first = vertices.size();
    vertices.insert(vertices.end(), piece.mesh->vertices.begin(), piece.mesh->vertices.end());
    if (piece.world) {
        const Vector3 x = piece.world->Column(0).XYZ(), y = piece.world->Column(1).XYZ();
        const Vector3 z = piece.world->Column(2).XYZ(), corner = piece.world->Column(3).XYZ();
        for (size_t i = first; i < vertices.size(); ++i) {
            Vector3& p = vertices[i].position;
            p = corner + x * p.x + y * p.y + z * p.z;
        }
    }
    const Matrix4& m = projection;
    Vector2 low(1e9f, 1e9f), high(-1e9f, -1e9f);
    for (size_t i = first; i < vertices.size(); ++i) {
        Vertex& v = vertices[i];
        if (piece.alpha < 1) v.color.a = uint8_t(Unsigned(float(v.color.a) * std::max(piece.alpha, 0.0f)));
        if (!texture) v.extra = {1, 0};
        const Vector3 p = v.position;
        const float right = m(0, 0) * p.x + m(0, 1) * p.y + m(0, 2) * p.z + m(0, 3);
        const float up = m(1, 0) * p.x + m(1, 1) * p.y + m(1, 2) * p.z + m(1, 3);
        low = {std::min(low.x, right), std::min(low.y, up)};
        high = {std::max(high.x, right), std::max(high.y, up)};
    }
    Rect bounds = flat && !piece.instances ? Rect::Between(low, high) : Rect{-1, -1, 2, 2};
    if (piece.role == Piece::Draws && !bounds.Overlaps({-1, -1, 2, 2})) return vertices.resize(first);

    Batch* home = nullptr;
    for (size_t back = 0; back < 12 && back < device->batchCount && piece.role == Piece::Draws; ++back) {
        Batch& batch = device->batches[device->batchCount - 1 - back];
        if (batch.role != Piece::Draws) break;
        if (Joins(batch, piece, texture)) {
            home = &batch;
            break;
        }
        auto covers = [&](uint32_t part) { return device->parts[part].bounds.Overlaps(bounds); };
        if (batch.bounds.Overlaps(bounds) && std::ranges::any_of(batch.parts, covers)) break;
    }
    if (!home) {
        if (device->batchCount == device->batches.size()) device->batches.emplace_back();
        home = &device->batches[device->batchCount++];
        home->parts.clear();
        home->role = piece.role, home->stencil = piece.stencil;
        home->instances = piece.instances, home->copies = piece.copies;
        home->material = piece.material, home->texture = nullptr, home->bounds = bounds;
    }
    if (texture) home->texture = texture;
    home->bounds =
        Rect::Between({std::min(home->bounds.x, bounds.x), std::min(home->bounds.y, bounds.y)},
                      {std::max(home->bounds.Max().x, bounds.Max().x), std::max(home->bounds.Max().y, bounds.Max().y)});
    home->parts.push_back(uint32_t(device->parts.size()));
    device->parts.push_back({piece.mesh, uint32_t(first), bounds});
}

// Draws the copies of a batch. A buffer that is too short for them all gives way to one value for all.
void DrawCopies(const Batch& batch, size_t count, size_t from) {
    constexpr GLuint first = 4;
    if (!device->copyBuffers[0]) glGenBuffers(3, device->copyBuffers);
    auto give = [&](GLuint index, const auto& buffer, float usual) {
        static_assert(sizeof buffer[0] == 4 * sizeof(float));
        if (buffer.size() < batch.copies) return glVertexAttrib4f(first + index, usual, usual, usual, 1);
        glBindBuffer(GL_ARRAY_BUFFER, device->copyBuffers[index]);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(batch.copies * sizeof buffer[0]), buffer.data(), GL_STREAM_DRAW);
        glEnableVertexAttribArray(first + index);
        glVertexAttribPointer(first + index, 4, GL_FLOAT, false, 0, nullptr);
        glVertexAttribDivisor(first + index, 1);
    };
    give(0, batch.instances->places, 0), give(1, batch.instances->turns, 0), give(2, batch.instances->colors, 1);
    glDrawElementsInstanced(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT, reinterpret_cast<void*>(from * 4),
                            GLsizei(batch.copies));
    for (GLuint index = 0; index < 3; ++index) glDisableVertexAttribArray(first + index);
    glBindBuffer(GL_ARRAY_BUFFER, device->vertexBuffer);
}

// The outermost mask stays in the stencil buffer until the next one opens, so that what is sorted behind its canvas can
// still ask for it by "_Stencil". Nothing else looks at it.
void SetStencil(const Batch& batch, const Material& material) {
    static constexpr GLenum comparisons[] = {GL_ALWAYS,  GL_NEVER,    GL_LESS,   GL_EQUAL, GL_LEQUAL,
                                             GL_GREATER, GL_NOTEQUAL, GL_GEQUAL, GL_ALWAYS};
    const bool draws = batch.role == Piece::Draws;
    glColorMask(draws, draws, draws, draws);
    GLenum comparison = batch.stencil || !draws ? GL_EQUAL : GL_ALWAYS;
    int value = batch.stencil;
    if (batch.role == Piece::ClosesMask) ++value;
    if (draws && !batch.stencil) {
        comparison = comparisons[std::clamp(int(material.GetFloat("_StencilComp")), 0, 8)];
        value = int(material.GetFloat("_Stencil"));
    }
    if (comparison == GL_ALWAYS) return glDisable(GL_STENCIL_TEST);
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(comparison, value, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, draws ? GL_KEEP : batch.role == Piece::OpensMask ? GL_INCR : GL_DECR);
}
} // namespace

void Graphics::DrawPieces(const Drawing& drawing, const Matrix4& projection, bool flat) {
    device->vertices.clear(), device->indices.clear(), device->parts.clear();
    device->batchCount = 0;
    for (auto& piece : drawing.pieces) Gather(piece, projection, flat);
    for (size_t i = 0; i < device->batchCount; ++i)
        for (uint32_t part : device->batches[i].parts) {
            const Part& from = device->parts[part];
            for (uint32_t index : from.mesh->indices) device->indices.push_back(from.firstVertex + index);
        }
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(device->vertices.size() * sizeof(Vertex)), device->vertices.data(),
                 GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(device->indices.size() * 4), device->indices.data(),
                 GL_STREAM_DRAW);

    size_t first = 0;
    bool masked = false;
    for (size_t i = 0; i < device->batchCount; ++i) {
        const Batch& batch = device->batches[i];
        size_t count = 0;
        for (uint32_t part : batch.parts) count += device->parts[part].mesh->indices.size();
        const size_t from = std::exchange(first, first + count);
        if (!batch.stencil && batch.role == Piece::ClosesMask) continue;
        if (!batch.stencil && batch.role == Piece::OpensMask && std::exchange(masked, true))
            glClear(GL_STENCIL_BUFFER_BIT);

        const Material& material = *batch.material;
        const ShaderInfo* shader = ShaderInfo::Find(batch.role == Piece::Draws ? material.Shader() : "Mask");
        const Program& program =
            ProgramFor(shader ? *shader : ShaderInfo::Default(), material.keywords_, batch.instances);
        glUseProgram(program.name);
        glUniformMatrix4fv(program.projection, 1, false, projection.values);
        glUniform2f(program.offset, material.offset_.x, material.offset_.y);
        for (size_t p = 0; p < program.places.size(); ++p) {
            const ShaderProperty& property = program.shader->properties[p];
            if (program.places[p] < 0 || property.kind == ShaderProperty::Texture) continue;
            Vector4 v = material.Get(property.name);
            if (property.kind == ShaderProperty::Color)
                glUniform4f(program.places[p], v.x, v.y, v.z, v.w);
            else
                glUniform1f(program.places[p], v.x);
        }
        if (batch.texture)
            Bind(*batch.texture, !material.offset_.SameKey({}));
        else
            glBindTexture(GL_TEXTURE_2D, device->white);
        SetStencil(batch, material);
        if (batch.instances)
            DrawCopies(batch, count, from);
        else
            glDrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT, reinterpret_cast<void*>(from * 4));
        ++counted.drawCalls;
        counted.triangles += int(count / 3 * std::max(batch.copies, 1u));
    }
    counted.pieces += int(device->parts.size());
    glColorMask(true, true, true, true);
    glDisable(GL_STENCIL_TEST);
}

void Graphics::DrawFrame() {
    if (!device) return;
    counted = {};
    auto clear = [](Color c, GLbitfield what) {
        glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
        glClear(what);
    };
    DrawInto(nullptr);
    glDisable(GL_SCISSOR_TEST);
    clear(Color::Black, GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);

    std::vector<Camera*> cameras = Camera::All();
    std::ranges::sort(cameras, {}, [](Camera* c) { return std::tuple(!c->target, c->depth, c->InstanceId()); });
    for (Camera* camera : cameras) {
        Drawing drawing(camera);
        drawing.Collect();
        const Vector2 corner = camera->viewport.Min() * camera->TargetSize(), size = camera->PixelSize();
        const int x = Unsigned(corner.x), y = Unsigned(corner.y), width = Unsigned(size.x), height = Unsigned(size.y);
        if (width < 1 || height < 1) continue;
        const auto begin = [&](Texture* target, int left, int bottom, Color ground, bool clears) {
            DrawInto(target);
            glViewport(left, bottom, width, height);
            glScissor(left, bottom, width, height);
            glEnable(GL_SCISSOR_TEST);
            clear(ground, GL_STENCIL_BUFFER_BIT | (clears ? GL_COLOR_BUFFER_BIT : 0));
        };
        const Color ground = camera->target ? camera->background : camera->background.WithAlpha(1);
        const bool solid = camera->clearing == Camera::SolidColor;
        auto& between = device->beforeEffect;
        if (camera->effect) {
            if (!between || between->Width() != width || between->Height() != height)
                between = MakeAsset<Texture>("before an effect", width, height);
            begin(between.get(), 0, 0, solid ? ground : Color(0, 0, 0, 0), true);
        } else
            begin(camera->target.get(), x, y, ground, solid);
        DrawPieces(drawing, camera->Projection() * camera->View(), camera->orthographic);
        if (!camera->effect) continue;

        Mesh sheet;
        sheet.AddQuad(Rect{0, 0, 1, 1}, Rect{0, 0, 1, 1}, {255, 255, 255, 255});
        Drawing passed(nullptr);
        passed.Add({.mesh = &sheet, .material = camera->effect.get(), .texture = between.get()});
        begin(camera->target.get(), x, y, ground, solid);
        DrawPieces(passed, Matrix4::Orthographic(0, 1, 0, 1, -1, 1), true);
    }

    Drawing over(nullptr);
    over.Collect();
    const Vector2 size = Display::Size();
    DrawInto(nullptr);
    glDisable(GL_SCISSOR_TEST);
    glViewport(0, 0, int(size.x), int(size.y));
    glClear(GL_STENCIL_BUFFER_BIT);
    DrawPieces(over, Matrix4::Orthographic(0, size.x, 0, size.y, -10'000, 10'000), true);
    if (!device->window) glFlush(); // a window does it when it shows the frame; else the driver hoards them
}

} // namespace engine
