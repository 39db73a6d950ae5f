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
constexpr const char* kinds[] = {"none",      "a bool", "an integer",         "a number",   "a text",  "a vector",
                                 "an object", "a list", "a table with names", "a function", "a record"};
} // namespace

Value::Value(const Vector2& v) : kind_(Vector), numbers_(Pack(v)) {}
Value::Value(const Vector3& v) : kind_(Vector), numbers_(Pack(v)) {}
Value::Value(const Vector4& v) : kind_(Vector), numbers_(Pack(v)) {}
Value::Value(const Quaternion& v) : kind_(Vector), numbers_(Pack(v)) {}
Value::Value(const Color& v) : kind_(Vector), numbers_(Pack(v)) {}
Value::Value(const Rect& v) : kind_(Vector), numbers_(Pack(v)) {}
Value::Value(const char* text) : Value(std::string(text ? text : "")) {}
Value::Value(std::string_view text) : Value(std::string(text)) {}
Value::Value(std::string text) : kind_(Text), shared_{std::make_shared<std::string>(std::move(text))} {}
Value::Value(List list) : kind_(ListKind), shared_{std::make_shared<List>(std::move(list))} {}
Value::Value(std::shared_ptr<Function> function) : kind_(FunctionKind), shared_{std::move(function)} {}

Value Value::Table(Entries entries) {
    Value table;
    table.kind_ = TableKind;
    table.shared_.what = std::make_shared<Entries>(std::move(entries));
    return table;
}

bool Value::operator==(const Value& other) const {
    if (kind_ != other.kind_) return false;
    switch (kind_) {
    case None: return true;
    case Bool: return bool_ == other.bool_;
    case Int: return int_ == other.int_;
    case Real: return real_ == other.real_;
    case Vector: return numbers_ == other.numbers_;
    case Object: return object_ == other.object_;
    case Text: return AsText() == other.AsText();
    default: return shared_ == other.shared_;
    }
}

void Value::Unfit(const std::type_info& wanted) const {
    throw Missing(Format("{0} is not of the type {1}", Describe(), PlainName(wanted)));
}

const Value::Shared& Value::Exactly(const std::type_info& wanted) const {
    if (kind_ != SharedKind || *shared_.type != wanted) Unfit(wanted);
    return shared_;
}

bool Value::AsBool() const {
    if (kind_ == Bool) return bool_;
    if (kind_ == Int) return int_ != 0;
    Unfit(typeid(bool));
}
int64_t Value::AsInt() const {
    if (kind_ == Int) return int_;
    if (kind_ == Real) {
        if (!(std::abs(real_) < 9.2e18)) Unfit(typeid(int64_t));
        return int64_t(real_);
    }
    if (kind_ == Bool) return bool_;
    Unfit(typeid(int64_t));
}
double Value::AsReal() const {
    if (kind_ == Real) return real_;
    if (kind_ == Int) return double(int_);
    Unfit(typeid(double));
}
const std::string& Value::AsText() const {
    static const std::string none;
    if (kind_ == Text) return *static_cast<std::string*>(shared_.what.get());
    if (IsNone()) return none;
    Unfit(typeid(std::string));
}
void Value::AsNumbers(float* to, int count) const {
    if (kind_ != Vector) Unfit(typeid(Vector4));
    std::copy_n(numbers_.v, count, to); // a shorter vector is padded with zeros
}
const Value::List& Value::AsList() const& {
    static const List none;
    if (kind_ == ListKind) return *static_cast<List*>(shared_.what.get());
    if (kind_ == TableKind) // `table.pack()` without values has only the count "n"
        if (const auto entries = AsEntries(); entries.size() == 1 && entries[0].first == "n") return none;
    Unfit(typeid(List));
}
Value::Entries Value::AsEntries() const {
    if (kind_ == TableKind) return *static_cast<Entries*>(shared_.what.get());
    Entries entries;
    for (size_t i = 0; i < AsList().size(); ++i)
        if (auto& one = AsList()[i]) entries.emplace_back(i + 1, one);
    return entries;
}
Value::List Value::AsMembers() const { // a set is written as {a, b}, or as {[a] = true, [b] = true}
    List members;
    for (auto& [name, value] : AsEntries())
        if (value.GetKind() != Bool || value.To<bool>()) members.push_back(value.GetKind() == Bool ? name : value);
    return members;
}
std::pair<Value, Value> Value::AsPair() const {
    std::pair<Value, Value> both;
    for (auto& [name, value] : AsEntries())
        if (name == "first")
            both.first = value;
        else if (name == "second")
            both.second = value;
        else
            throw Missing("a pair has a first and a second, and no " + name.Describe());
    return both;
}

Value Value::operator()(std::span<const Value> args) const {
    if (kind_ == FunctionKind) {
        auto function = shared_.what; // the function may destroy this value
        return (*static_cast<Function*>(function.get()))(args);
    }
    if (kind_ == SharedKind && shared_.call) {
        auto action = shared_.what;
        return shared_.call(action.get(), args);
    }
    Unfit(typeid(Function));
}

std::string Value::Describe() const {
    switch (GetKind()) {
    case Bool: return bool_ ? "true" : "false";
    case Int: return std::to_string(int_);
    case Real: return ToText(real_);
    case Text: return "\"" + AsText() + "\"";
    case Vector: {
        std::string text = "(";
        for (int i = 0; i < numbers_.count; ++i) text += (i ? ", " : "") + ToText(numbers_.v[i]);
        return text + ")";
    }
    default: return kinds[GetKind()];
    }
}

} // namespace engine
