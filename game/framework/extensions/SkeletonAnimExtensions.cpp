#include "game/framework/extensions/SkeletonAnimExtensions.h"

#include "engine/skeleton/Figure.h"
#include "engine/skeleton/Skeleton.h"

const std::vector<engine::Animation>& SkeletonAnimExtensions::GetAnimations(const engine::Figure& skeletonAnimation) {
    return skeletonAnimation.skeleton->animations;
}

Ptr<engine::Skin> SkeletonAnimExtensions::CloneSkin(const engine::Skin& skin) {
    auto copy = engine::New<engine::Skin>(skin);
    copy->name += "Clone";
    return copy;
}

void SkeletonAnimExtensions::AttachAllRetainOld(engine::Skin& newSkin, const engine::Pose& skeleton,
                                                const engine::Skin& oldSkin) {
    for (auto& entry : oldSkin.entries)
        if (skeleton.Attached(entry.slot) == entry.attachment && !newSkin.Find(entry.slot, entry.name))
            newSkin.Set(entry.slot, entry.name, entry.attachment);
}

void SkeletonAnimExtensions::SetSkinMergeOld(engine::Pose& skeleton, Ptr<const engine::Skin> newSkin) {
    if (!newSkin) return;
    if (auto worn = skeleton.GetSkin()) {
        auto merged = CloneSkin(*newSkin);
        AttachAllRetainOld(*merged, skeleton, *worn);
        return skeleton.SetSkin(merged);
    }
    skeleton.SetSkin(newSkin);
    auto& slots = skeleton.GetSkeleton()->slots;
    for (int i = 0; i < int(slots.size()); ++i)
        if (auto& shown = slots[size_t(i)].attachment; !shown.empty() && newSkin->Find(i, shown))
            skeleton.Attach(i, shown);
}

bool SkeletonAnimExtensions::SetSkinMergeOld(engine::Pose& skeleton, std::string_view skinName) {
    auto skin = skeleton.GetSkeleton() ? skeleton.GetSkeleton()->FindSkin(skinName) : nullptr;
    SetSkinMergeOld(skeleton, skin);
    return bool(skin);
}
