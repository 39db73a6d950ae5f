#include "engine/input/BoxCollider2D.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

namespace engine {

CLASS(BoxCollider2D, Base<Component>, Member<&BoxCollider2D::size>, Member<&BoxCollider2D::offset>);
CLASS(ColliderTester, Base<Component>);

namespace {
std::vector<BoxCollider2D*>& Active() {
    static auto* active = new std::vector<BoxCollider2D*>;
    return *active;
}

float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }

// How far along the ray the collider begins; negative if the ray misses it.
float DistanceTo(const BoxCollider2D& box, Vector2 origin, Vector2 direction) {
    const Vector2 half = box.size / 2;
    std::array<Vector2, 4> corners{-half, Vector2(half.x, -half.y), half, Vector2(-half.x, half.y)};
    for (Vector2& corner : corners) corner = box.GetTransform().ToWorld(Vector3(box.offset + corner)).XY();
    const float turn = Cross(corners[1] - corners[0], corners[2] - corners[0]); // negative for a mirrored one
    if (turn == 0) return -1;

    float from = 0, to = std::numeric_limits<float>::infinity();
    for (size_t i = 0; i < 4; ++i) {
        const Vector2 side = corners[(i + 1) % 4] - corners[i];
        const float inside = std::copysign(1.0f, turn) * Cross(side, origin - corners[i]);
        const float change = std::copysign(1.0f, turn) * Cross(side, direction);
        if (change == 0) {
            if (inside < 0) return -1;
        } else if (change > 0)
            from = std::max(from, -inside / change);
        else
            to = std::min(to, -inside / change);
    }
    return from <= to ? from : -1;
}

struct Found {
    BoxCollider2D* collider;
    float distance, depth;
    auto Order() const { return std::tuple(distance, depth, collider->InstanceId()); }
};
std::vector<Hit2D> Cast(Vector2 origin, Vector2 direction, float height, float rise) {
    std::vector<Found> found;
    for (BoxCollider2D* box : Active())
        if (float distance = DistanceTo(*box, origin, direction); distance >= 0)
            found.push_back({box, distance, (box->GetTransform().Position().z - height) * rise});
    std::ranges::sort(found, {}, &Found::Order);
    std::vector<Hit2D> hits;
    for (auto& one : found) hits.push_back({one.collider, one.distance});
    return hits;
}
} // namespace

void BoxCollider2D::OnEnable() { Active().push_back(this); }
void BoxCollider2D::OnDisable() { std::erase(Active(), this); }

std::vector<Hit2D> CastRay2D(Vector2 origin, Vector2 direction) { return Cast(origin, direction.Normalized(), 0, 0); }
std::vector<Hit2D> CastRay2D(const Ray& ray) {
    return Cast(ray.origin.XY(), ray.direction.XY().Normalized(), ray.origin.z, ray.direction.z);
}

std::vector<SeenCollider> CollidersAt(Vector2 point) {
    std::vector<SeenCollider> seen;
    const auto& cameras = Camera::All();
    for (size_t i = cameras.size(); i-- > 0;) {
        Camera* camera = cameras[i];
        const ColliderTester* tester = camera->Owner().Get<ColliderTester>();
        if (!tester || !tester->Enabled() || camera->target) continue;
        if (!camera->viewport.Contains(point / camera->TargetSize())) continue;

        const Ray ray = camera->ScreenRay(point);
        std::vector<Found> found;
        for (BoxCollider2D* box : Active()) {
            if (!camera->Sees(box->Owner().Layer())) continue;
            const Matrix4 toLocal = box->GetTransform().WorldToLocal();
            const Vector3 from = toLocal.Point(ray.origin), way = toLocal.Point(ray.At(1)) - from;
            if (way.z == 0) continue; // seen from its edge
            const float distance = -from.z / way.z;
            if (!camera->orthographic && distance + camera->near <= 0) continue; // behind the eye
            const Vector2 place = (from + way * distance).XY() - box->offset;
            if (std::abs(place.x) * 2 <= box->size.x && std::abs(place.y) * 2 <= box->size.y)
                found.push_back({box, distance, 0});
        }
        std::ranges::sort(found, {}, &Found::Order);
        for (auto& one : found) seen.push_back({one.collider, camera});
    }
    return seen;
}

} // namespace engine
