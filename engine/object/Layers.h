// The 32 layers by name. Cameras draw the layers in their mask. The engine itself needs two; the game names the others.
#pragma once
#include <initializer_list>
#include <string_view>
#include <utility>

namespace engine {

enum Layer { LayerDefault = 0, LayerUI = 5 };

// Call it at program start, for all games in the process. The names must stay valid, as literals do.
bool NameLayers(std::initializer_list<std::pair<std::string_view, int>> layers);

int LayerOf(std::string_view name);    // -1 for an unknown name
std::string_view LayerName(int layer); // "" for one without a name

} // namespace engine
