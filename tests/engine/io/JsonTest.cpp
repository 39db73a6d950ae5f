#include "engine/io/Json.h"

#include <boost/json/value.hpp>
#include <gtest/gtest.h>

using namespace engine;

namespace {
enum class Kind { None = 0, Guest = 8 };
struct Account {
    std::string Uid;
    bool isGuest = false;
    Kind Logintype = Kind::None;
    int64_t Money = 0;
    float Part = 0.5f;
    struct Wire;
};
struct Account::Wire : MEMBERS(Account, Uid, isGuest, Logintype, Money, Part) {};
struct Accounts {
    std::vector<Account> Users;
    Ptr<Account> Last;
    std::optional<std::string> Note;
    struct Wire;
};
struct Accounts::Wire : MEMBERS(Accounts, Users, Last, Note) {};
} // namespace

TEST(Json, RecordsKeepOrderAndDigits) {
    Accounts all;
    all.Users = {{"a\"\n\x01ü", true, Kind::Guest, 9007199254740993, 0.1f}};
    std::string text =
        R"({"Users":[{"Uid":"a\"\n\u0001ü","isGuest":true,"Logintype":8,"Money":9007199254740993,"Part":0.1}],)"
        R"("Last":null,"Note":null})";
    EXPECT_EQ(ToJson(all), text);

    Accounts back;
    ASSERT_TRUE(FromJson(text, back));
    EXPECT_EQ(ToJson(back), text);
    EXPECT_FALSE(back.Last || back.Note);
}

TEST(Json, ReadingIsLenientAndLeavesDefaults) {
    Accounts all;
    ASSERT_TRUE(FromJson("\xEF\xBB\xBF{ // comment\n\"Users\": [{\"uid\": \"x\", \"isGuest\": 1, \"Money\": 1e30, "
                         "\"Logintype\": 8.0, \"Part\": 2}], "
                         "\"Last\": {\"Uid\": \"y\"}, \"Note\": \"n\", \"Other\": [[{}]], }",
                         all));
    ASSERT_EQ(all.Users.size(), 1u);
    EXPECT_EQ(ToJson(all.Users[0]), R"({"Uid":"","isGuest":false,"Logintype":8,"Money":0,"Part":2.0})");
    EXPECT_EQ(all.Last->Uid, "y");
    EXPECT_EQ(all.Note, "n");
    for (std::string text : {"", "{", "{\"a\" 1}", "[1] 2", "[\""}) EXPECT_FALSE(FromJson(text, all)) << text;
    EXPECT_FALSE(FromJson(std::string(100'000, '['), all));
}

TEST(Json, ValuesKeepTheirOrderWhenIndented) {
    JsonValue value;
    ASSERT_TRUE(ParseJson(R"({"z":1,"a":[true,null,-1.5],"m":{},"l":[]})", value));
    JsonWriter writer(true);
    writer.Write(value);
    EXPECT_EQ(writer.Text(), R"({
    "z": 1,
    "a": [
        true,
        null,
        -1.5
    ],
    "m": {},
    "l": []
})");
}
