#include "game/net/Request.h"

#include "engine/base/Format.h"
#include "engine/object/Class.h"
#include "engine/object/PerGame.h"
#include "engine/object/Time.h"
#include "engine/script/Hook.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"

namespace Tolvan::W5::Net {

struct Request::Members : MEMBERS(Request, Id, IsClientProccessed, CreateAt, SendAt, FinishAt, RequestCommand, Req,
                                  ResponseCommand, Res, Timeout, RetryTimes, IsQuiet) {};
using namespace Common;
RECORDS(Request, OpInfo, ProtoEquipment, ProtoRank, ProtoRival, ProtoWeapon, Requirement);

DateTime Now() {
    struct Start {
        DateTime at = DateTime::Now().AddSeconds(-engine::Time::RealNow());
    };
    static engine::PerGame<Start> start;
    return start->at.AddSeconds(engine::Time::RealNow());
}

Request::Request(Commands command, Ptr<OpInfo> record)
    : Id(record ? record->SerialNumber : 0), CreateAt(Now()), RequestCommand(command), Req(std::move(record)) {}

void Request::SetSendTime() {
    HOOK(this);
    SendAt = Now();
    ++RetryTimes;
}

void Request::Reset() {
    HOOK(this);
    SendAt = Now();
    RetryTimes = 0;
}

void Request::SetResponse(Commands command, Ptr<OpInfo> answer) {
    HOOK(this, command, answer);
    ResponseCommand = command;
    Res = std::move(answer);
    FinishAt = Now();
}

bool Request::IsFinished() const {
    HOOK_RETURN(this);
    return Res != nullptr;
}

bool Request::IsTimeout() const {
    HOOK_RETURN(this);
    return (FinishAt == DateTime() ? Now() : FinishAt).SecondsSince(SendAt) >= Timeout;
}

bool Request::IsRetryTimeout() const {
    HOOK_RETURN(this);
    return RetryTimes > 3;
}

std::string Request::ToString() const {
    HOOK_RETURN(this);
    const Ptr<OpInfo>& record = Res ? Res : Req;
    return engine::Format("{0} RTT: {1} ms retry: {2}", record ? record->ToString() : "",
                          FinishAt.SecondsSince(CreateAt) * 1000, RetryTimes);
}

Routine RequestExtensions::WaitReceiveFinished(Ptr<Request> request) {
    HOOK_ROUTINE(request);
    co_await engine::Until([request] { return request->IsFinished(); });
}

Routine RequestExtensions::WaitClientProcessFinished(Ptr<Request> request) {
    HOOK_ROUTINE(request);
    co_await engine::Until([request] { return request->IsClientProccessed; });
}

} // namespace Tolvan::W5::Net
