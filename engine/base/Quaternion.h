// A rotation in space.
//
// Euler angles are degrees, applied in the order z, x, y about the parent's axes. With x right, y up and z away from
// the viewer, a positive angle about z turns counter-clockwise on the screen, as in the plane.
// a * b turns by b first, then by a.
#pragma once
#include "engine/base/Vector.h"

namespace engine {

struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static Quaternion Euler(Vector3 degrees);
    static Quaternion Euler(float x, float y, float z) { return Euler({x, y, z}); }
    static Quaternion AxisAngle(Vector3 axis, float degrees);
    // Turns z to `forward` and y as near to `up` as possible. No rotation for a zero direction.
    static Quaternion Look(Vector3 forward, Vector3 up = Vector3::Up);

    Vector3 Angles() const; // the Euler angles, each from 0 to below 360
    Quaternion Inverse() const;
    Quaternion Normalized() const;

    friend Quaternion operator*(Quaternion a, Quaternion b);
    friend Vector3 operator*(Quaternion q, Vector3 v); // v turned
    // Approximate. The negated quaternion turns the same way, but counts as different.
    friend bool operator==(Quaternion a, Quaternion b);
};

// The shorter way round, at even speed; t is clamped to 0 to 1.
Quaternion Slerp(Quaternion a, Quaternion b, float t);

} // namespace engine
