// The players of the stand-in server and all they own. They live in memory and, where a file is named, also there.
#pragma once
#include "game/config/DataManager.h"
#include "game/net/wire/OpInfo.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace server {
using engine::OrderedMap, engine::Ptr;
using Tolvan::W5::Common::Commands, Tolvan::W5::Common::ErrorCode, Tolvan::W5::Common::OpInfo;

struct Bytes : std::string { // no text
    using std::string::string;
    Bytes(std::string bytes) : std::string(std::move(bytes)) {}
};

struct Answer {
    uint32_t serial = 0;
    Bytes record; // as it was sent
    struct Wire;
};

struct Player {
    OpInfo state;                        // every record that the player owns, as the login answer tells it
    Commands refused = Commands::CmdNOP; // why the player may not come in; CmdNOP for one who may
    std::vector<Answer> answers;         // the last ones: a request may come again, and is not to be done twice
    engine::DateTime energyAt;           // up to here energy has come by itself
    int signedInOn = 0;                  // the day, counted from the calendar's first
    int pieces = 0;                      // of equipment that it ever had: each has a number
    int fighting = 0;                    // the mission that it is in

    const std::string* Remembered(uint32_t serial) const;
    void Remember(uint32_t serial, std::string record);

    struct Wire; // its form in the file
};

class World {
public:
    // An empty text, or why the file cannot be used; it is then left alone.
    std::string Load(const std::string& file);
    // The configuration tables of a content set, by which players live. Without them they own nothing.
    void LoadTables(const std::string& content);
    DataManager tables;
    bool Save(); // true as well when there is no file to write or nothing has changed

    // The player whom a login token names; a new token makes a new player. The token itself is not kept.
    Player& PlayerOf(std::string_view token);
    Commands Refusal(std::string_view token) const; // why it may not come in; CmdNOP when it may
    size_t Count() const { return players_.size(); }
    const OrderedMap<std::string, Ptr<Player>>& Players() const { return players_; }

    Commands closed = Commands::CmdNOP; // why nobody may come in
    bool changed = false;               // since it was last saved

private:
    std::string file_;
    OrderedMap<std::string, Ptr<Player>> players_; // by the digest of their token
};

} // namespace server
