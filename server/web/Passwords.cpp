#include "server/web/Passwords.h"

#include "engine/io/Codec.h"
#include "server/web/HttpServer.h"
#include "server/web/Turns.h"

#include "openssl/crypto.h"
#include "openssl/evp.h"
#include <thread>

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

bool Passwords::Stretch(const Missing& missing, const std::string& household) {
    // The other half of the cores is left to the game.
    static Turns turns(std::max(1u, std::thread::hardware_concurrency() / 2));
    const std::string salt = missing.salt.empty() ? engine::Hex(engine::SecureRandom(16)) : missing.salt;
    std::string digest(32, 0);
    turns.Take(household);
    if (HttpServer::HasHungUp()) {
        turns.Leave();
        return false;
    }
    const bool done = PKCS5_PBKDF2_HMAC(
        missing.text.data(), int(missing.text.size()), reinterpret_cast<const unsigned char*>(salt.data()),
        int(salt.size()), Rounds, EVP_sha256(), int(digest.size()), reinterpret_cast<unsigned char*>(digest.data()));
    turns.Leave();
    if (!done) throw std::runtime_error("A password cannot be hashed.");
    stretched_[{missing.text, missing.salt}] = {salt, engine::Hex(digest)};
    return true;
}

} // namespace server
