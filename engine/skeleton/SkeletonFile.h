// The files of figures, see docs/art.md.
#pragma once
#include <string>
#include <utility>
#include <vector>

namespace engine {

class AssetSource;

// What a bundle carries beside a figure's own file in place of its drawing: all parts as one PNG, and where they are.
std::vector<std::pair<std::string, std::string>> FigureForBundle(const AssetSource& content, const std::string& path);

// And in place of a list of portraits: each of them as a PNG.
std::vector<std::pair<std::string, std::string>> PortraitsForBundle(const AssetSource& content,
                                                                    const std::string& path);

} // namespace engine
