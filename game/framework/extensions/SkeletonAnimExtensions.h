// Animations of skeletal figures, and skins worn over each other.
#pragma once
#include "game/Common.h"

namespace engine {
class Figure;
class Pose;
struct Animation;
struct Skin;
} // namespace engine

struct SkeletonAnimExtensions {
    static constexpr int AnimationFrameRate = 30;

    static const std::vector<engine::Animation>& GetAnimations(const engine::Figure& skeletonAnimation);
    static float GetFrameRate(const engine::Figure&) { return AnimationFrameRate; }

    // Puts on a skin over the current one, which still shows where the new skin has nothing.
    static void SetSkinMergeOld(engine::Pose& skeleton, Ptr<const engine::Skin> newSkin);
    static bool SetSkinMergeOld(engine::Pose& skeleton, std::string_view skinName); // false for an unknown one
    static Ptr<engine::Skin> CloneSkin(const engine::Skin& skin);
    static void AttachAllRetainOld(engine::Skin& newSkin, const engine::Pose& skeleton, const engine::Skin& oldSkin);
};
