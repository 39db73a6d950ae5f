// Plays the visual effects of a battle: loads an effect's template, places and sorts the copy, and hands it to whoever
// asked. It sits on the game's root, as Tol::inst().effManager.
#pragma once
#include "game/framework/base/BaseMono.h"

class EffInfo;

class EffManager : public BaseMono {
public:
    void PlayEff(EffInfo* effInfo); // does nothing without a row
    void AddEffEnd(Ref<SceneObject> inst, const Value::List& param);
    void EffComplete(EffInfo* effInfo);
};
