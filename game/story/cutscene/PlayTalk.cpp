#include "game/story/cutscene/PlayTalk.h"

#include "engine/cutscene/Cutscene.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"

CLASS(PlayTalk, Base<engine::CutsceneClip>, Member<&PlayTalk::param>, Member<&PlayTalk::direction>,
      Member<&PlayTalk::targetPosition>);

std::string PlayTalk::info() const {
    HOOK_RETURN(this);
    return "TalkId and position\n" + param;
}

bool PlayTalk::isValid() const {
    HOOK_RETURN(this);
    return !param.empty();
}

void PlayTalk::OnEnter() {
    HOOK(this);
    if (GetCutscene().Skipping() && param != Stop) return;
    const Ref<SceneObject> actor = Actor() ? Actor() : &Owner();
    engine::LogInfo("<b>({0}) Actor Notify TalkID and Position:</b> '{1}'", actor->Name(), param);
    Tol::inst().Notify(NotifyConst::TALK_EVENT, {param, actor, targetPosition.ToWorld(*this), direction});
}
