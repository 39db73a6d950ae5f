#include "game/framework/extensions/SkeletonExtensions.h"

#include "engine/base/Maths.h"
#include "engine/skeleton/BoneFollower.h"
#include "engine/skeleton/FigureRenderer.h"
#include "game/facade/NotifyConst.h"

CLASS(AniUpdateOrder, Base<Component>, KEEPS(AniUpdateOrder, m_meshRenderer, m_position, m_xorder, sortingOrder),
      Call<&AniUpdateOrder::CheckSort>, Call<&AniUpdateOrder::Xorder>);
CLASS(SkeletonShaderEdit, Base<Component>,
      KEEPS(SkeletonShaderEdit, m_Renderer, skeletonRenderer, ShaderChange, cacheCount),
      Member<&SkeletonShaderEdit::ActiveChange>, Member<&SkeletonShaderEdit::isDirty>);
CLASS(MeshRendererMask, Base<SkeletonShaderEdit>);
CLASS(BoneFollowerExt, Base<BaseMono>, KEEPS(BoneFollowerExt, m_rendererInstanceID, p_boneFollower),
      Member<&BoneFollowerExt::m_followerName>);
CLASS(SkeletonEditorHelper, Base<Component>, KEEPS(SkeletonEditorHelper, m_MaxFrame, m_AnimationName_old, m_frame_old),
      Member<&SkeletonEditorHelper::AnimationName>, Member<&SkeletonEditorHelper::loop>,
      Member<&SkeletonEditorHelper::frame>);
CLASS(AniSkinSettingMono, Base<BaseMono>, KEEPS(AniSkinSettingMono, currentFrame),
      Member<&AniSkinSettingMono::skinNames>, Member<&AniSkinSettingMono::Frame>);

// ---- order

void AniUpdateOrder::Start() {
    HOOK(this);
    m_meshRenderer = Owner().Get<engine::Renderer>();
    m_position = GetTransform().Position();
    Xorder();
}

void AniUpdateOrder::CheckSort() {
    HOOK(this);
    const Vector3 now = GetTransform().Position();
    if (!m_meshRenderer || now == m_position) return;
    m_position = now;
    Xorder();
}

void AniUpdateOrder::Xorder() {
    HOOK(this);
    m_xorder = std::clamp(engine::RoundHalfEven(m_position.x * -20), -999, 999);
    sortingOrder = engine::RoundHalfEven(m_position.y * -1000) + m_xorder;
    m_meshRenderer->order = sortingOrder;
}

// ---- materials

static constexpr std::string_view copyMark = "_EditReplace";

void SkeletonShaderEdit::OnCreate() {
    m_Renderer = Owner().Get<engine::Renderer>();
    skeletonRenderer = Owner().Get<engine::FigureRenderer>();
    ShaderChange = 0;
}

void MeshRendererMask::OnCreate() {
    SkeletonShaderEdit::OnCreate();
    ActiveChange = false;
}

void SkeletonShaderEdit::Update() {
    if (!m_Renderer || m_Renderer->materials.empty()) return;
    if (m_materialTable.empty() || int(m_Renderer->materials.size()) != cacheCount) SetMaterial();
}

void SkeletonShaderEdit::SetMaterial() {
    if (!skeletonRenderer) skeletonRenderer = Owner().Get<engine::FigureRenderer>();
    if (!skeletonRenderer) return;
    if (!m_Renderer) m_Renderer = skeletonRenderer.get();
    auto& materials = m_Renderer->materials;
    if (!m_materialTable.empty() && cacheCount == int(materials.size())) return;
    for (auto& source : materials) {
        if (!source || source->name.ends_with(copyMark) || m_materialTable.contains(source)) continue;
        auto copy = GetReplaceMaterial(source);
        m_materialTable.try_emplace(source, copy);
        skeletonRenderer->Replace(source, copy);
    }
    ShaderChange = 1;
    cacheCount = int(materials.size());
}

void SkeletonShaderEdit::ClearMaterial() {
    if (skeletonRenderer) skeletonRenderer->ClearReplaced();
    m_materialTable.clear();
}

Held<engine::Material> SkeletonShaderEdit::GetReplaceMaterial(const Held<engine::Material>& source) {
    auto copy = source->Copy();
    copy->name += copyMark;
    return copy;
}

Held<engine::Material> MeshRendererMask::GetReplaceMaterial(const Held<engine::Material>& source) {
    auto copy = SkeletonShaderEdit::GetReplaceMaterial(source);
    if (copy->Has("_Stencil")) copy->SetFloat("_Stencil", 1);
    if (copy->Has("_StencilComp")) copy->SetFloat("_StencilComp", 3); // only where both are equal
    return copy;
}

// ---- on a bone

engine::BoneFollower& BoneFollowerExt::m_boneFollower() {
    HOOK_RETURN(this);
    if (!p_boneFollower) p_boneFollower = &Owner().GetOrAdd<engine::BoneFollower>();
    return *p_boneFollower;
}

void BoneFollowerExt::Start() {
    HOOK(this);
    AddNotifyListener(NotifyConst::BONEFOLLOWE_RREFRESH, Tol::NotifyDelegate::Of<&BoneFollowerExt::Refresh>(this));
}

void BoneFollowerExt::Refresh(const Value::List& _param) {
    HOOK(this, _param);
    if (_param.empty() || _param[0].To<int>() != m_rendererInstanceID) return;
    auto* shown = _param.size() > 1 ? _param[1].To<Component*>() : nullptr;
    SetBoneFollower(shown ? engine::As<engine::FigureRenderer>(shown) : nullptr, m_followerName);
}

void BoneFollowerExt::SetBoneFollower(Ref<engine::FigureRenderer> _skeletonRenderer, std::string _boneName) {
    HOOK(this, _skeletonRenderer, _boneName);
    if (!_skeletonRenderer || !_skeletonRenderer->HasBone(_boneName)) return ResetBoneFollower();
    m_rendererInstanceID = _skeletonRenderer->InstanceId();
    m_followerName = _boneName;
    m_boneFollower().followsRotation = false;
    m_boneFollower().SetEnabled(true);
    m_boneFollower().Bind(_skeletonRenderer.get(), _boneName);
}

void BoneFollowerExt::ResetBoneFollower() {
    HOOK(this);
    m_rendererInstanceID = 0;
    m_boneFollower().Bind(nullptr, "");
    m_boneFollower().SetEnabled(false);
}

// ---- one frame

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

// ---- skins

void AniSkinSettingMono::Update() {
    if (currentFrame < Frame && CanSetSkin() && ++currentFrame == Frame) ChangeSkin();
}
bool AniSkinSettingMono::CanSetSkin() const { return Owner().Active() && !skinNames.empty(); }
void AniSkinSettingMono::ChangeSkin() {
    auto* figure = Owner().Get<engine::Figure>();
    for (auto& name : skinNames)
        if (figure) SkeletonAnimExtensions::SetSkinMergeOld(figure->GetPose(), name);
}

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
