#include "game/net/ProtocolGame_SendRequest.h"

#include "engine/io/Device.h"
#include "engine/io/Preferences.h"
#include "engine/script/Hook.h"
#include "game/net/NetworkCenter.h"
#include "game/net/wire/OpInfo.h"

#include <charconv>

namespace Tolvan::W5::Net {
using Common::OperationCode;

static Ptr<OpInfo> Operation(OperationCode code) {
    auto record = engine::New<OpInfo>();
    record->OpCode = code;
    return record;
}

Ptr<Request> ProtocolGame_SendRequest::Login(NetworkCenter& session) {
    HOOK_RETURN(&session);
    auto record = Operation(OperationCode::Login);
    record->S_0 = engine::ThisDevice().model;
    return session.Send(record);
}

Ptr<Request> ProtocolGame_SendRequest::Ping(NetworkCenter& session) {
    HOOK_RETURN(&session);
    auto record = Operation(OperationCode::Ping);
    record->Int32_0 = VersionToInt32(engine::ThisDevice().applicationVersion);
    record->Int32_1 = VersionToInt32(engine::Preferences::GetText("AssetVersionSaved", "0.0.0.0"));
    return session.Send(record);
}

int ProtocolGame_SendRequest::VersionToInt32(std::string_view version) {
    HOOK_RETURN(version);
    int parts[4] = {0, 0, -1, -1}, count = 0;
    for (const char *at = version.data(), *end = at + version.size();;) {
        if (count == 4) return 0;
        auto [next, error] = std::from_chars(at, end, parts[count++]);
        if (error != std::errc() || parts[count - 1] < 0) return 0;
        if (next == end) break;
        if (*next != '.') return 0;
        at = next + 1;
    }
    if (count < 2) return 0;
    return int(uint32_t(parts[0]) * 0x1000000 + uint32_t(parts[1]) * 0x10000 + uint32_t(parts[2]));
}

} // namespace Tolvan::W5::Net
