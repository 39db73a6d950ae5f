// JSON texts. A record that lists its members reads and writes itself:
//
//   struct Account { std::string Uid; bool isGuest = false; struct Wire; };
//   struct Account::Wire : MEMBERS(Account, Uid, isGuest) {};
//   Account account;
//   bool good = FromJson(text, account);
//   std::string back = ToJson(account);
//
// Members are written in order. When reading, a member that is missing or of another type keeps its value, and unknown
// ones are ignored; letter case counts.
#pragma once
#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"
#include <boost/json/fwd.hpp>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

using JsonValue = boost::json::value; // include <boost/json/value.hpp> to look inside

// Accepts comments, trailing commas and a byte order mark; false for anything else that isn't JSON.
bool ParseJson(std::string_view text, JsonValue& result);
bool ParseJson(std::string_view text, const std::function<void(const JsonValue&)>& read);

// The member of an object; null if there is none or if it is JSON's null.
const JsonValue* JsonMember(const JsonValue& object, std::string_view name);
void EachMember(const JsonValue& object, const std::function<void(std::string_view, const JsonValue&)>& visit);
void EachItem(const JsonValue& list, const std::function<void(const JsonValue&)>& visit);
bool IsList(const JsonValue& value);

void ReadJson(const JsonValue& value, bool& to);
void ReadJson(const JsonValue& value, int32_t& to);
void ReadJson(const JsonValue& value, uint32_t& to);
void ReadJson(const JsonValue& value, int64_t& to);
void ReadJson(const JsonValue& value, uint64_t& to);
void ReadJson(const JsonValue& value, float& to);
void ReadJson(const JsonValue& value, double& to);
void ReadJson(const JsonValue& value, std::string& to);

class JsonWriter {
public:
    explicit JsonWriter(bool indented = false) : indented_(indented) {}

    JsonWriter& Key(std::string_view name); // before each value of an object
    void BeginObject() { Begin('{'); }
    void EndObject() { End('}'); }
    void BeginList() { Begin('['); }
    void EndList() { End(']'); }

    void Null();
    void Write(bool value);
    void Write(int64_t value);
    void Write(uint64_t value);
    void Write(int32_t value) { Write(int64_t(value)); }
    void Write(uint32_t value) { Write(uint64_t(value)); }
    void Write(float value); // a number that JSON can't hold becomes null
    void Write(double value);
    void Write(std::string_view value);
    void Write(const std::string& value) { Write(std::string_view(value)); }
    void Write(const char* value) { Write(std::string_view(value)); }
    void Write(const JsonValue& value);

    const std::string& Text() const { return text_; }

private:
    void Begin(char bracket);
    void End(char bracket);
    void Next();
    void Line();
    void Quoted(std::string_view value);
    void Number(const char* from, const char* to);

    std::string text_;
    bool indented_, first_ = true, afterKey_ = false;
    int depth_ = 0;
};

// ---- records

template <class T>
concept JsonRecord = requires { typename T::Wire; };

template <JsonRecord T> void ReadJson(const JsonValue& value, T& to);
template <class T> void ReadJson(const JsonValue& value, Ptr<T>& to);
template <class T> void ReadJson(const JsonValue& value, std::optional<T>& to);
template <class T> void ReadJson(const JsonValue& value, std::vector<T>& to);

template <class T>
    requires std::is_enum_v<T>
void ReadJson(const JsonValue& value, T& to) {
    auto number = int64_t(to);
    ReadJson(value, number);
    to = T(number);
}
template <JsonRecord T> void ReadJson(const JsonValue& value, T& to) {
    T::Wire::Each([&](auto field) {
        if (const JsonValue* member = JsonMember(value, field.name)) ReadJson(*member, to.*field.member);
    });
}
template <class T> void ReadJson(const JsonValue& value, Ptr<T>& to) {
    to = New<T>();
    ReadJson(value, *to);
}
template <class T> void ReadJson(const JsonValue& value, std::optional<T>& to) { ReadJson(value, to.emplace()); }
template <class T> void ReadJson(const JsonValue& value, std::vector<T>& to) {
    if (!IsList(value)) return;
    to.clear();
    EachItem(value, [&](const JsonValue& item) {
        T read{};
        ReadJson(item, read);
        to.push_back(std::move(read));
    });
}

template <class T> void WriteJson(JsonWriter& writer, const T& value) {
    if constexpr (JsonRecord<T>) {
        writer.BeginObject();
        T::Wire::Each([&](auto field) { WriteJson(writer.Key(field.name), value.*field.member); });
        writer.EndObject();
    } else if constexpr (std::is_enum_v<T>) {
        writer.Write(std::underlying_type_t<T>(value));
    } else {
        writer.Write(value);
    }
}
template <class T> void WriteJson(JsonWriter& writer, const Ptr<T>& value) {
    if (value)
        WriteJson(writer, *value);
    else
        writer.Null();
}
template <class T> void WriteJson(JsonWriter& writer, const std::optional<T>& value) {
    if (value)
        WriteJson(writer, *value);
    else
        writer.Null();
}
template <class T> void WriteJson(JsonWriter& writer, const std::vector<T>& value) {
    writer.BeginList();
    for (const T& item : value) WriteJson(writer, item);
    writer.EndList();
}

template <class T> bool FromJson(std::string_view text, T& record) {
    return ParseJson(text, [&](const JsonValue& value) { ReadJson(value, record); });
}
template <class T> std::string ToJson(const T& record, bool indented = false) {
    JsonWriter writer(indented);
    WriteJson(writer, record);
    return writer.Text();
}

} // namespace engine
