#include "game/shelf/extensions/VectorExtensions.h"

#include "engine/base/Maths.h"

#include <algorithm>

namespace TolvanEngine::Extensions {

float SignedAngle(Vector2 a, Vector2 b) {
    const Vector2 na = a.Normalized(), nb = b.Normalized();
    const float angle = std::acos(std::clamp(Dot(na, nb), -1.0f, 1.0f));
    return Dot(Perpendicular(na), nb) >= 0 ? angle : -angle;
}

Vector2 Rotate(Vector2 v, float theta) {
    const float sine = std::sin(theta), cosine = std::cos(theta);
    return {v.x * cosine - v.y * sine, v.y * cosine + v.x * sine};
}

Vector3 SmoothStep(Vector3 from, Vector3 to, float t) {
    t = engine::Clamp01(t);
    return from + (to - from) * (t * t * (3 - 2 * t));
}

Vector3 Clamp(Vector3 vector, Vector3 min, Vector3 max) { // if the limits cross, the upper one counts
    auto one = [](float value, float low, float high) { return std::min(std::max(value, low), high); };
    return {one(vector.x, min.x, max.x), one(vector.y, min.y, max.y), one(vector.z, min.z, max.z)};
}

Vector3 GetMirror(Vector3 vector, Vector3 axis) {
    if (axis == Vector3::Right) vector.x = -vector.x;
    if (axis == Vector3::Up) vector.y = -vector.y;
    if (axis == Vector3::Forward) vector.z = -vector.z;
    return vector;
}

TreeWalk::Iterator::Iterator(Transform& top, bool whole) : whole_(whole) {
    if (whole)
        open_.emplace_back(&top);
    else
        open_.assign(top.Children().begin(), top.Children().end());
}
TreeWalk::Iterator& TreeWalk::Iterator::operator++() {
    if (Transform* last = open_.front().get(); last && whole_)
        open_.insert(open_.end(), last->Children().begin(), last->Children().end());
    open_.pop_front();
    while (!open_.empty() && !open_.front()) open_.pop_front();
    return *this;
}

Ref<Transform> FindRecursively(Transform& transform, std::string_view name) {
    SceneObject* found = transform.Owner().FindInTree(name);
    return found ? &found->GetTransform() : nullptr;
}

void ResetLocal(Transform& transform) {
    transform.SetLocalRotation({});
    ResetLocalPosition(transform);
    ResetScale(transform);
}

} // namespace TolvanEngine::Extensions
