#include "engine/input/BoxCollider.h"

#include "engine/base/Normals.h"
#include "engine/object/Class.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <optional>

namespace engine {

CLASS(BoxCollider, Base<Component>, Member<&BoxCollider::center>, Member<&BoxCollider::size>,
      Member<&BoxCollider::isTrigger>);

Box BoxCollider::Bounds() const {
    Box box{GetTransform().ToWorld(center), {}};
    for (const float x : {-0.5f, 0.5f})
        for (const float y : {-0.5f, 0.5f})
            for (const float z : {-0.5f, 0.5f})
                box = box.Merged({GetTransform().ToWorld(center + size * Vector3(x, y, z)), {}});
    return box;
}

// A ray is inside the box between entering the last pair of sides and leaving the first.
static std::optional<Hit3D> Enter(BoxCollider& box, Vector3 origin, Vector3 direction) {
    const Matrix4 toLocal = box.GetTransform().WorldToLocal();
    const Vector3 start = toLocal.Point(origin) - box.center, way = toLocal.Direction(direction);
    float from = -std::numeric_limits<float>::infinity(), to = -from;
    Vector3 side;
    for (const Vector3 axis : {Vector3::Right, Vector3::Up, Vector3::Forward}) {
        const float at = Dot(start, axis), speed = Dot(way, axis), half = std::abs(Dot(box.size, axis)) / 2;
        if (speed == 0) {
            if (std::abs(at) > half) return {};
            continue;
        }
        const float facing = speed > 0 ? -1 : 1;
        if (const float enters = (facing * half - at) / speed; enters > from) {
            from = enters;
            side = axis * facing;
        }
        to = std::min(to, (-facing * half - at) / speed);
    }
    if (from < 0 || from > to) return {};
    return Hit3D{&box, origin + direction * from, NormalToWorld(toLocal, side), from};
}

std::vector<Hit3D> CastRay(Vector3 origin, Vector3 direction, int mask, float reach) {
    std::vector<Hit3D> hits;
    for (Component* component : ActiveComponents()) {
        auto* box = As<BoxCollider>(component);
        if (!box || !box->Enabled() || !(mask >> (box->Owner().Layer() & 31) & 1)) continue;
        if (auto hit = Enter(*box, origin, direction.Normalized()); hit && hit->distance <= reach) hits.push_back(*hit);
    }
    std::ranges::stable_sort(hits, {}, &Hit3D::distance);
    return hits;
}

static PerGame<std::array<std::bitset<32>, 32>> ignored;

void SetLayersCollide(int layer, int other, bool collide) {
    (*ignored)[layer & 31][other & 31] = !collide;
    (*ignored)[other & 31][layer & 31] = !collide;
}

bool LayersCollide(int layer, int other) { return !(*ignored)[layer & 31][other & 31]; }

} // namespace engine
