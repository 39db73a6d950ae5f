#include "game/shelf/extensions/CameraExtensions.h"

#include "engine/picture/Camera.h"
#include "engine/picture/StereoRig.h"
#include "game/shelf/extensions/NumberExtensions.h"

namespace TolvanEngine::Extensions {

using engine::Camera;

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

engine::Rect GetRect(const Camera& camera) {
    const Vector2 size(2 * camera.size * camera.Aspect(), 2 * camera.size);
    const Vector2 corner = camera.GetTransform().Position().XY() - size / 2;
    return {corner.x, corner.y, size.x, size.y};
}

} // namespace TolvanEngine::Extensions
