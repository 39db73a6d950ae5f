#include "engine/picture/GraphicsCard.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"

#include <EGL/egl.h>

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
    const auto* renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    card->real = renderer && std::string_view(renderer).find("llvmpipe") == std::string_view::npos;
    card->keeps = window && !card->real &&
                  eglSurfaceAttrib(eglGetCurrentDisplay(), eglGetCurrentSurface(EGL_DRAW), EGL_SWAP_BEHAVIOR,
                                   EGL_BUFFER_PRESERVED);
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
        if (there.texture) there.texture->card_ = 0; // the rest goes with the context
    card->memory = nullptr;
    card.reset();
    counted = {};
}

void graphics::Clear(Color c) {
    glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
    for (const Area& area : card->drawn) {
        ClipTo(area);
        glClear(GL_COLOR_BUFFER_BIT);
    }
}

void graphics::ClipTo(const Area& area) { glScissor(area.left, area.bottom, area.width, area.height); }

Area graphics::ViewOf(const Camera* camera) {
    const Vector2 low = camera ? camera->viewport.Min() * camera->TargetSize() : Vector2();
    const Vector2 high = low + (camera ? camera->PixelSize() : Display::Size());
    // Each edge is rounded by itself. With a rounded width instead, the right edge could be a pixel off.
    const int left = Unsigned(low.x), bottom = Unsigned(low.y);
    return {left, bottom, Unsigned(high.x) - left, Unsigned(high.y) - bottom};
}

Matrix4 graphics::ProjectionOf(const Camera* camera) {
    if (camera) return camera->Projection() * camera->View();
    const Vector2 size = Display::Size();
    return Matrix4::Orthographic(0, size.x, 0, size.y, -10'000, 10'000);
}

void graphics::Look(const Area& view, bool screen) {
    card->view = view;
    glViewport(view.left, view.bottom, view.width, view.height);
    glEnable(GL_SCISSOR_TEST);
    card->drawn.clear();
    if (!screen) return card->drawn.push_back(view);
    for (const Area& change : card->changes)
        if (const Area area = Common(change, view); area.width && area.height) card->drawn.push_back(area);
}

void Graphics::Spoil() {
    if (!card) return;
    card->shown = {};
    card->targets = 0;
    card->ground.pieces = 0;
}

bool graphics::DrawsIntoWindow() {
    return card->window && (card->real || card->keeps) && Display::WindowSize() == Display::Size();
}

static void CopyToWindow() {
    const Vector2 size = Display::Size(), low = Display::Place().Min(), high = Display::Place().Max();
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glBlitFramebuffer(0, 0, int(size.x), int(size.y), int(low.x), int(low.y), int(high.x), int(high.y),
                      GL_COLOR_BUFFER_BIT, GL_LINEAR);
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

    // Target textures are always drawn completely, and all of them if anything in one changes.
    const size_t inner = size_t(std::ranges::count_if(cameras, [](Camera* c) { return bool(c->target); }));
    Tiles targets({1, 1}, 1);
    for (size_t i = 0; i < inner; ++i) Touch(targets, drawings[i]);
    const bool inside = std::exchange(card->targets, targets.digests[0]) != targets.digests[0];
    if (inside) counted = {};
    for (size_t i = 0; i < inner && inside; ++i) DrawCamera(*cameras[i], drawings[i]);

    // A real card draws a whole picture faster than many small parts of it.
    Tiles tiles(Display::Size(), card->real ? Display::largest : std::max(16, int(Display::Size().x) / 80));
    for (size_t i = inner; i < drawings.size(); ++i) Touch(tiles, drawings[i]);
    card->changes = tiles.ChangesSince(card->shown);
    if (card->changes.empty()) return false;
    card->shown = std::move(tiles);

    if (!inside) counted = {};
    const Area screen = ViewOf(nullptr);
    const bool laid = !card->real && LayGround(drawings[inner]);
    DrawInto(nullptr);
    Look(screen, true);
    if (!laid) Clear(Color::Black);
    for (size_t i = inner; i < cameras.size(); ++i) DrawCamera(*cameras[i], drawings[i], !laid || i > inner);

    DrawInto(nullptr);
    Look(screen, true);
    DrawPieces(over, ProjectionOf(nullptr), true);
    // A window waits when it shows the frame. Without one, the driver would queue frames, with all the memory for each.
    if (!card->window) glFinish();
    if (card->window && !DrawsIntoWindow()) CopyToWindow();
    MakeRoom();
    GiveBackRoom();
    return true;
}

// A camera with an effect draws into a texture first, which the effect's shader then draws to the target.
void Graphics::DrawCamera(Camera& camera, const Drawing& drawing, bool clears) {
    const auto [x, y, width, height] = ViewOf(&camera);
    if (width < 1 || height < 1) return;
    const auto begin = [&](Texture* target, int left, int bottom, Color ground, bool clears) {
        DrawInto(target);
        Look({left, bottom, width, height}, !target);
        if (clears) Clear(ground);
    };
    const Color ground = camera.target ? camera.background : camera.background.WithAlpha(1);
    const bool solid = clears && camera.clearing == Camera::SolidColor;
    const Matrix4 projection = ProjectionOf(&camera);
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
