#include "engine/ui/Canvas.h"

#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/ui/CanvasPicture.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Scaler.h"

#include <algorithm>

namespace engine {

namespace {
std::vector<Canvas*>& Active() {
    static auto* active = new std::vector<Canvas*>;
    return *active;
}
} // namespace

const std::vector<Canvas*>& Canvas::All() { return Active(); }

struct Canvas::Place {
    Vector2 anchorMin, anchorMax, pivot, size, at;
    Vector3 position, scale;
    Quaternion rotation;
};

Canvas::Canvas() : picture_(std::make_unique<CanvasPicture>(*this)) {}
Canvas::~Canvas() = default;

void Canvas::OnEnable() {
    Game::SetPhase(Phase::Layout, Layout::All);
    Active().push_back(this);
    ShowDrawable();
    OnSettings();
}
void Canvas::OnDisable() {
    std::erase(Active(), this);
    HideDrawable();
    ++Graphic::listChanges;
}
void Canvas::OnSettings() {
    ++Graphic::listChanges;
    TakeBackPlace();
    if (ActiveAndEnabled()) Fit(); // so that its corners are right at once, not only after the frame
}

void Canvas::SetMode(CanvasMode value) {
    mode = value;
    OnSettings();
}
void Canvas::SetCamera(Camera* value) {
    camera = value;
    OnSettings();
}
void Canvas::SetOverrideSorting(bool value) {
    overrideSorting = value;
    OnSettings();
}
void Canvas::SetOrder(int value) { order = value; }

// ---- its place among other canvases
Canvas& Canvas::Root() const {
    const Canvas* root = this;
    for (const SceneObject* at = Owner().Parent(); at; at = at->Parent())
        if (const Canvas* one = at->Get<Canvas>()) root = one;
    return const_cast<Canvas&>(*root);
}
bool Canvas::IsRoot() const { return &Root() == this; }

bool Canvas::DrawsItself() const {
    bool root = true;
    for (const SceneObject* at = Owner().Parent(); at; at = at->Parent())
        if (const Canvas* one = at->Get<Canvas>()) {
            if (!one->Enabled()) return false;
            root = false;
        }
    return root || overrideSorting;
}

// ---- its place in front of the camera
bool Canvas::IsOverlay() const {
    const Canvas& root = Root();
    return root.mode == CanvasMode::Overlay || (root.mode == CanvasMode::ByCamera && !root.camera);
}
Camera* Canvas::ViewCamera() const {
    const Canvas& root = Root();
    if (root.mode == CanvasMode::Overlay) return nullptr;
    if (root.mode == CanvasMode::ByCamera || root.camera) return root.camera.get();
    return Camera::Main();
}
Vector2 Canvas::PixelSize() const {
    const Camera* view = ViewCamera();
    return view ? view->PixelSize() : Display::Size();
}
float Canvas::ScaleFactor() const {
    const Canvas& root = Root();
    const Scaler* scaler = root.mode == CanvasMode::InWorld ? nullptr : root.Owner().Get<Scaler>();
    return scaler && scaler->Enabled() ? scaler->Factor(PixelSize()) : 1;
}

void Canvas::Fit() {
    UIRect* rect = Owner().Rect();
    if (mode == CanvasMode::InWorld || !rect || !IsRoot()) return;
    const Vector2 pixels = PixelSize(), middle(0.5f, 0.5f);
    const float factor = ScaleFactor();
    if (!(pixels.x > 0 && pixels.y > 0 && factor > 0)) return; // a minimised window

    float unit = 1; // world units per pixel
    Vector3 center = pixels / 2;
    Quaternion rotation;
    if (const Camera* view = ViewCamera()) {
        const Vector2 seen = view->viewport.Min() * view->TargetSize() + pixels / 2;
        center = view->ScreenToWorld(Vector3(seen, planeDistance));
        unit = Distance(view->ScreenToWorld(Vector3(seen + Vector2(0, pixels.y), planeDistance)), center) / pixels.y;
        rotation = view->GetTransform().Rotation();
    }
    if (!place_)
        place_.reset(new Place{rect->AnchorMin(), rect->AnchorMax(), rect->Pivot(), rect->SizeDelta(),
                               rect->AnchoredPosition(), rect->LocalPosition(), rect->LocalScale(),
                               rect->LocalRotation()});
    rect->SetAnchors(middle, middle);
    rect->SetPivot(middle);
    rect->SetSizeDelta(pixels / factor);
    const Vector3 outer = rect->Parent() ? rect->Parent()->WorldScale() : Vector3::One;
    if (outer.x == 0 || outer.y == 0 || outer.z == 0) return;
    const float scale = unit * factor;
    rect->SetLocalScale({scale / outer.x, scale / outer.y, scale / outer.z});
    rect->SetRotation(rotation);
    rect->SetPosition(center);
}

// An interface is often created first and then moved into its canvas. Until then, a canvas inside it is a root and
// fills the whole screen. This restores the place that it had before.
void Canvas::TakeBackPlace() {
    UIRect* rect = Owner().Rect();
    if (!place_ || !rect || IsRoot()) return;
    rect->SetAnchors(place_->anchorMin, place_->anchorMax);
    rect->SetPivot(place_->pivot);
    rect->SetSizeDelta(place_->size);
    rect->SetLocalPosition(place_->position); // for its depth
    rect->SetAnchoredPosition(place_->at);
    rect->SetLocalScale(place_->scale);
    rect->SetLocalRotation(place_->rotation);
    place_ = nullptr;
}

// ---- points
bool Canvas::ScreenToLocal(const UIRect& rect, Vector2 point, Vector2& local) {
    const Canvas* canvas = rect.Owner().GetInParents<Canvas>(true);
    const Camera* view = canvas ? canvas->ViewCamera() : nullptr;
    return RayToLocal(rect, view ? view->ScreenRay(point) : Ray{Vector3(point), Vector3::Forward}, local);
}

bool Canvas::RayToLocal(const UIRect& rect, const Ray& ray, Vector2& local) {
    const Matrix4& place = rect.LocalToWorld();
    const Vector3 x = place.Column(0).XYZ(), y = place.Column(1).XYZ(), corner = place.Column(3).XYZ();
    const Vector3 across = Cross(x, y);
    const float towards = Dot(ray.direction, across);
    if (towards == 0) return false; // seen edge-on, or without any size
    const Vector3 way = ray.origin + ray.direction * (Dot(corner - ray.origin, across) / towards) - corner;
    const float xx = Dot(x, x), xy = Dot(x, y), yy = Dot(y, y), wx = Dot(way, x), wy = Dot(way, y);
    const float whole = xx * yy - xy * xy;
    if (whole == 0) return false;
    local = {(wx * yy - wy * xy) / whole, (wy * xx - wx * xy) / whole};
    return true;
}

Vector2 Canvas::WorldToScreen(const UIRect& rect, Vector3 point) {
    const Canvas* canvas = rect.Owner().GetInParents<Canvas>(true);
    const Camera* view = canvas ? canvas->ViewCamera() : nullptr;
    return view ? view->WorldToScreen(point).XY() : point.XY();
}

// ---- drawing
void Canvas::Draw(Drawing& drawing) {
    if (!DrawsItself()) return;
    if (drawing.camera) {
        const Canvas& root = Root();
        if (root.IsOverlay() || (root.mode == CanvasMode::ByCamera && root.camera != drawing.camera)) return;
    } else if (!IsOverlay())
        return;
    picture_->Draw(drawing, drawLayer, order);
}

CLASS(Canvas, Base<Component>, Member<&Canvas::mode>, Member<&Canvas::camera>, Member<&Canvas::planeDistance>,
      Member<&Canvas::overrideSorting>, Member<&Canvas::order>, Member<&Canvas::drawLayer>);

} // namespace engine
