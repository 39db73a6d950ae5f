#include "engine/io/Codec.h"

#include <algorithm>
#include <climits>
#include <cstring>
#include <memory>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <stdexcept>
#include <zlib.h>

namespace engine {

static const unsigned char* Bytes(std::string_view s) { return reinterpret_cast<const unsigned char*>(s.data()); }
static unsigned char* Bytes(std::string& s) { return reinterpret_cast<unsigned char*>(s.data()); }

std::string Hex(std::string_view bytes) {
    std::string text;
    text.reserve(bytes.size() * 2);
    for (unsigned char b : bytes) {
        text += "0123456789abcdef"[b >> 4];
        text += "0123456789abcdef"[b & 15];
    }
    return text;
}

static std::string Digest(const EVP_MD* kind, std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, kind, nullptr)) throw std::runtime_error("no digest");
    return {reinterpret_cast<char*>(digest), size};
}

std::string Md5(std::string_view bytes) { return Digest(EVP_md5(), bytes); }
std::string Md5Hex(std::string_view bytes) { return Hex(Md5(bytes)); }
std::string Sha1Hex(std::string_view bytes) { return Hex(Digest(EVP_sha1(), bytes)); }

uint32_t Crc32(std::string_view bytes) { return uint32_t(crc32_z(0, Bytes(bytes), bytes.size())); }

std::string Crc32Bytes(std::string_view bytes) {
    uint32_t crc = Crc32(bytes);
    return {char(crc >> 24), char(crc >> 16), char(crc >> 8), char(crc)};
}

