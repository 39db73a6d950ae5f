// One untyped value: an argument of the notification bus, of a message or of a script. It holds numbers, texts,
// vectors, references, lists and functions, and shares records and anything else. `To` returns it as a given type and
// throws if it doesn't fit.
//
//   Value v = 42;  int id = v.To<int>();
#pragma once
#include "engine/base/Action.h"
#include "engine/base/Ptr.h"

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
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
    using Entries = std::vector<std::pair<Value, Value>>;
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
    enum Kind { None, Bool, Int, Real, Text, Vector, Object, ListKind, TableKind, FunctionKind, SharedKind };

    Value() = default;
    Value(std::nullptr_t) {}
    Value(const char* text);
    Value(std::string_view text);
    Value(std::string text);
    Value(const Vector2& v);
    Value(const Vector3& v);
    Value(const Vector4& v);
    Value(const Quaternion& v);
    Value(const Color& v);
    Value(const Rect& v);
    Value(const Numbers& numbers) : kind_(Vector), numbers_(numbers) {}
    Value(List list);
    template <std::same_as<Function> F> // or the compiler would try to make a Function whenever a Value is copied
    Value(F function) : Value(std::make_shared<Function>(std::move(function))) {}
    Value(std::shared_ptr<Function> function);
    Value(Shared shared) : kind_(SharedKind), shared_(std::move(shared)) {}
    template <class T>
        requires(std::is_arithmetic_v<T> || std::is_enum_v<T>)
    Value(T v) {
        if constexpr (std::is_same_v<T, bool>) {
            kind_ = Bool;
            bool_ = v;
        } else if constexpr (std::is_floating_point_v<T>) {
            kind_ = Real;
            real_ = double(v);
        } else {
            kind_ = Int;
            int_ = int64_t(v);
        }
    }
    template <std::derived_from<engine::Object> T> Value(T* object) {
        Point(const_cast<std::remove_const_t<T>*>(object));
    }
    template <class T> Value(const Ref<T>& object) {
        if (auto* o = object.get()) Point(dynamic_cast<engine::Object*>(const_cast<std::remove_const_t<T>*>(o)));
    }
    template <class T>
        requires requires { typename T::AssetType; }
    Value(const T& held) : Value(held.get()) {}
    template <class T> Value(const std::shared_ptr<T>& record) {
        if (!record) return;
        kind_ = SharedKind;
        shared_ = {std::shared_ptr<void>(record, const_cast<std::remove_const_t<T>*>(record.get())), &typeid(T)};
    }
    template <class T> Value(const Ptr<T>& record) : Value(static_cast<const std::shared_ptr<T>&>(record)) {}
    template <class... A> Value(Action<A...> action) {
        if (!action) return;
        kind_ = SharedKind;
        shared_ = {std::make_shared<Action<A...>>(std::move(action)), &typeid(Action<A...>),
                   [](void* a, std::span<const Value> args) { return Call(*static_cast<Action<A...>*>(a), args); }};
    }
    template <class T>
        requires std::constructible_from<Value, const T&>
    Value(const std::vector<T>& list) : Value(List(list.begin(), list.end())) {}
    static Value Table(Entries entries);        // becomes the map, the set or the pair that is asked for
    template <class T> static Value Of(T any) { // for any other type: shares a copy
        return Shared{std::make_shared<T>(std::move(any)), &typeid(T)};
    }

    Kind GetKind() const { return kind_; }
    bool IsNone() const { return kind_ == None || (kind_ == Object && !object_); }
    explicit operator bool() const { return !IsNone(); }

    // The value as a T. Numbers convert into each other; anything else must already be a T.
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
    const List& AsList() const&;
    List AsList() const&& { return AsList(); } // a copy, so that loops over a temporary's list are safe
    Entries AsEntries() const;                 // of a table, or of a list, whose keys are 1, 2 and so on
    const Shared* AsShared() const { return kind_ == SharedKind ? &shared_ : nullptr; }
    const Function* AsFunction() const {
        return kind_ == FunctionKind ? static_cast<const Function*>(shared_.what.get()) : nullptr;
    }
    const Numbers* AsVector() const { return kind_ == Vector ? &numbers_ : nullptr; }
    Value operator()(std::span<const Value> args) const; // calls a function or an action
    std::string Describe() const;                        // for log lines

    bool operator==(const Value& other) const; // lists and functions only equal their own copies

