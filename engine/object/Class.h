// Registers a class, once, in its source file. Everything that finds a class by name, fills its settings or calls its
// methods by name works from this line.
//
//   CLASS(Image, Base<Graphic>, Member<&Image::sprite>, Member<&Image::color>, Call<&Image::SetNativeSize>);
#pragma once
#include "engine/object/Type.h"

namespace engine {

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
    template <class T> static void Tell(ClassInfo& info) {
        using Type = typename detail::MemberOf<std::remove_const_t<decltype(M)>>::Type;
        info.settings.push_back(
            {NameOf<M>(), &TypeOf<Type>(), [](Object& o) -> void* { return &(static_cast<T&>(o).*M); }});
    }
};

template <auto M> struct Call { // a method for messages and scripts
    template <class T> static void Tell(ClassInfo& info) { Add<T>(info, M); }

private:
    template <class T, class C, class R, class... A> static void Add(ClassInfo& info, R (C::*)(A...)) {
        Put<T, R, A...>(info);
    }
    template <class T, class C, class R, class... A> static void Add(ClassInfo& info, R (C::*)(A...) const) {
        Put<T, R, A...>(info);
    }
    template <class T, class R, class... A> static void Put(ClassInfo& info) {
        info.methods.push_back({NameOf<M>(), int(sizeof...(A)), [](Object& o, std::span<const Value> args) -> Value {
                                    return Run<R, A...>(static_cast<T&>(o), args, std::index_sequence_for<A...>());
                                }});
    }
    template <class R, class... A, class T, size_t... I>
    static Value Run(T& self, std::span<const Value> args, std::index_sequence<I...>) {
        if constexpr (std::is_void_v<R>) {
            (self.*M)((I < args.size() ? args[I] : Value()).template To<std::remove_cvref_t<A>>()...);
            return {};
        } else if constexpr (std::constructible_from<Value, R>) {
            return Value((self.*M)((I < args.size() ? args[I] : Value()).template To<std::remove_cvref_t<A>>()...));
        } else {
            return Value::Of((self.*M)((I < args.size() ? args[I] : Value()).template To<std::remove_cvref_t<A>>()...));
        }
    }
};

template <auto M> struct Marked { // a marker: Marked<AutoSingleton{false}>; derived classes inherit it
    template <class T> static void Tell(ClassInfo& info) {
        static constexpr auto marker = M;
        info.markers.push_back({&typeid(marker), &marker});
    }
};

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
#define CLASS(...) [[maybe_unused]] static const bool CLASS_NAME_(__COUNTER__) = engine::TellClass<__VA_ARGS__>()
