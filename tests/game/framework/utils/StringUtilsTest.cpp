#include "game/framework/utils/StringUtils.h"

#include "game/framework/extensions/RichTextExtension.h"

#include <gtest/gtest.h>

#include <sstream>

using TolvanEngine::Utils::StringUtils;
namespace Rich = TolvanEngine::Extensions::RichTextExtension;

TEST(StringUtilsTest, TagsTakeNoRoom) {
    int length = 0;
    EXPECT_EQ(StringUtils::GetRegexMatchedTags("<color=#ff0000>ab</color>", length).size(), 2u);
    EXPECT_EQ(length, 2);
    EXPECT_EQ(StringUtils::GetRegexMatchedTags("<u>é😀</u>", length).size(), 0u);
    EXPECT_EQ(length, 10);
}

TEST(StringUtilsTest, BytesInEveryForm) {
    using namespace std::string_literals;
    for (auto& bytes :
         {"\xEF\xBB\xBF"
          "a\xF0\x9F\x98\x80"s,
          "a\xF0\x9F\x98\x80"s,
          "\xFF\xFE"
          "a\0\x3D\xD8\0\xDE"s,
          "\xFE\xFF\0a\xD8\x3D\xDE\0"s, "\xFF\xFE\0\0a\0\0\0\0\xF6\1\0"s, "\0\0\xFE\xFF\0\0\0a\0\1\xF6\0"s})
        EXPECT_EQ(StringUtils::FromBytes(bytes), "a😀") << StringUtils::ToHexStringFromBytes(bytes);
    EXPECT_EQ(StringUtils::ToHexStringFromBytes("\xAB\x01"), "AB01");
    EXPECT_EQ(StringUtils::FromBytes(StringUtils::ToMemoryStream("é").str()), "é");
    EXPECT_EQ(StringUtils::StripUnicodeSurrogates("a😀é"), "aé");
}

TEST(StringUtilsTest, VersionsAndFonts) {
    EXPECT_EQ(StringUtils::RollVerionNumber("1.0.9"), "1.0.10");
    for (auto* wrong : {"1", "1.0.", "1.b"}) EXPECT_THROW(StringUtils::RollVerionNumber(wrong), std::invalid_argument);
    EXPECT_EQ(StringUtils::GetUniqueString("banana\r\n"), "abn");
    EXPECT_EQ(StringUtils::GetUniqueString("e\u0301e"), "ee\u0301"); // an accent belongs to its letter
}

TEST(StringUtilsTest, JsonForReading) {
    EXPECT_EQ(StringUtils::FormatJson(R"({"a":1,"b":[2,3]})"), R"({
    "a":1,
    "b":[
        2,
        3
    ]
})");
    EXPECT_EQ(StringUtils::FormatJson(R"("a,b",)"), "\"a,b\",\n");
}

TEST(RichTextExtensionTest, Tags) {
    struct {
        std::string made, text;
    } cases[] = {
        {Rich::Red("3"), "<color=#ff0000ff>3</color>"},
        {Rich::WhiteBoldLabel("x"), "<color=#ffffffff><b><size=22>x</size></b></color>"},
        {Rich::BlackMiniLabel("x"), "<color=#000000ff><size=18>x</size></color>"},
        {Rich::Quad(20, 0, 0, 1, 0.5f), "<quad size=20 x=0 y=0 width=1 height=0.5 />"},
        {Rich::Quad(1, 20, 0, 0, 1 / 3.0f, 1), "<quad material=1 size=20 x=0 y=0 width=0.3333333 height=1 />"},
        {Rich::Material("{0}", 2), "<material=2>{0}</material>"},
    };
    for (auto& c : cases) EXPECT_EQ(c.made, c.text);
}
