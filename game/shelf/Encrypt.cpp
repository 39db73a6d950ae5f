#include "game/shelf/Encrypt.h"

#include "engine/io/Codec.h"

#include <fstream>

namespace TolvanEngine {

std::string Encrypt::MD5Hash(std::string_view strToEncrypt) { return engine::Md5(strToEncrypt); }
std::string Encrypt::MD5HashString(std::string_view key) { return engine::Md5Hex(key); }
std::string Encrypt::SHA1Key(std::string_view strToEncrypt) { return engine::Sha1Hex(strToEncrypt); }

std::string Encrypt::TripleDESC(std::string_view key, std::string_view value) {
    std::string cipher;
    if (!engine::TripleDesEncrypt(MD5Hash(key), value, cipher)) throw std::runtime_error("Triple DES is not available");
    return engine::Base64Encode(cipher);
}
std::string Encrypt::DeTripleDESC(std::string_view key, std::string_view value) {
    std::string cipher, plain;
    if (!engine::Base64Decode(value, cipher) || !engine::TripleDesDecrypt(MD5Hash(key), cipher, plain))
        throw std::invalid_argument("This was not encrypted with that key");
    return plain;
}

} // namespace TolvanEngine

namespace TolvanEngine::Utils {

Crc32::Crc32(uint32_t polynomial, uint32_t seed) : m_Table(InitializeTable(polynomial)), m_Seed(seed), m_Hash(seed) {}

std::shared_ptr<const Crc32::Table> Crc32::InitializeTable(uint32_t polynomial) {
    auto make = [](uint32_t bits) {
        auto table = std::make_shared<Table>();
        for (uint32_t i = 0; i < table->size(); ++i) {
            uint32_t entry = i;
            for (int bit = 0; bit < 8; ++bit) entry = entry & 1 ? entry >> 1 ^ bits : entry >> 1;
            (*table)[i] = entry;
        }
        return table;
    };
    static const auto s_DefaultTable = make(DefaultPolynomial);
    return polynomial == DefaultPolynomial ? s_DefaultTable : make(polynomial);
}
void Crc32::HashCore(std::string_view bytes) {
    for (char byte : bytes) m_Hash = m_Hash >> 8 ^ (*m_Table)[(uint8_t(byte) ^ m_Hash) & 0xFF];
}
std::string Crc32::HashFinal() const { return UInt32ToBigEndianBytes(~m_Hash); }

std::string Crc32::UInt32ToBigEndianBytes(uint32_t value) {
    return {char(value >> 24), char(value >> 16), char(value >> 8), char(value)};
}

std::string VerifierUtils::GetCrc32(std::string_view bytes) { return engine::Crc32Bytes(bytes); }
std::string VerifierUtils::GetFileCrc32(const std::string& fileName) {
    std::ifstream file(fileName, std::ios::binary);
    if (!file) return std::string(Zero);
    Crc32 crc;
    std::string part(1 << 16, '\0');
    while (file.read(part.data(), std::streamsize(part.size())) || file.gcount())
        crc.HashCore({part.data(), size_t(file.gcount())});
    if (file.bad()) throw std::runtime_error("Cannot read " + fileName);
    return crc.HashFinal();
}
std::string VerifierUtils::GetMD5(std::string_view bytes) { return engine::Md5Hex(bytes); }

} // namespace TolvanEngine::Utils
