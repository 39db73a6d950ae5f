#include "game/battle/view/BoneFollowerExt.h"

#include "engine/skeleton/BoneFollower.h"
#include "engine/skeleton/FigureRenderer.h"
#include "game/facade/NotifyConst.h"

CLASS(BoneFollowerExt, Base<BaseMono>, KEEPS(BoneFollowerExt, m_rendererInstanceID, p_boneFollower),
      Member<&BoneFollowerExt::m_followerName>);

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
