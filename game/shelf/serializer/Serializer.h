// The front end of the serializers: the one for bytes, which is the default, and the one for texts.
#pragma once
#include "game/framework/utils/MsgPackSerializer.h"

namespace Rovorovur {

class JSONSerializer;

class Serializer {
public:
    static const MsgPackSerializer defaultSerializer, msgPackSerializer;
    static const JSONSerializer jsonSerializer;

    static Value Deserialize(const std::string& type, const std::string& bytes); // with the default one
    static std::string Serialize(const Value& record);                           // with the default one
};

} // namespace Rovorovur
