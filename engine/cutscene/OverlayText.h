// Texts over everything else, for the present frame only: whoever wants one to stay asks for it in each frame.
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
    static void SetFont(std::string name); // until then it is "commonFont_SDF__cn", which has all scripts
};

} // namespace engine
