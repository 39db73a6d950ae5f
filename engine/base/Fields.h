// Describes a record once: a list of its members, from which the wire form, the table reader, templates and the
// scripts' view are made. Names come from the members themselves.
//
//   struct ProtoHero { int Id = 0; std::optional<std::string> Armor; struct Wire; };
//   struct ProtoHero::Wire : Fields<Tag<1, &ProtoHero::Id>, Tag<9, &ProtoHero::Armor>> {};
//
// A record that is sent without numbers, as JSON, has a shorter form: MEMBERS(HeroInfo, Id, Level).
#pragma once
#include <string_view>

namespace engine {

// The plain name of a member, a method or an enumerator. A trailing underscore, which keeps a name apart from a
// reserved word, is not part of it.
template <auto M> consteval std::string_view NameOf() {
    std::string_view s = __PRETTY_FUNCTION__; // "... [M = &ns::Class::member]"
    s = s.substr(s.find("M = ") + 4);
    s = s.substr(0, s.find_last_of(']'));
    s = s.substr(s.rfind(':') + 1);
    if (s.ends_with('_')) s.remove_suffix(1);
    return s;
}

template <int N, auto M> struct Tag {
    static constexpr int tag = N;
    static constexpr auto member = M;
    static constexpr std::string_view name = NameOf<M>();
};

template <auto M> struct Field {
    static constexpr auto member = M;
    static constexpr std::string_view name = NameOf<M>();
};

template <class... F> struct Fields {
    static constexpr int count = sizeof...(F);
    template <class Visit> static constexpr void Each(Visit&& visit) { (visit(F{}), ...); }
};

template <auto... M> struct Named : Fields<Field<M>...> {};

} // namespace engine

// Members without numbers, at most 85. `struct HeroInfo::Wire : MEMBERS(HeroInfo, Id, Level) {};` becomes
// `struct HeroInfo::Wire : engine::Named<&HeroInfo::Id, &HeroInfo::Level> {};`.
#define MEMBERS(Row, ...) engine::Named<MEMBERS_4_(MEMBERS_EACH_(Row, __VA_ARGS__))>
#define MEMBERS_EACH_(Row, member, ...) &Row::member __VA_OPT__(, MEMBERS_AGAIN_ MEMBERS_EMPTY_(Row, __VA_ARGS__))
#define MEMBERS_AGAIN_() MEMBERS_EACH_
#define MEMBERS_EMPTY_ ()
#define MEMBERS_4_(...) MEMBERS_3_(MEMBERS_3_(MEMBERS_3_(MEMBERS_3_(__VA_ARGS__)))) // each level expands macros again
#define MEMBERS_3_(...) MEMBERS_2_(MEMBERS_2_(MEMBERS_2_(MEMBERS_2_(__VA_ARGS__))))
#define MEMBERS_2_(...) MEMBERS_1_(MEMBERS_1_(MEMBERS_1_(MEMBERS_1_(__VA_ARGS__))))
#define MEMBERS_1_(...) __VA_ARGS__
