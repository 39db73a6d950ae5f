// Every method of the game's classes can be replaced by a script at run time. Its first line checks for that:
//
//   void Unit::LevelUp(int by) { HOOK(this, by); level += by; }
//   int Unit::Power(int base) { HOOK_RETURN(this, base); return base * level; }
//   Routine Unit::Walk(std::string cells) { HOOK_ROUTINE(this, cells); ... }
//   bool Shop::Price(int id, int& price) { HOOK_RETURN(this, id, engine::hook::Out(price)); ... }
//
// Static methods leave out `this`. A hooked method returns a value or a reference to an object. While no script is
// loaded, the line costs one predictable branch.
//
// Thousands of sources include this header, so their common code is in Hook.cpp.
#pragma once
#include "engine/base/Value.h"
#include "engine/object/Routine.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace engine::hook {

extern bool loaded; // whether at least one method is replaced

// One hooked method. It looks up its replacement on the first call after the scripts have changed. The linker places
// all sites side by side, so that they can be listed.
struct Site {
    const char* function; // the method's full signature as the compiler prints it
    const char* method;
    uint32_t seen = 0;
    void* script = nullptr;
};
[[gnu::cold]] bool Replaced(Site& site);

class Arg;
struct ArgForm {
    Value (*to)(const Arg&);
    const std::type_info* type = nullptr;        // the type of a lent argument
    void (*back)(void*, const Value&) = nullptr; // writes an out argument
};

// An argument passed to the script. Objects are passed as references, which become null once the object is gone; types
// without a form of their own in scripts (a record, a map) are lent to them for the call.
class Arg {
public:
    // Numbers are passed by value: taking a parameter's address would keep it out of the registers.
    union {
        int64_t integer;
        double real;
        const void* at;
    };
    const ArgForm* form;

    Arg(bool v) : integer(v), form(&Bool) {}
    Arg(int v) : integer(v), form(&Integer) {}
    Arg(int64_t v) : integer(v), form(&Integer) {}
    Arg(float v) : real(double(v)), form(&Real) {}
    Arg(const std::string& v) : at(&v), form(&Text) {}
    Arg(const Object& v) : at(&v), form(&AnObject) {}
    Arg(const Object* v) : at(v), form(&AnObject) {}
    Arg(const void* at, const ArgForm* form) : at(at), form(form) {}
    template <class T>
        requires(!std::derived_from<T, Object>)
    Arg(const T& v) : at(&v) {
        if constexpr (std::is_pointer_v<T>) {
            using Plain = std::remove_const_t<std::remove_pointer_t<T>>;
            if constexpr (std::derived_from<Plain, Object>) {
                at = static_cast<const Object*>(v);
                form = &AnObject;
            } else {
                at = v;
                form = &lent<Plain>;
            }
        } else if constexpr (std::is_enum_v<T>) {
            integer = int64_t(v);
            form = &Integer;
        } else if constexpr (std::constructible_from<Value, const T&>)
            form = &own<T>;
        else
            form = &lent<T>;
    }

    template <class T> static Value From(const Arg& arg) { return Value(*static_cast<const T*>(arg.at)); }
    static Value Lend(const Arg&);

private:
    static const ArgForm Bool, Integer, Real, Text, AnObject;
    template <class T> static constexpr ArgForm own{From<T>};
    template <class T> static constexpr ArgForm lent{Lend, &typeid(T)};
};

// An argument that the method fills in; a script returns it as an extra result.
template <class T> Arg Out(T& v) {
    static constexpr ArgForm form{[](const Arg& arg) {
                                      if constexpr (std::constructible_from<Value, const T&>)
                                          return Arg::From<T>(arg);
                                      else
                                          return Arg::Lend(arg);
                                  },
                                  &typeid(T),
                                  [](void* to, const Value& value) { *static_cast<T*>(to) = value.To<T>(); }};
    return {&v, &form};
}

// False if the method can change the argument but a script couldn't: a plain reference to a number, a text or a list
// reaches it as a copy, and must be passed as `Out`. `D` is the argument's declared type.
template <class D> consteval bool ComesBack() {
    using T = std::remove_reference_t<D>;
    if constexpr (!std::is_lvalue_reference_v<D> || std::is_const_v<T> || std::derived_from<T, Object>)
        return true;
    else
        return !std::constructible_from<Value, const T&>;
}
template <class... D> inline constexpr bool allComeBack = (ComesBack<D>() && ...);

