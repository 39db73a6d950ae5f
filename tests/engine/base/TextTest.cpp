#include "engine/base/Scan.h"
#include "engine/base/Strings.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(Text, ParsesNumbersWithoutLocaleAndAnswersZeroForTheRest) {
    struct {
        const char* text;
        int whole;
        float real;
    } cases[] = {{" 12\n", 12, 12},
                 {"+5", 5, 5},
                 {"-7", -7, -7},
                 {"1.5", 0, 1.5f},
                 {".5", 0, 0.5f},
                 {"1e3", 0, 1000},
                 {"", 0, 0},
                 {"-", 0, 0},
                 {"+-5", 0, 0},
                 {"12a", 0, 0},
                 {"1,5", 0, 0},
                 {"nan", 0, 0},
                 {"-inf", 0, 0},
                 {"2147483647", 2147483647, 2147483648.0f},
                 {"2147483648", 0, 2147483648.0f},
                 {"1e99", 0, 0}};
    for (auto& c : cases) {
        EXPECT_EQ(ToInt(c.text), c.whole) << c.text;
        EXPECT_EQ(ToFloat(c.text), c.real) << c.text;
    }
    bool on = false;
    EXPECT_TRUE(TryParse(" True", on) && on);
    EXPECT_FALSE(TryParse("1", on));
}

TEST(Text, SplitsJoinsAndReplaces) {
    EXPECT_EQ(Split("a||b|", "|"), (std::vector<std::string>{"a", "", "b", ""}));
    EXPECT_EQ(Split("a||b|", "|", true), (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(Split("", "|"), (std::vector<std::string>{""}));
    EXPECT_EQ(Join({"a", "", "b"}, ", "), "a, , b");
    EXPECT_EQ(Replace("aaa", "a", "aa"), "aaaaaa");
    EXPECT_EQ(Trim(" \t a b\r\n"), "a b");
}

TEST(Text, CountsUtf16Units) {
    std::string text = "a\u00e9\u4e2d\U0001F600b";
    EXPECT_EQ(Utf16Length(text), 6u);
    EXPECT_EQ(Utf16Part(text, 1, 2), "\u00e9\u4e2d");
    EXPECT_EQ(Utf16Part(text, 0, 4), "a\u00e9\u4e2d"); // not half an emoji
    EXPECT_EQ(Utf16Part(text, 5), "b");
    EXPECT_EQ(Utf16Part(text, 9), "");
    EXPECT_EQ(ToUtf16(text), u"a\u00e9\u4e2d\U0001F600b");
    EXPECT_EQ(FromUtf16(ToUtf16(text)), text);
    EXPECT_EQ(ToUtf16("\xC0\xAF\xED\xA0\x80\xF0\x9F"), std::u16string(7, u'\xFFFD')); // not the bytes of any character
}

TEST(Scan, FindsTags) {
    std::string found;
    for (auto& tag : FindTags("<color=#fff>Hi</color> <u>x</u> <size=2\n> <size=<b>y</b> <"))
        found += std::to_string(tag.at) + std::string(tag.text) + " ";
    EXPECT_EQ(found, "0<color=#fff> 14</color> 42<size=<b> 52</b> ");
}

TEST(Scan, FindsLinksAndQuads) {
    auto links =
        FindLinks("go <a href=shop>Sh\nop</a> <a href=>x</a> <a href=a b>x</a> <a href=http://x/?a=1>y</a> <a href=z>");
    ASSERT_EQ(links.size(), 2u);
    EXPECT_EQ(links[0].at, 3u);
    EXPECT_EQ(links[0].label, "Sh\nop");
    EXPECT_EQ(links[1].target, "http://x/?a=1");

    auto quads = FindQuads("a<quad name=my size=x star size=30 width=1.5 />b<quad name=k size=.5% width=2% /><quad "
                           "name=z size=1. width=1 />");
    ASSERT_EQ(quads.size(), 2u);
    EXPECT_EQ(quads[0].name, "my size=x star");
    EXPECT_EQ(quads[0].at, 1u);
    EXPECT_EQ(quads[0].size * quads[0].width, 45);
    EXPECT_EQ(quads[1].text, "<quad name=k size=.5% width=2% />");
}

} // namespace
