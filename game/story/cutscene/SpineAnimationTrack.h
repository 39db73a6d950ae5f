// A track of a cutscene that takes a figure out of its own animations, so that its clips can pose it by the cutscene's
// time. Where two clips overlap, their poses blend. At the end the figure goes on as before.
#pragma once
#include "engine/cutscene/CutscenePart.h"
#include "game/Common.h"

class AniUpdateOrder;
class PlaySpineAnimationClip;

namespace engine {
struct Animation;
class FigureRenderer;
class SpriteRenderer;
} // namespace engine

class SpineAnimationTrack : public engine::CutsceneTrack {
public:
    static constexpr const char* ShadowResName = "spineShadow";

    std::string baseAnimationName; // only for `info`
    bool changeSorting = false;
    int sortingLayerID = 0, sortingOrder = 0;
    bool AutoSorting = false; // figures in front are drawn later
    bool HasShadow = true;    // for a figure whose name begins with "m_"

    std::string info() const;
    bool OnInitialise() override;
    void OnEnter() override;
    void OnReverseEnter() override;
    void OnUpdate(float time, float previous) override;
    void OnExit() override;
    void OnReverse() override;
    void StoreSet();
    void Restore();

    // ---- for its clips
    void EnableClip(PlaySpineAnimationClip& clip);
    void DisableClip(PlaySpineAnimationClip& clip);
    void UpdateClip(PlaySpineAnimationClip& clip, float time, float previousTime, float weight);

    Ref<engine::FigureRenderer> spineComponent;
    Ref<AniUpdateOrder> aniUpdatecompont;
    Ref<engine::SpriteRenderer> shadowRender;
    int activeClips = 0;
    std::string wasAnimationName;
    int wasSortingLayer = 0, wasSortingOrder = 0;
    const engine::Animation* fromAnimation = nullptr; // the previous clip's pose
    float fromWeight = 0, fromtime = 0;

private:
    void Sort(bool ownOrderToo);
};
