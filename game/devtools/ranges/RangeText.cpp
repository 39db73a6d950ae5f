#include "game/devtools/ranges/RangeText.h"

#include "engine/base/Strings.h"

int range_text::CompareV2(Vector2 a, Vector2 b) {
    const auto order = std::pair(a.x, a.y) <=> std::pair(b.x, b.y);
    return order < 0 ? -1 : order > 0;
}

std::string range_text::Write(std::vector<Vector2> offsets) {
    std::ranges::sort(offsets, [](Vector2 a, Vector2 b) { return CompareV2(a, b) > 0; });
    std::vector<std::string> pieces;
    for (const Vector2 offset : offsets) pieces.push_back(Format("{0}*{1}", offset.x, offset.y));
    const std::string text = engine::Join(pieces, "|");
    engine::LogInfo("{0}", text);
    return text;
}