std::string Base64Encode(std::string_view bytes) {
    constexpr const char* digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        size_t count = std::min<size_t>(3, bytes.size() - i);
        uint32_t group = 0;
        for (size_t k = 0; k < 3; ++k) group = group << 8 | (k < count ? uint8_t(bytes[i + k]) : 0);
        for (size_t k = 0; k < 4; ++k) text += k <= count ? digits[group >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

static int Base64Digit(char c) {
    if (c >= 'A' && c <= 'Z') return c - 'A';
    if (c >= 'a' && c <= 'z') return c - 'a' + 26;
    if (c >= '0' && c <= '9') return c - '0' + 52;
    return c == '+' ? 62 : c == '/' ? 63 : -1;
}

bool Base64Decode(std::string_view text, std::string& bytes) {
    std::string result;
    result.reserve(text.size() / 4 * 3);
    uint32_t group = 0;
    int count = 0, padding = 0;
    for (char c : text) {
        if (c == ' ' || c == '\t' || c == '\r' || c == '\n') continue;
        int digit = c == '=' ? 0 : Base64Digit(c);
        padding += c == '=';
        // Padding is only allowed at the end, for at most the last two characters of a group.
        if (digit < 0 || (padding && c != '=') || padding > 2 || (c == '=' && count < 2)) {
            bytes.clear();
            return false;
        }
        group = group << 6 | uint32_t(digit);
        if (++count == 4) {
            for (int k = 0; k < 3 - padding; ++k) result += char(group >> (16 - 8 * k));
            group = 0;
            count = 0;
        }
    }
    if (count) {
        bytes.clear();
        return false;
    }
    bytes = std::move(result);
    return true;
}

std::string PercentEncode(std::string_view bytes, bool (*plain)(unsigned char)) {
    std::string text;
    for (unsigned char b : bytes) {
        if (plain(b))
            text += char(b);
        else
            text += {'%', "0123456789ABCDEF"[b >> 4], "0123456789ABCDEF"[b & 15]};
    }
    return text;
}

std::string GzipCompress(std::string_view bytes) {
    z_stream z{};
    if (deflateInit2(&z, Z_DEFAULT_COMPRESSION, Z_DEFLATED, 15 + 16, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("no compressor");
    std::string packed;
    char block[16384];
    size_t read = 0;
    int state = Z_OK;
    while (state != Z_STREAM_END) {
        if (!z.avail_in) {
            size_t next = std::min<size_t>(bytes.size() - read, UINT_MAX);
            z.next_in = const_cast<Bytef*>(Bytes(bytes) + read);
            z.avail_in = uInt(next);
            read += next;
        }
        z.next_out = reinterpret_cast<Bytef*>(block);
        z.avail_out = sizeof block;
        state = deflate(&z, read == bytes.size() ? Z_FINISH : Z_NO_FLUSH);
        packed.append(block, sizeof block - z.avail_out);
    }
    deflateEnd(&z);
    return packed;
}

bool GzipDecompress(std::string_view packed, size_t limit, std::string& bytes) {
    std::string result = std::exchange(bytes, {}); // reuses its memory
    result.clear();
    if (packed.size() > UINT_MAX) return false;
    z_stream z{};
    if (inflateInit2(&z, 15 + 16) != Z_OK) return false;
    std::unique_ptr<z_stream, int (*)(z_stream*)> end(&z, inflateEnd);
    z.next_in = const_cast<Bytef*>(Bytes(packed));
    z.avail_in = uInt(packed.size());
    // The data ends with its unpacked size, so memory is reserved in one go. A byte can't unpack to more than 1032.
    if (uint32_t size = 0; packed.size() > sizeof size) {
        std::memcpy(&size, packed.data() + packed.size() - sizeof size, sizeof size);
        result.reserve(std::min({size_t(size), limit, packed.size() * 1032}));
    }
    char block[16384];
    for (;;) {
        z.next_out = reinterpret_cast<Bytef*>(block);
        z.avail_out = sizeof block;
        int state = inflate(&z, Z_NO_FLUSH);
        size_t count = sizeof block - z.avail_out;
        if ((state != Z_OK && state != Z_STREAM_END) || count > limit - result.size()) return false;
        result.append(block, count);
        if (state != Z_STREAM_END) continue;
        if (!z.avail_in) break;
        if (inflateReset(&z) != Z_OK) return false; // several gzip members in a row form one text
    }
    bytes = std::move(result);
    return true;
}

static bool RunCipher(const EVP_CIPHER* kind, bool encrypt, std::string_view key, std::string_view vector,
                      std::string_view in, std::string& out) {
    std::string result;
    std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int first = 0, last = 0;
    bool good =
        context && key.size() == 16 && int(vector.size()) == EVP_CIPHER_iv_length(kind) && in.size() <= INT_MAX - 32;
    if (good) {
        result.resize(in.size() + 32);
        good = EVP_CipherInit_ex(context.get(), kind, nullptr, Bytes(key), Bytes(vector), encrypt) &&
               EVP_CipherUpdate(context.get(), Bytes(result), &first, Bytes(in), int(in.size())) &&
               EVP_CipherFinal_ex(context.get(), Bytes(result) + first, &last);
    }
    result.resize(good ? size_t(first + last) : 0);
    out = std::move(result);
    return good;
}

bool AesEncrypt(std::string_view key, std::string_view vector, std::string_view plain, std::string& cipher) {
    return RunCipher(EVP_aes_128_cbc(), true, key, vector, plain, cipher);
}

bool AesDecrypt(std::string_view key, std::string_view vector, std::string_view cipher, std::string& plain) {
    return RunCipher(EVP_aes_128_cbc(), false, key, vector, cipher, plain);
}

bool TripleDesEncrypt(std::string_view key, std::string_view plain, std::string& cipher) {
    return RunCipher(EVP_des_ede_ecb(), true, key, "", plain, cipher);
}

bool TripleDesDecrypt(std::string_view key, std::string_view cipher, std::string& plain) {
    return RunCipher(EVP_des_ede_ecb(), false, key, "", cipher, plain);
}

std::string SecureRandom(size_t count) {
    std::string bytes(count, '\0');
    if (count > INT_MAX || RAND_bytes(Bytes(bytes), int(count)) != 1)
        throw std::runtime_error("no secure random source");
    return bytes;
}

using Key = std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)>;
using DigestContext = std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)>;

static Key PrivateKey(std::string_view bytes) {
    return {EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, Bytes(bytes), bytes.size()), EVP_PKEY_free};
}

std::string SigningPublicKey(std::string_view privateKey) {
    Key key = PrivateKey(privateKey);
    std::string result(32, '\0');
    size_t size = result.size();
    return key && EVP_PKEY_get_raw_public_key(key.get(), Bytes(result), &size) ? result : "";
}

std::string Sign(std::string_view privateKey, std::string_view bytes) {
    Key key = PrivateKey(privateKey);
    DigestContext context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    std::string result(64, '\0');
    size_t size = result.size();
    bool good = key && EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
                EVP_DigestSign(context.get(), Bytes(result), &size, Bytes(bytes), bytes.size()) == 1;
    return good ? result : "";
}

bool SignatureValid(std::string_view publicKey, std::string_view bytes, std::string_view signature) {
    Key key(EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, Bytes(publicKey), publicKey.size()), EVP_PKEY_free);
    DigestContext context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    return key && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
           EVP_DigestVerify(context.get(), Bytes(signature), signature.size(), Bytes(bytes), bytes.size()) == 1;
}

} // namespace engine
