#include "game/net/wire/WireCodec.h"
#include "engine/base/Format.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"

#include <algorithm>
#include <protozero/exception.hpp>
#include <protozero/varint.hpp>

namespace Tolvan::W5::Common {
namespace {
using engine::DateTime;
using engine::Format;

// ---- how members are encoded
enum WireType : uint32_t { Varint = 0, Fixed64 = 1, Sized = 2, GroupStart = 3, GroupEnd = 4, Fixed32 = 5 };

template <class T> constexpr bool IsNumber = std::is_arithmetic_v<T> || std::is_enum_v<T>;
template <class T> constexpr bool IsNumberList = false;
template <class T> constexpr bool IsNumberList<std::vector<T>> = IsNumber<T>;

// An enumeration that takes only its listed values.
template <class T> constexpr bool IsClosed = false;
template <class T>
    requires std::is_enum_v<T>
constexpr bool IsClosed<T> = !TextOfEnumeration(T{}).flags;

constexpr int64_t DateUnits[] = {DateTime::TicksPerDay,    DateTime::TicksPerHour,        DateTime::TicksPerMinute,
                                 DateTime::TicksPerSecond, DateTime::TicksPerMillisecond, 1};
constexpr int DateLimit = 15; // the unit of the earliest and the latest instant

[[noreturn]] void RefuseValue(std::string_view enumeration, int64_t value, bool reading) {
    throw WireError(
        Format(reading ? "No {0} enum is mapped to the wire-value {1}" : "No wire-value is mapped to the enum {0} {1}",
               enumeration, value));
}
[[noreturn]] void RefuseType(uint32_t key, std::string_view name) {
    throw WireError(Format("Unexpected wire type {0} of {1}", key & 7, name));
}
[[noreturn]] void RefuseKey(uint64_t key) { throw WireError(Format("No member can have the key {0}", key)); }
[[noreturn]] void RefuseKeyTwice(std::string_view name) { throw WireError(Format("{0} has a key twice", name)); }

// ---- writing
class Writer {
public:
    Writer() : bytes_(256, '\0') {}

    void Number(uint64_t value) {
        Need(protozero::max_varint_length);
        used_ += protozero::add_varint_to_buffer(&bytes_[used_], value);
    }
    void Text(std::string_view text) {
        Number(text.size());
        Need(text.size());
        std::copy(text.begin(), text.end(), &bytes_[used_]);
        used_ += text.size();
    }
    // Writes `content`, with its length in front. Nearly every length fits into the one byte that is kept free for it.
    template <class Content> void Message(const Content& content) {
        Need(1);
        size_t start = ++used_;
        content();
        size_t size = used_ - start;
        if (size_t more = protozero::length_of_varint(size) - 1) {
            Need(more);
            std::copy_backward(&bytes_[start], &bytes_[used_], &bytes_[used_] + more);
            used_ += more;
        }
        protozero::add_varint_to_buffer(&bytes_[start - 1], size);
    }
    std::string Take() {
        bytes_.resize(used_);
        return std::move(bytes_);
    }

private:
    void Need(size_t size) {
        if (bytes_.size() - used_ < size) [[unlikely]]
            bytes_.resize(2 * bytes_.size() + size);
    }

