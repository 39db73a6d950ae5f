// What the engine knows about the type of a setting: how to read it from a text, copy it, and show it to scripts.
// `TypeOf<T>()` creates the description on first use; it supports numbers, texts, enumerations, vectors, colours,
// curves, references to objects, components and assets, lists, maps, sets, and records that list their members
// (`struct Wire` or `struct Members`, see Fields.h).
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/base/Fields.h"
#include "engine/base/Value.h"
#include "engine/object/ClassInfo.h"

namespace engine {

struct Curve;
class Tween;

struct Type {
    enum Kind : uint8_t {
        Bool,
        Int32,
        Int64,
        Float,
        Text,
        Enumeration,
        Numbers,
        Curve,
        Reference,
        List,
        Record,
        Other, // opaque to scripts
        Map,
        Optional, // a value or none
        Handle    // an action, a routine, a shared record: scripts hold it and pass it on
    };
    Kind kind = Other;
    bool plain = false;  // copied as bytes
    bool linked = false; // holds references to objects or components, at any depth
    uint32_t size = 0;
    const std::type_info* type = nullptr;

    void (*assign)(void* to, const void* from) = nullptr;
    Value (*get)(const void* from) = nullptr;
    void (*set)(void* to, const Value& value) = nullptr; // throws if it doesn't fit

