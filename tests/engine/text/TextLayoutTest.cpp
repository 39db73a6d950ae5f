#include "engine/text/TextLayout.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/content/Assets.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/text/FontFile.h"

#include <gtest/gtest.h>

#include <span>

using namespace engine;

namespace {

Held<Font> ReadFont(const std::string& language) {
    const Folders before = GetFolders();
    SetFolders({.builtIn = SOURCE_DIR "/content"});
    auto font = Assets::Load<Font>("commonFont_SDF__" + language);
    SetFolders(before);
    return font;
}

struct TextLayoutTest : testing::Test {
    Game game;
    Held<Font> font = ReadFont("cn");
    TextLayout layout;

    float Width(std::string_view text, float size = 20) {
        layout.Set(text, {.font = font, .size = size});
        return layout.Size().x;
    }
    // The lines as they are shown, with "|" between them.
    std::string Lines(std::string_view text, float width, bool tags = true, bool typed = false) {
        layout.Set(text, {.font = font, .size = 20, .tags = tags, .typed = typed});
        std::string result;
        for (auto& line : layout.Break(width)) {
            if (!result.empty()) result += '|';
            for (uint32_t i = line.first; i < line.end; ++i) {
                char32_t code = layout.Text().characters[i].code;
                if (code != '\n') AddCharacter(result, code);
            }
        }
        return result;
    }
};

TEST_F(TextLayoutTest, AllFourScriptsHaveLettersInEveryFont) {
    for (const char* language : {"cn", "en", "jp", "kr"}) {
        Held<Font> font = ReadFont(language);
        for (char32_t c : U"Aeé5英雄战鬥のヒーロー영웅，。！★→Ж") {
            if (!c) break;
            auto& letter = font->Find(c);
            ASSERT_TRUE(letter.file) << "a package of tools/packages.txt is missing";
            EXPECT_NE(letter.number, 0u) << language << " U+" << std::hex << uint32_t(c);
            EXPECT_GT(letter.advance, 0);
            EXPECT_FALSE(letter.file->Draw(letter.number).pixels.empty());
        }
    }
}

TEST_F(TextLayoutTest, EachCharacterComesFromTheFirstFileThatHasIt) {
    Held<Font> english = ReadFont("en");
    EXPECT_NE(english->Find('A').file, font->Find('A').file);
    EXPECT_EQ(english->Find(U'英').file, font->Find(U'英').file);
    EXPECT_EQ(english->Find(U'￥').file, english->Find('6').file);
    EXPECT_NE(font->Find(U'Ⅹ').file, font->Find('A').file); // the file of 'A' lists it, but has no shape for it
}

TEST_F(TextLayoutTest, NoLineSticksOutOfALetter) { // two pieces of this one's outline meet at the centre of a row
    const FontFile& file = *FontFile::Find("wqy-microhei.ttc");
    const DistanceField field = file.Draw(file.Letter(U'武'));
    for (int y = 1; y <= field.height; ++y) EXPECT_LT(field.pixels[size_t(y * field.width - 1)], 128) << y;
}

TEST_F(TextLayoutTest, AMissingFileIsLoggedAndTheTextIsStillMeasured) {
    LogCapture log;
    Held<Font> none = Font::Read("x", "NoSuchFont.ttf\n../../etc/passwd");
    EXPECT_TRUE(log.Contains("NoSuchFont.ttf"));
    layout.Set("英雄ab", {.font = none, .size = 20});
    EXPECT_FLOAT_EQ(layout.Size().x, 60);
    EXPECT_GT(layout.Size().y, 20);
}

TEST_F(TextLayoutTest, Widths) {
    float letter = Width("a");
    EXPECT_GT(letter, 5);
    EXPECT_FLOAT_EQ(Width("英雄"), 2 * Width("英"));
    EXPECT_FLOAT_EQ(Width("a", 40), 2 * letter);
    EXPECT_FLOAT_EQ(Width("<color=#ff0000>a</color>"), letter);
    EXPECT_FLOAT_EQ(Width("<size=40>a</size>a"), 3 * letter);
    EXPECT_GT(Width("a "), letter); // players see the space that they type
    EXPECT_FLOAT_EQ(Width("aaa\na"), 3 * letter);
    EXPECT_FLOAT_EQ(Width("a\u200b\r"), letter);
    EXPECT_EQ(Width(""), 0);
    EXPECT_EQ(layout.Size().y, 0);
    font = nullptr;
    EXPECT_EQ(Width("a"), 0);
}

TEST_F(TextLayoutTest, BreaksLines) {
    float wide = Width("英"); // 20 for each such character
    EXPECT_EQ(Lines("the quick brown fox", Width("the quick b")), "the quick |brown fox");
    EXPECT_EQ(Lines("the quick", Width("the quick")), "the quick");
    const float room = Width("the quick brown fox is"), above = Width("the quick brown fox");
    EXPECT_EQ(Lines("the quick brown fox is by", room), "the quick brown fox |is by"); // no short word is left alone
    EXPECT_FLOAT_EQ(layout.Break(room)[0].width, above);
    EXPECT_EQ(Lines("英雄英雄英", 2 * wide), "英雄|英雄|英");
    EXPECT_EQ(Lines("英雄。英雄", 2 * wide), "英|雄。|英雄"); // no line begins with closing punctuation
    EXPECT_EQ(Lines("英（雄英", 2 * wide), "英|（雄|英");     // nor ends with opening
    EXPECT_EQ(Lines("영웅은 영웅이다", Width("영웅은 영웅")), "영웅은 |영웅이다"); // Korean breaks between its words
    EXPECT_EQ(Lines("英雄英雄英雄英。", 6 * wide), "英雄英雄英|雄英。");           // no character is left alone
    // No phrase begins at the end of a line, not even when that line gives a character to the last one.
    EXPECT_EQ(Lines("英雄英雄英雄。英雄英雄", 8 * wide), "英雄英雄英雄。|英雄英雄");
    EXPECT_EQ(Lines("英雄英雄英雄。英雄英雄", 10 * wide), "英雄英雄英雄。|英雄英雄");
    // A number stays with what it counts.
    EXPECT_EQ(Lines("英雄英雄英雄2回合英雄英雄", 8 * wide), "英雄英雄英雄|2回合英雄英雄");
    EXPECT_EQ(Lines("英雄，英雄2回合英雄。", 6 * wide), "英雄，英雄|2回合英雄。");
    // A Japanese word moves to the next line as a whole, unless that takes one more line.
    EXPECT_EQ(Lines("同意するとゲームを始められます。", 13 * wide), "同意するとゲームを|始められます。");
    EXPECT_EQ(Lines("同意するとゲームのお金がかかります。", 13 * wide), "同意するとゲームの|お金がかかります。");
    EXPECT_EQ(Lines("同意するとゲームのお金がかかります。", 10 * wide), "同意するとゲームの|お金がかかります。");
    EXPECT_EQ(Lines("同意します。攻撃が5分の1上がる。", 13 * wide), "同意します。攻撃が|5分の1上がる。");
    EXPECT_EQ(Lines("同意すれば戻れます。ログアウトする", 13 * wide), "同意すれば戻れます。|ログアウトする");
    EXPECT_EQ(Lines("同意するとゲームを始められますが同意する", 10 * wide),
              "同意するとゲームを始|められますが同意する");
    EXPECT_EQ(Lines("英雄hero英", Width("英雄her")), "英雄|hero英");
    EXPECT_EQ(Lines("a\n\nb\n", 1000), "a||b|");
    EXPECT_EQ(Lines("a \nb", Width("a")), "a |b"); // a space that no longer fits doesn't make a new line
    EXPECT_EQ(Lines("iWWWW", Width("iWW")), "iWW|WW");
    EXPECT_EQ(Lines("i WWWWW", Width("WWW")), "i |WWW|WW");
    EXPECT_EQ(Lines("abc", 0), "a|b|c");
    EXPECT_EQ(Lines("ab\n\n", -5), "a|b||"); // in a box that is narrower than its own edges
    EXPECT_EQ(Lines("<size=10>英雄英雄</size>英雄", 2 * wide), "英雄英雄|英雄");
}

TEST_F(TextLayoutTest, WhatIsTypedStaysInItsLine) { // as long as there is room
    const std::string_view text = "You don't have enough coins. 同意するとゲームを始められますか。英雄英雄英雄。英";
    std::vector<uint32_t> before;
    for (size_t end = 0; end < text.size();) {
        NextCharacter(text, end);
        Lines(text.substr(0, end), 160, false, true);
        std::vector<uint32_t> beginnings;
        for (auto& line : layout.Break(160)) beginnings.push_back(line.first);
        before.resize(std::min(before.size(), beginnings.size()));
        EXPECT_TRUE(std::ranges::equal(before, std::span(beginnings).first(before.size()))) << text.substr(0, end);
        before = beginnings;
    }
}

TEST_F(TextLayoutTest, SpacesThatNoLongerFitDoNotWidenALine) { // or it would look off-centre when aligned
    float width = Width("ab");
    Width("ab  \nab  ab  ");
    for (auto& line : layout.Break(width)) EXPECT_FLOAT_EQ(line.width, width);
}

TEST_F(TextLayoutTest, HeightGrowsWithLinesAndTheLargestLetter) {
    Width("a");
    float line = layout.Size().y;
    EXPECT_FLOAT_EQ(layout.Height(1000), line);
    Width("英雄英雄");
    EXPECT_FLOAT_EQ(layout.Height(45), 2 * line);
    EXPECT_FLOAT_EQ(layout.Size().y, line); // the size for explicit breaks stays
    Width("a<size=40>a</size>\na");
    EXPECT_FLOAT_EQ(layout.Size().y, 3 * line);
    layout.Set("a\na", {.font = font, .size = 20, .lineSpacing = 1.5f});
    EXPECT_FLOAT_EQ(layout.Size().y, 2.5f * line);
}

TEST_F(TextLayoutTest, ShowsWhatIsNoTag) {
    struct {
        const char *text, *shown;
    } cases[] = {
        {"<color=#ff8000>a</color>b", "ab"},
        {"<color=#ff800080>a</color>", "a"},
        {"<color=red>a</color>", "a"},
        {"<color=reddish>a", "<color=reddish>a"},
        {"<size=30><b><i>a</i></b></size>", "a"},
        {"<size=big>a", "<size=big>a"},
        {"<size=-3>a", "<size=-3>a"},
        {"<material=1>a</material>", "a"},
        {"<u>a</u> 1 < 2 <", "<u>a</u> 1 < 2 <"},
        {"<b", "<b"},
    };
    for (auto& one : cases) {
        EXPECT_EQ(Lines(one.text, 1e6f), one.shown);
        EXPECT_EQ(Lines(one.text, 1e6f, false), one.text);
        EXPECT_EQ(Replace(Lines(WithoutMarkup(one.text), 1e6f), "\u200b", ""), one.text);
    }
}

TEST_F(TextLayoutTest, TagsNestAndCountAsUnits) {
    auto text = RichText::Read("<color=red>a<color=#0000ff80>😀</color>b</color>c", 20);
    std::string seen;
    for (auto& c : text.characters) {
        auto& style = text.styles[c.style];
        seen += Format("{0}:{1}/{2} ", int(c.unit), int(style.color.r), int(style.color.b));
    }
    EXPECT_EQ(seen, "11:255/0 29:0/255 39:255/0 48:0/0 ");
    EXPECT_EQ(text.units, 49u);
}

TEST_F(TextLayoutTest, ATypewriterKeepsTagsWhole) {
    std::string text = "a<color=red>b😀</color>c";
    const char* shown[] = {"", "a", "a<color=red>b</color>", "a<color=red>b</color>", "a<color=red>b😀</color>"};
    for (size_t i = 0; i < std::size(shown); ++i) EXPECT_EQ(VisiblePart(text, i), shown[i]);
    EXPECT_EQ(VisiblePart(text, 5), text);
    EXPECT_EQ(VisiblePart(text, 99), text);
}

} // namespace
