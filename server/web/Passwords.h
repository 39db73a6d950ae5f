// Passwords are kept salted and stretched. Stretching is so slow that players would notice if the game server waited
// for it. So a web call carries the passwords that were already stretched for it. One that needs another breaks off,
// its changes are undone, and it is made again as soon as that password is ready.
#pragma once
#include "server/Kind.h"

#include <map>

namespace server {

struct Password {
    std::string salt, digest;
    using Wire = MEMBERS(Password, salt, digest);
};

class Passwords {
public:
    Password New(const std::string& text) const { return Get(text, ""); }
    bool Fits(const std::string& text, const Password& kept) const;

    struct Missing { // thrown if a password has yet to be stretched
        std::string text, salt;
    };
    void Stretch(const Missing& missing);

private:
    const Password& Get(const std::string& text, const std::string& salt) const;

    std::map<std::pair<std::string, std::string>, Password> stretched_; // by text and salt; a new one has no salt yet
};

} // namespace server
