#include "engine/picture/GraphicsCard.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"

#include <algorithm>
#include <cstddef>

namespace engine {

using namespace graphics;

std::optional<Card> graphics::card;
Graphics::Count graphics::counted;

const Graphics::Count& Graphics::LastFrame() { return counted; }
bool Graphics::Ready() { return card.has_value(); }

bool Graphics::Open(bool window) {
    card.emplace();
    card->window = window;
    glGenVertexArrays(1, &card->array);
    glGenBuffers(1, &card->vertexBuffer);
    glGenBuffers(1, &card->indexBuffer);
    glBindVertexArray(card->array);
    glBindBuffer(GL_ARRAY_BUFFER, card->vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, card->indexBuffer);
    auto attribute = [](GLuint index, int count, GLenum type, size_t at) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, count, type, type != GL_FLOAT, sizeof(Vertex), reinterpret_cast<void*>(at));
    };
    attribute(0, 3, GL_FLOAT, offsetof(Vertex, position));
    attribute(1, 2, GL_FLOAT, offsetof(Vertex, uv));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    attribute(3, 2, GL_FLOAT, offsetof(Vertex, extra));

    const Color32 white{255, 255, 255, 255};
    glGenTextures(1, &card->white);
    glBindTexture(GL_TEXTURE_2D, card->white);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (glGetError() == GL_NO_ERROR) return true;
    card.reset();
    return false;
}

void Graphics::Close() {
    if (!card) return;
    for (auto& there : card->textures)
        if (there.texture) there.texture->card_ = 0; // the context takes the rest with it
    card->memory = nullptr;
    card.reset();
    counted = {};
}

static void Clear(Color c, GLbitfield what) {
    glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
    glClear(what);
}

void graphics::ClipTo(const Area& area) { glScissor(area.left, area.bottom, area.width, area.height); }

void graphics::Look(const Area& view) {
    card->view = view;
    glViewport(view.left, view.bottom, view.width, view.height);
    glEnable(GL_SCISSOR_TEST);
    ClipTo(view);
}

void Graphics::Spoil() {
    if (card) card->shown.reset();
}

bool Graphics::DrawFrame() {
    if (!card) return false;
    std::vector<Camera*> cameras = Camera::All();
    std::ranges::sort(cameras, {}, [](Camera* c) { return std::tuple(!c->target, c->depth, c->InstanceId()); });
    std::vector<Drawing> drawings;
    drawings.reserve(cameras.size() + 1);
    for (Camera* camera : cameras) drawings.emplace_back(camera).Collect();
    Drawing& over = drawings.emplace_back(nullptr);
    over.Collect();

    const Digest look = LookOf(drawings);
    if (card->shown == std::pair(look, StateOfTextures(drawings))) return false;

    counted = {};
    DrawInto(nullptr);
    glDisable(GL_SCISSOR_TEST);
    Clear(Color::Black, GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    for (size_t i = 0; i < cameras.size(); ++i) DrawCamera(*cameras[i], drawings[i]);

    const Vector2 size = Display::Size();
    DrawInto(nullptr);
    Look({0, 0, int(size.x), int(size.y)});
    glClear(GL_STENCIL_BUFFER_BIT);
    DrawPieces(over, Matrix4::Orthographic(0, size.x, 0, size.y, -10'000, 10'000), true);
    if (!card->window) glFlush(); // a window does it when it shows the frame; else the driver hoards them
    card->shown.emplace(look, StateOfTextures(drawings));
    return true;
}

// A camera with an effect draws into a texture first. That goes through the effect's shader on its way to the target.
void Graphics::DrawCamera(Camera& camera, const Drawing& drawing) {
    const Vector2 corner = camera.viewport.Min() * camera.TargetSize(), size = camera.PixelSize();
    const int x = Unsigned(corner.x), y = Unsigned(corner.y), width = Unsigned(size.x), height = Unsigned(size.y);
    if (width < 1 || height < 1) return;
    const auto begin = [&](Texture* target, int left, int bottom, Color ground, bool clears) {
        DrawInto(target);
        Look({left, bottom, width, height});
        Clear(ground, GL_STENCIL_BUFFER_BIT | (clears ? GL_COLOR_BUFFER_BIT : 0));
    };
    const Color ground = camera.target ? camera.background : camera.background.WithAlpha(1);
    const bool solid = camera.clearing == Camera::SolidColor;
    const Matrix4 projection = camera.Projection() * camera.View();
    if (!camera.effect) {
        begin(camera.target.get(), x, y, ground, solid);
        return DrawPieces(drawing, projection, camera.orthographic);
    }

    auto& between = card->beforeEffect;
    if (!between || between->Width() != width || between->Height() != height)
        between = MakeAsset<Texture>("before an effect", width, height);
    begin(between.get(), 0, 0, solid ? ground : Color(0, 0, 0, 0), true);
    DrawPieces(drawing, projection, camera.orthographic);

    Mesh sheet;
    sheet.AddQuad(Rect{0, 0, 1, 1}, Rect{0, 0, 1, 1}, {255, 255, 255, 255});
    Drawing passed(nullptr);
    passed.Add({.mesh = &sheet, .material = camera.effect.get(), .texture = between.get()});
    begin(camera.target.get(), x, y, ground, solid);
    DrawPieces(passed, Matrix4::Orthographic(0, 1, 0, 1, -1, 1), true);
}

} // namespace engine
