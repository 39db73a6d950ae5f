#include "engine/object/Layers.h"

#include <vector>

namespace engine {

static std::vector<std::pair<std::string_view, int>>& Names() {
    static std::vector<std::pair<std::string_view, int>> names{{"Default", LayerDefault}, {"UI", LayerUI}};
    return names;
}

bool NameLayers(std::initializer_list<std::pair<std::string_view, int>> layers) {
    Names().insert(Names().end(), layers);
    return true;
}

int LayerOf(std::string_view name) {
    for (auto& [known, layer] : Names())
        if (known == name) return layer;
    return -1;
}

std::string_view LayerName(int layer) {
    for (auto& [known, number] : Names())
        if (number == layer) return known;
    return "";
}

} // namespace engine
