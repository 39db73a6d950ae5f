// The 32 layers by name. Cameras draw the layers in their mask; names that don't exist answer -1.
#pragma once
#include <string_view>

namespace engine {

enum Layer {
    LayerDefault = 0,
    LayerTransparentFX = 1,
    LayerWater = 4,
    LayerUI = 5,
    LayerTerrain = 8, // hidden during full-screen skill shows
    LayerRootUI = 9,
    LayerAI = 10,
    LayerSkillShow = 11,
    LayerAnimationClone = 12,
    LayerBattleNumber = 13,
    LayerHide = 14, // no camera draws it
    LayerGuideMeshRender = 15,
    LayerScreenMask = 16,
};

int LayerOf(std::string_view name);
std::string_view LayerName(int layer);

} // namespace engine
