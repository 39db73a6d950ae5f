#include "engine/cutscene/Cutscene.h"

#include "engine/object/Class.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"

#include <algorithm>

namespace engine {

CLASS(Cutscene, Base<Component>, Member<&Cutscene::length>, Member<&Cutscene::speed>, Member<&Cutscene::sections>,
      Member<&Cutscene::camera>, Call<&Cutscene::Length>, Call<&Cutscene::Stop>, Call<&Cutscene::SkipAll>,
      Call<&Cutscene::SkipSection>, Call<&Cutscene::SetActor>);

namespace {
struct Direction {
    Ref<Camera> camera;
    Ref<Cutscene> user;
    Signal<float> letterbox;
};
PerGame<Direction> direction;

// Each call is guarded separately, so that a faulty clip doesn't affect the others.
template <class F> void Guard(const CutscenePart& part, F call) {
    try {
        call();
    } catch (...) { LogException("the cutscene part " + part.Class().name + " on \"" + part.Name() + "\""); }
}

void Enter(CutscenePart& part, bool forwards) {
    Guard(part, [&] {
        if (forwards)
            part.OnEnter();
        else
            part.OnReverseEnter();
    });
}

void Leave(CutscenePart& part, bool forwards) {
    Guard(part, [&] {
        if (forwards)
            part.OnExit();
        else
            part.OnReverse();
    });
}
} // namespace

Signal<float>& Cutscene::Letterbox() { return direction->letterbox; }

Camera& Cutscene::Director() {
    if (!direction->camera) {
        auto& object = SceneObject::Make("director");
        object.KeepOverScenes();
        direction->camera = &object.Add<Camera>();
        direction->camera->SetEnabled(false);
    }
    return *direction->camera;
}

float Cutscene::Length() const {
    if (length > 0) return length;
    float end = 0;
    for (auto* clip : Owner().GetAllInChildren<CutsceneClip>(true)) end = std::max(end, clip->start + clip->length);
    return end;
}

bool Cutscene::SetActor(std::string_view group, SceneObject* actor) {
    for (auto* one : Owner().GetAllInChildren<CutsceneGroup>(true))
        if (one->Name() == group) {
            one->actor = actor;
            return true;
        }
    return false;
}

// ---- playing
void Cutscene::Play(Action<> done) { Play(0, Length(), false, true, std::move(done)); }

void Cutscene::Play(float from, float to, bool loops, bool forwards, Action<> done) {
    Stop();
    from_ = from;
    to_ = std::max(from, to);
    loops_ = loops;
    forwards_ = forwards;
    done_ = std::move(done);
    playing_ = true;
    if (camera) {
        direction->user = this;
        camera->SetEnabled(false);
        Director().SetEnabled(true);
    }
    tracks_.clear();
    clips_.clear();
    auto take = [](auto* part, auto& list) {
        part->usable_ = part->inside_ = false;
        Guard(*part, [&] { part->usable_ = part->OnInitialise(); });
        if (part->usable_) list.push_back(part);
    };
    const uint32_t round = round_;
    for (auto* track : Owner().GetAllInChildren<CutsceneTrack>(true))
        if (track->Enabled()) take(track, tracks_);
    for (auto* clip : Owner().GetAllInChildren<CutsceneClip>(true)) {
        CutsceneTrack* track = clip->Track();
        if (clip->Enabled() && (!track || track->usable_)) take(clip, clips_);
    }
    if (round == round_) Begin();
    if (round == round_) LateUpdate();
}

void Cutscene::Begin() {
    now_ = forwards_ ? from_ : to_;
    const uint32_t round = round_;
    for (size_t i = 0; i < tracks_.size() && round == round_; ++i)
        if (CutsceneTrack* track = tracks_[i].get()) {
            track->inside_ = true;
            Enter(*track, forwards_);
        }
    if (round == round_) MoveTo(now_, true);
}

// A callback may stop, restart or destroy the cutscene, so `round` is checked after each one.
void Cutscene::MoveTo(float time, bool first) {
    const uint32_t round = round_;
    const float before = std::exchange(now_, time);
    for (size_t i = 0; i < tracks_.size() && round == round_; ++i)
        if (CutsceneTrack* track = tracks_[i].get()) Guard(*track, [&] { track->OnUpdate(time, before); });
    for (size_t i = 0; i < clips_.size() && round == round_; ++i)
        if (CutsceneClip* clip = clips_[i].get()) MoveClip(*clip, before, time, first);
}

void Cutscene::MoveClip(CutsceneClip& clip, float from, float to, bool first) {
    const uint32_t round = round_;
    const float start = clip.start, end = clip.start + std::max(0.0f, clip.length);
    // Playing backwards is the same with all times negated: the end comes first.
    const float near = forwards_ ? start : -end, far = forwards_ ? end : -start;
    const float a = forwards_ ? from : -from, b = forwards_ ? to : -to;
    if (!clip.inside_) {
        if (b < near || (first ? b >= far && b != near : near <= a)) return;
        clip.inside_ = true;
        Enter(clip, forwards_);
        if (round != round_) return;
    }
    Guard(clip, [&] { clip.OnUpdate(std::clamp(to, start, end) - start, std::clamp(from, start, end) - start); });
    if (b < far || round != round_) return;
    clip.inside_ = false;
    Leave(clip, forwards_);
}

void Cutscene::LeaveAll() {
    auto leave = [this](CutscenePart* part) {
        if (part && std::exchange(part->inside_, false)) Leave(*part, forwards_);
    };
    for (auto clip : std::vector(clips_)) leave(clip.get());
    for (auto track : std::vector(tracks_)) leave(track.get());
}

void Cutscene::Update() {
    if (!playing_) return;
    float left = Time::Delta() * speed;
    const uint32_t round = round_;
    while (left > 0 && round == round_) {
        const float rest = forwards_ ? to_ - now_ : now_ - from_;
        if (left < rest) return MoveTo(forwards_ ? now_ + left : now_ - left);
        if (rest > 0) MoveTo(forwards_ ? to_ : from_);
        if (round != round_) return;
        if (!loops_) return Finish();
        left -= rest;
        LeaveAll();
        if (round == round_) Begin();
        if (to_ - from_ < 1e-3f) return; // an empty range would repeat for ever
    }
}

void Cutscene::LateUpdate() {
    if (!playing_ || !camera || direction->user != this) return;
    Camera& director = Director();
    const Transform& place = camera->GetTransform();
    director.GetTransform().SetPosition(place.Position());
    director.GetTransform().SetRotation(place.Rotation());
    director.orthographic = camera->orthographic;
    director.size = camera->size * place.LocalScale().y; // so that a motion can zoom
    director.fieldOfView = camera->fieldOfView;
    director.near = camera->near;
    director.far = camera->far;
    director.mask = camera->mask;
    director.depth = camera->depth;
    director.clearing = camera->clearing;
    director.background = camera->background;
}

void Cutscene::Stop() {
    if (!playing_) return;
    ++round_;
    playing_ = false;
    done_ = {};
    LeaveAll();
    if (playing_ || !direction.Exists() || direction->user != this) return;
    direction->user = nullptr;
    if (Camera* director = direction->camera.get()) {
        director->SetEnabled(false);
        director->target = nullptr;
        director->viewport = {0, 0, 1, 1};
    }
}

void Cutscene::Finish() {
    const Action<> done = done_;
    Stop();
    try {
        done();
    } catch (...) { LogException("the end of the cutscene \"" + Name() + "\""); }
}

// ---- skipping
void Cutscene::SkipAll() {
    if (!playing_) return;
    const uint32_t round = round_;
    skipping_ = true;
    const float end = forwards_ ? to_ : from_;
    if (now_ != end) MoveTo(end);
    skipping_ = false;
    if (round == round_) Finish();
}

void Cutscene::SkipSection() {
    if (!playing_) return;
    float next = to_;
    for (float section : sections)
        if (section > now_) next = std::min(next, section);
    if (next >= to_ || !forwards_) return SkipAll();
    skipping_ = true;
    MoveTo(next);
    skipping_ = false;
}

} // namespace engine
