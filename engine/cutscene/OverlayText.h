// Texts on top of everything, for the current frame only: to keep one, call Show every frame.
#pragma once
#include "engine/base/Color.h"
#include "engine/base/Vector.h"
#include "engine/text/TextGraphic.h"

#include <string>

namespace engine {

class OverlayText {
public:
    static void Show(std::string text, Color color, float size, TextAlignment anchor = TextAlignment::Center,
                     Vector2 offset = {});
    static void SetFont(std::string name); // the default is "commonFont_SDF__cn", which covers all scripts
};

} // namespace engine
