// What the server does with a request. Each operation is one function, which registers itself:
//
//   OPERATION(SetNickName) {
//       if (!request.S_0 || request.S_0->empty()) return ErrorCode::NickNameIsInvaild;
//       player.state.User->Name = request.S_0;
//       answer.User = player.state.User;
//       return ErrorCode::OK;
//   }
//
// Its source file includes OperationCode.h. The caller fills in the answer's header. Every record in an answer must be
// complete, since it replaces the client's copy.
#pragma once
#include "game/net/wire/ErrorCode.h"
#include "server/World.h"

namespace server {
using Tolvan::W5::Common::ErrorCode;

class GameServer;

using Operation = int (*)(GameServer& server, Player& player, const OpInfo& request, OpInfo& answer);

bool AddOperation(Tolvan::W5::Common::OperationCode code, Operation operation); // replaces an earlier one
Operation FindOperation(Tolvan::W5::Common::OperationCode code); // null for one that the server doesn't know

} // namespace server

#define OPERATION(Code)                                                                                                \
    static int Code##Operation(server::GameServer&, server::Player&, const server::OpInfo&, server::OpInfo&);          \
    static const bool Code##Known = server::AddOperation(Tolvan::W5::Common::OperationCode::Code, Code##Operation);    \
    static int Code##Operation([[maybe_unused]] server::GameServer& server, [[maybe_unused]] server::Player& player,   \
                               [[maybe_unused]] const server::OpInfo& request,                                         \
                               [[maybe_unused]] server::OpInfo& answer)
