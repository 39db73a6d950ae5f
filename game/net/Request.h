// A message to the game server and, once it has arrived, its answer. Whoever asked may keep it and wait for either the
// answer or the moment when the player's data has taken it in.
#pragma once
#include "engine/base/DateTime.h"
#include "engine/base/Ptr.h"
#include "engine/object/Routine.h"
#include "game/net/wire/Enumerations.h"

#include <cstdint>
#include <string>

namespace Tolvan::W5::Common {
struct OpInfo;
}

namespace Tolvan::W5::Net {
using Common::Commands, Common::OpInfo;
using engine::DateTime, engine::Ptr, engine::Routine;

// The device's local time. Once the game runs it follows the game's real-time clock, so it never jumps.
DateTime Now();

class Request {
public:
    Request(Commands command, Ptr<OpInfo> record);

    uint32_t Id = 0; // its serial number
    bool IsClientProccessed = false;
    DateTime CreateAt, SendAt, FinishAt;
    Commands RequestCommand; // the flag byte of its messages
    Ptr<OpInfo> Req;
    Commands ResponseCommand = Commands::CmdNOP; // for scripts
    Ptr<OpInfo> Res;
    int Timeout = 8;      // seconds until it is sent again
    int RetryTimes = 0;   // times sent so far
    bool IsQuiet = false; // the game asks by itself, and will ask again: the player needn't read of a refusal

    void SetSendTime();
    void Reset(); // a fresh allowance of sends, the first one after a whole time-out
    void SetResponse(Commands command, Ptr<OpInfo> answer);
    bool IsFinished() const;
    bool IsTimeout() const;
    bool IsRetryTimeout() const;
    std::string ToString() const;

    struct Members;
};

class RequestExtensions {
public:
    static Routine WaitReceiveFinished(Ptr<Request> request);
    static Routine WaitClientProcessFinished(Ptr<Request> request);
};

} // namespace Tolvan::W5::Net
