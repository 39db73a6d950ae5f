#include "engine/base/Vector.h"

#include "engine/base/Format.h"
#include "engine/base/Maths.h"

#include <algorithm>
#include <bit>

namespace engine {

namespace {

uint64_t Bits(float a, float b) { // adding 0 turns a negative zero into a positive one
    return uint64_t(std::bit_cast<uint32_t>(a + 0.0f)) << 32 | std::bit_cast<uint32_t>(b + 0.0f);
}
uint64_t Mix(uint64_t a) {
    a *= 0x9E3779B97F4A7C15u;
    return a ^ a >> 32;
}

template <class V> V NormalizedOf(V v) {
    float length = v.Length();
    return length < 1e-5f ? V() : v / length;
}
template <class V> V LerpOf(V a, V b, float t) { return a + (b - a) * Clamp01(t); }
template <class V> V MoveTowardsOf(V from, V to, float distance) {
    V way = to - from;
    float length = way.Length();
    return length <= distance || length == 0 ? to : from + way / length * distance;
}

} // namespace

Vector2 Vector2::Normalized() const { return NormalizedOf(*this); }
Vector3 Vector3::Normalized() const { return NormalizedOf(*this); }
Vector4 Vector4::Normalized() const { return NormalizedOf(*this); }

size_t Vector2::Hash() const { return Mix(Bits(x, y)); }
size_t Vector3::Hash() const { return Mix(Mix(Bits(x, y)) ^ Bits(z, 0)); }
size_t Vector4::Hash() const { return Mix(Mix(Bits(x, y)) ^ Bits(z, w)); }

float Angle(Vector3 a, Vector3 b) {
    float lengths = std::sqrt(a.LengthSquared() * b.LengthSquared());
    return lengths < 1e-15f ? 0 : std::acos(std::clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * RadiansToDegrees;
}

Vector2 Lerp(Vector2 a, Vector2 b, float t) { return LerpOf(a, b, t); }
Vector3 Lerp(Vector3 a, Vector3 b, float t) { return LerpOf(a, b, t); }
Vector4 Lerp(Vector4 a, Vector4 b, float t) { return LerpOf(a, b, t); }
Vector2 MoveTowards(Vector2 from, Vector2 to, float distance) { return MoveTowardsOf(from, to, distance); }
Vector3 MoveTowards(Vector3 from, Vector3 to, float distance) { return MoveTowardsOf(from, to, distance); }

std::string ToText(Vector2 v) { return Format("({0:0.0}, {1:0.0})", v.x, v.y); }
std::string ToText(Vector3 v) { return Format("({0:0.0}, {1:0.0}, {2:0.0})", v.x, v.y, v.z); }
std::string ToText(Vector4 v) { return Format("({0:0.0}, {1:0.0}, {2:0.0}, {3:0.0})", v.x, v.y, v.z, v.w); }

} // namespace engine
