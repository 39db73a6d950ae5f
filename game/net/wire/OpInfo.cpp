#include "game/net/wire/OpInfo.h"
#include "engine/base/Format.h"
#include "engine/script/Hook.h"
#include "game/net/wire/OperationCode.h"

namespace Tolvan::W5::Common {

std::string OpInfo::ToString() const {
    HOOK_RETURN(this);
    std::string operation(engine::NameOfValue(OpCode));
    if (operation.empty()) operation = std::to_string(int(OpCode));
    return engine::Format("[{0}] {1} {2} {3}:{4}:{5}", operation, ReturnCode, SerialNumber, Int32_0, Int32_1, Int32_2);
}

} // namespace Tolvan::W5::Common