    std::string bytes_;
    size_t used_ = 0;
};

template <class T> void WriteRecord(Writer& out, const T& record);

void WriteDate(Writer& out, DateTime time) {
    int64_t count = time.ticks - DateTime::UnixEpoch, unit = 0;
    if (time.ticks == 0 || time.ticks == DateTime::MaxTicks) {
        count = time.ticks == 0 ? -1 : 1;
        unit = DateLimit;
    } else {
        while (count % DateUnits[unit]) ++unit;
        count /= DateUnits[unit];
    }
    if (count) {
        out.Number(1 << 3 | Varint);
        out.Number(protozero::encode_zigzag64(count));
    }
    if (unit) {
        out.Number(2 << 3 | Varint);
        out.Number(unit);
    }
}

template <class T> uint64_t NumberOf(T value) {
    if constexpr (IsClosed<T>) {
        if (!engine::IsListed<T>(int64_t(value))) RefuseValue(TextOfEnumeration(T{}).name, int64_t(value), false);
    }
    return uint64_t(int64_t(value));
}

// Writes one member. Zeros, missing texts and missing records are left out, except in lists and maps.
template <int N, bool Always = false, class T> void Write(Writer& out, const T& value) {
    if constexpr (IsNumber<T>) {
        if (!Always && value == T{}) return;
        out.Number(N << 3 | Varint);
        out.Number(NumberOf(value));
    } else if constexpr (std::is_same_v<T, std::string>) {
        out.Number(N << 3 | Sized);
        out.Text(value);
    } else if constexpr (std::is_same_v<T, std::optional<std::string>>) {
        if (value) Write<N>(out, *value);
    } else if constexpr (std::is_same_v<T, DateTime>) {
        out.Number(N << 3 | Sized);
        out.Message([&] { WriteDate(out, value); });
    } else if constexpr (requires { value.get(); }) { // Ptr
        if (!Always && !value) return;
        out.Number(N << 3 | Sized);
        out.Message([&] { WriteRecord(out, *value); });
    } else if constexpr (requires { typename T::mapped_type; }) {
        for (auto& entry : value) {
            out.Number(N << 3 | Sized);
            out.Message([&] {
                Write<1, true>(out, entry.first);
                Write<2, true>(out, entry.second);
            });
        }
    } else {
        for (auto& element : value) Write<N, true>(out, element);
    }
}

template <class T> [[gnu::noinline]] void WriteRecord(Writer& out, const T& record) {
    T::Wire::Each([&](auto field) {
        if constexpr (requires { field.tag; }) Write<field.tag>(out, record.*field.member);
    });
}

// ---- reading
class Reader {
public:
    explicit Reader(std::string_view bytes) : at_(bytes.data()), end_(bytes.data() + bytes.size()) {}

    bool More() const { return at_ != end_; }
    uint64_t Number() { return protozero::decode_varint(&at_, end_); }
    std::string_view Text() {
        uint64_t size = Number();
        if (size > uint64_t(end_ - at_)) throw protozero::end_of_buffer_exception();
        at_ += size;
        return {at_ - size, size_t(size)};
    }
    // A member's tag and wire type.
    uint32_t Key() {
        uint64_t key = Number();
        if (key < 8 || key > UINT32_MAX) RefuseKey(key);
        return uint32_t(key);
    }
    [[gnu::noinline]] void Skip(uint32_t key, int depth = 0) {
        switch (key & 7) {
        case Varint: Number(); break;
        case Fixed64: Pass(8); break;
        case Sized: Text(); break;
        case GroupStart:
            if (depth == 32) throw WireError("Groups are nested too deep");
            for (uint32_t inner; (inner = Key()) != key - GroupStart + GroupEnd;) Skip(inner, depth + 1);
            break;
        case Fixed32: Pass(4); break;
        default: throw WireError(Format("Unexpected wire type {0} of member {1}", key & 7, key >> 3));
        }
    }

private:
    void Pass(int size) {
        if (end_ - at_ < size) throw protozero::end_of_buffer_exception();
        at_ += size;
    }

