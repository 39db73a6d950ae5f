// The members that the stand-ins have logged in in this process. The server inside the client checks here whether a
// caller is this machine's own player. Callable from any thread.
#pragma once
#include "engine/service/Channel.h"

namespace engine {

struct OwnMembers {
    // The device's id is derived from its key, so a different one means that the device has forgotten its members.
    static void Add(const ChannelMember& member, const std::string& device);
    static std::string DeviceOf(const std::string& id, const std::string& secret); // "" if not logged in here
};

} // namespace engine
