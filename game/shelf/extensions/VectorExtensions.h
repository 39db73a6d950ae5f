// Helpers for vectors, boxes and transforms. Operations on a vector return a new one.
//
//   Vector3 above = AddY(unit.Position(), 1.5f);
//   for (Transform& each : SelfAndAllChildren(panel.GetTransform())) ...
#pragma once
#include "engine/base/Matrix4.h"
#include "game/Common.h"

#include <deque>

namespace TolvanEngine::Extensions {

template <class V>
concept AnyVector = std::same_as<V, Vector2> || std::same_as<V, Vector3> || std::same_as<V, Vector4>;
template <class V>
concept DeepVector = AnyVector<V> && !std::same_as<V, Vector2>;

// ---- vectors of any size
template <class V> V With(V v, float V::* part, float value) {
    v.*part = value;
    return v;
}
template <AnyVector V> V WithX(V v, float value) { return With(v, &V::x, value); }
template <AnyVector V> V WithY(V v, float value) { return With(v, &V::y, value); }
template <DeepVector V> V WithZ(V v, float value) { return With(v, &V::z, value); }
inline Vector4 WithW(Vector4 v, float value) { return With(v, &Vector4::w, value); }
template <AnyVector V> V AddX(V v, float delta) { return With(v, &V::x, v.x + delta); }
template <AnyVector V> V AddY(V v, float delta) { return With(v, &V::y, v.y + delta); }
template <DeepVector V> V AddZ(V v, float delta) { return With(v, &V::z, v.z + delta); }
inline Vector4 AddW(Vector4 v, float delta) { return With(v, &Vector4::w, v.w + delta); }
template <AnyVector V> V MultiplyX(V v, float delta) { return With(v, &V::x, v.x * delta); }
template <AnyVector V> V MultiplyY(V v, float delta) { return With(v, &V::y, v.y * delta); }
template <DeepVector V> V MultiplyZ(V v, float delta) { return With(v, &V::z, v.z * delta); }
inline Vector4 MultiplyW(Vector4 v, float delta) { return With(v, &Vector4::w, v.w * delta); }
template <AnyVector V> V Proj(V vector, V baseVector) { // its component along the base; zero for a zero base
    const V n = baseVector.Normalized();
    return n * Dot(vector, n);
}
template <AnyVector V> V Rej(V vector, V baseVector) { return vector - Proj(vector, baseVector); } // the rest
template <AnyVector V> int SizeInBytes(V) { return sizeof(V); }

// ---- in the plane
inline Vector2 Perpendicular(Vector2 v) { return {-v.y, v.x}; } // a quarter turn anticlockwise
inline Vector2 PerpendicularRight(Vector2 v) { return {v.y, -v.x}; }
inline Vector3 ToVector3(Vector2 v, float z = 0) { return {v.x, v.y, z}; }
inline Vector4 ToVector4(Vector2 v, float z = 0, float w = 0) { return {v.x, v.y, z, w}; }
inline Vector3 To3DXZ(Vector2 v, float y = 0) { return {v.x, y, v.y}; } // on the ground plane
inline Vector3 To3DXY(Vector2 v, float z = 0) { return {v.x, v.y, z}; }
inline Vector3 To3DYZ(Vector2 v, float x = 0) { return {x, v.x, v.y}; }
inline bool IsInRect(Vector2 v, const engine::Rect& rect) { return rect.Contains(v); }
float SignedAngle(Vector2 a, Vector2 b); // radians; positive if b is anticlockwise from a
Vector2 Rotate(Vector2 v, float theta);  // radians, anticlockwise

// ---- in space
inline Vector2 ToVector2(Vector3 v) { return v.XY(); }
inline Vector2 To2DXY(Vector3 v) { return v.XY(); }
inline Vector2 To2DXZ(Vector3 v) { return {v.x, v.z}; }
inline Vector2 To2DYZ(Vector3 v) { return {v.y, v.z}; }
inline Vector4 ToVector4(Vector3 v, float w = 0) { return {v, w}; }
inline Vector3 Multiply(Vector3 v, Vector3 d) { return v * d; }
inline Vector3 Divide(Vector3 v, Vector3 d) { return v / d; }
Vector3 SmoothStep(Vector3 from, Vector3 to, float t); // slow at both ends
inline bool Near(Vector3 origin, Vector3 test, float maxDistance = 0.01f) {
    return engine::Distance(origin, test) < maxDistance;
}
Vector3 Clamp(Vector3 vector, Vector3 min, Vector3 max);
inline float DistanceSquared(Vector3 a, Vector3 b) { return (a - b).LengthSquared(); }
inline Vector3 FromVector2(Vector3 /*any*/, Vector2 vector2) { return vector2; }
inline Vector3 GetRelativePositionFrom(Vector3 position, const engine::Matrix4& from) { return from.Point(position); }
inline Vector3 GetRelativePositionTo(Vector3 position, const engine::Matrix4& to) {
    return to.Inverse().Point(position);
}
inline Vector3 GetRelativeDirectionFrom(Vector3 direction, const engine::Matrix4& from) {
    return from.Direction(direction);
}
inline Vector3 GetRelativeDirectionTo(Vector3 direction, const engine::Matrix4& to) {
    return to.Inverse().Direction(direction);
}
Vector3 GetMirror(Vector3 vector, Vector3 axis); // right, up or forward; other axes change nothing
inline Vector3 ToVector3(Vector4 v) { return v.XYZ(); }
inline Vector2 ToVector2(Vector4 v) { return {v.x, v.y}; }

inline engine::Rect ToRect(const engine::Box& b) { // from its top edge
    return {b.Min().x, b.Max().y, b.size.x, b.size.y};
}

// ---- transforms

// An object's children, or itself and everything below it, level by level. Objects destroyed meanwhile are skipped.
class TreeWalk {
public:
    class Iterator {
    public:
        using value_type = Transform;
        using difference_type = std::ptrdiff_t;
        Iterator(Transform& top, bool whole);
        Transform& operator*() const { return *open_.front(); }
        Iterator& operator++();
        void operator++(int) { ++*this; }
        bool operator==(std::default_sentinel_t) const { return open_.empty(); }

    private:
        std::deque<Ref<Transform>> open_;
        bool whole_;
    };
    explicit TreeWalk(Transform& top, bool whole = true) : top_(&top), whole_(whole) {}
    Iterator begin() const { return Iterator(*top_, whole_); }
    std::default_sentinel_t end() const { return {}; }

private:
    Ref<Transform> top_;
    bool whole_;
};
inline TreeWalk SelfAndAllChildren(Transform& transform) { return TreeWalk(transform); }

Ref<Transform> FindRecursively(Transform& transform, std::string_view name); // depth first, itself included
inline void ResetLocalPosition(Transform& transform) { transform.SetLocalPosition({}); }
inline void ResetScale(Transform& transform) { transform.SetLocalScale({1, 1, 1}); }
void ResetLocal(Transform& transform); // moves it exactly onto its parent

} // namespace TolvanEngine::Extensions
