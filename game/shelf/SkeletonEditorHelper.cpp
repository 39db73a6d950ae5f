#include "game/shelf/SkeletonEditorHelper.h"

#include "engine/skeleton/Figure.h"
#include "game/framework/extensions/SkeletonAnimExtensions.h"

CLASS(SkeletonEditorHelper, Base<Component>, KEEPS(SkeletonEditorHelper, m_MaxFrame, m_AnimationName_old, m_frame_old),
      Member<&SkeletonEditorHelper::AnimationName>, Member<&SkeletonEditorHelper::loop>,
      Member<&SkeletonEditorHelper::frame>);

void SkeletonEditorHelper::Update() {
    if (m_AnimationName_old != AnimationName) SetAnimation();
    if (frame == m_frame_old) return;
    SetAnimationTime(float(frame) / SkeletonAnimExtensions::AnimationFrameRate);
    m_frame_old = frame;
}

void SkeletonEditorHelper::SetAnimation() {
    auto* figure = Owner().Get<engine::Figure>();
    if (!figure || AnimationName.empty()) return;
    figure->GetPose().SetUp();
    auto playing = figure->GetTracks().Set(0, AnimationName, loop);
    m_MaxFrame = playing ? playing->duration * SkeletonAnimExtensions::AnimationFrameRate : 0;
    m_AnimationName_old = AnimationName;
}

void SkeletonEditorHelper::SetAnimationTime(float time) {
    auto* figure = Owner().Get<engine::Figure>();
    auto* shown = figure && figure->Ready() ? figure->skeleton->FindAnimation(AnimationName) : nullptr;
    if (!shown) return;
    figure->GetTracks().Clear();
    figure->GetPose().SetUp();
    figure->GetPose().Apply(*shown, time, loop);
}
