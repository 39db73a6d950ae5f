// Why a frame takes few draw calls: pieces that look alike are joined into a batch, and each batch is one call.
//
// Pieces come from back to front, and those in front must be drawn later. But a piece may join an earlier batch as long
// as it covers nothing that was drawn since. So two cells of a list, each with its text, take two calls:
//
//      +--------+  +--------+      pieces:   cell A, text A, cell B, text B
//      | text A |  | text B |      batches:  [cell A, cell B] [text A, text B]
//      +--------+  +--------+
//
// If cell B covered text A, it would have to come after it: [cell A] [text A] [cell B] [text B]. A piece joins the
// earliest batch that it can, so that pieces on top of it can find a batch after that.
#include "engine/picture/GraphicsCard.h"

#include "engine/base/Log.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

using namespace graphics;

Rect graphics::Common(const Rect& a, const Rect& b) {
    const Vector2 low(std::max(a.x, b.x), std::max(a.y, b.y));
    const Vector2 high(std::min(a.Max().x, b.Max().x), std::min(a.Max().y, b.Max().y));
    return {low.x, low.y, std::max(0.0f, high.x - low.x), std::max(0.0f, high.y - low.y)};
}

Area graphics::Common(const Area& a, const Area& b) {
    const int left = std::max(a.left, b.left), bottom = std::max(a.bottom, b.bottom);
    return {left, bottom, std::max(0, std::min(a.left + a.width, b.left + b.width) - left),
            std::max(0, std::min(a.bottom + a.height, b.bottom + b.height) - bottom)};
}

bool graphics::AsksForMask(const Material& material) {
    constexpr float Always = 8;
    const float asks = material.GetFloat("_StencilComp");
    return asks > 0 && asks < Always;
}

namespace {

// ---- which pieces are joined

bool Joins(const Batch& batch, const Piece& piece, Texture* texture) {
    return batch.role == Piece::Draws && !batch.instances && !piece.instances && batch.stencil == piece.stencil &&
           (batch.texture == texture || !texture || !batch.texture) &&
           (batch.material == piece.material || batch.material->LooksLike(*piece.material));
}

// How many batches back a piece looks for one to join.
constexpr size_t batchesBack = 12;

// The batch that the piece can join; null if it needs a new one. Masks keep their place: what they mask has to come
// between their two pieces.
Batch* FindBatch(const Piece& piece, Texture* texture, const Rect& bounds) {
    if (piece.role != Piece::Draws) return nullptr;
    Batch* found = nullptr;
    for (size_t back = 0; back < batchesBack && back < card->batchCount; ++back) {
        Batch& batch = card->batches[card->batchCount - 1 - back];
        if (batch.role != Piece::Draws) break;
        if (Joins(batch, piece, texture)) found = &batch;
        auto covers = [&](uint32_t part) { return card->parts[part].bounds.Overlaps(bounds); };
        if (batch.bounds.Overlaps(bounds) && std::ranges::any_of(batch.parts, covers)) break;
    }
    return found;
}

Batch& NewBatch(const Piece& piece, const Rect& bounds) {
    if (card->batchCount == card->batches.size()) card->batches.emplace_back();
    Batch& batch = card->batches[card->batchCount++];
    batch.parts.clear();
    batch.role = piece.role;
    batch.stencil = piece.stencil;
    batch.instances = piece.instances;
    batch.copies = piece.copies;
    batch.material = piece.material;
    batch.texture = nullptr;
    batch.bounds = bounds;
    return batch;
}

// Adds the piece's vertices, in world space, to those of the drawing, and returns the area of the screen that they
// cover.
Rect AddVertices(const Piece& piece, const Texture* texture, const Matrix4& projection) {
    auto& vertices = card->vertices;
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
        card->places.emplace_back(right, up);
    }
    return Rect::Between(low, high);
}

