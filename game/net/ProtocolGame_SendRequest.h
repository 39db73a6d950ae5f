// Makes the requests to the game server, one operation a method, and queues them. The answer is none when a request
// with the same code waits already.
#pragma once
#include "game/net/Request.h"

#include <string_view>

namespace Tolvan::W5::Net {

class NetworkCenter;

class ProtocolGame_SendRequest {
public:
    // The session queues these two by itself.
    static Ptr<Request> Login(NetworkCenter& session);
    static Ptr<Request> Ping(NetworkCenter& session);

    // "1.2.3" as one number, a byte for the first part and one for the second; 0 for a text that is no version.
    static int VersionToInt32(std::string_view version);
};

} // namespace Tolvan::W5::Net
