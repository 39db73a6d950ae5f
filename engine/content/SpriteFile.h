// Pictures in content, see docs/content.md.
#pragma once
#include <string>
#include <utility>
#include <vector>

namespace engine {

// What a bundle has instead of an SVG: the picture as PNG, and a file with what the SVG says about the sprite.
std::vector<std::pair<std::string, std::string>> DrawnForBundle(const std::string& path, const std::string& svg);

} // namespace engine
