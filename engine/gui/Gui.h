// Immediate-mode drawing for tools and samples: once a frame each listener says what to show on top of everything.
//
//   Gui::Pass().Add(Action<>::Of<&Sample::OnGUI>(this));
//   void Sample::OnGUI() { if (Gui::Button("Again")) Restart(); }
//
// This becomes ordinary widgets, which are kept from frame to frame and named after their captions. So it needs no
// graphics, and a `Hand` can press them. Without a place, they go into the open row or column.
#pragma once
#include "engine/base/Action.h"
#include "engine/base/Color.h"
#include "engine/base/Rect.h"
#include "engine/text/TextGraphic.h"

#include <optional>

namespace engine {

struct GuiStyle {
    Color text = Color::White, hoverText = Color::White;
    TextAlignment alignment = TextAlignment::Left;
    bool framed = false;

    static GuiStyle Label() { return {}; }
    static GuiStyle Button() { return {.alignment = TextAlignment::Center, .framed = true}; }
};

struct GuiPlace {
    std::optional<Rect> area;      // in pixels from the screen's top left corner
    float width = -1, height = -1; // in a row or column; below 0 means as much as it needs

    GuiPlace() = default;
    GuiPlace(Rect area) : area(area) {}
    GuiPlace(float width, float height) : width(width), height(height) {}
};

class Gui {
public:
    static Signal<>& Pass();
    inline static Color color = Color::White;      // tints the texts that follow; white again after the pass
    inline static Color background = Color::White; // tints the frames that follow; white again after the pass

    static void Label(const std::string& text, const GuiPlace& place = {});
    // True in the pass after it was clicked.
    static bool Button(const std::string& text, const GuiPlace& place = {}, const GuiStyle& style = GuiStyle::Button());
    static bool Toggle(bool on, const std::string& text, const GuiPlace& place = {}); // returns its new state
    static float Slider(float value, float minimum, float maximum, const GuiPlace& place = {});
    static void FlexibleSpace();

    // Rows, columns and scroll views are closed by End.
    static void BeginRow();
    static Vector2 BeginScrollView(Vector2 scroll, float height = -1); // returns where it is scrolled to
    static void End();
};

} // namespace engine
