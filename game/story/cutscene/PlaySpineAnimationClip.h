// A clip of a SpineAnimationTrack: its figure plays one animation, again and again for as long as the clip lasts.
#pragma once
#include "game/story/cutscene/SpineAnimationTrack.h"

class PlaySpineAnimationClip : public engine::CutsceneClip {
public:
    PlaySpineAnimationClip() { blendIn = blendOut = 0.2f; }

    std::string animationName;
    float speed = 1, clipOffset = 0;
    bool changeSorting = false;
    int sortingLayerID = 0, sortingOrder = 0;

    std::string info() const;
    bool isValid() const;
    float subClipOffset() const;
    float subClipLength() const; // of one run of its animation
    float subClipSpeed() const;

    bool OnInitialise() override { return isValid(); }
    void OnEnter() override;
    void OnReverseEnter() override { OnEnter(); }
    void OnUpdate(float time, float previous) override;
    void OnExit() override;
    void OnReverse() override { OnExit(); }

    const engine::Animation* clipAnimation = nullptr;
    Ref<engine::FigureRenderer> myRenderer;
    int wasSortingLayer = 0, wasSortingOrder = 0;

private:
    SpineAnimationTrack* track() const { return dynamic_cast<SpineAnimationTrack*>(Track()); }
};
