#include "engine/text/Text.h"
#include "engine/base/Strings.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Texture.h"
#include "engine/text/LetterAtlas.h"
#include "engine/text/Outline.h"
#include "engine/text/TextMesh.h"
#include "engine/text/Tones.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/SizeFitter.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct TextTest : testing::Test {
    Game game;
    Held<Font> font = Font::Read("cn", "wqy-microhei.ttc");

    template <class T = TextMesh> T& Make(std::string content, Vector2 size = {200, 100}) {
        auto& object = SceneObject::MakeUI("text");
        object.Rect()->SetSize(size);
        T& text = object.Add<T>();
        text.SetFont(font);
        text.SetSize(20);
        text.SetText(std::move(content));
        return text;
    }
    // The edges of what is drawn, without the rim that fades around each letter.
    static Rect Drawn(Graphic& graphic) {
        Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
        for (auto& vertex : graphic.GetMesh().vertices) {
            low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
            high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
        }
        return Rect::Between(low + Vector2{2.5f, 2.5f}, high - Vector2{2.5f, 2.5f});
    }
};

TEST_F(TextTest, WhatIsTooLongForItsLineEndsInDots) {
    auto& text = Make("英雄英雄英雄", {90, 30});
    auto& cut = Make("英雄英…", {90, 30});
    text.ellipsis = true;
    EXPECT_EQ(Drawn(text), Drawn(cut));
    EXPECT_EQ(text.LineCount(), 1);
    EXPECT_FLOAT_EQ(text.PreferredWidth(), 120); // a layout may still give it the room
    text.Rect().SetSize({120, 30});
    cut.SetText("英雄英雄英雄");
    cut.Rect().SetSize({120, 30});
    EXPECT_EQ(Drawn(text), Drawn(cut));
}

TEST_F(TextTest, WithEvenDigitsNothingMovesWhileAClockRuns) {
    auto& text = Make("Next in 04:31");
    text.SetFont(Font::Read("en", "Quicksand-Bold.ttf")); // its digits differ in width
    text.SetAlignment(TextAlignment::Center);
    text.evenDigits = true;
    const auto placeOf = [&](size_t letter) { // the middle of what is drawn; the spaces draw nothing
        const auto& corners = text.GetMesh().vertices;
        return (corners.at(4 * letter).position.x + corners.at(4 * letter + 1).position.x) / 2;
    };
    const float first = placeOf(0), colon = placeOf(8), last = placeOf(10);
    text.SetText("Next in 14:34");
    EXPECT_FLOAT_EQ(placeOf(0), first);
    EXPECT_FLOAT_EQ(placeOf(8), colon);
    EXPECT_NEAR(placeOf(10), last, 1); // a narrow digit stands in the middle of its place
}

TEST_F(TextTest, SizesAreThoseOfTheTextSetAMomentAgoBeforeAndAfterLayout) {
    auto& text = Make("英雄");
    float width = text.PreferredWidth(), height = text.PreferredHeight();
    EXPECT_FLOAT_EQ(width, 40);
    game.Step(0.1f);
    EXPECT_EQ(text.PreferredWidth(), width);
    EXPECT_EQ(text.PreferredHeight(), height);

    text.SetText("英雄英雄英雄");
    EXPECT_FLOAT_EQ(text.PreferredWidth(), 120);
    text.Rect().SetSize({70, 10});
    EXPECT_FLOAT_EQ(text.PreferredHeight(), 2 * height);
    EXPECT_EQ(text.LineCount(), 2);
    text.SetWrap(false);
    EXPECT_FLOAT_EQ(text.PreferredHeight(), height);
    text.Owner().SetActive(false); // a hidden text answers too
    text.SetText("英");
    EXPECT_FLOAT_EQ(text.PreferredWidth(), 20);
    text.text = "英雄"; // as templates and scripts write it
    EXPECT_FLOAT_EQ(text.PreferredWidth(), 40);
}

