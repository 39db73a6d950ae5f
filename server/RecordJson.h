// The JSON form of what the wire records are made of: maps are objects, instants are counts of 100 ns, bytes are
// Base64.
#pragma once
#include "engine/base/DateTime.h"
#include "engine/base/OrderedMap.h"
#include "engine/io/Codec.h"
#include "engine/io/Json.h"

#include <charconv>

namespace server {
struct Bytes : std::string { // binary data rather than text
    using std::string::string;
    Bytes(std::string bytes) : std::string(std::move(bytes)) {}
};

inline void WriteJson(engine::JsonWriter& writer, const Bytes& bytes) { writer.Write(engine::Base64Encode(bytes)); }
inline void ReadJson(const engine::JsonValue& value, Bytes& to) {
    std::string text;
    engine::ReadJson(value, text);
    engine::Base64Decode(text, to);
}
} // namespace server

namespace engine { // where the reader and the writer of records look for them

inline void WriteJson(JsonWriter& writer, const DateTime& time) { writer.Write(time.ticks); }
inline void ReadJson(const JsonValue& value, DateTime& to) { ReadJson(value, to.ticks); }

template <class K, class V> void WriteJson(JsonWriter& writer, const OrderedMap<K, V>& map) {
    writer.BeginObject();
    for (auto& [key, value] : map) {
        if constexpr (std::is_same_v<K, std::string>)
            writer.Key(key);
        else
            writer.Key(std::to_string(key));
        WriteJson(writer, value);
    }
    writer.EndObject();
}
template <class K, class V> void ReadJson(const JsonValue& value, OrderedMap<K, V>& to) {
    to.clear();
    EachMember(value, [&](std::string_view name, const JsonValue& member) {
        K key{};
        if constexpr (std::is_same_v<K, std::string>)
            key = name;
        else
            std::from_chars(name.data(), name.data() + name.size(), key);
        ReadJson(member, to[key]);
    });
}

} // namespace engine
