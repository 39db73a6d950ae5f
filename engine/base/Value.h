// One untyped value: an argument of the notification bus, of a message or of a script. It holds numbers, texts,
// vectors, references, lists, functions, and shares records and anything else. `To` gives it back as a type and raises
// where it doesn't fit.
//
//   Value v = 42;  int id = v.To<int>();
#pragma once
#include "engine/base/Action.h"
#include "engine/base/Ptr.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <variant>
#include <vector>

namespace engine {

struct Vector2;
struct Vector3;
struct Vector4;
struct Quaternion;
struct Color;
struct Rect;

class Value {
public:
    using List = std::vector<Value>;
    using Function = std::function<Value(std::span<const Value>)>;
    struct Numbers { // vectors, colours and the like
        float v[4] = {};
        int count = 0;
        const std::type_info* type = nullptr;
        bool operator==(const Numbers& o) const { return count == o.count && std::equal(v, v + count, o.v); }
    };
    struct Shared { // a record, an action, or a copy of any other type
        std::shared_ptr<void> what;
        const std::type_info* type = nullptr;
        Value (*call)(void*, std::span<const Value>) = nullptr;
        bool operator==(const Shared& o) const { return what == o.what; }
    };
    enum Kind { None, Bool, Int, Real, Text, Vector, Object, ListKind, FunctionKind, SharedKind };

    Value() = default;
    Value(std::nullptr_t) {}
    Value(const char* text) : data_(std::string(text ? text : "")) {}
    Value(std::string_view text) : data_(std::string(text)) {}
    Value(std::string text) : data_(std::move(text)) {}
    Value(const Vector2& v);
    Value(const Vector3& v);
    Value(const Vector4& v);
    Value(const Quaternion& v);
    Value(const Color& v);
    Value(const Rect& v);
    Value(List list) : data_(std::make_shared<List>(std::move(list))) {}
    Value(Function function) : data_(std::make_shared<Function>(std::move(function))) {}
    Value(Shared shared) : data_(std::move(shared)) {}
    template <class T>
        requires(std::is_arithmetic_v<T> || std::is_enum_v<T>)
    Value(T v) {
        if constexpr (std::is_same_v<T, bool>)
            data_ = v;
        else if constexpr (std::is_floating_point_v<T>)
            data_ = double(v);
        else
            data_ = int64_t(v);
    }
    template <std::derived_from<engine::Object> T> Value(T* object) {
        if (object) data_ = Ref<engine::Object>(const_cast<std::remove_const_t<T>*>(object));
    }
    template <class T> Value(const Ref<T>& object) {
        if (auto* o = object.get()) data_ = Ref<engine::Object>(dynamic_cast<engine::Object*>(o));
    }
    template <class T>
        requires requires { typename T::AssetType; }
    Value(const T& held) : Value(held.get()) {}
    template <class T> Value(const std::shared_ptr<T>& record) {
        if (record)
            data_ =
                Shared{std::shared_ptr<void>(record, const_cast<std::remove_const_t<T>*>(record.get())), &typeid(T)};
    }
    template <class T> Value(const Ptr<T>& record) : Value(static_cast<const std::shared_ptr<T>&>(record)) {}
    template <class... A> Value(Action<A...> action) {
        data_ = Shared{std::make_shared<Action<A...>>(std::move(action)), &typeid(Action<A...>),
                       [](void* a, std::span<const Value> args) { return Call(*static_cast<Action<A...>*>(a), args); }};
    }
    template <class T> Value(const std::vector<T>& list) : Value(List(list.begin(), list.end())) {}
    template <class T> static Value Of(T any) { // shares a copy of what has no form of its own here
        return Shared{std::make_shared<T>(std::move(any)), &typeid(T)};
    }

    Kind GetKind() const { return Kind(data_.index()); }
    bool IsNone() const { return GetKind() == None || (GetKind() == Object && !std::get<Object>(data_)); }
    explicit operator bool() const { return !IsNone(); }