TEST_F(TextTest, LayoutGivesTheHeightOfTheWrappedTextAndDrawsNoLetterWithoutAPicture) {
    auto& canvas = SceneObject::MakeUI("canvas");
    canvas.Add<Canvas>();
    auto& text = Make("英雄");
    text.GetTransform().SetParent(&canvas.GetTransform());
    text.Owner().Add<SizeFitter>().SetVertical(Fit::Preferred);
    const int meshes = Layout::counts.meshes;
    for (const char* content : {"英雄", "英雄英雄英雄英雄英雄英雄英雄", "英"}) {
        text.SetText(content);
        float height = text.PreferredHeight();
        game.Step(0.1f);
        EXPECT_FLOAT_EQ(text.Rect().Size().y, height) << content;
        EXPECT_EQ(text.PreferredHeight(), height);
    }
    EXPECT_EQ(Layout::counts.meshes, meshes);
}

TEST_F(TextTest, WithoutAFontItKeepsItsTextAndShowsNothing) {
    auto& text = Make("英雄");
    text.SetFont(nullptr);
    EXPECT_TRUE(text.GetMesh().Empty());
    EXPECT_EQ(text.PreferredWidth(), 0);
    EXPECT_EQ(text.text, "英雄");
}

TEST_F(TextTest, StandsWhereItsAlignmentSays) {
    auto& text = Make("国\n国国", {200, 100}); // the rectangle's middle is 0, 0
    struct {
        TextAlignment alignment;
        float x, y; // -1 left or bottom, 0 middle, 1 right or top
    } cases[] = {
        {TextAlignment::TopLeft, -1, 1},     {TextAlignment::Top, 0, 1},     {TextAlignment::TopRight, 1, 1},
        {TextAlignment::Left, -1, 0},        {TextAlignment::Center, 0, 0},  {TextAlignment::Right, 1, 0},
        {TextAlignment::BottomLeft, -1, -1}, {TextAlignment::Bottom, 0, -1}, {TextAlignment::BottomRight, 1, -1}};
    for (auto& one : cases) {
        text.SetAlignment(one.alignment);
        Rect drawn = Drawn(text);
        Vector2 room = (Vector2{200, 100} - drawn.Size()) * 0.5f;
        EXPECT_NEAR(drawn.Center().x, one.x * room.x, 3) << int(one.alignment);
        EXPECT_NEAR(drawn.Center().y, one.y * room.y, 5) << int(one.alignment);
        // The short first line is aligned by itself.
        EXPECT_NEAR(text.GetMesh().vertices[3].position.x + 2.5f, drawn.x + 20 * (one.x + 1) / 2, 3);
    }
}

TEST_F(TextTest, ATypewriterShowsTheFirstCharactersWhereTheyWillStay) {
    auto& text = Make("a<color=red>bc</color>d");
    auto whole = text.GetMesh().vertices;
    for (int shown : {0, 2, 4, 9}) {
        text.SetVisible(shown);
        auto& part = text.GetMesh().vertices;
        ASSERT_EQ(part.size(), size_t(std::min(shown, 4)) * 4);
        if (shown) EXPECT_EQ(part[4].position.x, whole[4].position.x);
    }
    EXPECT_EQ(whole[4].color, (Color32{255, 0, 0, 255}));
    EXPECT_EQ(whole[12].color, (Color32{255, 255, 255, 255}));
}

TEST_F(TextTest, ItsOwnMaterialConcernsNoOtherText) {
    auto &one = Make("a"), &two = Make("b");
    EXPECT_EQ(one.DrawMaterial(), two.DrawMaterial());
    Held<Material> own = one.OwnMaterial();
    EXPECT_EQ(own->Shader(), "UI/Text");
    EXPECT_EQ(one.OwnMaterial(), own);
    EXPECT_EQ(one.DrawMaterial(), own);
    EXPECT_FALSE(two.DrawMaterial() == own);

    auto other = MakeAsset<Material>("other", "UI/Text");
    one.SetMaterial(other);
    EXPECT_EQ(one.DrawMaterial(), other);
}

