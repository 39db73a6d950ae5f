// Plays a story scene: a timeline of tracks and clips, written as a template. They are components on its object and
// below it; those in a group act on the group's actor. The game derives its own from CutsceneTrack and CutsceneClip.
//
//   <object>
//     <Cutscene camera="view" sections="2.5"/>
//     <LetterboxClip length="4" blendIn="0.3" blendOut="0.3"/>
//     <object name="modelgroup0">
//       <CutsceneGroup actor="hero"/>
//       <MotionClip start="0.5" length="1.5"><lines><line kind="X" curve="0 -5, 1.5 0"/></lines></MotionClip>
//     </object>
//     <object name="hero">...</object>
//     <object name="view"><Camera enabled="false" size="3"/></object>
//   </object>
//
// It runs on game time, while its object is active, with or without graphics.
#pragma once
#include "engine/base/Action.h"
#include "engine/cutscene/CutscenePart.h"

#include <string_view>
#include <vector>

namespace engine {

class Camera;

class Cutscene : public Component {
public:
    float length = 0; // 0: up to the end of the last clip
    float speed = 1;
    std::vector<float> sections; // when each section after the first begins, in seconds
    Ref<Camera> camera;          // the director's camera copies its place and settings; null leaves it alone

    float Length() const;
    void Play(Action<> done = {}); // from the beginning; `done` is called once, even after skipping, but not after Stop
    void Play(float from, float to, bool loops = false, bool forwards = true, Action<> done = {});
    void Stop();
    void SkipAll();
    void SkipSection(); // in the last section, ends it
    bool Playing() const { return playing_; }
    float Now() const { return now_; }
    // While skipping, every clip on the way is entered and left within a single call. Clips that make sounds or show
    // speech should do nothing then.
    bool Skipping() const { return skipping_; }

    bool SetActor(std::string_view group, SceneObject* actor); // call it before playing; false without such a group

    // The camera for all cutscenes; the last one started uses it. The caller of Play may give it a target texture and a
    // viewport, which last until that cutscene ends.
    static Camera& Director();
    // How far the black bars of a film have come in, 0 to 1.
    static Signal<float>& Letterbox();

    void Update() override;
    void LateUpdate() override;
    void OnDestroy() override { Stop(); }

private:
    void Begin();
    void MoveTo(float time, bool first = false);
    void MoveClip(CutsceneClip& clip, float from, float to, bool first);
    void LeaveAll();
    void Finish();

    std::vector<Ref<CutsceneTrack>> tracks_;
    std::vector<Ref<CutsceneClip>> clips_;
    Action<> done_;
    float now_ = 0, from_ = 0, to_ = 0;
    bool playing_ = false, loops_ = false, forwards_ = true, skipping_ = false;
    uint32_t round_ = 0; // grows when it is played or stopped
};

} // namespace engine
