#include "engine/object/Layers.h"

#include <utility>

namespace engine {

static constexpr std::pair<std::string_view, int> names[] = {
    {"Default", LayerDefault},
    {"TransparentFX", LayerTransparentFX},
    {"Water", LayerWater},
    {"UI", LayerUI},
    {"Terrain", LayerTerrain},
    {"RootUI", LayerRootUI},
    {"AI", LayerAI},
    {"SkillShow", LayerSkillShow},
    {"AnimationClone", LayerAnimationClone},
    {"BattleNumber", LayerBattleNumber},
    {"hide", LayerHide},
    {"GuideMeshRender", LayerGuideMeshRender},
    {"ScreenMask", LayerScreenMask},
};

int LayerOf(std::string_view name) {
    for (auto& [known, layer] : names)
        if (known == name) return layer;
    return -1;
}

std::string_view LayerName(int layer) {
    for (auto& [known, number] : names)
        if (number == layer) return known;
    return "";
}

} // namespace engine
