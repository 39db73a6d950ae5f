// Turns all touch input on and off. Touches work without one; while the current one is disabled, presses hit nothing.
#pragma once
#include "engine/object/Component.h"

namespace engine {

class EventSystem : public Component {
public:
    static EventSystem* Current(); // the first one made; once it is gone, null until another is made
    static bool Suspended();

    void OnCreate() override;
};

} // namespace engine
