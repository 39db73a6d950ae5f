// Little-endian numbers in datagrams.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace Tolvan::W5::Net {

template <class T> void Put(std::string& bytes, T value) {
    for (size_t i = 0; i < sizeof value; ++i) bytes += char(uint8_t(uint64_t(value) >> 8 * i));
}

// The caller must have checked that there are enough bytes.
template <class T> T Get(std::string_view bytes, size_t at) {
    uint64_t value = 0;
    for (size_t i = 0; i < sizeof(T); ++i) value |= uint64_t(uint8_t(bytes[at + i])) << 8 * i;
    return T(value);
}

} // namespace Tolvan::W5::Net
