#include "engine/cutscene/Cutscene.h"
#include "engine/input/Input.h"
#include "game/Common.h"

// A press anywhere skips the present section of the cutscene on the same object.
class CutsceneOnClickSkip : public Component {
public:
    void Update() override {
        auto* cutscene = Owner().Get<engine::Cutscene>();
        if (cutscene && engine::Input::PressedNow()) cutscene->SkipSection();
    }
};
CLASS(CutsceneOnClickSkip, Base<Component>);