private:
    template <class T>
    static constexpr bool IsNumbers =
        std::is_same_v<T, Vector2> || std::is_same_v<T, Vector3> || std::is_same_v<T, Vector4> ||
        std::is_same_v<T, Quaternion> || std::is_same_v<T, Color> || std::is_same_v<T, Rect>;

    bool IsTable() const { return kind_ == ListKind || kind_ == TableKind; }
    List AsMembers() const;
    std::pair<Value, Value> AsPair() const;
    bool AsBool() const;
    int64_t AsInt() const;
    double AsReal() const;
    const std::string& AsText() const;
    void AsNumbers(float* to, int count) const;
    [[noreturn]] void Unfit(const std::type_info& wanted) const;

    template <class T> T* AsObject() const {
        if (IsNone()) return nullptr;
        T* object = kind_ == Object ? dynamic_cast<T*>(object_.get()) : nullptr;
        if (!object) Unfit(typeid(T));
        return object;
    }
    template <class T> Ref<T> Convert(Ref<T>*) const { return AsObject<T>(); }
    template <class T> std::shared_ptr<T> Convert(std::shared_ptr<T>*) const {
        if (IsNone()) return {};
        return std::static_pointer_cast<T>(Exactly(typeid(T)).what);
    }
    template <class T> Ptr<T> Convert(Ptr<T>*) const { return Convert(static_cast<std::shared_ptr<T>*>(nullptr)); }
    template <class T> std::vector<T> Convert(std::vector<T>*) const {
        std::vector<T> list;
        if (IsNone()) return list;
        for (const Value& v : AsList()) list.push_back(v.To<T>());
        return list;
    }
    template <class T, size_t N> std::array<T, N> Convert(std::array<T, N>*) const {
        using Array = std::array<T, N>;
        if (kind_ != ListKind) return As<Array>();
        if (AsList().size() > N) Unfit(typeid(Array));
        Array list{};
        for (size_t i = 0; const Value& v : AsList()) list[i++] = v.To<T>();
        return list;
    }
    template <class A, class B> std::pair<A, B> Convert(std::pair<A, B>*) const {
        if (!IsTable()) return As<std::pair<A, B>>();
        const auto both = AsPair();
        return {both.first.template To<A>(), both.second.template To<B>()};
    }
    template <class T> std::optional<T> Convert(std::optional<T>*) const {
        if (IsNone()) return {};
        if (kind_ == SharedKind && *shared_.type == typeid(std::optional<T>)) return As<std::optional<T>>();
        return To<T>();
    }
    template <class... A> Action<A...> Convert(Action<A...>*) const {
        if (IsNone()) return {};
        if (kind_ != FunctionKind) return *static_cast<Action<A...>*>(Exactly(typeid(Action<A...>)).what.get());
        // Equal for the same function, so that it can be removed again.
        return Action<A...>(shared_.what, [](void* function, A... a) {
            const Value args[] = {Value(a)..., Value()};
            (*static_cast<Function*>(function))({args, sizeof...(A)});
        });
    }
    template <class T> T Convert(T*) const {
        if constexpr (requires { typename T::key_type; })
            if (IsTable()) return Filled<T>();
        return As<T>();
    }
    template <class T> T Filled() const { // converts to a map or a set
        T made;
        using Key = typename T::key_type;
        if constexpr (requires { typename T::mapped_type; })
            for (auto& [key, value] : AsEntries())
                made[key.template To<Key>()] = value.template To<typename T::mapped_type>();
        else
            for (auto& member : AsMembers()) made.insert(member.template To<Key>());
        return made;
    }
    template <class... A> static Value Call(const Action<A...>& action, std::span<const Value> args) {
        [&]<size_t... I>(std::index_sequence<I...>) {
            action((I < args.size() ? args[I] : Value()).template To<std::remove_cvref_t<A>>()...);
        }(std::index_sequence_for<A...>());
        return {};
    }

    void Point(engine::Object* object) {
        if (object) {
            kind_ = Object;
            object_ = object;
        }
    }
    const Shared& Exactly(const std::type_info& wanted) const; // what it shares; throws unless it is exactly this type
    template <class T> const T& As() const { return *static_cast<T*>(Exactly(typeid(T)).what.get()); }

    // Not a std::variant, which would cost each source that includes this file a tenth of a second to compile.
    Kind kind_ = None;
    union {
        bool bool_;
        int64_t int_ = 0;
        double real_;
        Numbers numbers_;
        Ref<engine::Object> object_;
    };
    Shared shared_; // also holds the text, the list or the function
};

} // namespace engine