    // The value as a T. Numbers convert into each other; anything else must be what it is.
    template <class T> T To() const {
        if constexpr (std::is_same_v<T, Value>)
            return *this;
        else if constexpr (std::is_same_v<T, bool>)
            return AsBool();
        else if constexpr (std::is_floating_point_v<T>)
            return T(AsReal());
        else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
            return T(AsInt());
        else if constexpr (std::is_same_v<T, std::string>)
            return AsText();
        else if constexpr (std::is_same_v<T, std::string_view>)
            return AsText();
        else if constexpr (IsNumbers<T>) {
            T v;
            AsNumbers(reinterpret_cast<float*>(&v), int(sizeof(T) / sizeof(float)));
            return v;
        } else if constexpr (std::is_pointer_v<T>)
            return AsObject<std::remove_pointer_t<T>>();
        else if constexpr (requires { typename T::AssetType; })
            return T(AsObject<typename T::AssetType>());
        else
            return Convert(static_cast<T*>(nullptr));
    }
    const List& AsList() const;
    const Shared* AsShared() const { return std::get_if<Shared>(&data_); }
    const Numbers* AsVector() const { return std::get_if<Numbers>(&data_); }
    Value operator()(std::span<const Value> args) const; // calls a function or an action
    std::string Describe() const;                        // for log lines

    bool operator==(const Value&) const = default;

private:
    template <class T>
    static constexpr bool IsNumbers =
        std::is_same_v<T, Vector2> || std::is_same_v<T, Vector3> || std::is_same_v<T, Vector4> ||
        std::is_same_v<T, Quaternion> || std::is_same_v<T, Color> || std::is_same_v<T, Rect>;

    bool AsBool() const;
    int64_t AsInt() const;
    double AsReal() const;
    const std::string& AsText() const;
    void AsNumbers(float* to, int count) const;
    [[noreturn]] void Unfit(const std::type_info& wanted) const;

    template <class T> T* AsObject() const {
        if (IsNone()) return nullptr;
        auto* ref = std::get_if<Ref<engine::Object>>(&data_);
        T* object = ref ? dynamic_cast<T*>(ref->get()) : nullptr;
        if (!object) Unfit(typeid(T));
        return object;
    }
    template <class T> Ref<T> Convert(Ref<T>*) const { return AsObject<T>(); }
    template <class T> std::shared_ptr<T> Convert(std::shared_ptr<T>*) const {
        if (IsNone()) return {};
        auto* shared = std::get_if<Shared>(&data_);
        if (!shared || *shared->type != typeid(T)) Unfit(typeid(T));
        return std::static_pointer_cast<T>(shared->what);
    }
    template <class T> Ptr<T> Convert(Ptr<T>*) const { return Convert(static_cast<std::shared_ptr<T>*>(nullptr)); }
    template <class T> std::vector<T> Convert(std::vector<T>*) const {
        std::vector<T> list;
        if (IsNone()) return list;
        for (const Value& v : AsList()) list.push_back(v.To<T>());
        return list;
    }
    template <class... A> Action<A...> Convert(Action<A...>*) const {
        if (IsNone()) return {};
        if (auto* shared = std::get_if<Shared>(&data_); shared && *shared->type == typeid(Action<A...>))
            return *static_cast<Action<A...>*>(shared->what.get());
        if (GetKind() != FunctionKind) Unfit(typeid(Action<A...>));
        return [self = *this](A... a) { self(std::vector<Value>{Value(a)...}); };
    }
    template <class T> T Convert(T*) const {
        auto* shared = std::get_if<Shared>(&data_);
        if (!shared || *shared->type != typeid(T)) Unfit(typeid(T));
        return *static_cast<T*>(shared->what.get());
    }
    template <class... A> static Value Call(const Action<A...>& action, std::span<const Value> args) {
        [&]<size_t... I>(std::index_sequence<I...>) {
            action((I < args.size() ? args[I] : Value()).template To<std::remove_cvref_t<A>>()...);
        }(std::index_sequence_for<A...>());
        return {};
    }

    std::variant<std::monostate, bool, int64_t, double, std::string, Numbers, Ref<engine::Object>,
                 std::shared_ptr<List>, std::shared_ptr<Function>, Shared>
        data_;
};

} // namespace engine
