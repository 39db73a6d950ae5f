#include "game/assets/update/Version.h"

#include "engine/base/Strings.h"

std::optional<Version> Version::Parse(std::string_view text) {
    Version version{{}};
    for (auto& part : engine::Split(text, ".")) {
        int number = -1;
        if (!engine::TryParse(part, number) || number < 0) return {};
        version.parts.push_back(number);
    }
    if (version.parts.size() < 2 || version.parts.size() > 4) return {};
    return version;
}

std::string Version::ToString() const {
    std::string text;
    for (int part : parts) text += (text.empty() ? "" : ".") + std::to_string(part);
    return text;
}
