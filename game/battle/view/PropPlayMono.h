// Stands on what is seen of a prop. When the prop acts, it plays its animation "use" and goes.
#pragma once
#include "game/framework/base/BaseMono.h"

class PropNews;

class PropPlayMono : public BaseMono {
public:
    void Ani_Use();
    Routine WaitUseEnd(float duration);
    void DestroyProp();

    Ref<PropNews> news; // none outside a battle
};
