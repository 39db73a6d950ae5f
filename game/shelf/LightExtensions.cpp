#include "game/shelf/LightExtensions.h"

#include "game/framework/extensions/ScreenExtensions.h"

#include <bit>

namespace TolvanEngine::Extensions {
using engine::LightKind, engine::Quaternion;

Light& CreateBaseLight(Color color, LightShadows shadows, float intensity, std::string_view layer) {
    auto& light = SceneObject::Make("New Scene Object").Add<Light>();
    light.mask = LayerMask(layer).bits;
    light.Owner().SetLayer(std::countr_zero(uint32_t(light.mask)));
    light.color = color;
    light.shadows = shadows;
    light.intensity = intensity;
    return light;
}

Light& CreateDirectionalLight(Vector3 direction, Color color, std::string_view layer, LightShadows shadows,
                              float intensity) {
    Light& light = CreateBaseLight(color, shadows, intensity, layer);
    light.GetTransform().SetRotation(Quaternion::Look(direction));
    light.kind = LightKind::Directional;
    return light;
}

Light& CreatePointLight(Vector3 position, float range, Color color, std::string_view layer, LightShadows shadows,
                        float intensity) {
    Light& light = CreateBaseLight(color, shadows, intensity, layer);
    light.GetTransform().SetPosition(position);
    light.kind = LightKind::Point;
    light.range = range;
    return light;
}

Light& CreateSpotLight(Vector3 position, Vector3 direction, float range, float angle, Color color,
                       std::string_view layer, LightShadows shadows, float intensity) {
    Light& light = CreatePointLight(position, range, color, layer, shadows, intensity);
    light.GetTransform().SetRotation(Quaternion::Look(direction - position));
    light.kind = LightKind::Spot;
    light.spotAngle = angle;
    return light;
}

std::array<Ref<Light>, 3> CreateThreePointLights(std::string_view layer) {
    return {&CreateDirectionalLight({-1, 1, 0}, Color::White, layer),
            &CreatePointLight({-2, -2, 0}, 3, {1, 235 / 255.0f, 4 / 255.0f, 1}, layer),
            &CreateDirectionalLight({1, -1, 0}, Color::White, layer)};
}

} // namespace TolvanEngine::Extensions
