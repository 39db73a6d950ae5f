// Points and directions of 2, 3 and 4 floats. x points right, y up and z away from the viewer (left-handed).
//
// == is approximate: it holds for vectors less than 0.00001 apart. As map keys they are compared exactly.
#pragma once
#include <cmath>
#include <cstdint>
#include <string>

namespace engine {

struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2() = default;
    constexpr Vector2(float x, float y) : x(x), y(y) {}

    static const Vector2 Zero, One, Up, Down, Left, Right;

    constexpr float LengthSquared() const { return x * x + y * y; }
    float Length() const { return std::sqrt(LengthSquared()); }
    Vector2 Normalized() const; // zero for a length below 0.00001

    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2& operator+=(Vector2 o) { return *this = *this + o; }
    constexpr Vector2& operator-=(Vector2 o) { return *this = *this - o; }
    constexpr Vector2& operator*=(float f) { return *this = *this * f; }
    constexpr Vector2& operator/=(float f) { return *this = *this / f; }
    friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
    friend constexpr Vector2 operator/(Vector2 a, Vector2 b) { return {a.x / b.x, a.y / b.y}; }
    friend constexpr Vector2 operator*(Vector2 a, float f) { return {a.x * f, a.y * f}; }
    friend constexpr Vector2 operator*(float f, Vector2 a) { return a * f; }
    friend constexpr Vector2 operator/(Vector2 a, float f) { return {a.x / f, a.y / f}; }
    friend constexpr bool operator==(Vector2 a, Vector2 b) { return (a - b).LengthSquared() < 1e-10f; }

    constexpr bool SameKey(Vector2 o) const { return x == o.x && y == o.y; }
    size_t Hash() const;
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    constexpr Vector2 XY() const { return {x, y}; }

    static const Vector3 Zero, One, Up, Down, Left, Right, Forward, Back;

    constexpr float LengthSquared() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(LengthSquared()); }
    Vector3 Normalized() const; // zero for a length below 0.00001

    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3& operator+=(Vector3 o) { return *this = *this + o; }
    constexpr Vector3& operator-=(Vector3 o) { return *this = *this - o; }
    constexpr Vector3& operator*=(float f) { return *this = *this * f; }
    constexpr Vector3& operator/=(float f) { return *this = *this / f; }
    friend constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Vector3 operator*(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
    friend constexpr Vector3 operator/(Vector3 a, Vector3 b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }
    friend constexpr Vector3 operator*(Vector3 a, float f) { return {a.x * f, a.y * f, a.z * f}; }
    friend constexpr Vector3 operator*(float f, Vector3 a) { return a * f; }
    friend constexpr Vector3 operator/(Vector3 a, float f) { return {a.x / f, a.y / f, a.z / f}; }
    friend constexpr bool operator==(Vector3 a, Vector3 b) { return (a - b).LengthSquared() < 1e-10f; }

    constexpr bool SameKey(Vector3 o) const { return x == o.x && y == o.y && z == o.z; }
    size_t Hash() const;
};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr Vector4() = default;
    constexpr Vector4(float x, float y, float z = 0, float w = 0) : x(x), y(y), z(z), w(w) {}
    constexpr Vector4(Vector3 v, float w = 0) : x(v.x), y(v.y), z(v.z), w(w) {}
    constexpr Vector3 XYZ() const { return {x, y, z}; }

    static const Vector4 Zero, One;

    constexpr float LengthSquared() const { return x * x + y * y + z * z + w * w; }
    float Length() const { return std::sqrt(LengthSquared()); }
    Vector4 Normalized() const; // zero for a length below 0.00001

    constexpr Vector4 operator-() const { return {-x, -y, -z, -w}; }
    constexpr Vector4& operator+=(Vector4 o) { return *this = *this + o; }
    constexpr Vector4& operator-=(Vector4 o) { return *this = *this - o; }
    constexpr Vector4& operator*=(float f) { return *this = *this * f; }
    constexpr Vector4& operator/=(float f) { return *this = *this / f; }
    friend constexpr Vector4 operator+(Vector4 a, Vector4 b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }
    friend constexpr Vector4 operator-(Vector4 a, Vector4 b) { return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w}; }
    friend constexpr Vector4 operator*(Vector4 a, float f) { return {a.x * f, a.y * f, a.z * f, a.w * f}; }
    friend constexpr Vector4 operator*(float f, Vector4 a) { return a * f; }
    friend constexpr Vector4 operator/(Vector4 a, float f) { return {a.x / f, a.y / f, a.z / f, a.w / f}; }
    friend constexpr bool operator==(Vector4 a, Vector4 b) { return (a - b).LengthSquared() < 1e-10f; }

    constexpr bool SameKey(Vector4 o) const { return x == o.x && y == o.y && z == o.z && w == o.w; }
    size_t Hash() const;
};

inline constexpr Vector2 Vector2::Zero{0, 0}, Vector2::One{1, 1}, Vector2::Up{0, 1}, Vector2::Down{0, -1},
    Vector2::Left{-1, 0}, Vector2::Right{1, 0};
inline constexpr Vector3 Vector3::Zero{0, 0, 0}, Vector3::One{1, 1, 1}, Vector3::Up{0, 1, 0}, Vector3::Down{0, -1, 0},
    Vector3::Left{-1, 0, 0}, Vector3::Right{1, 0, 0}, Vector3::Forward{0, 0, 1}, Vector3::Back{0, 0, -1};
inline constexpr Vector4 Vector4::Zero{0, 0, 0, 0}, Vector4::One{1, 1, 1, 1};

constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr float Dot(Vector4 a, Vector4 b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
inline float Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }
float Angle(Vector3 a, Vector3 b); // between two directions, 0 to 180 degrees

// From a at 0 to b at 1; t is clamped to that range.
Vector2 Lerp(Vector2 a, Vector2 b, float t);
Vector3 Lerp(Vector3 a, Vector3 b, float t);
Vector4 Lerp(Vector4 a, Vector4 b, float t);
// Moves `from` towards `to` by at most `distance`, never beyond it.
Vector2 MoveTowards(Vector2 from, Vector2 to, float distance);
Vector3 MoveTowards(Vector3 from, Vector3 to, float distance);

std::string ToText(Vector2 v); // "(1.0, 2.5)", one decimal
std::string ToText(Vector3 v);
std::string ToText(Vector4 v);

} // namespace engine
