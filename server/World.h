// The players of the stand-in server and everything else that it keeps. `docs/server.md` shows how to keep more.
#pragma once
#include "engine/base/Random.h"
#include "game/config/DataManager.h"
#include "game/net/wire/OpInfo.h"
#include "server/Clock.h"
#include "server/Store.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace server {
using engine::OrderedMap, engine::Ptr;
using Tolvan::W5::Common::Commands, Tolvan::W5::Common::OpInfo;

struct Answer {
    // The request that it answers. Two sessions may use the same serial numbers, but each says when it began.
    uint32_t serial = 0;
    int64_t session = 0; // in ticks
    Tolvan::W5::Common::OperationCode code{};
    Bytes record; // as it was sent
    struct Wire;
};

struct Player {
    std::string key;                     // of its row: the digest of a token, or the name of an account
    OpInfo state;                        // every record that the player owns, as the login answer tells it
    Commands refused = Commands::CmdNOP; // why the player may not come in; CmdNOP for one who may
    std::vector<Answer> answers;         // the last ones: a request may be repeated, but must not be done twice
    engine::DateTime energyAt;           // energy has come back by itself up to this time
    int signedInOn = 0;                  // the day, counted from the calendar's first
    int pieces = 0;                      // how many pieces of equipment the player ever had, to number them
    int fighting = 0;                    // the mission that it is in
    bool passingBy = false;              // has sent nothing but `Login` and `Ping`: is removed with its session
    mutable Parts parts;

    // What a subject keeps about this player besides the wire's records: any struct that lists its members (`Kind.h`).
    template <class T> T& Kept() { return parts.Get<T>(); }
    template <class T> const T& Kept() const { return parts.Get<T>(); }

    const std::string* Remembered(const OpInfo& request) const; // the answer it got, or null
    void Remember(const OpInfo& request, std::string record);

    bool Whole() const { return state.User && !key.empty(); }
    struct Wire; // its form in the file
};

struct Untold { // by the player's key: values that were pushed but not yet acknowledged
    OrderedMap<int, int> values;
    std::vector<Ptr<Tolvan::W5::Common::ProtoViewItem>> items; // what the player got with them
    using Wire = MEMBERS(Untold, values, items);
};

class World {
public:
    World();

    // Returns an empty text, or why the file cannot be used; it is then left alone.
    std::string Load(const std::string& file);
    // Loads the configuration tables of a content set. If one is missing or damaged, it returns false and keeps the
    // previous ones: whoever came in without it would lose what it lists.
    bool LoadTables(const std::string& from);
    bool pastOpening = false; // for tests: new players have the first mission and the guide behind them

    // The player that a login token belongs to, for changes. An unknown token of another web API makes a new player.
    // Only digests of tokens are kept.
    Player& PlayerOf(std::string_view token);
    Player& PlayerAt(const std::string& key);        // the one with this key, made if there is none; for changes
    std::string KeyOf(std::string_view token) const; // empty for one of our own that is no longer valid
    Commands Refusal(std::string_view token) const;  // why it may not come in; CmdNOP when it may
    // A new token that leads to the player with this key. The last few stay valid.
    std::string NewToken(const std::string& key);
    void ForgetTokens(const std::string& key); // none of them is valid any more
    // Whether a client's session, identified by when it began, may take over the player. One that comes back after
    // another has taken over may not: its device was offline, and nobody has logged in there again.
    bool TakesOver(const Player& player, engine::DateTime began);

    // Other players are only to be looked at. To change one, get it from `Change`; it is saved together with the player
    // whose request is handled.
    const OrderedMap<std::string, Ptr<Player>>& Players() const { return players_; } // by key, oldest first
    size_t Count() const { return players_.size(); }
    const Player* Find(int64_t id) const;
    Player* Change(int64_t id); // null for an id that nobody has
    Player& Change(const Player& player);
    void Remove(const Player& player); // for good; its id is not given out again

    // End the current piece of work, undo it, or save all that are done, as in `Store`.
    void Accept();
    void Reject();
    bool Commit();

    Store store; // also for what belongs to no player
    DataManager tables;
    std::string content;                           // the folder that the tables came from
    OrderedMap<std::string, std::string> pictures; // that the web server offers: their names and addresses
    Clock clock;
    engine::Random random;              // for all that the rules leave to chance; a test seeds it
    Commands closed = Commands::CmdNOP; // why nobody may come in

private:
    void ListPlayers();

    OrderedMap<std::string, Ptr<Player>> players_;
    std::unordered_map<int64_t, Player*> byId_;
    bool cameOrWent_ = false; // a player came or went in the current piece of work
    bool failing_ = false;    // the last commit failed
};

} // namespace server
