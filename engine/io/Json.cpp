#include "engine/io/Json.h"

#include <boost/json.hpp>
#include <charconv>
#include <cmath>
#include <limits>

namespace engine {

namespace json = boost::json;

bool ParseJson(std::string_view text, JsonValue& result) {
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    json::parse_options options;
    options.allow_comments = options.allow_trailing_commas = options.allow_invalid_utf8 = true;
    options.max_depth = 100; // reading and writing recurse
    boost::system::error_code error;
    result = json::parse(json::string_view(text.data(), text.size()), error, result.storage(), options);
    return !error;
}

bool ParseJson(std::string_view text, const std::function<void(const JsonValue&)>& read) {
    JsonValue value;
    if (!ParseJson(text, value)) return false;
    read(value);
    return true;
}

static std::string_view View(json::string_view text) { return {text.data(), text.size()}; }

const JsonValue* JsonMember(const JsonValue& object, std::string_view name) {
    const json::object* members = object.if_object();
    const JsonValue* member = members ? members->if_contains(json::string_view(name.data(), name.size())) : nullptr;
    return member && !member->is_null() ? member : nullptr;
}

void EachMember(const JsonValue& object, const std::function<void(std::string_view, const JsonValue&)>& visit) {
    if (const json::object* members = object.if_object())
        for (auto& member : *members) visit(View(member.key()), member.value());
}

void EachItem(const JsonValue& list, const std::function<void(const JsonValue&)>& visit) {
    if (const json::array* items = list.if_array())
        for (auto& item : *items) visit(item);
}

bool IsList(const JsonValue& value) { return value.is_array(); }

void ReadJson(const JsonValue& value, bool& to) {
    if (const bool* flag = value.if_bool()) to = *flag;
}

template <class T> static void ReadWhole(const JsonValue& value, T& to) {
    boost::system::error_code error; // set for a fraction and for a number out of range; 5.0 reads as 5
    T number = value.to_number<T>(error);
    if (!error) to = number;
}
void ReadJson(const JsonValue& value, int32_t& to) { ReadWhole(value, to); }
void ReadJson(const JsonValue& value, uint32_t& to) { ReadWhole(value, to); }
void ReadJson(const JsonValue& value, int64_t& to) { ReadWhole(value, to); }
void ReadJson(const JsonValue& value, uint64_t& to) { ReadWhole(value, to); }

void ReadJson(const JsonValue& value, double& to) {
    if (value.is_number()) to = value.to_number<double>();
}

void ReadJson(const JsonValue& value, float& to) {
    double number = double(to);
    ReadJson(value, number);
    if (std::abs(number) <= double(std::numeric_limits<float>::max())) to = float(number);
}

void ReadJson(const JsonValue& value, std::string& to) {
    if (const json::string* text = value.if_string()) to.assign(text->data(), text->size());
}

// ---- writing

void JsonWriter::Line() {
    if (indented_) text_.append("\n").append(size_t(depth_) * 4, ' ');
}

void JsonWriter::Next() {
    if (std::exchange(afterKey_, false)) return;
    if (!std::exchange(first_, false)) text_ += ',';
    if (depth_) Line();
}

JsonWriter& JsonWriter::Key(std::string_view name) {
    Next();
    Quoted(name);
    text_ += indented_ ? ": " : ":";
    afterKey_ = true;
    return *this;
}

void JsonWriter::Begin(char bracket) {
    Next();
    text_ += bracket;
    ++depth_;
    first_ = true;
}

void JsonWriter::End(char bracket) {
    --depth_;
    if (!std::exchange(first_, false)) Line();
    text_ += bracket;
}

void JsonWriter::Quoted(std::string_view value) {
    text_ += '"';
    size_t from = 0; // characters that need no escape are added in one go
    for (size_t at = 0; at < value.size(); ++at) {
        const char c = value[at];
        if (uint8_t(c) >= 32 && c != '"' && c != '\\') continue;
        text_.append(value, from, at - from);
        from = at + 1;
        switch (c) {
        case '"': text_ += "\\\""; break;
        case '\\': text_ += "\\\\"; break;
        case '\n': text_ += "\\n"; break;
        case '\r': text_ += "\\r"; break;
        case '\t': text_ += "\\t"; break;
        default: text_ += {'\\', 'u', '0', '0', "01"[c >> 4], "0123456789abcdef"[c & 15]};
        }
    }
    text_.append(value, from);
    text_ += '"';
}

void JsonWriter::Number(const char* from, const char* to) {
    std::string_view digits(from, size_t(to - from));
    text_ += digits;
    if (digits.find_first_of(".e") == digits.npos) text_ += ".0"; // so that it is read back as a floating-point number
}

void JsonWriter::Null() {
    Next();
    text_ += "null";
}
void JsonWriter::Write(bool value) {
    Next();
    text_ += value ? "true" : "false";
}
void JsonWriter::Write(int64_t value) {
    Next();
    text_ += std::to_string(value);
}
void JsonWriter::Write(uint64_t value) {
    Next();
    text_ += std::to_string(value);
}
void JsonWriter::Write(std::string_view value) {
    Next();
    Quoted(value);
}

void JsonWriter::Write(float value) {
    if (!std::isfinite(value)) return Null();
    char digits[64];
    Next();
    Number(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}

void JsonWriter::Write(double value) {
    if (!std::isfinite(value)) return Null();
    char digits[64];
    Next();
    Number(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}

void JsonWriter::Write(const JsonValue& value) {
    switch (value.kind()) {
    case json::kind::null: return Null();
    case json::kind::bool_: return Write(value.get_bool());
    case json::kind::int64: return Write(value.get_int64());
    case json::kind::uint64: return Write(value.get_uint64());
    case json::kind::double_: return Write(value.get_double());
    case json::kind::string: return Write(View(value.get_string()));
    case json::kind::array:
        BeginList();
        for (auto& item : value.get_array()) Write(item);
        return EndList();
    case json::kind::object:
        BeginObject();
        for (auto& member : value.get_object()) Key(View(member.key())).Write(member.value());
        return EndObject();
    }
}

} // namespace engine
