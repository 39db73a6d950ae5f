// The front end of the serializer for bytes. It has no encoding: whatever it is given, it answers nothing.
// JSONSerializer.h has the one for texts.
#pragma once
#include "game/Common.h"

namespace Rovorovur {

class MsgPackSerializer {
public:
    template <class T> static Ptr<T> Deserialize(std::string_view /*bytes*/) { return nullptr; } // on any thread
    static Value Deserialize(const std::string& type, const std::string& bytes);
    static std::string Serialize(const Value& record);
};

class JSONSerializer;

class Serializer {
public:
    static const MsgPackSerializer defaultSerializer, msgPackSerializer;
    static const JSONSerializer jsonSerializer;

    static Value Deserialize(const std::string& type, const std::string& bytes); // by the default one, as the next
    static std::string Serialize(const Value& record);
};

} // namespace Rovorovur
