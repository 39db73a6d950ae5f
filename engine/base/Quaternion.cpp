#include "engine/base/Quaternion.h"

#include "engine/base/Maths.h"

#include <algorithm>

namespace engine {

namespace {

float Dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

Quaternion OfAxes(Vector3 right, Vector3 up, Vector3 forward) { // the axes have unit length and are at right angles
    float trace = right.x + up.y + forward.z;
    if (trace > 0) {
        float s = std::sqrt(trace + 1) * 2;
        return {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
    }
    if (right.x >= up.y && right.x >= forward.z) {
        float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
        return {s / 4, (right.y + up.x) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
    }
    if (up.y >= forward.z) {
        float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
        return {(right.y + up.x) / s, s / 4, (up.z + forward.y) / s, (forward.x - right.z) / s};
    }
    float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
    return {(forward.x + right.z) / s, (up.z + forward.y) / s, s / 4, (right.y - up.x) / s};
}

float Turn(float radians) {
    float degrees = radians * RadiansToDegrees;
    if (std::fabs(degrees) < 0.0001f) return 0; // avoids 359.99997 where it should be 0
    return degrees < 0 ? degrees + 360 : degrees;
}

} // namespace

Quaternion Quaternion::AxisAngle(Vector3 axis, float degrees) {
    float half = degrees * DegreesToRadians / 2;
    Vector3 v = axis.Normalized() * std::sin(half);
    return v.LengthSquared() == 0 ? Quaternion() : Quaternion{v.x, v.y, v.z, std::cos(half)};
}

Quaternion Quaternion::Euler(Vector3 degrees) {
    Vector3 half = degrees * (DegreesToRadians / 2);
    Quaternion aboutX{std::sin(half.x), 0, 0, std::cos(half.x)};
    Quaternion aboutY{0, std::sin(half.y), 0, std::cos(half.y)};
    Quaternion aboutZ{0, 0, std::sin(half.z), std::cos(half.z)};
    return aboutY * aboutX * aboutZ;
}

Quaternion Quaternion::Look(Vector3 forward, Vector3 up) {
    forward = forward.Normalized();
    if (forward.LengthSquared() == 0) return {};
    Vector3 right = Cross(up.Normalized(), forward).Normalized();
    if (right.LengthSquared() == 0) right = Cross(Vector3::Up, forward).Normalized(); // looks along `up`
    if (right.LengthSquared() == 0) right = Vector3::Right;
    return OfAxes(right, Cross(forward, right), forward);
}

Vector3 Quaternion::Angles() const {
    Quaternion q = Normalized();
    float sinX = 2 * (q.w * q.x - q.y * q.z);
    if (std::fabs(sinX) > 0.999999f) // straight up or down: y and z turn about the same axis, and y gets it all
        return {Turn(std::copysign(1.5707964f, sinX)),
                Turn(std::atan2(2 * (q.w * q.y - q.x * q.z), 1 - 2 * (q.y * q.y + q.z * q.z))), 0};
    return {Turn(std::asin(sinX)), Turn(std::atan2(2 * (q.x * q.z + q.w * q.y), 1 - 2 * (q.x * q.x + q.y * q.y))),
            Turn(std::atan2(2 * (q.x * q.y + q.w * q.z), 1 - 2 * (q.x * q.x + q.z * q.z)))};
}

Quaternion Quaternion::Inverse() const { return {-x, -y, -z, w}; }

Quaternion Quaternion::Normalized() const {
    float length = std::sqrt(Dot(*this, *this));
    return length < 1e-5f ? Quaternion() : Quaternion{x / length, y / length, z / length, w / length};
}

Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

Vector3 operator*(Quaternion q, Vector3 v) {
    Vector3 axis{q.x, q.y, q.z}, side = Cross(axis, v) * 2;
    return v + side * q.w + Cross(axis, side);
}

bool operator==(Quaternion a, Quaternion b) { return Dot(a, b) > 0.999999f; }

Quaternion Slerp(Quaternion a, Quaternion b, float t) {
    t = Clamp01(t);
    float cosine = Dot(a, b);
    if (cosine < 0) {
        b = {-b.x, -b.y, -b.z, -b.w};
        cosine = -cosine;
    }
    float partA = 1 - t, partB = t;
    if (cosine < 0.9995f) {
        float angle = std::acos(cosine), sine = std::sin(angle);
        partA = std::sin(partA * angle) / sine;
        partB = std::sin(partB * angle) / sine;
    }
    return Quaternion{a.x * partA + b.x * partB, a.y * partA + b.y * partB, a.z * partA + b.z * partB,
                      a.w * partA + b.w * partB}
        .Normalized();
}

} // namespace engine
