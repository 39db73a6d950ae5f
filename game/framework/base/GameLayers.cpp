// Numbers the game's layers, besides the two that the engine has itself.
#include "game/framework/base/Constants.h"

#include "engine/object/Layers.h"

[[maybe_unused]] static const bool named = engine::NameLayers({
    {LayerConst::TransparentFX, 1},
    {LayerConst::Water, 4},
    {LayerConst::Terrain, 8}, // hidden during full-screen skill shows
    {LayerConst::RootUI, 9},
    {LayerConst::AI, 10},
    {LayerConst::SkillShow, 11},
    {LayerConst::AnimationClone, 12},
    {LayerConst::BattleNumber, 13},
    {LayerConst::hide, 14}, // no camera draws it
    {LayerConst::GuideMeshRender, 15},
    {LayerConst::ScreenMask, 16},
});
