// Fills any record of the wire with random values: negative numbers, listed enumerators, absent, empty and filled
// texts, dates of every unit, lists and maps. Every seed gives the same record on every machine.
#pragma once
#include "engine/base/Enumeration.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"

#include <random>

class RandomRecords {
public:
    explicit RandomRecords(uint32_t seed) : source_(seed) {}

    uint64_t Below(uint64_t limit) { return (uint64_t(source_()) << 32 | source_()) % limit; }

    template <class T> void Fill(T& value) {
        using engine::DateTime;
        if constexpr (std::is_same_v<T, bool>) {
            value = Below(4);
        } else if constexpr (std::is_enum_v<T>) {
            auto& members = engine::MembersOf<T>;
            value = T(members[Below(members.size())].value);
            if (TextOfEnumeration(T{}).flags) value = T(Below(64));
        } else if constexpr (std::is_integral_v<T>) {
            value = T(Below(8) ? int64_t(Below(UINT64_MAX)) >> Below(64) : 0);
        } else if constexpr (std::is_same_v<T, std::string>) {
            value.assign(Below(8) ? Below(12) : 200, char('a' + Below(26)));
        } else if constexpr (std::is_same_v<T, std::optional<std::string>>) {
            if (Below(4)) Fill(value.emplace());
        } else if constexpr (std::is_same_v<T, DateTime>) {
            const int64_t units[] = {DateTime::TicksPerDay,
                                     DateTime::TicksPerHour,
                                     DateTime::TicksPerMinute,
                                     DateTime::TicksPerSecond,
                                     1,
                                     DateTime::MaxTicks,
                                     DateTime::TicksPerMillisecond,
                                     DateTime::MaxTicks + 1};
            int64_t ticks = Below(DateTime::MaxTicks + 1), unit = units[Below(std::size(units))];
            value.ticks = unit == DateTime::MaxTicks ? unit : ticks - ticks % unit;
        } else if constexpr (requires { value.get(); }) {
            value = engine::New<typename T::element_type>();
            T::element_type::Wire::Each([&](auto field) {
                if constexpr (requires { field.tag; }) Fill((*value).*field.member);
            });
        } else if constexpr (requires { typename T::mapped_type; }) {
            for (uint64_t count = Below(4); count-- > 0;) {
                typename T::key_type key{};
                Fill(key);
                Fill(value[key]);
            }
        } else {
            for (uint64_t count = Below(4); count-- > 0;) Fill(value.emplace_back());
        }
    }

private:
    std::mt19937 source_;
};
