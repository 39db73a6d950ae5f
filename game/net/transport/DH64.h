// Agrees on a secret over an open line: each side sends 5 to the power of a private value and raises what it receives
// to the power of its own, modulo the largest prime below 2^64.
#pragma once
#include <cstdint>

namespace Tolvan::W5::Common {

class DH64 {
public:
    static constexpr uint64_t p = 18446744073709551557u, g = 5;

    static void KeyPair(uint64_t& privateValue, uint64_t& publicValue);
    static uint64_t PublicKey(uint64_t privateValue) { return powmodp(g, privateValue); }
    static uint64_t Secret(uint64_t privateValue, uint64_t otherPublic) { return powmodp(otherPublic, privateValue); }

    // Throws for a base or an exponent of zero: no honest peer sends one, and it would give the secret 0.
    static uint64_t powmodp(uint64_t base, uint64_t exponent);
    static uint64_t pow_mod_p(uint64_t base, uint64_t exponent);
    static uint64_t mul_mod_p(uint64_t a, uint64_t b);
};

} // namespace Tolvan::W5::Common
