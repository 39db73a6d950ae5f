#include "engine/base/Strings.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/text/FontFile.h"
#include "engine/text/LetterAtlas.h"
#include "engine/text/Outline.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Canvas.h"
#include "tests/engine/picture/Pictures.h"

using namespace engine;

namespace {

TEST_F(PictureTest, TextsInFourScripts) {
    auto& canvas = SceneObject::MakeUI("canvas");
    canvas.Add<Canvas>();
    Held<Font> font = Font::Read("all", "wqy-microhei.ttc");
    auto put = [&](const char* content, float size, float y) -> TextMesh& {
        auto& object = SceneObject::MakeUI("text", &canvas);
        object.Rect()->SetSize({156, 30});
        object.Rect()->SetAnchoredPosition({0, y});
        auto& text = object.Add<TextMesh>();
        text.SetFont(font);
        text.SetSize(size);
        text.SetAlignment(TextAlignment::Center);
        text.SetText(content);
        return text;
    };
    put("Hero <color=#ffc040>英雄</color>", 24, 34);
    put("<b>ヒーロー</b> <i>영웅</i>", 20, 8);
    auto& lined = put("战斗开始！", 20, -16).Owner().Add<Outline>();
    lined.SetColor({0.7f, 0.1f, 0, 1});
    lined.SetWidth(2);
    Held<Material> shadow = put("small 小字", 12, -38).OwnMaterial();
    shadow->SetKeyword("UNDERLAY_ON", true);
    shadow->SetColor("underlayColor", {0.2f, 0.5f, 1, 1});
    shadow->SetFloat("underlayX", 0.5f);
    shadow->SetFloat("underlayY", -0.5f);

    game.Step(0.1f);
    EXPECT_EQ(Graphics::LastFrame().drawCalls, 2); // all but the shadowed one share a texture and a material
    ExpectPicture("texts");
}

TEST_F(PictureTest, LettersLookTheSameWhateverLiesBesideThem) { // on the texture that they share
    constexpr char32_t hangul = 0xac00;
    LetterAtlas::Clear();
    auto& canvas = SceneObject::MakeUI("canvas");
    canvas.Add<Canvas>();
    auto& text = SceneObject::MakeUI("text", &canvas).Add<TextMesh>();
    text.Rect().SetSize({150, 90});
    text.SetFont(Font::Read("korean", "NanumBarunGothic.ttf"));
    text.SetSize(12);
    text.bold = true;
    auto& line = text.Owner().Add<Outline>();
    line.SetColor({1, 1, 1, 1});
    line.SetWidth(2);
    std::string letters;
    for (char32_t i = 0; i < 60; ++i) AddCharacter(letters, hangul + 140 * i + 1);
    text.SetText(letters);
    game.Step(0.1f);
    const auto before = Graphics::Read();

    for (char32_t i = 0; i < 60; ++i) {
        const Font::Letter& letter = text.font->Find(hangul + 84 * i + 4);
        LetterAtlas::Find(*letter.file, letter.number);
    }
    game.Step(0.1f);
    EXPECT_TRUE(Graphics::Read() == before);
}

TEST_F(PictureTest, BoldLettersOfManyStrokesKeepTheirGaps) {
    const FontFile& file = *FontFile::Find("wqy-microhei.ttc");
    const auto boldness = [&](char32_t c) { return LetterAtlas::Find(file, file.Letter(c)).boldness; };
    EXPECT_LT(boldness(U'警'), 0.7f * boldness(U'中'));
    EXPECT_FLOAT_EQ(boldness(U'中'), boldness(U'A'));
}

} // namespace
