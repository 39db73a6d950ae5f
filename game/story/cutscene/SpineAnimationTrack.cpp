#include "game/story/cutscene/SpineAnimationTrack.h"

#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/skeleton/FigureRenderer.h"
#include "game/story/cutscene/AniUpdateOrder.h"
#include "game/story/cutscene/PlaySpineAnimationClip.h"

using engine::Pose;

CLASS(SpineAnimationTrack, Base<engine::CutsceneTrack>,
      KEEPS(SpineAnimationTrack, spineComponent, aniUpdatecompont, shadowRender, wasAnimationName, wasSortingLayer,
            wasSortingOrder, fromWeight, fromtime),
      Member<&SpineAnimationTrack::baseAnimationName>, Member<&SpineAnimationTrack::changeSorting>,
      Member<&SpineAnimationTrack::sortingLayerID>, Member<&SpineAnimationTrack::sortingOrder>,
      Member<&SpineAnimationTrack::AutoSorting>, Member<&SpineAnimationTrack::HasShadow>);

std::string SpineAnimationTrack::info() const {
    HOOK_RETURN(this);
    return Format("Base Animation: {0}", baseAnimationName.empty() ? "NONE" : baseAnimationName);
}

bool SpineAnimationTrack::OnInitialise() {
    HOOK_RETURN(this);
    spineComponent = Actor() ? Actor()->Get<engine::FigureRenderer>() : nullptr;
    if (!spineComponent) engine::LogError("{0}: the actor of the track needs a FigureRenderer", Name());
    return bool(spineComponent);
}

void SpineAnimationTrack::OnEnter() {
    HOOK(this);
    if (spineComponent && !spineComponent->Ready()) spineComponent = nullptr;
    if (!spineComponent) return;
    SceneObject& actor = spineComponent->Owner();
    if (AutoSorting) aniUpdatecompont = &actor.GetOrAdd<AniUpdateOrder>();
    if (HasShadow && !shadowRender && actor.Name().starts_with("m_"))
        if (auto shadow = engine::Assets::Load<engine::Template>(ShadowResName)) {
            shadowRender = shadow->Copy(&actor).Get<engine::SpriteRenderer>();
            shadowRender->Owner().SetLayer(actor.Layer());
        }
    StoreSet();
}

void SpineAnimationTrack::OnReverseEnter() {
    HOOK(this);
    if (spineComponent) StoreSet();
}

void SpineAnimationTrack::StoreSet() {
    HOOK(this);
    wasSortingLayer = spineComponent->drawLayer;
    wasSortingOrder = spineComponent->order;
    activeClips = 0;
    fromAnimation = nullptr;
    Sort(true);
    const auto playing = spineComponent->GetTracks().Present(0);
    wasAnimationName = playing ? playing->name : "";
    spineComponent->GetTracks().Clear();
}

void SpineAnimationTrack::Sort(bool ownOrderToo) {
    if (!changeSorting) return;
    if (ownOrderToo) {
        spineComponent->drawLayer = sortingLayerID;
        spineComponent->order = sortingOrder;
    }
    if (!AutoSorting || !aniUpdatecompont) return;
    aniUpdatecompont->CheckSort();
    spineComponent->order = aniUpdatecompont->sortingOrder;
}

void SpineAnimationTrack::OnUpdate(float time, float previous) {
    HOOK(this, time, previous);
    if (!spineComponent) return;
    Sort(activeClips == 0);
    if (HasShadow && shadowRender) shadowRender->color.a = spineComponent->GetPose().GetColor().a;
}

void SpineAnimationTrack::OnExit() {
    HOOK(this);
    Restore();
}

void SpineAnimationTrack::OnReverse() {
    HOOK(this);
    Restore();
}

void SpineAnimationTrack::Restore() {
    HOOK(this);
    if (!spineComponent) return;
    spineComponent->drawLayer = wasSortingLayer;
    spineComponent->order = wasSortingOrder;
    if (!wasAnimationName.empty()) spineComponent->Play(0, wasAnimationName, spineComponent->loop);
}

void SpineAnimationTrack::EnableClip(PlaySpineAnimationClip& clip) {
    HOOK(this, clip);
    ++activeClips;
}

void SpineAnimationTrack::DisableClip(PlaySpineAnimationClip& clip) {
    HOOK(this, clip);
    --activeClips;
}

void SpineAnimationTrack::UpdateClip(PlaySpineAnimationClip& clip, float time, float previousTime, float weight) {
    HOOK(this, clip, time, previousTime, weight);
    if (!spineComponent) return;
    Pose& pose = spineComponent->GetPose();
    pose.SetUp();
    if (activeClips > 1 && fromAnimation) {
        pose.Apply(*fromAnimation, fromtime, true, fromWeight, Pose::Rest);
        pose.Apply(*clip.clipAnimation, time, true, weight, Pose::Present);
    } else
        pose.Apply(*clip.clipAnimation, time, true);
    fromAnimation = clip.clipAnimation;
    fromWeight = weight;
    fromtime = time;
}
