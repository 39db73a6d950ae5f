#include "engine/service/OwnMembers.h"

#include <map>
#include <mutex>

namespace engine {

namespace {
struct Entry {
    std::string secret, device;
};
std::mutex mutex;
std::map<std::string, Entry> members; // by id
} // namespace

void OwnMembers::Add(const ChannelMember& member, const std::string& device) {
    std::lock_guard lock(mutex);
    members[member.id] = {member.token, device};
}

std::string OwnMembers::DeviceOf(const std::string& id, const std::string& secret) {
    std::lock_guard lock(mutex);
    auto found = members.find(id);
    return found != members.end() && secret == found->second.secret ? found->second.device : "";
}

} // namespace engine