    const char *at_, *end_;
};

template <class T> void ReadRecord(Reader in, T& record);

DateTime ReadDate(Reader in) {
    int64_t count = 0, unit = 0;
    while (in.More()) {
        uint32_t key = in.Key();
        if (key == (1 << 3 | Varint))
            count = protozero::decode_zigzag64(in.Number());
        else if (key == (2 << 3 | Varint))
            unit = int32_t(in.Number());
        else if (key >> 3 <= 2)
            RefuseType(key, "a date");
        else
            in.Skip(key);
    }
    if (unit == DateLimit) {
        if (count == -1) return {0};
        if (count == 1) return {DateTime::MaxTicks};
        throw WireError(Format("Unknown min/max value: {0}", count));
    }
    if (unit < 0 || unit >= std::ssize(DateUnits)) throw WireError(Format("Unknown timescale: {0}", unit));
    int64_t ticks;
    if (__builtin_mul_overflow(count, DateUnits[unit], &ticks) ||
        __builtin_add_overflow(ticks, DateTime::UnixEpoch, &ticks) || ticks < 0 || ticks > DateTime::MaxTicks) {
        throw WireError(Format("No calendar has this date: {0} of unit {1}", count, unit));
    }
    return {ticks};
}

template <class T> T ReadNumber(Reader& in) {
    uint64_t value = in.Number();
    if constexpr (std::is_same_v<T, bool>) return value != 0;
    if constexpr (IsClosed<T>) {
        if (!engine::IsListed<T>(int32_t(value))) RefuseValue(TextOfEnumeration(T{}).name, int32_t(value), true);
    }
    return T(value);
}

// Reads one occurrence of a member: a list or map gains an element.
template <class T> void Read(Reader& in, uint32_t key, std::string_view name, T& value) {
    bool packed = IsNumberList<T> && (key & 7) == Sized;
    if ((key & 7) != (IsNumber<T> || IsNumberList<T> ? Varint : Sized) && !packed) RefuseType(key, name);
    if constexpr (IsNumber<T>) {
        value = ReadNumber<T>(in);
    } else if constexpr (IsNumberList<T>) {
        if (!packed) return value.push_back(ReadNumber<typename T::value_type>(in));
        for (Reader list(in.Text()); list.More();) value.push_back(ReadNumber<typename T::value_type>(list));
    } else if constexpr (std::is_same_v<T, std::string_view>) {
        value = in.Text();
    } else if constexpr (std::is_same_v<T, std::optional<std::string>>) {
        value.emplace(in.Text());
    } else if constexpr (std::is_same_v<T, DateTime>) {
        value = ReadDate(Reader(in.Text()));
    } else if constexpr (requires { value.get(); }) { // Ptr
        if (!value) value = engine::New<typename T::element_type>();
        ReadRecord(Reader(in.Text()), *value);
    } else if constexpr (requires { typename T::mapped_type; }) {
        using Key = typename T::key_type;
        std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, Key> entryKey{};
        typename T::mapped_type entryValue{};
        for (Reader entry(in.Text()); entry.More();) {
            uint32_t part = entry.Key();
            if (part >> 3 == 1)
                Read(entry, part, name, entryKey);
            else if (part >> 3 == 2)
                Read(entry, part, name, entryValue);
            else
                entry.Skip(part);
        }
        if constexpr (requires { entryValue.get(); }) {
            if (!entryValue) entryValue = engine::New<typename T::mapped_type::element_type>();
        }
        if (!value.try_emplace(entryKey, std::move(entryValue)).second) RefuseKeyTwice(name);
    } else {
        typename T::value_type element;
        Read(in, key, name, element);
        value.push_back(std::move(element));
    }
}

template <class F, class T> bool ReadIf(Reader& in, uint32_t key, T& record) {
    if constexpr (requires { F::tag; }) {
        if (key >> 3 != F::tag) return false;
        Read(in, key, F::name, record.*F::member);
        return true;
    }
    return false;
}

template <class T, class... F> bool ReadMember(Fields<F...>, Reader& in, uint32_t key, T& record) {
    return (ReadIf<F>(in, key, record) || ...);
}

template <class T> [[gnu::noinline]] void ReadRecord(Reader in, T& record) {
    while (in.More()) {
        uint32_t key = in.Key();
        if (!ReadMember(typename T::Wire{}, in, key, record)) in.Skip(key);
    }
}
} // namespace

std::string Encode(const OpInfo& info) {
    Writer out;
    WriteRecord(out, info);
    return out.Take();
}

void Decode(std::string_view bytes, OpInfo& info) {
    OpInfo result;
    try {
        ReadRecord(Reader(bytes), result);
    } catch (const protozero::exception& error) {
        throw WireError(Format("The message is damaged: {0}", error.what()));
    }
    info = std::move(result);
}

} // namespace Tolvan::W5::Common
