// The way that a surface faces, taken from an object's space into the world's.
#pragma once
#include "engine/base/Matrix4.h"

namespace engine {

// By the transposed inverse of the object's place, so that it stays upright on a surface that was stretched.
inline Vector3 NormalToWorld(const Matrix4& worldToLocal, Vector3 normal) {
    auto along = [&](int axis) { return Dot(worldToLocal.Column(axis).XYZ(), normal); };
    return Vector3(along(0), along(1), along(2)).Normalized();
}

} // namespace engine
