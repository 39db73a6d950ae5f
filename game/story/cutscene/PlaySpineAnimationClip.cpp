#include "game/story/cutscene/PlaySpineAnimationClip.h"

#include "engine/skeleton/FigureRenderer.h"

#include <cmath>

CLASS(PlaySpineAnimationClip, Base<engine::CutsceneClip>,
      KEEPS(PlaySpineAnimationClip, myRenderer, wasSortingLayer, wasSortingOrder),
      Member<&PlaySpineAnimationClip::animationName>, Member<&PlaySpineAnimationClip::speed>,
      Member<&PlaySpineAnimationClip::clipOffset>, Member<&PlaySpineAnimationClip::changeSorting>,
      Member<&PlaySpineAnimationClip::sortingLayerID>, Member<&PlaySpineAnimationClip::sortingOrder>);

std::string PlaySpineAnimationClip::info() const {
    HOOK_RETURN(this);
    return animationName.empty() ? "NONE" : animationName;
}

bool PlaySpineAnimationClip::isValid() const {
    HOOK_RETURN(this);
    return Actor() && track() && !animationName.empty();
}

float PlaySpineAnimationClip::subClipOffset() const {
    HOOK_RETURN(this);
    return clipOffset;
}

float PlaySpineAnimationClip::subClipSpeed() const {
    HOOK_RETURN(this);
    return speed;
}

float PlaySpineAnimationClip::subClipLength() const {
    HOOK_RETURN(this);
    return clipAnimation ? clipAnimation->duration : 0;
}

void PlaySpineAnimationClip::OnEnter() {
    HOOK(this);
    myRenderer = track()->spineComponent;
    clipAnimation = nullptr;
    if (myRenderer) {
        if (auto found = myRenderer->skeleton->FindAnimation(animationName)) clipAnimation = &*found;
        wasSortingLayer = myRenderer->drawLayer;
        wasSortingOrder = myRenderer->order;
    }
    track()->EnableClip(*this);
}

void PlaySpineAnimationClip::OnUpdate(float time, float previous) {
    HOOK(this, time, previous);
    if (!clipAnimation || !myRenderer) return;
    float at = (time - clipOffset) * speed;
    if (const float round = subClipLength(); round != 0) at -= std::floor(at / round) * round;
    track()->UpdateClip(*this, at, previous, Weight(time));
    if (changeSorting) {
        myRenderer->drawLayer = sortingLayerID;
        myRenderer->order = sortingOrder;
    }
}

void PlaySpineAnimationClip::OnExit() {
    HOOK(this);
    if (myRenderer) {
        myRenderer->drawLayer = wasSortingLayer;
        myRenderer->order = wasSortingOrder;
    }
    track()->DisableClip(*this);
}
