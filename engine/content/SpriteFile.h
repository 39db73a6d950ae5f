// Pictures in content, see docs/content.md.
#pragma once
#include <string>
#include <utility>
#include <vector>

namespace engine {

// An SVG as a bundle carries it: the picture as PNG, and beside it what the SVG says about the sprite.
std::vector<std::pair<std::string, std::string>> DrawnForBundle(const std::string& path, const std::string& svg);

} // namespace engine
