// As long as a `Refusal` exists, the server refuses these requests.
//
//   {
//       const Refusal refusal(OperationCode::SignIn);
//       Tap("btn_checkIn");
//   }
#pragma once
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OperationCode.h"
#include "server/Operation.h"

class Refusal {
public:
    explicit Refusal(Tolvan::W5::Common::OperationCode code, server::Operation refuse = WithServerError)
        : code_(code), usual_(server::FindOperation(code)) {
        server::AddOperation(code, refuse);
    }
    ~Refusal() { server::AddOperation(code_, usual_); }
    Refusal(const Refusal&) = delete;

private:
    static int WithServerError(server::GameServer&, server::Player&, const server::OpInfo&, server::OpInfo&) {
        return Tolvan::W5::Common::ErrorCode::ServerError;
    }
    const Tolvan::W5::Common::OperationCode code_;
    const server::Operation usual_;
};
