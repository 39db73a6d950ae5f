#include "game/framework/utils/MsgPackSerializer.h"

namespace Rovorovur {

using Reader = Value (*)(const std::string&, const std::string&);

CLASS(MsgPackSerializer, Call<static_cast<Reader>(&MsgPackSerializer::Deserialize)>,
      Call<&MsgPackSerializer::Serialize>);

Value MsgPackSerializer::Deserialize(const std::string& type, const std::string& bytes) {
    HOOK_RETURN(type, bytes);
    return {};
}

std::string MsgPackSerializer::Serialize(const Value& record) {
    HOOK_RETURN(record);
    return "";
}

} // namespace Rovorovur
