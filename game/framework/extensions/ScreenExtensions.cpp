#include "game/framework/extensions/ScreenExtensions.h"

#include "game/framework/base/TolvanExtensions.h"

#include "engine/input/Input.h"
#include "engine/object/Layers.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/ui/Canvas.h"

namespace TolvanEngine::Extensions {

using engine::Camera;
using engine::Canvas;

// ---- layers

LayerMask::LayerMask(std::string_view layer) : bits(int(1u << (engine::LayerOf(layer) & 31))) {}

void LayerCullingShow(Camera& cam, LayerMask layers) { cam.mask |= layers.bits; }
void LayerCullingHide(Camera& cam, LayerMask layers) { cam.mask &= ~layers.bits; }
void LayerCullingToggle(Camera& cam, LayerMask layers) { cam.mask ^= layers.bits; }
bool LayerCullingIncludes(const Camera& cam, LayerMask layers) { return cam.mask & layers.bits; }
void LayerCullingToggle(Camera& cam, LayerMask layers, bool isOn) {
    if (LayerCullingIncludes(cam, layers) == isOn) return;
    if (isOn)
        LayerCullingShow(cam, layers);
    else
        LayerCullingHide(cam, layers);
}

// ---- the screen

engine::Rect GetScaleRect(float targetaspect) {
    const Vector2 screen = engine::Display::Size();
    const float ratio = screen.x / screen.y / targetaspect;
    if (ratio < 1) return {0, (1 - ratio) / 2, 1, ratio};
    return {(1 - 1 / ratio) / 2, 0, 1 / ratio, 1};
}

// ---- points on a canvas

// The point of the canvas that is under a screen point of the camera; zero if there is none.
static Vector3 OnCanvas(const Canvas& canvas, const Camera& seenBy, Vector2 screenPoint) {
    const UIRect& rect = *engine::Checked(canvas.Owner().Rect());
    Vector2 local;
    return Canvas::RayToLocal(rect, seenBy.ScreenRay(screenPoint), local) ? rect.ToWorld(local) : Vector3();
}

static bool StandsInWorld(const Canvas& canvas) { return canvas.Root().mode == engine::CanvasMode::InWorld; }

Vector3 CalculatePositionFromTransformToRectTransform(const Canvas& canvas, Vector3 position, const Camera& cam) {
    if (StandsInWorld(canvas)) return {};
    const Vector3 point = cam.WorldToScreen(position);
    return canvas.IsOverlay() ? point : OnCanvas(canvas, *canvas.ViewCamera(), point.XY());
}

Vector3 CalculatePositionFromMouseToRectTransform(const Canvas& canvas) {
    if (StandsInWorld(canvas)) return {};
    const Vector2 point = engine::Input::Position();
    return canvas.IsOverlay() ? Vector3(point) : OnCanvas(canvas, *canvas.ViewCamera(), point);
}

Vector3 CalculatePositionFromRectTransformToTransform(const Canvas& canvas, Vector3 position, const Camera& cam) {
    if (StandsInWorld(canvas)) return {};
    if (canvas.IsOverlay()) return cam.ScreenToWorld(position);
    return OnCanvas(canvas, cam, canvas.ViewCamera()->WorldToScreen(position).XY());
}

engine::Rect GetScreenRect(const UIRect& rectTransform, const Canvas& canvas) {
    Vector3 corners[4];
    rectTransform.WorldCorners(corners);
    const Camera* seenBy = canvas.mode == engine::CanvasMode::Overlay ? nullptr : canvas.camera.get();
    auto fromTop = [&](Vector3 corner) {
        const Vector3 point = seenBy ? seenBy->WorldToScreen(corner) : corner;
        return Vector2(point.x, engine::Display::Size().y - point.y);
    };
    return engine::Rect::Between(fromTop(corners[1]), fromTop(corners[3]));
}

} // namespace TolvanEngine::Extensions

namespace TolvanEngine {

CLASS(ScaleCamera, Base<Component>, KEEPS(ScaleCamera, m_camera), Member<&ScaleCamera::targetWidth>,
      Member<&ScaleCamera::targetHeight>, Member<&ScaleCamera::pixelsToUnits>);

void ScaleCamera::OnCreate() {
    m_camera = Owner().Get<engine::Camera>();
    SetCameraSize();
}
void ScaleCamera::SetCameraSize() { m_camera->size = TolvanExtensions::GetScaleOrthographicSize(m_camera); }
void ScaleCamera::LateUpdate() { SetCameraSize(); }

} // namespace TolvanEngine
