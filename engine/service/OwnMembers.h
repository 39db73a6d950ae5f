// Whom the stand-ins have logged in in this process. The server inside the client asks here whether it is the player of
// this machine who calls. From any thread.
#pragma once
#include "engine/service/Channel.h"

namespace engine {

struct OwnMembers {
    // The device's number comes from its key, so another one means that the device has forgotten its members.
    static void Add(const ChannelMember& member, const std::string& device);
    static std::string DeviceOf(const std::string& id, const std::string& secret); // "" for anybody else
};

} // namespace engine
