// Converts the direction that a surface faces from an object's space to the world's.
#pragma once
#include "engine/base/Matrix4.h"

namespace engine {

// Uses the transposed inverse of the object's matrix, so that the normal of a stretched surface stays perpendicular.
inline Vector3 NormalToWorld(const Matrix4& worldToLocal, Vector3 normal) {
    auto along = [&](int axis) { return Dot(worldToLocal.Column(axis).XYZ(), normal); };
    return Vector3(along(0), along(1), along(2)).Normalized();
}

} // namespace engine
