// What the engine knows about a class: its name, base, settings and methods. One registration per class, in its source
// file (see Class.h), serves the factory, templates, copies, screens, messages, markers and scripts.
#pragma once
#include "engine/object/Component.h"

#include <climits>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace engine {

struct Type;
class Value;

// A member that scripts can access. Templates set it and copies take it over, unless it is registered with KEEPS.
struct Setting {
    std::string_view name;
    const Type* type;
    void* (*at)(Object&);
};

// A method that scripts and messages call by name.
struct Method {
    std::string_view name;
    int arguments;
    Value (*call)(Object&, std::span<const Value>); // null for a static method
    Value (*callStatic)(std::span<const Value>) = nullptr;
    bool several = false; // returns a list: the result, if it has one, then the arguments it filled in
};

struct Marker {
    const std::type_info* type;
    const void* value;
};

struct ClassInfo {
    enum Callback : uint8_t { HasStart = 1, HasUpdate = 2, HasLateUpdate = 4, HasParentChanged = 8 };

    int id = 0;
    std::string name;      // "Image"
    std::string qualified; // "engine.Image"
    const std::type_info* type = nullptr;
    const ClassInfo* base = nullptr;
    std::vector<const std::type_info*> interfaces;
    Object* (*make)() = nullptr; // null for an abstract class
    uint8_t callbacks = 0;
    std::vector<Setting> settings; // its own; the base has more
    std::vector<Method> methods;
    std::vector<Marker> markers;
    std::vector<Setting> kept; // members for scripts only

    void Add(const Setting& setting);
    void Add(const Method& method);
    void Keep(std::initializer_list<Setting> members);
    bool Is(const ClassInfo& other) const;
    const Setting* FindSetting(std::string_view name) const; // the base classes' too
    const Setting* FindMember(std::string_view name) const;  // a setting, or one in `kept`
    const Method* FindMethod(std::string_view name) const;
    template <class M> const M* FindMarker() const { return static_cast<const M*>(FindMarker(typeid(M))); }
    const void* FindMarker(const std::type_info& marker) const;
    std::vector<const Setting*> AllSettings() const; // the base's first
};

const ClassInfo* FindClass(std::string_view name);      // short or qualified
const ClassInfo* FindClass(const std::type_info& type); // null unless registered
std::vector<const ClassInfo*> AllClasses();

namespace detail {
std::string QualifiedName(const std::type_info& type); // with dots
ClassInfo& NewClass(const std::type_info& type);       // assigns its id

template <class T> constexpr uint8_t Callbacks() {
    uint8_t bits = 0;
    auto overridden = []<class M>(M, M) { return false; };
    if constexpr (!requires { overridden(&T::Start, &Component::Start); }) bits |= ClassInfo::HasStart;
    if constexpr (!requires { overridden(&T::Update, &Component::Update); }) bits |= ClassInfo::HasUpdate;
    if constexpr (!requires { overridden(&T::LateUpdate, &Component::LateUpdate); }) bits |= ClassInfo::HasLateUpdate;
    if constexpr (!requires { overridden(&T::OnParentChanged, &Component::OnParentChanged); })
        bits |= ClassInfo::HasParentChanged;
    return bits;
}

template <class T> ClassInfo& MutableClassOf() {
    static ClassInfo& info = []() -> ClassInfo& {
        ClassInfo& made = NewClass(typeid(T));
        if constexpr (std::derived_from<T, Component>) made.callbacks = Callbacks<T>();
        if constexpr (std::default_initializable<T> && std::derived_from<T, Object>)
            made.make = []() -> Object* { return new T; };
        return made;
    }();
    return info;
}
} // namespace detail

template <class T> const ClassInfo& ClassOf() { return detail::MutableClassOf<T>(); }

// Casts a component to T, which may be a base class or an interface; null if it isn't one. The offset of T within a
// class is found once and cached.
namespace detail {
struct Casts {
    static constexpr int Unknown = INT_MIN, No = INT_MIN + 1;
    std::vector<int> offsets; // by class id
    int& Of(const ClassInfo& info) { return size_t(info.id) < offsets.size() ? offsets[size_t(info.id)] : Grow(info); }
    int& Grow(const ClassInfo& info); // makes room for this class and some more
};
template <class T> inline Casts casts;
} // namespace detail

template <class T> T* As(Component* component) {
    int& offset = detail::casts<T>.Of(component->Class());
    if (offset == detail::Casts::Unknown) [[unlikely]] {
        T* found = dynamic_cast<T*>(component);
        offset = found ? int(reinterpret_cast<char*>(found) - reinterpret_cast<char*>(component)) : detail::Casts::No;
    }
    if (offset == detail::Casts::No) return nullptr;
    return reinterpret_cast<T*>(reinterpret_cast<char*>(component) + offset);
}

} // namespace engine
