#include "engine/cutscene/Clips.h"

#include "engine/cutscene/Cutscene.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/skeleton/FigureRenderer.h"

namespace engine {

CLASS(MotionClip, Base<CutsceneClip>, Member<&MotionClip::lines>);
CLASS(FigureClip, Base<CutsceneClip>, Member<&FigureClip::animation>, Member<&FigureClip::loop>,
      Member<&FigureClip::order>);
CLASS(LetterboxClip, Base<CutsceneClip>);

void MotionClip::OnUpdate(float time, float) {
    SceneObject* actor = Actor();
    ApplyMotion(lines, actor ? *actor : Owner(), time);
}

void FigureClip::OnEnter() {
    auto* figure = Actor() ? Actor()->GetInChildren<FigureRenderer>() : nullptr;
    if (!figure) return;
    figure->order = order;
    figure->Play(0, animation, loop);
}

void LetterboxClip::OnUpdate(float time, float) { Cutscene::Letterbox().Guarded("a letterbox", Weight(time)); }
void LetterboxClip::OnExit() { Cutscene::Letterbox().Guarded("a letterbox", 0.0f); }

} // namespace engine