void Gather(const Piece& given, const Matrix4& projection, bool flat) {
    static const Held<Material> usual = Material::DefaultUI();
    constexpr Rect screen{-1, -1, 2, 2};
    auto& masks = card->openMasks;
    if (size_t(given.stencil) > masks.size()) return; // the camera doesn't see its mask, so nothing inside it either
    Piece piece = given;
    if (!piece.material) piece.material = usual.get();
    Texture* texture = piece.texture;
    if (auto own = piece.material->GetTexture()) texture = own.get();

    const size_t first = card->vertices.size();
    Rect bounds = AddVertices(piece, texture, projection);
    if (!flat || piece.instances) bounds = screen; // could be anywhere: perspective and copies move it

    const Rect& seen = masks.empty() ? screen : masks.back();
    if (piece.role == Piece::Draws && !bounds.Overlaps(seen)) {
        card->vertices.resize(first);
        card->places.resize(first);
        return;
    }
    if (piece.role == Piece::OpensMask)
        masks.push_back(Common(seen, bounds));
    else if (piece.role == Piece::ClosesMask && !masks.empty())
        masks.pop_back();

    Batch* batch = FindBatch(piece, texture, bounds);
    if (!batch) batch = &NewBatch(piece, bounds);
    if (texture) batch->texture = texture;
    const Rect& all = batch->bounds;
    batch->bounds = Rect::Between({std::min(all.x, bounds.x), std::min(all.y, bounds.y)},
                                  {std::max(all.Max().x, bounds.Max().x), std::max(all.Max().y, bounds.Max().y)});
    batch->parts.push_back(uint32_t(card->parts.size()));
    card->parts.push_back({piece.mesh, uint32_t(first), bounds});
}

// ---- shaders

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
    for (auto& program : card->programs)
        if (program.shader == &shader && program.keywords == keywords && program.copies == copies) return program;
    Program program{&shader, keywords, copies, glCreateProgram()};
    // High precision, because without a card each colour would be converted to a lower one and back.
    const std::string head = "#version 300 es\nprecision highp float;\nprecision highp sampler2D;\n";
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
    return card->programs.emplace_back(std::move(program));
}

// ---- drawing a batch

// Draws the copies of a batch. A buffer that is too short for them is replaced by one value for all.
void DrawCopies(const Batch& batch, size_t count, size_t from) {
    constexpr GLuint first = 4;
    if (!card->copyBuffers[0]) glGenBuffers(3, card->copyBuffers);
    auto give = [&](GLuint index, const auto& buffer, float usual) {
        static_assert(sizeof buffer[0] == 4 * sizeof(float));
        if (buffer.size() < batch.copies) return glVertexAttrib4f(first + index, usual, usual, usual, 1);
        glBindBuffer(GL_ARRAY_BUFFER, card->copyBuffers[index]);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(batch.copies * sizeof buffer[0]), buffer.data(), GL_STREAM_DRAW);
        glEnableVertexAttribArray(first + index);
        glVertexAttribPointer(first + index, 4, GL_FLOAT, false, 0, nullptr);
        glVertexAttribDivisor(first + index, 1);
    };
    give(0, batch.instances->places, 0);
    give(1, batch.instances->turns, 0);
    give(2, batch.instances->colors, 1);
    glDrawElementsInstanced(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT, reinterpret_cast<void*>(from * 4),
                            GLsizei(batch.copies));
    for (GLuint index = 0; index < 3; ++index) glDisableVertexAttribArray(first + index);
    glBindBuffer(GL_ARRAY_BUFFER, card->vertexBuffer);
}

bool NeedsStencil(const Batch& batch) {
    return batch.role == Piece::Draws && !batch.stencil && AsksForMask(*batch.material);
}

// Most masks are upright rectangles, such as those of lists. Then the card only has to clip to them, and no stencil is
// drawn. Returns the pixels whose centre is inside; nullopt for other shapes.
std::optional<Area> UprightArea(const Batch& mask, const Matrix4& projection) {
    const Part& part = card->parts[mask.parts[0]];
    if (mask.texture || part.mesh->vertices.size() != 4 || part.mesh->indices.size() != 6) return {};
    const Area& view = card->view;
    Vector2 corners[4];
    for (uint32_t i = 0; i < 4; ++i) {
        const Vector3 at = card->vertices[part.firstVertex + i].position;
        const Vector4 seen = projection * Vector4(at, 1);
        corners[i] = {(seen.x + 1) / 2 * float(view.width), (seen.y + 1) / 2 * float(view.height)};
    }
    const auto same = [](float a, float b) { return std::abs(a - b) < 0.01f; };
    const auto& [a, b, c, d] = corners;
    if (!same(a.x, b.x) || !same(b.y, c.y) || !same(c.x, d.x) || !same(d.y, a.y)) return {};
    const auto pixel = [](float edge, int most) {
        constexpr float fine = 256; // the card rounds corners to this fraction of a pixel
        return int(std::ceil(std::round(std::clamp(edge, 0.0f, float(most)) * fine) / fine - 0.5f));
    };
    const int left = pixel(std::min(a.x, c.x), view.width), right = pixel(std::max(a.x, c.x), view.width);
    const int bottom = pixel(std::min(a.y, c.y), view.height), top = pixel(std::max(a.y, c.y), view.height);
    return Area{view.left + left, view.bottom + bottom, right - left, top - bottom};
}

