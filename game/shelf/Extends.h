// Converts numbers to bytes and back, the same on every machine.
#pragma once
#include <array>
#include <cstddef>
#include <cstdint>
#include <span>

namespace Tolvan::W5::Common {

struct Extends {
    using Bytes = std::span<const uint8_t>;

    static std::array<uint8_t, 4> ToBE(int32_t value);
    static std::array<uint8_t, 8> ToBE(int64_t value);
    static std::array<uint8_t, 4> ToLE(int32_t value, int32_t add);
    static std::array<uint8_t, 2> ToLE(int16_t value);

    // Reads the bytes from `start` on, the highest first. Throws std::out_of_range if there are too few.
    static int16_t ToInt16(Bytes bytes, size_t start);
    static uint16_t ToUInt16(Bytes bytes, size_t start);
    static int32_t ToInt32(Bytes bytes, size_t start);
    static uint32_t ToUInt32(Bytes bytes, size_t start);
    static int64_t ToInt64(Bytes bytes, size_t start);
    static uint64_t ToUInt64(Bytes bytes, size_t start);
    static float ToSingle(Bytes bytes, size_t start);
    static double ToDouble(Bytes bytes, size_t start);
};

} // namespace Tolvan::W5::Common
