// A whole message of the server, as the client unpacks it.
#include "engine/base/Log.h"
#include "engine/object/Game.h"
#include "game/net/NetworkCenter.h"
#include "game/net/wire/OpInfo.h"

using namespace Tolvan::W5;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static engine::Game game;
    engine::SetLogEnabled(false);
    Net::NetworkCenter client("127.0.0.1", 1, "anna");
    auto request = engine::New<Common::OpInfo>();
    client.Send(request);
    if (size > 0) client.HandleMessage({reinterpret_cast<const char*>(data), size});
    return 0;
}
