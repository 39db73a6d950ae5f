#include "game/shelf/AniSkinSettingMono.h"

#include "engine/skeleton/Figure.h"
#include "game/framework/extensions/SkeletonAnimExtensions.h"

CLASS(AniSkinSettingMono, Base<BaseMono>, KEEPS(AniSkinSettingMono, currentFrame),
      Member<&AniSkinSettingMono::skinNames>, Member<&AniSkinSettingMono::Frame>);

void AniSkinSettingMono::Update() {
    if (currentFrame < Frame && CanSetSkin() && ++currentFrame == Frame) ChangeSkin();
}
bool AniSkinSettingMono::CanSetSkin() const { return Owner().Active() && !skinNames.empty(); }
void AniSkinSettingMono::ChangeSkin() {
    auto* figure = Owner().Get<engine::Figure>();
    for (auto& name : skinNames)
        if (figure) SkeletonAnimExtensions::SetSkinMergeOld(figure->GetPose(), name);
}
