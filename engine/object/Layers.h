// The 32 layers by name. Cameras draw the layers in their mask. The engine itself needs two; what runs on it names the
// others.
#pragma once
#include <initializer_list>
#include <string_view>
#include <utility>

namespace engine {

enum Layer { LayerDefault = 0, LayerUI = 5 };

// At the program's start, for every game in it. The texts must stay where they are, as literals do.
bool NameLayers(std::initializer_list<std::pair<std::string_view, int>> layers);

int LayerOf(std::string_view name);    // -1 for one that nobody has named
std::string_view LayerName(int layer); // "" for one that nobody has named

} // namespace engine
