// Every method of the game's classes can be replaced by a script at run time. Its first line asks whether one has:
//
//   void Unit::LevelUp(int by) { HOOK(this, by); level += by; }
//   int Unit::Power(int base) { HOOK_RETURN(this, base); return base * level; }
//   Routine Unit::Walk(std::string cells) { HOOK_ROUTINE(this, cells); ... }
//   bool Shop::Price(int id, int& price) { HOOK_RETURN(this, id, engine::hook::Out(price)); ... }
//
// Static methods leave out `this`. While no script is loaded the line costs one predictable branch; the build switch
// WITHOUT_HOOKS takes it out altogether.
#pragma once
#include "engine/base/Value.h"
#include "engine/object/Routine.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace engine::hook {

extern bool loaded; // at least one method is replaced

// One hooked method. It looks for its replacement when it is first called after the scripts have changed.
struct Site {
    const char* function; // the compiler's text for the whole method
    const char* method;
    uint32_t seen = 0;
    bool original = false;
    void* script = nullptr;
};
bool Replaced(Site& site);

struct Arg {
    const void* at;
    Value (*to)(const void*);
    void (*back)(void*, const Value&) = nullptr; // of an out argument
    template <class T> Arg(const T& v) : at(&v), to(&ToValue<T>) {}
    Arg(const void* at, Value (*to)(const void*), void (*back)(void*, const Value&)) : at(at), to(to), back(back) {}

    template <class T> static Value ToValue(const void* at) {
        const T& v = *static_cast<const T*>(at);
        if constexpr (std::constructible_from<Value, const T&>)
            return Value(v);
        else if constexpr (std::is_pointer_v<T>) { // an object of a plain class: valid during the call
            using Plain = std::remove_const_t<std::remove_pointer_t<T>>;
            if (!v) return {};
            return Value::Shared{std::shared_ptr<void>(std::shared_ptr<void>(), const_cast<Plain*>(v)), &typeid(Plain)};
        } else if constexpr (std::copy_constructible<T>)
            return Value::Of(v);
        else
            return {};
    }
};

// An argument that the method fills in; a script answers it as an extra result.
template <class T> Arg Out(T& v) {
    return {&v, &Arg::ToValue<T>, [](void* to, const Value& value) { *static_cast<T*>(to) = value.To<T>(); }};
}

struct Answer {
    Value value;
    template <class T> operator T() const { return value.To<T>(); }
};
Answer Run(Site& site, std::initializer_list<Arg> args);
Condition Rest(const Answer& answer); // holds while the routine that a script answered runs

// ---- what the script layer sets. A replacement gets the arguments, the object first. It answers the result; where the
// method has out arguments, a list of the result and these.
using Replacement = std::function<Value(std::span<const Value>)>;
void Replace(std::string_view classAndMethod, Replacement replacement); // "Unit::LevelUp"
void Restore(std::string_view classAndMethod);
void RestoreAll();
// Calls the method that is being replaced so that its own body runs: what a script's `original` does.
void CallOriginal(const std::function<void()>& call);

} // namespace engine::hook

#ifdef WITHOUT_HOOKS
#define HOOK(...) (void)0
#define HOOK_RETURN(...) (void)0
#define HOOK_ROUTINE(...) (void)0
#else
#define HOOKED_                                                                                                        \
    if (engine::hook::loaded) [[unlikely]]                                                                             \
        if (static constinit engine::hook::Site site{__PRETTY_FUNCTION__, __func__}; engine::hook::Replaced(site))
#define HOOK(...) HOOKED_ return void(engine::hook::Run(site, {__VA_ARGS__}))
#define HOOK_RETURN(...) HOOKED_ return engine::hook::Run(site, {__VA_ARGS__})
#define HOOK_ROUTINE(...)                                                                                              \
    HOOKED_ {                                                                                                          \
        co_await engine::hook::Rest(engine::hook::Run(site, {__VA_ARGS__}));                                           \
        co_return;                                                                                                     \
    }
#endif
