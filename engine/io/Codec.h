// Hashes, ciphers and compression of whole byte strings. Invalid input never throws: those functions return false and
// leave an empty result.
#pragma once
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

std::string Hex(std::string_view bytes);     // lower-case, two digits per byte
std::string Md5(std::string_view bytes);     // 16 bytes
std::string Md5Hex(std::string_view bytes);  // 32 lower-case digits
std::string Sha1Hex(std::string_view bytes); // 40 lower-case digits

// The CRC-32 of zlib, PNG and Ethernet. As bytes, the most significant one comes first.
uint32_t Crc32(std::string_view bytes);
std::string Crc32Bytes(std::string_view bytes);

// The standard alphabet with padding. Decoding skips white space.
std::string Base64Encode(std::string_view bytes);
bool Base64Decode(std::string_view text, std::string& bytes);

// For web addresses and forms: every byte that isn't `plain` becomes "%" and two digits.
std::string PercentEncode(std::string_view bytes, bool (*plain)(unsigned char));

std::string GzipCompress(std::string_view bytes);
// Fails for anything but complete gzip data, and when the result would be longer than `limit` bytes.
bool GzipDecompress(std::string_view packed, size_t limit, std::string& bytes);

// AES-128 in CBC mode with PKCS#7 padding. Key and vector have 16 bytes each; other lengths fail.
bool AesEncrypt(std::string_view key, std::string_view vector, std::string_view plain, std::string& cipher);
bool AesDecrypt(std::string_view key, std::string_view vector, std::string_view cipher, std::string& plain);

// Triple DES in ECB mode with PKCS#7 padding and a key of 16 bytes: an old cipher, kept for texts made elsewhere.
bool TripleDesEncrypt(std::string_view key, std::string_view plain, std::string& cipher);
bool TripleDesDecrypt(std::string_view key, std::string_view cipher, std::string& plain);

std::string SecureRandom(size_t count); // random bytes, good enough for keys and vectors

// Ed25519. Private and public keys have 32 bytes, a signature 64. A private key is any 32 secure random bytes.
std::string SigningPublicKey(std::string_view privateKey); // "" for a key of another length
std::string Sign(std::string_view privateKey, std::string_view bytes);
bool SignatureValid(std::string_view publicKey, std::string_view bytes, std::string_view signature);

} // namespace engine
