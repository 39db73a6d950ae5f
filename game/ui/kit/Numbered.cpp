#include "game/ui/kit/Numbered.h"

const UINode& Numbered(BaseNode& map, std::string_view pattern, int first, int second) {
    static const UINode missing;
    const UINode* widget = map.GetUINode(Format(pattern, first, second));
    return widget ? *widget : missing;
}
