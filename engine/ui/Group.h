// Fades everything below its object, and lets taps pass through it.
#pragma once
#include "engine/object/Component.h"

namespace engine {

class Group : public Component {
public:
    float alpha = 1;           // multiplies the alphas of everything below
    bool blocksTaps = true;    // off: nothing below takes taps
    bool ignoresAbove = false; // the groups above don't affect what is below this one

    void SetAlpha(float value);
    void SetBlocksTaps(bool value) { blocksTaps = value; }

    void OnEnable() override;
    void OnDisable() override { OnEnable(); }
    void OnSettings() override { OnEnable(); }
};

} // namespace engine
