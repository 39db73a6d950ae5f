#include "game/net/transport/DH64.h"

#include "engine/io/Codec.h"
#include "game/net/transport/Bytes.h"

#include <stdexcept>

namespace Tolvan::W5::Common {

uint64_t DH64::mul_mod_p(uint64_t a, uint64_t b) { return uint64_t(static_cast<unsigned __int128>(a) * b % p); }

uint64_t DH64::pow_mod_p(uint64_t base, uint64_t exponent) {
    uint64_t result = 1;
    for (; exponent; exponent >>= 1) {
        if (exponent & 1) result = mul_mod_p(result, base);
        base = mul_mod_p(base, base);
    }
    return result;
}

uint64_t DH64::powmodp(uint64_t base, uint64_t exponent) {
    if (base >= p) base -= p;
    if (base == 0) throw std::runtime_error("DH64 zero public key");
    if (exponent == 0) throw std::runtime_error("DH64 zero private key");
    return pow_mod_p(base, exponent);
}

static uint64_t RandomBelow31Bits() { // 0 to 2,147,483,646
    uint32_t value;
    do { value = Net::Get<uint32_t>(engine::SecureRandom(4), 0) & INT32_MAX; } while (value == INT32_MAX);
    return value;
}

void DH64::KeyPair(uint64_t& privateValue, uint64_t& publicValue) {
    uint64_t high = RandomBelow31Bits();
    privateValue = (high << 32) + RandomBelow31Bits() + 1;
    publicValue = PublicKey(privateValue);
}

} // namespace Tolvan::W5::Common
