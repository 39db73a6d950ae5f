// What is kept of a password is salted, and slow to try: so slow that the players would feel it if the game server kept
// still meanwhile. So a web call carries the passwords that have been stretched for it. One that needs another breaks
// off, what it has changed is taken back, and it is made anew as soon as that password is there.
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

    struct Missing { // is thrown
        std::string text, salt;
    };
    void Stretch(const Missing& missing);

private:
    const Password& Get(const std::string& text, const std::string& salt) const;

    std::map<std::pair<std::string, std::string>, Password> stretched_; // by text and salt; a new one has none yet
};

} // namespace server