// The outermost mask stays in the stencil buffer until the next one opens, so that pieces sorted after its canvas can
// still use it through "_Stencil". Nothing else reads it.
void SetStencil(const Batch& batch, const Material& material, int depth) {
    static constexpr GLenum comparisons[] = {GL_ALWAYS,  GL_NEVER,    GL_LESS,   GL_EQUAL, GL_LEQUAL,
                                             GL_GREATER, GL_NOTEQUAL, GL_GEQUAL, GL_ALWAYS};
    const bool draws = batch.role == Piece::Draws;
    glColorMask(draws, draws, draws, draws);
    GLenum comparison = depth || !draws ? GL_EQUAL : GL_ALWAYS;
    int value = depth;
    if (batch.role == Piece::ClosesMask) ++value;
    if (draws && !depth && !batch.stencil) {
        comparison = comparisons[std::clamp(int(material.GetFloat("_StencilComp")), 0, 8)];
        value = int(material.GetFloat("_Stencil"));
    }
    if (comparison == GL_ALWAYS) return glDisable(GL_STENCIL_TEST);
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(comparison, value, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, draws ? GL_KEEP : batch.role == Piece::OpensMask ? GL_INCR : GL_DECR);
}

// The masks that are open as the batches are drawn. An upright rectangle only clips. Any other shape is drawn into the
// stencil buffer, which is only cleared for the few drawings that need it.
class Masks {
public:
    Masks(const Matrix4& projection, bool flat) : projection_(projection) {
        const auto end = card->batches.begin() + long(card->batchCount);
        // If a material reads the stencil buffer, every mask must be drawn into it.
        const bool asked = std::any_of(card->batches.begin(), end, NeedsStencil);
        clips_ = flat && !asked;
        if (asked) ClearStencil();
    }

    // Opens or closes a mask if the batch is one. False if the batch needn't be drawn.
    bool Take(const Batch& batch) {
        if (batch.role == Piece::Draws) return true;
        const bool opens = batch.role == Piece::OpensMask;
        if (opens ? OpenByClipping(batch) : CloseByClipping()) return false;
        if (Depth(batch)) return true;
        if (opens) ClearStencil();
        return opens; // the outermost one stays, see SetStencil
    }
    int Depth(const Batch& batch) const { return batch.stencil - clipping_; } // counts only masks in the stencil buffer
    const Area& Clip() const { return clip_; }

private:
    bool OpenByClipping(const Batch& batch) {
        const auto area = clips_ ? UprightArea(batch, projection_) : std::nullopt;
        before_.push_back(area ? std::optional(clip_) : std::nullopt);
        if (area) {
            clip_ = Common(clip_, *area);
            ++clipping_;
        }
        return area.has_value();
    }
    bool CloseByClipping() {
        if (before_.empty()) return false;
        const auto before = before_.back();
        before_.pop_back();
        if (before) {
            clip_ = *before;
            --clipping_;
        }
        return before.has_value();
    }
    void ClearStencil() const {
        // The unused depth shares its memory with the stencil: clearing both overwrites it without reading it first.
        constexpr GLbitfield both = GL_STENCIL_BUFFER_BIT | GL_DEPTH_BUFFER_BIT;
        for (const Area& area : card->drawn) {
            ClipTo(Common(clip_, area));
            glClear(both);
        }
    }

    const Matrix4& projection_;
    bool clips_ = false;
    Area clip_ = card->view;
    int clipping_ = 0;                        // how many of the open ones only clip
    std::vector<std::optional<Area>> before_; // for each open one, the clip before it; nullopt if it is a stencil
};

