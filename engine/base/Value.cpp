#include "engine/base/Value.h"

#include "engine/base/Color.h"
#include "engine/base/Format.h"
#include "engine/base/Quaternion.h"
#include "engine/base/Rect.h"
#include "engine/base/Vector.h"

namespace engine {

namespace {
template <class T> Value::Numbers Pack(const T& v) {
    static_assert(sizeof(T) <= sizeof(Value::Numbers::v));
    Value::Numbers numbers{{}, int(sizeof(T) / sizeof(float)), &typeid(T)};
    std::memcpy(numbers.v, &v, sizeof(T));
    return numbers;
}
constexpr const char* kinds[] = {"none",     "a bool",    "an integer", "a number",   "a text",
                                 "a vector", "an object", "a list",     "a function", "a record"};
} // namespace

Value::Value(const Vector2& v) : data_(Pack(v)) {}
Value::Value(const Vector3& v) : data_(Pack(v)) {}
Value::Value(const Vector4& v) : data_(Pack(v)) {}
Value::Value(const Quaternion& v) : data_(Pack(v)) {}
Value::Value(const Color& v) : data_(Pack(v)) {}
Value::Value(const Rect& v) : data_(Pack(v)) {}

void Value::Unfit(const std::type_info& wanted) const {
    throw Missing(Format("{0} is no {1}", Describe(), PlainName(wanted)));
}

bool Value::AsBool() const {
    if (auto* b = std::get_if<bool>(&data_)) return *b;
    if (auto* i = std::get_if<int64_t>(&data_)) return *i != 0;
    Unfit(typeid(bool));
}
int64_t Value::AsInt() const {
    if (auto* i = std::get_if<int64_t>(&data_)) return *i;
    if (auto* d = std::get_if<double>(&data_)) {
        if (!(std::abs(*d) < 9.2e18)) Unfit(typeid(int64_t));
        return int64_t(*d);
    }
    if (auto* b = std::get_if<bool>(&data_)) return *b;
    Unfit(typeid(int64_t));
}
double Value::AsReal() const {
    if (auto* d = std::get_if<double>(&data_)) return *d;
    if (auto* i = std::get_if<int64_t>(&data_)) return double(*i);
    Unfit(typeid(double));
}
const std::string& Value::AsText() const {
    static const std::string none;
    if (auto* text = std::get_if<std::string>(&data_)) return *text;
    if (IsNone()) return none;
    Unfit(typeid(std::string));
}
void Value::AsNumbers(float* to, int count) const {
    auto* numbers = std::get_if<Numbers>(&data_);
    if (!numbers) Unfit(typeid(Vector4));
    std::copy_n(numbers->v, count, to); // a shorter vector has zeros behind it
}
const Value::List& Value::AsList() const {
    if (auto* list = std::get_if<std::shared_ptr<List>>(&data_)) return **list;
    Unfit(typeid(List));
}

Value Value::operator()(std::span<const Value> args) const {
    if (auto* function = std::get_if<std::shared_ptr<Function>>(&data_)) return (**function)(args);
    if (auto* shared = std::get_if<Shared>(&data_); shared && shared->call)
        return shared->call(shared->what.get(), args);
    Unfit(typeid(Function));
}

std::string Value::Describe() const {
    switch (GetKind()) {
    case Bool: return std::get<bool>(data_) ? "true" : "false";
    case Int: return std::to_string(std::get<int64_t>(data_));
    case Real: return ToText(std::get<double>(data_));
    case Text: return "\"" + std::get<std::string>(data_) + "\"";
    case Vector: {
        auto& numbers = std::get<Numbers>(data_);
        std::string text = "(";
        for (int i = 0; i < numbers.count; ++i) text += (i ? ", " : "") + ToText(numbers.v[i]);
        return text + ")";
    }
    default: return kinds[GetKind()];
    }
}

} // namespace engine
