// For images that show sprites of different shapes.
#pragma once
#include "game/Common.h"

namespace engine {
class Image;
}

namespace TolvanEngine::Extensions {

void UIImageSetNativeAsceptRadio(engine::Image& image); // gives its aspect fitter, if any, the sprite's ratio

}
