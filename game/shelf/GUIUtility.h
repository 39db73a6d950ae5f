// Helpers for immediate-mode drawing (engine/gui/Gui.h).
#pragma once
#include "engine/gui/Gui.h"
#include "game/Common.h"

namespace TolvanEngine::Utils {

inline void SetGUIColor(Color color) { engine::Gui::background = color; }
inline void ResetGUIColor() { SetGUIColor(Color::White); }
inline engine::GuiStyle GetFontColor(Color color) { return {.text = color, .hoverText = color}; }

inline bool GUIButton(const std::string& label, Color background, Color text, float width = -1, float height = -1) {
    engine::GuiStyle style = engine::GuiStyle::Button();
    style.text = style.hoverText = text;
    SetGUIColor(background);
    const bool pressed = engine::Gui::Button(label, {width, height}, style);
    ResetGUIColor();
    return pressed;
}

} // namespace TolvanEngine::Utils
