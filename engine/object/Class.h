// Registers a class, once, in its source file. Everything that finds a class by name, fills its settings or calls its
// methods by name works from this line.
//
//   CLASS(Image, Base<Graphic>, Member<&Image::sprite>, Member<&Image::color>, Call<&Image::SetNativeSize>);
//   CLASS(Queue, Base<Component>, KEEPS(Queue, waiting, served));
#pragma once
#include "engine/object/Type.h"

namespace engine {

namespace detail {
extern const Value none;

// An argument that the method fills in: a plain reference to a number, a text, a vector or an enumeration.
template <class A> inline constexpr bool isOut = false;
template <class T>
inline constexpr bool isOut<T&> = !std::is_const_v<T> && (std::is_arithmetic_v<T> || std::is_enum_v<T> ||
                                                          std::is_same_v<T, std::string> || isNumbers<T>);

// Converts the value to what a parameter of type A takes.
template <class A> decltype(auto) Passed(const Value& value) {
    using T = std::remove_cvref_t<A>;
    if constexpr (std::is_lvalue_reference_v<A> && std::derived_from<T, Object>)
        return static_cast<T&>(*Checked(value.To<T*>()));
    else if constexpr (std::is_lvalue_reference_v<A> && !std::is_const_v<std::remove_reference_t<A>> && !isOut<A> &&
                       Listed<T>)
        return static_cast<T&>(*Checked(value.To<std::shared_ptr<T>>().get())); // `value` keeps it alive
    else
        return value.To<T>();
}
template <class A> struct Slot { // holds an argument during the call
    std::conditional_t<std::is_lvalue_reference_v<decltype(Passed<A>(none))>, A, std::remove_cvref_t<A>> value;
    decltype(auto) Get() { return static_cast<std::remove_reference_t<A>&>(value); }
    void Back(Value::List& results) {
        if constexpr (isOut<A>) results.emplace_back(value);
    }
};
template <class R> Value Result(R&& result) {
    using T = std::remove_cvref_t<R>;
    if constexpr (std::derived_from<T, Object>)
        return Value(&result);
    else if constexpr (std::constructible_from<Value, R>)
        return Value(std::forward<R>(result));
    else
        return Value::Of<T>(std::forward<R>(result));
}
template <class T, auto M> Setting SettingOf() {
    using Type = typename MemberOf<std::remove_const_t<decltype(M)>>::Type;
    return {NameOf<M>(), &TypeOf<Type>(), [](Object& o) -> void* { return &(static_cast<T&>(o).*M); }};
}
template <class A> void KnowEnumeration() {
    if constexpr (std::is_enum_v<std::remove_cvref_t<A>>) TypeOf<std::remove_cvref_t<A>>();
}
} // namespace detail

template <class B> struct Base { // the base class, which must be registered too
    template <class T> static void Tell(ClassInfo& info) {
        static_assert(std::derived_from<T, B>);
        info.base = &ClassOf<B>();
    }
};

template <class I> struct Implements { // an interface
    template <class T> static void Tell(ClassInfo& info) {
        static_assert(std::derived_from<T, I>);
        info.interfaces.push_back(&typeid(I));
    }
};

template <auto M> struct Member { // a setting
    template <class T> static void Tell(ClassInfo& info) { info.Add(detail::SettingOf<T, M>()); }
};

template <class List> struct Kept; // members for scripts only: KEEPS(Image, shown, loads)
template <auto... M> struct Kept<Named<M...>> {
    template <class T> static void Tell(ClassInfo& info) { info.Keep({detail::SettingOf<T, M>()...}); }
};

template <auto M> struct Call { // a method for messages and scripts; scripts call static ones on the class
    template <class T> static void Tell(ClassInfo& info) { Add<T>(info, M); }

private:
    template <class T, class C, class R, class... A> static void Add(ClassInfo& info, R (C::*)(A...)) {
        Put<T, R, A...>(info);
    }
    template <class T, class C, class R, class... A> static void Add(ClassInfo& info, R (C::*)(A...) const) {
        Put<T, R, A...>(info);
    }
    template <class T, class R, class... A> static void Add(ClassInfo& info, R (*)(A...)) { Put<void, R, A...>(info); }
    template <class T, class R, class... A> static void Put(ClassInfo& info) {
        (detail::KnowEnumeration<A>(), ..., detail::KnowEnumeration<R>());
        Method method{NameOf<M>(), int(sizeof...(A)), nullptr};
        if constexpr (std::is_void_v<T>)
            method.callStatic = [](std::span<const Value> args) {
                return Run<R, A...>([](auto&&... a) -> R { return M(std::forward<decltype(a)>(a)...); }, args,
                                    std::index_sequence_for<A...>());
            };
        else
            method.call = [](Object& o, std::span<const Value> args) {
                return Run<R, A...>(
                    [&o](auto&&... a) -> R { return (static_cast<T&>(o).*M)(std::forward<decltype(a)>(a)...); }, args,
                    std::index_sequence_for<A...>());
            };
        method.several = (detail::isOut<A> || ...);
        info.Add(method);
    }
    template <class R, class... A, class F, size_t... I>
    static Value Run(F call, std::span<const Value> args, std::index_sequence<I...>) {
        if constexpr ((detail::isOut<A> || ...))
            return RunWithOuts<R>(call, detail::Slot<A>{detail::Passed<A>(I < args.size() ? args[I] : Value())}...);
        else if constexpr (std::is_void_v<R>) {
            call(detail::Passed<A>(I < args.size() ? args[I] : detail::none)...);
            return Value();
        } else
            return detail::Result<R>(call(detail::Passed<A>(I < args.size() ? args[I] : detail::none)...));
    }
    template <class R, class F, class... S> static Value RunWithOuts(F call, S... slots) {
        Value::List results;
        if constexpr (std::is_void_v<R>)
            call(slots.Get()...);
        else
            results.push_back(detail::Result<R>(call(slots.Get()...)));
        (slots.Back(results), ...);
        return results;
    }
};

template <auto M> struct Marked { // a marker: Marked<AutoSingleton{false}>; derived classes inherit it
    template <class T> static void Tell(ClassInfo& info) {
        static constexpr auto marker = M;
        info.markers.push_back({&typeid(marker), &marker});
    }
};

// Describes records, so that scripts can access their members wherever they get one: RECORDS(ProtoHero, ProtoItem);
template <class... T> bool KnowRecords() { return ((void)TypeOf<T>(), ..., true); }

void RegisterClass(ClassInfo& info);

template <class T, class... About> bool TellClass() {
    ClassInfo& info = detail::MutableClassOf<T>();
    (About::template Tell<T>(info), ...);
    RegisterClass(info);
    return true;
}

} // namespace engine

#define CLASS_JOIN_(a, b) a##b
#define CLASS_NAME_(n) CLASS_JOIN_(classKnown, n)
#define RECORDS(...) [[maybe_unused]] static const bool CLASS_NAME_(__COUNTER__) = engine::KnowRecords<__VA_ARGS__>()
#define KEEPS(...) engine::Kept<MEMBERS(__VA_ARGS__)>
#define CLASS(...) [[maybe_unused]] static const bool CLASS_NAME_(__COUNTER__) = engine::TellClass<__VA_ARGS__>()
