// Shows one frame of an animation, for laying out scenes.
#pragma once
#include "game/Common.h"

class SkeletonEditorHelper : public Component {
public:
    std::string AnimationName;
    bool loop = false;
    int frame = 0;
    float m_MaxFrame = 0;
    std::string m_AnimationName_old;
    int m_frame_old = -1;

    void Update() override;
    void OnDisable() override { m_AnimationName_old.clear(); }
    void SetAnimation();
    void SetAnimationTime(float time);
};
