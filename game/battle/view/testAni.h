// The passage from one wave to the next. It sits on the map: the planes scroll past, copies of the heroes run on the
// travel layer, and then the heroes themselves run onto their cells from the left.
#pragma once
#include "game/framework/base/BaseMono.h"

namespace engine {
class Camera;
}

class testAni : public BaseMono {
public:
    void Start() override;
    void CheckIfEmpty(); // warns of what the map lacks

    void DoFA(Action<> act); // `act` runs once, when the last hero has arrived
    void PlayAni();
    void HideCharOut(); // the heroes leave the board for the travel layer
    void BodyInit(Ref<SceneObject> inst, const std::string& runAniName, int index);
    void FinishAction();
    void TwCharIn();
    void TwCameraSize(); // the last step; it changes no size

    Ref<SceneObject> camwig; // the travel layer, with the holders "charwig0", "charwig1"...
    Ref<SceneObject> farimg, midimg;
    Ref<SceneObject> charwig1, charwig2, charwig3, charwig4; // emptied when the scroll ends
    Ref<engine::Camera> mapcam;
    Action<> finishact;
    float constmovex = 0.4f, constmovey = 0; // how far the far plane goes; the middle one goes half as far again
    float consttime = 3.1f;
};
