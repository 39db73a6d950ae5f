// Enumerations whose names scripts, tables and JSON know. One list gives the values and their names:
//
//   ENUMERATION(QuestState, int, Received = -1, InProcess = 0, Finished = 1);
//   FLAGS(BoxState, int, None = 0, Box1 = 1, Box2 = 2);     a value can be any combination of the bits
//   CONSTANTS(BeltRank, NoneBelt = 0, WhiteBelt = 1);       named ints: BeltRank::WhiteBelt converts implicitly
//
//   NameOfValue(QuestState::Finished)          "Finished"; empty for a value that is not listed
//   ValueOfName<QuestState>("Finished")        1; nullopt for an unknown name
//   IsListed<QuestState>(7)                    false
#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

namespace engine {

struct EnumerationText {
    std::string_view name, members;
    bool flags;
};

struct EnumerationMember {
    std::string_view name;
    int value;
};

// Reads "A = 1, B, C_ = -4", the members as the source lists them.
template <size_t N> consteval std::array<EnumerationMember, N> ReadEnumeration(std::string_view text) {
    std::array<EnumerationMember, N> members{};
    int next = 0;
    for (auto& member : members) {
        std::string_view one = text.substr(0, text.find(','));
        text.remove_prefix(std::min(text.size(), one.size() + 1));
        one.remove_prefix(one.find_first_not_of(' '));
        member.name = one.substr(0, one.find_first_of(" ="));
        if (member.name.ends_with('_')) member.name.remove_suffix(1);
        if (size_t at = one.find('='); at != one.npos) {
            const std::string_view value = one.substr(one.find_first_not_of(' ', at + 1));
            next = 0;
            for (char c : value.substr(value.starts_with('-'))) {
                if (c >= '0' && c <= '9')
                    next = next * 10 + (c - '0');
                else if (c != ' ')
                    throw "write the value as a plain number"; // an expression stops the compiler here
            }
            if (value.starts_with('-')) next = -next;
        }
        member.value = next++;
    }
    return members;
}

// All members, in the order of the list.
template <class E>
inline constexpr auto MembersOf = [] {
    constexpr std::string_view text = TextOfEnumeration(E{}).members;
    return ReadEnumeration<std::count(text.begin(), text.end(), ',') + 1>(text);
}();

template <class E> constexpr std::string_view NameOfValue(E value) {
    for (auto& member : MembersOf<E>) {
        if (member.value == int(value)) return member.name;
    }
    return {};
}

template <class E> constexpr std::optional<E> ValueOfName(std::string_view name) {
    for (auto& member : MembersOf<E>) {
        if (member.name == name) return E(member.value);
    }
    return {};
}

template <class E> constexpr bool IsListed(int64_t value) {
    constexpr auto& members = MembersOf<E>;
    constexpr int64_t first = members.front().value, last = members.back().value;
    constexpr bool rising = std::ranges::is_sorted(members, {}, &EnumerationMember::value);
    if constexpr (rising && last - first + 1 == members.size()) {
        return value >= first && value <= last;
    } else {
        return std::ranges::any_of(members, [&](auto& member) { return member.value == value; });
    }
}

} // namespace engine

#define ENUMERATION_(Name, Type, Flags, ...)                                                                           \
    enum class Name : Type { __VA_ARGS__ };                                                                            \
    constexpr engine::EnumerationText TextOfEnumeration(Name) { return {#Name, #__VA_ARGS__, Flags}; }                 \
    static_assert(true)
#define ENUMERATION(Name, Type, ...) ENUMERATION_(Name, Type, false, __VA_ARGS__)
#define FLAGS(Name, Type, ...) ENUMERATION_(Name, Type, true, __VA_ARGS__)
// IsDefined is a template, so that only sources that call it compile it: a long list takes a while.
#define CONSTANTS(Name, ...)                                                                                           \
    struct Name {                                                                                                      \
        enum Value : int { __VA_ARGS__ };                                                                              \
        friend constexpr engine::EnumerationText TextOfEnumeration(Value) { return {#Name, #__VA_ARGS__, false}; }     \
        template <class E = Value> static constexpr bool IsDefined(int value) { return engine::IsListed<E>(value); }   \
    }
