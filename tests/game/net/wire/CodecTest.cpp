#include "game/config/LanguageType.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "game/net/wire/WireCodec.h"

#include <boost/algorithm/hex.hpp>
#include <gtest/gtest.h>

using namespace Tolvan::W5::Common;
using engine::DateTime;
using engine::New;

namespace {
std::string Hex(std::string_view bytes) {
    std::string text;
    boost::algorithm::hex_lower(bytes.begin(), bytes.end(), std::back_inserter(text));
    return text;
}

OpInfo Read(std::string_view hex) {
    OpInfo info;
    Decode(boost::algorithm::unhex(std::string(hex)), info);
    return info;
}

const std::string NoTime = "22040801100f"; // a time that isn't set is written nevertheless

TEST(Codec, ReadsTheSmallestLoginAnswer) {
    const char* hex = "08dc0b1002220808e0c595d90c1003aa010708cade810a10019a020a08914e18057203416e6e";
    OpInfo info = Read(hex);
    EXPECT_EQ(info.SerialNumber, 1500u);
    EXPECT_EQ(info.OpCode, OperationCode::Login);
    EXPECT_EQ(info.Time, DateTime::Of(2024, 1, 1, 12, 34, 56));
    EXPECT_EQ(info.DictI32.at(21000010), 1);
    EXPECT_EQ(info.User->Id, 10001);
    EXPECT_EQ(info.User->Level, 5);
    EXPECT_EQ(info.User->Name, "Ann");
    EXPECT_EQ(info.ToString(), "[Login] 0 1500 0:0:0");
    EXPECT_EQ(Hex(Encode(info)), hex);
}

TEST(Codec, WritesOnlyWhatSaysSomething) {
    struct {
        const char* what;
        OpInfo info;
        std::string hex;
    } cases[] = {
        {"a request", {.SerialNumber = 3, .OpCode = OperationCode::Ping}, "08031001" + NoTime},
        {"a code of two bytes", {.OpCode = OperationCode::ElectCaptain}, "108001" + NoTime},
        {"whole days need no unit", {.Time = DateTime::Of(2024, 1, 1)}, "22040896b402"},
        {"1970", {.Time = {DateTime::UnixEpoch}}, "2200"},
        {"the latest time", {.Time = {DateTime::MaxTicks}}, "22040802100f"},
        {"an empty text", {.S_0 = ""}, NoTime + "2a00"},
        {"a negative number", {.Int32_0 = -1}, NoTime + "30ffffffffffffffffff01"},
        {"an entry of zeros", {.DictI32 = {{0, 0}}}, NoTime + "aa010408001000"},
        {"a lost battle", {.BattleReslut = New<ProtoBattleResult>()}, NoTime + "f20100"},
        {"plans of a team", {.AIStrategy = {{5, {{101, 513}}}}}, NoTime + "da0309080512050865108104"},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.what);
        EXPECT_EQ(Hex(Encode(test.info)), test.hex);
        EXPECT_EQ(Hex(Encode(Read(test.hex))), test.hex);
    }
}

TEST(Codec, AcceptsWhatOthersMayWrite) {
    OpInfo nothing = Read("");
    EXPECT_EQ(nothing.Time, DateTime());
    EXPECT_TRUE(!nothing.S_0 && !nothing.ExploreFloor);
    EXPECT_TRUE(Read("d20300").ExploreFloor);

    EXPECT_EQ(Read("b203052a03650067").Rival->HeroLocs, (std::vector{101, 0, 103})); // packed
    EXPECT_EQ(Read("aa01020805aa01021006").DictI32, (OrderedMap<int, int>{{5, 0}, {0, 6}}));
    EXPECT_EQ(Read("b202020805").Items.at(5)->Count, 0);
    EXPECT_EQ(Read("da020608011202"
                   "2003")
                  .Chapters.at(1)
                  ->BoxStatus,
              BoxState(3));
    EXPECT_EQ(Read("220408021802").Time, DateTime::Of(1970, 1, 2)); // with a member of its own

    OpInfo twice = Read("9a02021805"
                        "9a02022007");
    EXPECT_EQ(twice.User->Level, 5);
    EXPECT_EQ(twice.User->Exp, 7);

    // Unknown members of every kind around a known one; a group holds another.
    const char* unknown = "7005"
                          "790102030405060708"
                          "8301"
                          "0801"
                          "7b7c"
                          "8401"
                          "8a0102ffff"
                          "950101020304";
    EXPECT_EQ(Read(unknown + std::string("3009") + unknown).Int32_0, 9);
}

TEST(Codec, RefusesWhatBreaksTheRules) {
    std::string groups;
    for (int i = 0; i < 100'000; ++i) groups += "7b";
    struct {
        std::string hex, error;
    } cases[] = {
        {"100e", "No OperationCode enum is mapped to the wire-value 14"},
        {"10ffffffffffffffffff01", "No OperationCode enum is mapped to the wire-value -1"},
        {"a20306080112023007", "No FriendState enum is mapped to the wire-value 7"},
        {"aa010408011001aa010408011002", "DictI32 has a key twice"},
        {"c202030a0161c202030a0161", "Equiments has a key twice"},
        {"22021006", "Unknown timescale: 6"},
        {"22040804100f", "Unknown min/max value: 2"},
        {"220b08feffffffffffffffff01", "No calendar has this date: 9223372036854775807 of unit 0"},
        {"0a00", "Unexpected wire type 2 of SerialNumber"},
        {"2801", "Unexpected wire type 0 of S_0"},
        {"2a0561", "The message is damaged: end of buffer exception"},
        {"08ffffffffffffffffffff01", "The message is damaged: varint too long exception"},
        {"00", "No member can have the key 0"},
        {"7c", "Unexpected wire type 4 of member 15"},
        {groups, "Groups are nested too deep"},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.hex.substr(0, 40));
        OpInfo info{.Int32_0 = 7};
        try {
            Decode(boost::algorithm::unhex(test.hex), info);
            ADD_FAILURE() << "was accepted";
        } catch (const WireError& error) { EXPECT_EQ(error.what(), test.error); }
        EXPECT_EQ(info.Int32_0, 7);
    }
    EXPECT_THROW(Encode({.OpCode = OperationCode(14)}), WireError);
}

TEST(Enumerations, KnowTheirNames) {
    EXPECT_EQ(engine::NameOfValue(QuestState::Received), "Received");
    EXPECT_EQ(engine::NameOfValue(QuestState(7)), "");
    EXPECT_EQ(engine::ValueOfName<Tolvan::W5::Common::LanguageType>("fr"), Tolvan::W5::Common::LanguageType::fr);
    EXPECT_FALSE(engine::ValueOfName<Tolvan::W5::Common::LanguageType>("xx"));
    EXPECT_EQ(engine::NameOfValue(ErrorCode::PleaseChargeLevelGift), "PleaseChargeLevelGift");
    EXPECT_TRUE(EquipState::IsDefined(1));
    EXPECT_FALSE(EquipState::IsDefined(-1));
    EXPECT_EQ(engine::NameOfValue(OperationCode::ElectCaptain), "ElectCaptain"); // far down the longest list
}

} // namespace
