// A request to the game server and, once it has arrived, its answer. The sender may keep it, and wait for the answer or
// until the player's data has been updated with it.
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
    bool IsQuiet = false; // sent automatically, and repeated later: the player needn't know of a refusal

    void SetSendTime();
    void Reset(); // starts counting sends again; the next one comes after a full time-out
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
