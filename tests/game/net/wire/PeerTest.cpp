// Our codec against the code that protoc generates from peer.proto: each reads what the other writes, member by member.
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/WireCodec.h"
#include "game/net/wire/peer.pb.h"
#include "tests/game/net/wire/RandomRecords.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <gtest/gtest.h>

using namespace Tolvan::W5::Common;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

namespace {
engine::DateTime DateOf(const peer::DateTime& date) {
    const int64_t units[] = {864'000'000'000, 36'000'000'000, 600'000'000, 10'000'000, 10'000, 1};
    if (date.unit() == 15) return {date.count() < 0 ? 0 : engine::DateTime::MaxTicks};
    return {engine::DateTime::UnixEpoch + date.count() * units[date.unit()]};
}

template <class T> void Compare(const T& ours, const Message& theirs);

// One value: a member of `theirs`, or the element `index` of a repeated one.
template <class T> void CompareValue(const T& ours, const Message& theirs, const FieldDescriptor* field, int index) {
    auto& at = *theirs.GetReflection();
    auto get = [&](auto one, auto repeated) {
        return index < 0 ? (at.*one)(theirs, field) : (at.*repeated)(theirs, field, index);
    };
    using R = google::protobuf::Reflection;
    if constexpr (std::is_same_v<T, bool>)
        EXPECT_EQ(ours, get(&R::GetBool, &R::GetRepeatedBool));
    else if constexpr (std::is_enum_v<T>)
        EXPECT_EQ(int(ours), get(&R::GetEnumValue, &R::GetRepeatedEnumValue));
    else if constexpr (std::is_same_v<T, int>)
        EXPECT_EQ(ours, get(&R::GetInt32, &R::GetRepeatedInt32));
    else if constexpr (std::is_same_v<T, uint32_t>)
        EXPECT_EQ(ours, get(&R::GetUInt32, &R::GetRepeatedUInt32));
    else if constexpr (std::is_same_v<T, int64_t>)
        EXPECT_EQ(ours, get(&R::GetInt64, &R::GetRepeatedInt64));
    else if constexpr (std::is_same_v<T, std::string>)
        EXPECT_EQ(ours, get(&R::GetString, &R::GetRepeatedString));
    else {
        auto& message = index < 0 ? at.GetMessage(theirs, field) : at.GetRepeatedMessage(theirs, field, index);
        if constexpr (std::is_same_v<T, engine::DateTime>) {
            EXPECT_EQ(ours, DateOf(static_cast<const peer::DateTime&>(message)));
        } else {
            Compare(*ours, message);
        }
    }
}

template <class T> void CompareMember(const T& ours, const Message& theirs, const FieldDescriptor* field) {
    auto& at = *theirs.GetReflection();
    if constexpr (std::is_same_v<T, std::optional<std::string>>) {
        ASSERT_EQ(ours.has_value(), at.HasField(theirs, field));
        if (ours) CompareValue(*ours, theirs, field, -1);
    } else if constexpr (requires { typename T::mapped_type; }) {
        ASSERT_EQ(int(ours.size()), at.FieldSize(theirs, field));
        for (int i = 0; i < at.FieldSize(theirs, field); ++i) { // in no order
            auto& entry = at.GetRepeatedMessage(theirs, field, i);
            auto *key = entry.GetDescriptor()->FindFieldByNumber(1),
                 *value = entry.GetDescriptor()->FindFieldByNumber(2);
            typename T::key_type wanted;
            if constexpr (std::is_same_v<decltype(wanted), int>)
                wanted = entry.GetReflection()->GetInt32(entry, key);
            else if constexpr (std::is_same_v<decltype(wanted), int64_t>)
                wanted = entry.GetReflection()->GetInt64(entry, key);
            else
                wanted = entry.GetReflection()->GetString(entry, key);
            auto found = ours.find(wanted);
            ASSERT_TRUE(found != ours.end());
            if constexpr (requires { typename T::mapped_type::mapped_type; })
                CompareMember(found->second, entry, value);
            else
                CompareValue(found->second, entry, value, -1);
        }
    } else if constexpr (requires(T list) { list.emplace_back(); }) {
        ASSERT_EQ(int(ours.size()), at.FieldSize(theirs, field));
        for (size_t i = 0; i < ours.size(); ++i) CompareValue(ours[i], theirs, field, int(i));
    } else if constexpr (requires { ours.get(); }) {
        ASSERT_EQ(bool(ours), at.HasField(theirs, field));
        if (ours) CompareValue(ours, theirs, field, -1);
    } else {
        CompareValue(ours, theirs, field, -1);
    }
}

template <class T> void Compare(const T& ours, const Message& theirs) {
    int count = 0;
    T::Wire::Each([&](auto field) {
        if constexpr (requires { field.tag; }) {
            auto* member = theirs.GetDescriptor()->FindFieldByName(std::string(field.name));
            ASSERT_TRUE(member && member->number() == field.tag) << field.name << " stands otherwise in peer.proto";
            SCOPED_TRACE(member->full_name());
            CompareMember(ours.*field.member, theirs, member);
            ++count;
        }
    });
    EXPECT_EQ(count, theirs.GetDescriptor()->field_count()) << theirs.GetDescriptor()->name();
}

TEST(WirePeer, EachReadsWhatTheOtherWrites) {
    for (uint32_t seed = 0; seed < 300; ++seed) {
        SCOPED_TRACE(seed);
        engine::Ptr<OpInfo> sent;
        RandomRecords(seed).Fill(sent);
        std::string bytes = Encode(*sent);

        peer::OpInfo theirs;
        ASSERT_TRUE(theirs.ParseFromString(bytes));
        Compare(*sent, theirs);
        std::string answer = theirs.SerializeAsString();
        EXPECT_EQ(answer.size(), bytes.size());

        OpInfo received;
        Decode(answer, received);
        Compare(received, theirs);
        Decode(bytes, received);
        EXPECT_EQ(Encode(received), bytes); // the order of lists and maps too
        if (HasFailure()) return;
    }
}
} // namespace
