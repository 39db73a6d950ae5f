#include "engine/cutscene/Clips.h"

#include "engine/cutscene/Cutscene.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

namespace engine {

CLASS(MotionClip, Base<CutsceneClip>, Member<&MotionClip::lines>);
CLASS(LetterboxClip, Base<CutsceneClip>);

void MotionClip::OnUpdate(float time, float) {
    SceneObject* actor = Actor();
    ApplyMotion(lines, actor ? *actor : Owner(), time);
}

void LetterboxClip::OnUpdate(float time, float) { Cutscene::Letterbox().Guarded("a letterbox", Weight(time)); }
void LetterboxClip::OnExit() { Cutscene::Letterbox().Guarded("a letterbox", 0.0f); }

} // namespace engine
