// Pictures of any shape in one place.
#pragma once
#include "game/Common.h"

namespace engine {
class Image;
}

namespace TolvanEngine::Extensions {

void UIImageSetNativeAsceptRadio(engine::Image& image); // its aspect fitter, if it has one, keeps its sprite's ratio

}
