// A version such as "1.4" or "1.0.12.3": two to four numbers. If two begin alike, the longer one is higher.
#pragma once
#include "engine/base/Fields.h"

#include <compare>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Version {
    std::vector<int> parts{0, 0, 0, 0};
    using Members = MEMBERS(Version, parts);

    static std::optional<Version> Parse(std::string_view text);
    static Version OrZero(std::string_view text) { return Parse(text).value_or(Version()); }
    std::string ToString() const;
    auto operator<=>(const Version&) const = default;
};
