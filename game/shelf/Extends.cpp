#include "game/shelf/Extends.h"
#include "engine/script/Hook.h"

#include <bit>
#include <stdexcept>

namespace Tolvan::W5::Common {
namespace {
template <size_t N> std::array<uint8_t, N> HighFirst(uint64_t value) {
    std::array<uint8_t, N> bytes;
    for (size_t i = N; i-- > 0; value >>= 8) bytes[i] = uint8_t(value);
    return bytes;
}

template <class T> T Read(Extends::Bytes bytes, size_t start) {
    if (start > bytes.size() || bytes.size() - start < sizeof(T)) throw std::out_of_range("too few bytes for a number");
    uint64_t value = 0;
    for (uint8_t byte : bytes.subspan(start, sizeof(T))) value = value << 8 | byte;
    return T(value);
}
} // namespace

std::array<uint8_t, 4> Extends::ToBE(int32_t value) {
    HOOK_RETURN(value);
    return HighFirst<4>(uint32_t(value));
}
std::array<uint8_t, 8> Extends::ToBE(int64_t value) {
    HOOK_RETURN(value);
    return HighFirst<8>(uint64_t(value));
}

std::array<uint8_t, 4> Extends::ToLE(int32_t value, int32_t add) {
    HOOK_RETURN(value, add);
    uint32_t sum = uint32_t(value) + uint32_t(add);
    return {uint8_t(sum), uint8_t(sum >> 8), uint8_t(sum >> 16), uint8_t(sum >> 24)};
}
std::array<uint8_t, 2> Extends::ToLE(int16_t value) {
    HOOK_RETURN(value);
    return {uint8_t(value), uint8_t(uint16_t(value) >> 8)};
}

int16_t Extends::ToInt16(Bytes bytes, size_t start) {
    HOOK_RETURN(bytes, start);
    return Read<int16_t>(bytes, start);
}
uint16_t Extends::ToUInt16(Bytes bytes, size_t start) {
    HOOK_RETURN(bytes, start);
    return Read<uint16_t>(bytes, start);
}
int32_t Extends::ToInt32(Bytes bytes, size_t start) {
    HOOK_RETURN(bytes, start);
    return Read<int32_t>(bytes, start);
}
uint32_t Extends::ToUInt32(Bytes bytes, size_t start) {
    HOOK_RETURN(bytes, start);
    return Read<uint32_t>(bytes, start);
}
int64_t Extends::ToInt64(Bytes bytes, size_t start) {
    HOOK_RETURN(bytes, start);
    return Read<int64_t>(bytes, start);
}
uint64_t Extends::ToUInt64(Bytes bytes, size_t start) {
    HOOK_RETURN(bytes, start);
    return Read<uint64_t>(bytes, start);
}
float Extends::ToSingle(Bytes bytes, size_t start) {
    HOOK_RETURN(bytes, start);
    return std::bit_cast<float>(Read<uint32_t>(bytes, start));
}
double Extends::ToDouble(Bytes bytes, size_t start) {
    HOOK_RETURN(bytes, start);
    return std::bit_cast<double>(Read<uint64_t>(bytes, start));
}

} // namespace Tolvan::W5::Common
