// What a camera sees.
#pragma once
#include "engine/base/Matrix4.h"
#include "game/Common.h"

namespace engine {
class Camera;
enum class Eye : int;
} // namespace engine

namespace TolvanEngine::Extensions {

// Half the width and height of the camera's view, at distance 1 in perspective, and how far the given pixels move its
// centre.
Vector4 GetProjectionExtents(const engine::Camera* camera, float texelOffsetX = 0, float texelOffsetY = 0);
// The same for one eye, whose centre has an offset of its own (engine/picture/StereoRig.h).
Vector4 GetProjectionExtents(const engine::Camera& camera, engine::Eye eye, float texelOffsetX = 0,
                             float texelOffsetY = 0);
engine::Matrix4 GetProjectionMatrix(const engine::Camera* camera, float texelOffsetX = 0, float texelOffsetY = 0);
engine::Rect GetRect(const engine::Camera& camera); // in world space; for an orthographic one

} // namespace TolvanEngine::Extensions
