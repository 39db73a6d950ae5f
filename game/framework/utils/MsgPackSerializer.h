// The serializer for bytes, as scripts and the downloaded index know it. It has no encoding: whatever it is given, it
// answers nothing.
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
