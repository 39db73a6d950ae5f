#include "server/Operation.h"

namespace server {

static std::map<Tolvan::W5::Common::OperationCode, Operation>& Operations() {
    static std::map<Tolvan::W5::Common::OperationCode, Operation> all;
    return all;
}

bool AddOperation(Tolvan::W5::Common::OperationCode code, Operation operation) {
    return Operations().insert_or_assign(code, operation).second;
}

Operation FindOperation(Tolvan::W5::Common::OperationCode code) {
    auto found = Operations().find(code);
    return found == Operations().end() ? nullptr : found->second;
}

} // namespace server
