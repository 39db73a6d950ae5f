// Coming in and staying there.
#include "server/Operation.h"

namespace server {

OPERATION(Login) {
    answer = player.state;
    return ErrorCode::OK;
}

OPERATION(Ping) { return ErrorCode::OK; }

} // namespace server
