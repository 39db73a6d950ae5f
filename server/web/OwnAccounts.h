// The game's own accounts, the guests, and the providers' accounts that are bound to a player.
#pragma once
#include "server/World.h"
#include "server/web/Passwords.h"

namespace server {

class GameServer;
struct WebCall;

struct OwnAccount { // by the key that `AccountNamed` returns
    Password password, recovery;
    std::string player; // its key
    // Digests of the address and the device that the last right secret came from. A new account has the address where
    // it was made.
    std::string home, device;
    // Wrong secrets in a row, and until when no more are checked: from elsewhere, from home, on the device. Each is
    // counted separately, so guesses at one of them lock nobody out at the others.
    int misses = 0, missesAtHome = 0, missesOnDevice = 0;
    engine::DateTime barredUntil, barredAtHome, barredOnDevice;
    using Wire = MEMBERS(OwnAccount, password, recovery, player, misses, barredUntil, home, missesAtHome, barredAtHome,
                         device, missesOnDevice, barredOnDevice);
};

struct GuestAccount { // by a digest of the device's id
    std::string player;
    using Wire = MEMBERS(GuestAccount, player);
};

struct Logins {                         // the ways to one player
    std::string account, guest;         // their keys
    std::vector<std::string> providers; // earlier versions kept only their names
    bool realName = false;
    std::string language; // named by the last login, or else by the page where the account was made
    std::string base;     // this server as the last login reached it: "https://play.example.org"
    int edition = 0;      // the retail id of that login; 0 if none has named one
    using Wire = MEMBERS(Logins, account, guest, providers, realName, language, base, edition);
};

// The key of the account that a player means: its name in lower case and without blanks, since nobody sees a blank at
// the end.
std::string AccountNamed(const World& world, const std::string& typed);

bool IsOwnLogin(const WebCall& call); // rather than a channel member's
std::string OwnLogin(GameServer& server, const WebCall& call);
std::string HomeOf(const WebCall& call); // the caller's address, as `OwnAccount::home` keeps it
// OK if the text is this secret of the account, else why not. After a few wrong ones, none is checked for some minutes.
int Prove(GameServer& server, const WebCall& call, const std::string& name, Password OwnAccount::* secret,
          const std::string& text);

// Removes the accounts that lead to a player who isn't kept. One of the game's own stays, since somebody has chosen its
// name.
void ForgetAccounts(World& world, const Player& player);

std::string GrantToken(World& world, Player& player, const WebCall& login);
const std::string& LanguageOf(const Player& player); // "jp"; "" for one who has named none
// An address of the web server as this player reaches it: it may listen on all of its addresses, or behind a proxy.
std::string AddressFor(const Player& player, const std::string& address);
// Whether a row's `versionOpen` or `channel` names the player's edition. While that is unknown, any edition will do.
bool InEditionOf(const Player& player, std::string_view editions);

// Null if too many come from the caller's address.
Player* NewNamelessPlayer(GameServer& server, const WebCall& login);
Player* PlayerOfToken(World& world, const std::string& token); // for changes; null if it leads to nobody
void SetAge(Player& player, int age);

} // namespace server
