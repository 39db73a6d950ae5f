// A switch for all touches. They need none; but while the current one is disabled, no press meets anything.
#pragma once
#include "engine/object/Component.h"

namespace engine {

class EventSystem : public Component {
public:
    static EventSystem* Current(); // the first that was made, as long as it lives; or none
    static bool Suspended();

    void OnCreate() override;
};

} // namespace engine
