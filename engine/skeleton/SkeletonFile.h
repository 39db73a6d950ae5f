// The files of figures, see docs/art.md.
#pragma once
#include <string>
#include <utility>
#include <vector>

namespace engine {

class AssetSource;

// What a bundle carries beside a figure's own file in place of its drawing: all parts as one PNG, and where they are.
std::vector<std::pair<std::string, std::string>> FigureForBundle(const AssetSource& content, const std::string& path);

} // namespace engine