struct Answer {
    bool given = false; // if not, the method's own body runs
    Value value;
    explicit operator bool() const { return given; }
    template <class T>
        requires(!std::derived_from<T, Object>)
    operator T() const {
        return value.To<T>();
    }
    template <std::derived_from<Object> T> operator T&() const { return *Checked(value.To<std::remove_const_t<T>*>()); }
};
[[gnu::cold]] bool Run(Site& site, std::initializer_list<Arg> args); // false: run the method's own body
[[gnu::cold]] Answer RunForAnswer(Site& site, std::initializer_list<Arg> args);
[[gnu::cold]] Routine RunRoutine(Site& site, std::initializer_list<Arg> args, bool& ownBody);

// ---- for the script layer

// One call of a replaced method.
struct Call {
    std::vector<Value> args; // the object first, if there is one
    bool routine = false;    // the replacement may return a Routine, or the handle of one, to wait for
    bool answers = false;    // the method has a result
    std::vector<Value> outs; // the replacement's values for the out arguments, in their order
    bool ownBody = false;    // set by the replacement: run the method's own body, with the original arguments
};
using Replacement = std::function<Value(const std::shared_ptr<Call>&)>;

// Methods are named "Unit::LevelUp". A replacement covers all overloads of its name.
bool Exists(std::string_view method); // whether the program has a hook of that name
void Replace(std::string_view method, Replacement replacement);
void Restore(std::string_view method);
void RestoreAll();

// Runs `call`, in which the named method runs its own body although it is replaced. Throws `Overridden`, before
// anything has run, if the object's class overrides the method.
struct Overridden : std::runtime_error {
    using runtime_error::runtime_error;
};
void CallOriginal(std::string_view method, const std::function<void()>& call);
Routine OriginalRoutine(std::string method, Routine routine);

} // namespace engine::hook

// decltype(a), decltype(b)... of the arguments; each scan expands one.
#define HOOK_SCAN_(...) HOOK_SCANS_(HOOK_SCANS_(HOOK_SCANS_(HOOK_SCANS_(__VA_ARGS__))))
#define HOOK_SCANS_(...) HOOK_ONCE_(HOOK_ONCE_(HOOK_ONCE_(HOOK_ONCE_(__VA_ARGS__))))
#define HOOK_ONCE_(...) __VA_ARGS__
#define HOOK_NOTHING_ ()
#define HOOK_TYPE_(argument, ...) decltype(argument) __VA_OPT__(, HOOK_MORE_ HOOK_NOTHING_(__VA_ARGS__))
#define HOOK_MORE_() HOOK_TYPE_
#define HOOK_TYPES_(...) __VA_OPT__(HOOK_SCAN_(HOOK_TYPE_(__VA_ARGS__)))
#define HOOK_CHECK_(...)                                                                                               \
    static_assert(engine::hook::allComeBack<HOOK_TYPES_(__VA_ARGS__)>,                                                 \
                  "what the method fills in is told as engine::hook::Out(...)")

#define HOOK_SITE_                                                                                                     \
    [[gnu::section("hook_sites")]] static constinit engine::hook::Site site { __PRETTY_FUNCTION__, __func__ }
#define HOOK(...)                                                                                                      \
    HOOK_CHECK_(__VA_ARGS__);                                                                                          \
    if (engine::hook::loaded) [[unlikely]]                                                                             \
        if (HOOK_SITE_; engine::hook::Run(site, {__VA_ARGS__})) return
#define HOOK_RETURN(...)                                                                                               \
    HOOK_CHECK_(__VA_ARGS__);                                                                                          \
    if (engine::hook::loaded) [[unlikely]]                                                                             \
        if (HOOK_SITE_; auto answer = engine::hook::RunForAnswer(site, {__VA_ARGS__})) return answer
#define HOOK_ROUTINE(...)                                                                                              \
    HOOK_CHECK_(__VA_ARGS__);                                                                                          \
    if (engine::hook::loaded) [[unlikely]]                                                                             \
        if (HOOK_SITE_; engine::hook::Replaced(site)) {                                                                \
            bool ownBody = false;                                                                                      \
            co_await engine::hook::RunRoutine(site, {__VA_ARGS__}, ownBody);                                           \
            if (!ownBody) co_return;                                                                                   \
        }
