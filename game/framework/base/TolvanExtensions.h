// Helpers for everything on the screen.
#pragma once
#include "game/Common.h"

namespace engine {
class Camera;
}

class TolvanExtensions {
public:
    // The asset's name in the language of texts: "icon__cn" becomes "icon__jp" if there is such an asset, else it ends
    // in "__cn". A name without "__" stays.
    static std::string ResNameByLanguage(const std::string& name);

    // The size of a camera that shows the whole width of the board, whatever the screen. It is the same for each
    // camera.
    static float GetScaleOrthographicSize(Ref<engine::Camera> camera);
};
