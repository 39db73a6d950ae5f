// The binary serializer that scripts and the downloaded index refer to. It is a stub: whatever it is given, it returns
// nothing.
#pragma once
#include "game/Common.h"

namespace Rovorovur {

class MsgPackSerializer {
public:
    template <class T> static Ptr<T> Deserialize(std::string_view /*bytes*/) { return nullptr; } // on any thread
    static Value Deserialize(const std::string& type, const std::string& bytes);
    static std::string Serialize(const Value& record);
};

} // namespace Rovorovur
