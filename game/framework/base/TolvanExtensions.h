// Helpers for everything on the screen.
#pragma once
#include "game/Common.h"

class TolvanExtensions {
public:
    // The asset's name in the language of texts: "icon__cn" becomes "icon__jp" if there is such an asset, else it ends
    // in "__cn". A name without "__" stays.
    static std::string ResNameByLanguage(const std::string& name);
};