// Draws the triangles of a batch that are in the clip; `from` is its first index.
void DrawTriangles(const Batch& batch, size_t from, const Area& clip) {
    ++counted.drawCalls;
    for (size_t a = 0; a < batch.ends.size(); ++a) {
        const size_t start = std::exchange(from, batch.ends[a]), count = batch.ends[a] - start;
        if (!count) continue;
        ClipTo(Common(clip, card->drawn[a]));
        if (batch.instances)
            DrawCopies(batch, count, start);
        else
            glDrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT, reinterpret_cast<void*>(start * 4));
        counted.triangles += int(count / 3 * std::max(batch.copies, 1u));
    }
}

// An area of the view in coordinates from -1 to 1, with an extra pixel on each side.
Rect Around(const Area& area) {
    const Area& view = card->view;
    const Vector2 pixel(2 / float(view.width), 2 / float(view.height));
    return {float(area.left - view.left - 1) * pixel.x - 1, float(area.bottom - view.bottom - 1) * pixel.y - 1,
            float(area.width + 2) * pixel.x, float(area.height + 2) * pixel.y};
}

// Sends the vertices of all pieces and, batch by batch, the triangles that touch each drawn area.
void SendMeshes(bool flat) {
    const auto add = [](const Part& part, const Rect* near) {
        const std::vector<uint32_t>& from = part.mesh->indices;
        const Vector2* places = &card->places[part.firstVertex];
        for (size_t i = 0; i + 2 < from.size(); i += 3) {
            const Vector2 a = places[from[i]], b = places[from[i + 1]], c = places[from[i + 2]];
            if (near && (std::max({a.x, b.x, c.x}) < near->x || std::min({a.x, b.x, c.x}) > near->Max().x ||
                         std::max({a.y, b.y, c.y}) < near->y || std::min({a.y, b.y, c.y}) > near->Max().y))
                continue;
            for (size_t corner = i; corner < i + 3; ++corner) card->indices.push_back(part.firstVertex + from[corner]);
        }
    };
    for (size_t i = 0; i < card->batchCount; ++i) {
        Batch& batch = card->batches[i];
        batch.ends.clear();
        for (const Area& area : card->drawn) {
            const Rect near = Around(area);
            const bool all = !flat || batch.instances;
            for (uint32_t part : batch.parts) add(card->parts[part], all ? nullptr : &near);
            batch.ends.push_back(card->indices.size());
        }
    }
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(card->vertices.size() * sizeof(Vertex)), card->vertices.data(),
                 GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(card->indices.size() * 4), card->indices.data(), GL_STREAM_DRAW);
}
} // namespace

void Graphics::SetMaterial(const Material& material, bool masks, bool copies, const Matrix4& projection) {
    const ShaderInfo* shader = ShaderInfo::Find(masks ? "Mask" : material.Shader());
    const Program& program = ProgramFor(shader ? *shader : ShaderInfo::Default(), material.keywords_, copies);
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
}

void Graphics::DrawPieces(const Drawing& drawing, const Matrix4& projection, bool flat) {
    if (card->drawn.empty()) return;
    card->vertices.clear();
    card->places.clear();
    card->indices.clear();
    card->parts.clear();
    card->batchCount = 0;
    card->openMasks.clear();
    for (auto& piece : drawing.pieces) Gather(piece, projection, flat);
    SendMeshes(flat);

    Masks masks(projection, flat);
    size_t first = 0;
    for (size_t i = 0; i < card->batchCount; ++i) {
        const Batch& batch = card->batches[i];
        const size_t from = std::exchange(first, batch.ends.back());
        if (!masks.Take(batch) || from == first) continue;
        const Material& material = *batch.material;
        SetMaterial(material, batch.role != Piece::Draws, batch.instances, projection);
        if (batch.texture)
            Bind(*batch.texture, !material.offset_.SameKey({}));
        else
            glBindTexture(GL_TEXTURE_2D, card->white);
        SetStencil(batch, material, masks.Depth(batch));
        DrawTriangles(batch, from, masks.Clip());
    }
    counted.pieces += int(card->parts.size());
    glColorMask(true, true, true, true);
    glDisable(GL_STENCIL_TEST);
}

} // namespace engine
