// Hashing and equality of map keys. A key type may bring its own `size_t Hash() const` and `bool SameKey(other) const`
// (vectors do, because their == is approximate). References and shared pointers are compared by which object they point
// at, even once it is gone. All others need std::hash and ==.
#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>

namespace engine {

uint64_t HashBytes(const void* data, size_t size); // the same on every machine with this byte order

// Spreads the bits, so that close numbers fall far apart.
constexpr uint32_t MixHash(uint64_t value) { return uint32_t((value * 0x9E3779B97F4A7C15u) >> 32); }

template <class K> uint32_t HashKey(const K& key) {
    if constexpr (std::is_integral_v<K> || std::is_enum_v<K>)
        return MixHash(uint64_t(key));
    else if constexpr (std::is_convertible_v<const K&, std::string_view>) {
        std::string_view text = key;
        return uint32_t(HashBytes(text.data(), text.size()));
    } else if constexpr (requires { key.Hash(); })
        return MixHash(key.Hash());
    else if constexpr (requires { key.Identity(); })
        return MixHash(key.Identity());
    else if constexpr (requires { key.get(); })
        return MixHash(reinterpret_cast<uintptr_t>(key.get()));
    else
        return MixHash(std::hash<K>()(key));
}

template <class A, class B> bool SameKey(const A& a, const B& b) {
    if constexpr (requires { a.SameKey(b); })
        return a.SameKey(b);
    else if constexpr (requires { a.Identity() == b.Identity(); })
        return a.Identity() == b.Identity();
    else
        return a == b;
}

} // namespace engine
