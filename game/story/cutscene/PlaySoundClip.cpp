#include "engine/cutscene/Cutscene.h"
#include "game/framework/base/BaseMono.h"

// A clip that plays a row of the Sound table, unless it is skipped over.
class PlaySoundClip : public engine::CutsceneClip {
public:
    int sound = 0;

    void OnEnter() override {
        HOOK(this);
        if (!GetCutscene().Skipping()) BaseMono::SoundPlay(sound);
    }
};
CLASS(PlaySoundClip, Base<engine::CutsceneClip>, Member<&PlaySoundClip::sound>);
