#include "server/web/Passwords.h"

#include "engine/io/Codec.h"

#include "openssl/crypto.h"
#include "openssl/evp.h"
#include <stdexcept>

namespace server {

static constexpr int Rounds = 100'000;

const Password& Passwords::Get(const std::string& text, const std::string& salt) const {
    const auto found = stretched_.find({text, salt});
    if (found == stretched_.end()) throw Missing{text, salt};
    return found->second;
}

bool Passwords::Fits(const std::string& text, const Password& kept) const {
    const std::string& tried = Get(text, kept.salt).digest;
    return tried.size() == kept.digest.size() && CRYPTO_memcmp(tried.data(), kept.digest.data(), tried.size()) == 0;
}

void Passwords::Stretch(const Missing& missing) {
    const std::string salt = missing.salt.empty() ? engine::Hex(engine::SecureRandom(16)) : missing.salt;
    std::string digest(32, 0);
    const bool done = PKCS5_PBKDF2_HMAC(
        missing.text.data(), int(missing.text.size()), reinterpret_cast<const unsigned char*>(salt.data()),
        int(salt.size()), Rounds, EVP_sha256(), int(digest.size()), reinterpret_cast<unsigned char*>(digest.data()));
    if (!done) throw std::runtime_error("A password cannot be hashed.");
    stretched_[{missing.text, missing.salt}] = {salt, engine::Hex(digest)};
}

} // namespace server
