// Lights, each on a new object. They shine only on the objects of their layer.
#pragma once
#include "engine/picture/Light.h"
#include "game/Common.h"

namespace TolvanEngine::Extensions {
using engine::Light, engine::LightShadows;

Light& CreateBaseLight(Color color, LightShadows shadows, float intensity, std::string_view layer);
Light& CreateDirectionalLight(Vector3 direction, Color color, std::string_view layer,
                              LightShadows shadows = LightShadows::Soft, float intensity = 1);
Light& CreatePointLight(Vector3 position, float range, Color color, std::string_view layer,
                        LightShadows shadows = LightShadows::None, float intensity = 0.25f);
// `direction` is the point in the world at which it is aimed.
Light& CreateSpotLight(Vector3 position, Vector3 direction, float range, float angle, Color color,
                       std::string_view layer, LightShadows shadows = LightShadows::None, float intensity = 1.5f);
std::array<Ref<Light>, 3> CreateThreePointLights(std::string_view layer);

} // namespace TolvanEngine::Extensions
