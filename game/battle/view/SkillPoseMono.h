// The large picture of a hero just before her unique skill: a still that slides in and grows, or a figure that plays
// once. It is part of the battle screen and starts on "skill_pose_show". The caster stands still until it ends.
#pragma once
#include "game/framework/base/BaseMono.h"
#include "game/ui/kit/BaseNode.h"

class RoleNews;
struct FashionData;

WIDGET_MAP(SkillposeNode, "SkillPose", pose_forward, spr_poseAll, mask, baseSkillName, lbl_skillName);

class SkillPoseMono : public BaseMono {
public:
    void Start() override;
    void SkillPoseSet(const Value::List& param); // the caster and her outfit
    Routine Goon();                              // the rest of a still
    Routine PlayPoseAniEnd(float waitSec);       // the rest of a figure
    SkillposeNode& m_node();

    Ref<SkillposeNode> p_node;
    Ref<RoleNews> m_roleNews;
    Ptr<FashionData> m_fashion;
    Ref<SceneObject> m_poseAni;
    float time1 = 0.6f; // in which a still grows and fades

private:
    void ShowStill();
    void ShowFigure();
    void EndPose();
};
