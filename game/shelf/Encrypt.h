// Digests, checksums, an old cipher, and values parsed from texts. Bytes are held in strings; digests as text are
// lower-case hex.
#pragma once
#include "engine/base/Strings.h"
#include "game/Common.h"

namespace TolvanEngine {

struct Encrypt {
    static std::string MD5Hash(std::string_view strToEncrypt); // 16 bytes
    static std::string MD5HashString(std::string_view key);
    static std::string SHA1Key(std::string_view strToEncrypt);
    // Triple DES with a key derived from the given text; the result is Base64. Throws for text that it hasn't made.
    static std::string TripleDESC(std::string_view key, std::string_view value);
    static std::string DeTripleDESC(std::string_view key, std::string_view value);
};

struct ParseUtility {
    // The enumeration's first value for an unknown name.
    template <class E> static E EnumGetValueOrFirst(std::string_view name) {
        constexpr auto& members = engine::MembersOf<E>;
        constexpr auto first = std::ranges::min_element(members, {}, &engine::EnumerationMember::value);
        return engine::ValueOfName<E>(name).value_or(E(first->value));
    }
    // Converts a text to a number or a truth value, and anything that can be printed to a text.
    template <class From, class To> static constexpr bool Is() {
        return std::convertible_to<From, To> || std::same_as<To, std::string> ||
               (std::convertible_to<From, std::string_view> &&
                requires(std::string_view text, To& to) { engine::TryParse(text, to); });
    }
    template <class From, class To> static bool TryParse(const From& from, To& to) {
        if constexpr (std::convertible_to<From, To>) {
            to = static_cast<To>(from);
            return true;
        } else if constexpr (std::same_as<To, std::string>) {
            to = Format("{0}", from);
            return true;
        } else if constexpr (Is<From, To>())
            return engine::TryParse(std::string_view(from), to);
        else
            return false;
    }
};

} // namespace TolvanEngine

namespace TolvanEngine::Utils {

// A CRC-32 computed piece by piece, with the default polynomial or another one.
class Crc32 {
public:
    static constexpr uint32_t DefaultPolynomial = 0xEDB88320, DefaultSeed = 0xFFFFFFFF;

    explicit Crc32(uint32_t polynomial = DefaultPolynomial, uint32_t seed = DefaultSeed);
    void Initialize() { m_Hash = m_Seed; } // starts over
    void HashCore(std::string_view bytes);
    std::string HashFinal() const; // four bytes, the most significant one first

private:
    using Table = std::array<uint32_t, 256>;
    static std::shared_ptr<const Table> InitializeTable(uint32_t polynomial); // the default one is shared
    static std::string UInt32ToBigEndianBytes(uint32_t value);

    std::shared_ptr<const Table> m_Table;
    uint32_t m_Seed, m_Hash;
};

struct VerifierUtils {
    static constexpr std::string_view Zero{"\0\0\0\0", 4};

    static std::string GetCrc32(std::string_view bytes);          // as four bytes
    static std::string GetFileCrc32(const std::string& fileName); // Zero if there is no such file
    static std::string GetMD5(std::string_view bytes);
};

} // namespace TolvanEngine::Utils