    int64_t (*named)(std::string_view name, bool& known) = nullptr; // an enumeration's value by name
    std::string_view (*nameOf)(int64_t value) = nullptr;            // "" for a value without a name
    std::string_view name;                                          // an enumeration's name in scripts
    // For a reference: `target` returns what it points at, `point` redirects it (false if the object has the wrong
    // type), and `asset` tells whether it is to an asset. `refersTo` is also set for a shared record.
    engine::Object* (*target)(const void* from) = nullptr;
    bool (*point)(void* to, engine::Object* object) = nullptr;
    const std::type_info* refersTo = nullptr;
    bool asset = false;
    const Type& (*pointee)() = nullptr; // for a shared record that lists its members: its description
    // For a map; `element` is the type of its values. A set is a map from its members to true.
    const Type* key = nullptr;
    Value (*keys)(const void* map) = nullptr; // a list, in the map's order
    void* (*find)(void* map, const Value& key, bool add) = nullptr;
    void (*erase)(void* map, const Value& key) = nullptr;
    // For a list; an optional counts as a list of at most one item.
    const Type* element = nullptr;
    size_t (*count)(const void* list) = nullptr;
    void* (*item)(void* list, size_t index) = nullptr;
    void (*resize)(void* list, size_t count) = nullptr;
    // For a record.
    struct Member {
        std::string_view name;
        const Type* type;
        void* (*at)(void* record);
    };
    std::vector<Member> members;
    const Type* (*actual)(const void* record) = nullptr; // for a base record: the actual type of this one
};

namespace detail {
template <class T> struct RefTarget {
    using type = void;
};
template <class T> struct RefTarget<Ref<T>> {
    using type = T;
};
template <class T> struct PtrTarget {
    using type = void;
};
template <class T> struct PtrTarget<Ptr<T>> {
    using type = std::remove_const_t<T>;
};
template <class T>
concept Listed = requires { T::Wire::count; } || requires { T::Members::count; };
template <class T>
concept MapLike = requires {
    typename T::key_type;
    typename T::mapped_type;
};
template <class T> inline constexpr bool isVector = false;
template <class T> inline constexpr bool isVector<std::vector<T>> = true;
template <class T> inline constexpr bool isArray = false;
template <class T, size_t N> inline constexpr bool isArray<std::array<T, N>> = true;
template <class T> inline constexpr bool isPair = false;
template <class A, class B> inline constexpr bool isPair<std::pair<A, B>> = true;
template <class T>
concept OptionalLike = requires(T& maybe) { maybe.has_value(); };
template <class T>
concept SetLike = !MapLike<T> && requires { typename T::key_type; };
template <class T>
inline constexpr bool isNumbers =
    std::is_same_v<T, Vector2> || std::is_same_v<T, Vector3> || std::is_same_v<T, Vector4> ||
    std::is_same_v<T, Quaternion> || std::is_same_v<T, Color> || std::is_same_v<T, Rect>;
template <class T> struct MemberOf;
template <class C, class M> struct MemberOf<M C::*> {
    using Class = C;
    using Type = M;
};
} // namespace detail

template <class T> const Type& TypeOf();

namespace detail {
const Type& NewType(void (*describe)(Type&));

template <class T> void DescribeEnumeration(Type& type) {
    type.kind = Type::Enumeration;
    type.name = TextOfEnumeration(T{}).name; // if this doesn't compile: T isn't an ENUMERATION or its header is missing
    type.named = [](std::string_view name, bool& known) {
        auto value = ValueOfName<T>(name);
        known = value.has_value();
        return known ? int64_t(*value) : 0;
    };
    type.nameOf = [](int64_t value) { return NameOfValue(T(value)); };
}

template <class T, class Target> void DescribeReference(Type& type) {
    type.kind = Type::Reference;
    type.refersTo = &typeid(Target);
    type.target = [](const void* from) { return dynamic_cast<Object*>(static_cast<const T*>(from)->get()); };
    type.point = [](void* to, Object* object) {
        Target* fits = dynamic_cast<Target*>(object);
        *static_cast<T*>(to) = fits;
        return fits || !object;
    };
}

// An array keeps its length: the remaining items are empty.
template <class T> void SetLength(T& list, size_t count) {
    if constexpr (isVector<T>) {
        list.resize(count);
    } else {
        if (count > list.size()) throw Missing("there is room for " + std::to_string(list.size()) + " only");
        std::fill(list.begin() + count, list.end(), typename T::value_type());
    }
}

template <class T> void DescribeList(Type& type) {
    type.kind = Type::List;
    type.element = &TypeOf<typename T::value_type>();
    type.linked = type.element->linked;
    type.count = [](const void* list) { return static_cast<const T*>(list)->size(); };
    type.item = [](void* list, size_t i) -> void* { return &(*static_cast<T*>(list))[i]; };
    type.resize = [](void* list, size_t n) { SetLength(*static_cast<T*>(list), n); };
    type.get = [](const void* from) {
        Value::List list;
        auto& element = TypeOf<typename T::value_type>();
        for (auto& one : *static_cast<const T*>(from)) list.push_back(element.get(&one));
        return Value(std::move(list));
    };
    type.set = [](void* to, const Value& value) {
        T list{};
        auto& element = TypeOf<typename T::value_type>();
        const Value::List values = value.IsNone() ? Value::List() : value.AsList();
        SetLength(list, values.size());
        for (size_t i = 0; i < values.size(); ++i) element.set(&list[i], values[i]);
        *static_cast<T*>(to) = std::move(list);
    };
}

template <class T> void DescribeOptional(Type& type) {
    using Held = typename T::value_type;
    type.kind = Type::Optional;
    type.element = &TypeOf<Held>();
    type.count = [](const void* maybe) { return size_t(static_cast<const T*>(maybe)->has_value()); };
    type.item = [](void* maybe, size_t) -> void* { return &**static_cast<T*>(maybe); };
    type.resize = [](void* maybe, size_t n) { *static_cast<T*>(maybe) = n ? T(Held()) : T(); };
    type.get = [](const void* from) {
        auto& maybe = *static_cast<const T*>(from);
        return maybe ? TypeOf<Held>().get(&*maybe) : Value();
    };
    type.set = [](void* to, const Value& value) {
        T maybe;
        if (!value.IsNone()) TypeOf<Held>().set(&maybe.emplace(), value);
        *static_cast<T*>(to) = std::move(maybe);
    };
}

// The value of every key in a set: always true, and nothing else can be written there.
inline constexpr bool inSet = true;
const Type& TypeInSet();

template <class T> void DescribeMap(Type& type) {
    using Key = typename T::key_type;
    type.kind = Type::Map;
    type.key = &TypeOf<Key>();
    if constexpr (MapLike<T>)
        type.element = &TypeOf<typename T::mapped_type>();
    else
        type.element = &TypeInSet();
    type.linked = type.element->linked;
    type.count = [](const void* map) -> size_t { return static_cast<const T*>(map)->size(); };
    type.keys = [](const void* map) {
        Value::List keys;
        for (auto& entry : *static_cast<const T*>(map))
            if constexpr (MapLike<T>)
                keys.emplace_back(entry.first);
            else
                keys.emplace_back(entry);
        return Value(std::move(keys));
    };
    type.find = [](void* to, const Value& key, bool add) -> void* {
        T& map = *static_cast<T*>(to);
        const Key wanted = key.To<Key>();
        if constexpr (MapLike<T>) {
            if (add) return &map[wanted];
            auto at = map.find(wanted);
            return at == map.end() ? nullptr : &at->second;
        } else {
            if (add) map.insert(wanted);
            return map.contains(wanted) ? const_cast<bool*>(&inSet) : nullptr;
        }
    };
    type.erase = [](void* map, const Value& key) { static_cast<T*>(map)->erase(key.To<Key>()); };
}

template <class T> void DescribeRecord(Type& type) {
    type.kind = Type::Record;
    auto add = [&](auto field) {
        using M = typename MemberOf<std::remove_const_t<decltype(field.member)>>::Type;
        type.members.push_back({field.name, &TypeOf<M>(), [](void* record) -> void* {
                                    return &(static_cast<T*>(record)->*decltype(field)::member);
                                }});
    };
    if constexpr (isPair<T>)
        Named<&T::first, &T::second>::Each(add);
    else if constexpr (requires { typename T::Wire; })
        T::Wire::Each(add);
    else
        T::Members::Each(add);
    for (auto& member : type.members) type.linked |= member.type->linked;
    type.plain &= !type.linked;
}

template <class T> void Describe(Type& type) {
    type.type = &typeid(T);
    type.size = sizeof(T);
    type.plain = std::is_trivially_copyable_v<T>;
    type.assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    constexpr bool isList = isVector<T> || isArray<T>;
    if constexpr (!isList && !OptionalLike<T> && !std::is_abstract_v<T>) {
        type.get = [](const void* from) {
            if constexpr (std::constructible_from<Value, const T&>)
                return Value(*static_cast<const T*>(from));
            else
                return Value::Of(*static_cast<const T*>(from));
        };
        type.set = [](void* to, const Value& value) { *static_cast<T*>(to) = value.To<T>(); };
    }

    if constexpr (std::is_enum_v<T>)
        DescribeEnumeration<T>(type);
    else if constexpr (std::is_same_v<T, bool>)
        type.kind = Type::Bool;
    else if constexpr (std::is_floating_point_v<T>)
        type.kind = Type::Float;
    else if constexpr (std::is_integral_v<T>)
        type.kind = sizeof(T) == 8 ? Type::Int64 : Type::Int32;
    else if constexpr (std::is_same_v<T, std::string>)
        type.kind = Type::Text;
    else if constexpr (isNumbers<T>)
        type.kind = Type::Numbers;
    else if constexpr (std::is_same_v<T, engine::Curve>)
        type.kind = Type::Curve;
    else if constexpr (!std::is_void_v<typename RefTarget<T>::type>) {
        DescribeReference<T, typename RefTarget<T>::type>(type);
        type.plain = false; // copying a tree redirects the references in it
        type.linked = true;
    } else if constexpr (isList)
        DescribeList<T>(type);
    else if constexpr (OptionalLike<T>)
        DescribeOptional<T>(type);
    else if constexpr (MapLike<T> || SetLike<T>)
        DescribeMap<T>(type);
    else if constexpr (Listed<T> || isPair<T>)
        DescribeRecord<T>(type);
    else if constexpr (requires { typename T::AssetType; }) { // Held<T>
        DescribeReference<T, typename T::AssetType>(type);
        type.asset = true;
    } else if constexpr (std::constructible_from<Value, const T&> || std::is_same_v<T, RoutineHandle> ||
                         std::is_same_v<T, Tween>) {
        using Target = typename PtrTarget<T>::type;
        type.kind = Type::Handle;
        if constexpr (!std::is_void_v<Target>) type.refersTo = &typeid(Target);
        if constexpr (Listed<Target>) type.pointee = &TypeOf<Target>;
    }
}
} // namespace detail

void KnowType(const Type& type);
const Type* FindType(const std::type_info& type);   // null unless TypeOf has described it
const Type* FindEnumeration(std::string_view name); // null unless TypeOf has described it

template <class T> const Type& TypeOf() {
    static const Type& type = detail::NewType(detail::Describe<T>);
    return type;
}

// Nearly every source that registers a class uses these types, so Type.cpp compiles their descriptions once for all.
#define COMMON_TYPES(each)                                                                                             \
    each(bool) each(int) each(float) each(std::string) each(Vector2) each(Vector3) each(std::vector<int>)              \
        each(std::vector<std::string>) each(std::vector<Vector2>) each(RoutineHandle) each(Action<>)                   \
            each(Ref<SceneObject>) each(std::vector<Ref<SceneObject>>)
#define DESCRIBED_ELSEWHERE_(...) extern template const Type& TypeOf<__VA_ARGS__>();
COMMON_TYPES(DESCRIBED_ELSEWHERE_)
#undef DESCRIBED_ELSEWHERE_

} // namespace engine
