// Calls its listeners when it is clicked.
#pragma once
#include "engine/input/Handlers.h"
#include "engine/object/Component.h"

namespace engine {

class Button : public Component, public ClickHandler {
public:
    Signal<> onClick;

    void OnPointerClick(PointerEvent& event) override;
    void OnCreate() override;
};

} // namespace engine
