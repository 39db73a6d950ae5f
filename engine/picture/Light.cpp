#include "engine/picture/Light.h"

#include "engine/base/Maths.h"
#include "engine/object/Class.h"
#include "engine/object/Transform.h"

namespace engine {

CLASS(Light, Base<Component>, Member<&Light::kind>, Member<&Light::shadows>, Member<&Light::color>,
      Member<&Light::intensity>, Member<&Light::range>, Member<&Light::spotAngle>, Member<&Light::mask>);

static std::vector<const Light*>& Active() {
    static auto* active = new std::vector<const Light*>; // outlives the last object
    return *active;
}

void Light::OnEnable() { Active().push_back(this); }
void Light::OnDisable() { std::erase(Active(), this); }

std::vector<const Light*> Light::On(int layer) {
    auto lights = Active();
    std::erase_if(lights, [layer](const Light* light) { return !(light->mask >> (layer & 31) & 1); });
    return lights;
}

Color Light::Reaching(Vector3 point, Vector3 normal) const {
    const Vector3 ahead = GetTransform().Rotation() * Vector3::Forward;
    if (kind == LightKind::Directional) return color * (intensity * Clamp01(-Dot(ahead, normal)));

    const Vector3 way = point - GetTransform().Position();
    if (way.Length() >= range || (kind == LightKind::Spot && Angle(ahead, way) > spotAngle / 2)) return {0, 0, 0, 0};
    return color * (intensity * Clamp01(-Dot(way.Normalized(), normal)) * (1 - way.Length() / range));
}

} // namespace engine
