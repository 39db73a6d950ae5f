#include "engine/base/Hash.h"

#include <cstring>

namespace engine {

namespace {
uint64_t Read(const unsigned char* at, size_t size) {
    uint64_t value = 0;
    std::memcpy(&value, at, size);
    return value;
}
uint64_t Fold(uint64_t a, uint64_t b) { // mixes both halves of the 128-bit product
    unsigned __int128 product = static_cast<unsigned __int128>(a) * b;
    return uint64_t(product) ^ uint64_t(product >> 64);
}
constexpr uint64_t SeedA = 0x9E3779B97F4A7C15u, SeedB = 0xD1B54A32D192ED03u;
} // namespace

uint64_t HashBytes(const void* data, size_t size) {
    auto at = static_cast<const unsigned char*>(data);
    uint64_t hash = SeedA ^ size, last;
    if (size > 8) {
        for (size_t left = size; left > 8; left -= 8, at += 8) hash = Fold(hash ^ Read(at, 8), SeedB);
        last = Read(static_cast<const unsigned char*>(data) + size - 8, 8); // may overlap bytes already read
    } else if (size >= 4)
        last = Read(at, 4) << 32 | Read(at + size - 4, 4);
    else if (size > 0)
        last = uint64_t(at[0]) << 16 | uint64_t(at[size / 2]) << 8 | at[size - 1];
    else
        last = 0;
    return Fold(hash ^ last, SeedB ^ SeedA);
}

} // namespace engine
