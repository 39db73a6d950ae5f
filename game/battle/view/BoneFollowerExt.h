// Keeps its object on a bone, also when the figure is built anew: then "bonefollowe_rrefresh" tells the old one's id
// and the new one, or nothing.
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
