// The format of a bundle: "bundle 1", the number of files, then for each its path, packed size, size and CRC-32, then
// their bytes. Numbers have four bytes, the lowest first; a text comes after its length. Files are packed with gzip if
// that makes them smaller.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace engine::bundleformat {

inline constexpr std::string_view magic = "bundle 1";
inline constexpr uint32_t largestFile = 256 << 20;

inline void Put(std::string& to, uint32_t number) {
    for (int i = 0; i < 4; ++i) to += char(number >> 8 * i);
}

struct Reader { // past the end it reads nothing, and `good` becomes false
    std::string_view bytes;
    size_t at = 0;
    bool good = true;

    std::string_view Take(size_t count) {
        good = good && count <= bytes.size() - at;
        if (!good) return {};
        at += count;
        return bytes.substr(at - count, count);
    }
    uint32_t Number() {
        auto four = Take(4);
        uint32_t number = 0;
        for (size_t i = 0; i < four.size(); ++i) number |= uint32_t(uint8_t(four[i])) << 8 * i;
        return number;
    }
};

} // namespace engine::bundleformat
