// The view of a prop. When the prop acts, it plays the animation "use" and disappears.
#pragma once
#include "game/framework/base/BaseMono.h"

class PropNews;

class PropPlayMono : public BaseMono {
public:
    void Ani_Use();
    Routine WaitUseEnd(float duration);
    void DestroyProp();

    Ref<PropNews> news; // null outside a battle
};
