// Addresses and keys that a build is supplied with. They come from the client's own content only: a download must not
// change whom it is checked against. Values of keys never appear in a log.
#pragma once
#include "engine/content/DataAsset.h"
#include "game/Common.h"

class ClientSettings : public engine::DataAsset {
public:
    static const ClientSettings& Inst(); // without a file all are empty

    std::string DefaultServerIP;            // the game server, as long as nobody has named another
    std::string m_url;                      // takes the statistics log
    std::string luakey;                     // hot-fix scripts are encrypted with its first 16 characters
    std::vector<std::string> scriptSigners; // public keys, as `./run sign-scripts` writes them
};
