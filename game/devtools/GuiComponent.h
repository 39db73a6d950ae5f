// A component that draws in immediate mode while it is active (engine/gui/Gui.h).
#pragma once
#include "engine/gui/Gui.h"
#include "game/Common.h"

class GuiComponent : public Component {
public:
    virtual void OnGUI() = 0;
    void OnEnable() override { Gui::Pass().Add(Action<>::Of<&GuiComponent::OnGUI>(this)); }
    void OnDisable() override { Gui::Pass().RemoveOwner(this); }

protected:
    using Gui = engine::Gui;
    using Rect = engine::Rect;
};
