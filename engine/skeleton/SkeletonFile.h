// The files of figures, see docs/art.md.
#pragma once
#include "engine/base/Rect.h"
#include "engine/content/Asset.h"

#include <string>
#include <utility>
#include <vector>

namespace engine {

class AssetSource;
class Pose;
class Skeleton;
struct AssetFile;

// For callers that only build on a figure or cut a portrait from it: its parts aren't drawn until it is shown itself.
Held<Skeleton> LoadUndrawn(const AssetFile& file, const std::string& figure);

// These bypass the loaded assets. They read a figure by its name, and the SVGs that its pictures are drawn from. Off
// the main thread they need `UnlistedObjects`.
Held<Skeleton> ReadFigureAlone(const AssetSource& content, const std::string& name);
std::vector<std::string> DrawingsOfParts(const Skeleton& figure);
std::string DrawingOfStill(const Skeleton& figure, Pose& pose, const Rect& area, float width, float turn);
std::vector<std::string> DrawingsOfPortraits(const AssetSource& content, const std::string& path);

// What a bundle has instead of a figure's drawing, beside its file: all parts as one PNG, and where they are.
std::vector<std::pair<std::string, std::string>> FigureForBundle(const AssetSource& content, const std::string& path);

// What a bundle has instead of a list of portraits: each of them as a PNG.
std::vector<std::pair<std::string, std::string>> PortraitsForBundle(const AssetSource& content,
                                                                    const std::string& path);

} // namespace engine
