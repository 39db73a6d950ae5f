// Small components that stand beside a skeletal figure, and helpers for its skins.
#pragma once
#include "game/framework/base/BaseMono.h"

namespace engine {
class BoneFollower;
class Figure;
class FigureRenderer;
class Material;
class Pose;
class Renderer;
struct Animation;
struct Skin;
} // namespace engine

// Figures that stand lower on the screen lie in front of others; of those at one height, the one further left.
class AniUpdateOrder : public Component {
public:
    Ref<engine::Renderer> m_meshRenderer;
    Vector3 m_position; // the one last sorted by
    int m_xorder = 0;
    int sortingOrder = 0;

    void Start() override;
    void CheckSort(); // does nothing while it stands still
    void Xorder();
};

// Draws a figure with copies of its materials, so that they can be changed for it alone, as long as it is enabled.
class SkeletonShaderEdit : public Component {
public:
    bool ActiveChange = true, isDirty = false; // for templates and scripts; the first is off for a mask
    Ref<engine::Renderer> m_Renderer;          // whose materials are copied
    Ref<engine::FigureRenderer> skeletonRenderer;
    OrderedMap<Held<engine::Material>, Held<engine::Material>> m_materialTable; // each copy by what it is a copy of
    int ShaderChange = 0;                                                       // 1 once the copies were made
    int cacheCount = 0;                                                         // of materials, when that was

    void OnCreate() override;
    void OnEnable() override { SetMaterial(); }
    void Update() override;
    void OnDisable() override { ClearMaterial(); }

    void SetMaterial();
    void ClearMaterial();
    virtual Held<engine::Material> GetReplaceMaterial(const Held<engine::Material>& source);
};

class MeshRendererMask : public SkeletonShaderEdit { // the figure is seen only inside the mask drawn before it
public:
    void OnCreate() override;
    Held<engine::Material> GetReplaceMaterial(const Held<engine::Material>& source) override;
};

// Keeps its object on a bone, also when the figure is built anew: then "bonefollowe_rrefresh" tells the old one's id
// and the new one, or nothing.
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

// Shows one frame of an animation, for laying out scenes.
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

// Puts on a list of skins, one over the other, a few frames after it was enabled.
class AniSkinSettingMono : public BaseMono {
public:
    std::vector<std::string> skinNames;
    int Frame = 10;
    int currentFrame = 0;

    void OnEnable() override { currentFrame = 0; }
    void Update() override;
    bool CanSetSkin() const;
    void ChangeSkin();
};

struct SkeletonAnimExtensions {
    static constexpr int AnimationFrameRate = 30;

    static const std::vector<engine::Animation>& GetAnimations(const engine::Figure& skeletonAnimation);
    static float GetFrameRate(const engine::Figure&) { return AnimationFrameRate; }

    // Puts on a skin over the present one: what shows of that stays where the new skin has nothing.
    static void SetSkinMergeOld(engine::Pose& skeleton, Ptr<const engine::Skin> newSkin);
    static bool SetSkinMergeOld(engine::Pose& skeleton, std::string_view skinName); // false for an unknown one
    static Ptr<engine::Skin> CloneSkin(const engine::Skin& skin);
    static void AttachAllRetainOld(engine::Skin& newSkin, const engine::Pose& skeleton, const engine::Skin& oldSkin);
};
