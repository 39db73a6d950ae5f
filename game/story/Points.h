// Places as the tables of dialogues and guides write them.
#pragma once
#include "engine/base/Strings.h"
#include "engine/base/Vector.h"

// "12|-30". Anything shorter is the origin.
inline engine::Vector3 PointOf(const std::string& text, std::string_view separator = "|") {
    const auto parts = engine::Split(text, separator);
    if (parts.size() < 2) return {0, 0, 0};
    return {engine::ToFloat(parts[0]), engine::ToFloat(parts[1]), 0};
}