TEST_F(TextTest, PlainTextHasAQuadForEachUnit) {
    auto& text = Make<Text>("a<b>😀</b>\n<quad name=star size=30 width=1.5 />c");
    auto& mesh = text.GetMesh();
    ASSERT_EQ(mesh.vertices.size(), Utf16Length(text.text) * 4);
    EXPECT_EQ(std::vector(mesh.indices.begin(), mesh.indices.begin() + 6), (std::vector<uint32_t>{0, 1, 2, 2, 3, 0}));
    auto corner = [&](size_t unit, size_t i) { return mesh.vertices[unit * 4 + i].position; };
    EXPECT_EQ(corner(1, 0), corner(1, 2));    // a tag draws nothing
    size_t box = text.text.find("<quad") - 2; // the smiley has four bytes and two units
    EXPECT_NEAR(corner(box, 2).x - corner(box, 3).x, 45, 0.01f);
    EXPECT_NEAR(corner(box, 1).y - corner(box, 3).y, 30, 0.01f);
    EXPECT_FLOAT_EQ(corner(box, 3).x, -100);
    EXPECT_GT(corner(Utf16Length(text.text) - 1, 3).x, -100 + 45 - 3); // what follows is next to it
}

TEST_F(TextTest, PlainTextTurnsGreyWithThePictures) {
    auto& text = Make<Text>("a");
    text.SetColor({1, 0, 0, 1});
    text.SetMaterial(MakeAsset<Material>("grey", "UI/Default-GrayScale"));
    EXPECT_EQ(text.DrawMaterial()->Shader(), "UI/Text");
    EXPECT_EQ(text.GetMesh().vertices[0].color, (Color32{76, 76, 76, 255}));
}

TEST_F(TextTest, TonesChangeOnlyColoursBeyondTheirLimits) {
    auto& text = Make("<color=#ff0000>a</color><color=#a9d47f>b</color>");
    auto& tones = text.Owner().Add<Tones>();
    tones.saturation = 0.6f;
    EXPECT_EQ(text.GetMesh().vertices.front().color, (Color32{255, 102, 102, 255}));
    EXPECT_EQ(text.GetMesh().vertices.back().color, (Color32{0xa9, 0xd4, 0x7f, 255}));
    tones.saturation = 1, tones.brightness = 0.6f;
    text.SetDirty();
    EXPECT_EQ(text.GetMesh().vertices.front().color, (Color32{153, 0, 0, 255}));
}

TEST_F(TextTest, AnOutlineLiesBehindTheLetters) {
    auto& text = Make("ab");
    auto& outline = text.Owner().Add<Outline>();
    outline.SetColor({1, 0, 0, 1});
    EXPECT_EQ(outline.GetColor(), Color::Red);
    auto& mesh = text.GetMesh();
    ASSERT_EQ(mesh.vertices.size(), 16u);
    EXPECT_EQ(mesh.vertices[mesh.indices.front()].color, Color::Red.Bytes());
    EXPECT_EQ(mesh.vertices[mesh.indices.back()].color, Color::White.Bytes());
    outline.SetEnabled(false);
    EXPECT_EQ(text.GetMesh().vertices.size(), 8u);
}

TEST_F(TextTest, AFullAtlasBeginsAnewWithWhatIsShown) {
    LetterAtlas::Clear();
    auto& shown = Make("英");
    shown.GetMesh();
    Texture* first = shown.MainTexture();
    std::string many;
    for (char32_t c = 0x4e00; c < 0x4e00 + 5000; ++c) AddCharacter(many, c);
    for (size_t at = 0; at < many.size(); at += 1500) Make(many.substr(at, 1500)).GetMesh();

    EXPECT_EQ(shown.MainTexture(), first); // its old mesh fits the old texture until it is rebuilt
    auto uv = shown.GetMesh().vertices[3].uv;
    Texture& now = *shown.MainTexture();
    EXPECT_EQ(LetterAtlas::Picture(), &now);
    EXPECT_LE(now.Height(), Texture::largest);
    // The middle of its box, where this character has a stroke, has been drawn there.
    auto to = shown.GetMesh().vertices[1].uv;
    int filled = 0;
    for (int y = int(uv.y * float(now.Height())); y < int(to.y * float(now.Height())); ++y)
        for (int x = int(uv.x * float(now.Width())); x < int(to.x * float(now.Width())); ++x)
            filled += now.Pixels()[size_t(y * now.Width() + x)].a > 128;
    EXPECT_GT(filled, 200);
    LetterAtlas::Clear();
}

} // namespace
