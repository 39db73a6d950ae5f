// Keeps its object on a bone, even when the figure is rebuilt: "bonefollowe_rrefresh" then brings the old figure's id
// and the new figure, or null.
#pragma once
#include "game/framework/base/BaseMono.h"

namespace engine {
class BoneFollower;
class FigureRenderer;
} // namespace engine

class BoneFollowerExt : public BaseMono {
public:
    std::string m_followerName; // of the bone
    int m_rendererInstanceID = 0;
    Ref<engine::BoneFollower> p_boneFollower;

    void Start() override;
    void SetBoneFollower(Ref<engine::FigureRenderer> _skeletonRenderer, std::string _boneName);
    void ResetBoneFollower();
    void Refresh(const Value::List& _param);
    engine::BoneFollower& m_boneFollower(); // made when it is missing
};
