#include "game/framework/extensions/ScreenExtensions.h"

#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/NumberExtensions.h"

#include "engine/input/Input.h"
#include "engine/object/Layers.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/picture/StereoRig.h"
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

// ---- what a camera sees

Vector4 GetProjectionExtents(const Camera* camera, float texelOffsetX, float texelOffsetY) {
    if (!camera) return {};
    const float height = camera->orthographic ? camera->size : std::tan(camera->fieldOfView * 0.008726646f);
    const float width = height * camera->Aspect();
    const Vector2 half = camera->PixelSize() * 0.5f;
    return {width, height, width / half.x * texelOffsetX, height / half.y * texelOffsetY};
}

Vector4 GetProjectionExtents(const Camera& camera, engine::Eye eye, float texelOffsetX, float texelOffsetY) {
    const engine::Matrix4 back = engine::StereoProjection(camera, eye).Inverse();
    auto atDistanceOne = [&](float corner) {
        const Vector3 seen = back.Point({corner, corner, 0.95f});
        return seen.XY() / -seen.z;
    };
    const Vector2 low = atDistanceOne(-1), high = atDistanceOne(1), half = (high - low) / 2;
    const Vector2 centre = (low + high) / 2 + half / (camera.PixelSize() * 0.5f) * Vector2(texelOffsetX, texelOffsetY);
    return {half.x, half.y, centre.x, centre.y};
}

engine::Matrix4 GetProjectionMatrix(const Camera* camera, float texelOffsetX, float texelOffsetY) {
    if (!camera) return {};
    const Vector4 e = GetProjectionExtents(camera, texelOffsetX, texelOffsetY);
    const float left = e.z - e.x, right = e.z + e.x, bottom = e.w - e.y, top = e.w + e.y;
    const float near = camera->near, far = camera->far;
    return camera->orthographic
               ? GetOrthographicProjection(left, right, bottom, top, near, far)
               : GetPerspectiveProjection(left * near, right * near, bottom * near, top * near, near, far);
}

engine::Rect GetScaleRect(float targetaspect) {
    const Vector2 screen = engine::Display::Size();
    const float ratio = screen.x / screen.y / targetaspect;
    if (ratio < 1) return {0, (1 - ratio) / 2, 1, ratio};
    return {(1 - 1 / ratio) / 2, 0, 1 / ratio, 1};
}

engine::Rect GetRect(const Camera& camera) {
    const Vector2 size(2 * camera.size * camera.Aspect(), 2 * camera.size);
    const Vector2 corner = camera.GetTransform().Position().XY() - size / 2;
    return {corner.x, corner.y, size.x, size.y};
}

// ---- points on a canvas

// Where the canvas lies under a screen point of the camera; zero if it doesn't.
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
