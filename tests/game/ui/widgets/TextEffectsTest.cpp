// Effects on texts, beyond drawing their letters.
#include "game/ui/widgets/TextEffects.h"
#include "game/ui/widgets/InlieText.h"

#include "engine/input/Input.h"
#include "engine/io/Files.h"
#include "engine/text/Font.h"
#include "engine/text/Outline.h"
#include "tests/engine/ui/Widgets.h"

using engine::Text;

namespace {

struct TextEffects : UITest {
    TextEffects() { engine::SetFolders({.builtIn = SOURCE_DIR "/content"}); }
    ~TextEffects() override { engine::SetFolders({}); }

    template <class T = Text> T& Say(const char* words) {
        T& text = Put<T>(canvas, "text", {0, 0, 400, 100});
        text.SetFont(engine::Assets::Load<engine::Font>("commonFont_SDF__en"));
        text.SetText(words);
        return text;
    }
    SceneObject& canvas = MakeCanvas();
};

TEST_F(TextEffects, LettersMoveApart) {
    auto& text = Say("ab\ncd");
    const auto before = text.GetMesh().vertices;
    text.Owner().Add<TextSpacing>()._textSpacing = 2;
    text.SetDirty();
    const auto& after = text.GetMesh().vertices;
    for (int i = 0; i < 5; ++i) // the line break is a letter of the first line
        for (int k = 0; k < 4; ++k)
            EXPECT_EQ(after[size_t(i * 4 + k)].position.x - before[size_t(i * 4 + k)].position.x, float(i % 3 * 2))
                << i;

    engine::LogCapture log;
    auto& image = Put(canvas, "image", {0, 0, 10, 10});
    image.Owner().Add<TextSpacing>();
    image.GetMesh();
    EXPECT_TRUE(log.Contains("Missing Text component"));
}

TEST_F(TextEffects, CaptionsMoveOnAndOn) {
    auto& text = Say("news");
    auto& copy = Put<Text>(text.Owner(), "copy", {0, 0, 10, 10});
    auto& caption = text.Owner().Add<AutoSrollText>();
    caption.SetTextContent("more news");
    game.Step(0.01f);
    EXPECT_EQ(copy.text, "more news");
    const float width = caption.width = 100;
    game.Run(1, 0.01f);
    EXPECT_NEAR(text.Rect().AnchoredPosition().x, -60, 1);
    game.Run(1, 0.01f);
    EXPECT_NEAR(text.Rect().AnchoredPosition().x, -120 + width, 1);
    for (float seconds : {7 * 24 * 3600.0f, 0.01f}) game.Step(seconds); // the screen stays open for a week
    const float before = text.Rect().AnchoredPosition().x;
    game.Run(1, 0.01f);
    EXPECT_NEAR(std::remainder(before - text.Rect().AnchoredPosition().x - 60, width), 0, 1);
}

TEST_F(TextEffects, OutlinesTurnGreyAndBack) {
    auto& outline = Say("x").Owner().Add<engine::Outline>();
    outline.SetColor({1, 0, 0});
    auto& keeper = outline.Owner().Add<OutLineColor>();
    keeper.ResetColor();
    EXPECT_EQ(outline.color, engine::Color(1, 0, 0));
    keeper.GrayColor();
    keeper.GrayColor();
    EXPECT_FLOAT_EQ(outline.color.g, 0.5882353f);
    keeper.ResetColor();
    EXPECT_EQ(outline.color, engine::Color(1, 0, 0));
}

struct InlineText : TextEffects {
    InlieText& SayWithPictures(const char* words) {
        auto& text = Say<InlieText>("");
        auto& pictures = SceneObject::MakeUI("pictures", &text.Owner()).Add<SpriteGraphic>();
        auto sheet = engine::MakeAsset<SpriteAsset>("sheet");
        sheet->texSource = engine::MakeAsset<engine::Texture>("sheet", 100, 50);
        for (const char* name : {"a1", "a2", "a3", "b"})
            sheet->listSpriteInfor.push_back(
                {.name = name, .rect = {float(sheet->listSpriteInfor.size()) * 10, 0, 10, 25}});
        pictures.m_spriteAsset = sheet;
        text.SetEnabled(false);
        text.SetEnabled(true);
        text.SetText(words);
        text.GetMesh();
        return text;
    }
};

TEST_F(InlineText, PicturesMoveInTheirPlace) {
    auto& text = SayWithPictures("x<quad name=a size=30 width=1.5 /><quad name=none size=9 width=1 />");
    const auto& picture = text.m_spriteGraphic->GetMesh().vertices;
    ASSERT_EQ(picture.size(), 4u);
    EXPECT_EQ(picture[1].position - picture[0].position, Vector3(45, 30));
    EXPECT_EQ(picture[0].position, text.GetMesh().vertices[4 + 3].position);
    EXPECT_EQ(picture[1].uv, Vector2(0.1f, 0.5f));
    std::string frames;
    for (int i = 0; i < 9; ++i) {
        game.Step(0.1f);
        frames += std::to_string(int(std::lround(text.m_spriteGraphic->GetMesh().vertices[0].uv.x * 10)));
    }
    EXPECT_EQ(frames, "012000000");
}

TEST_F(InlineText, ALineBeginsWhereItsFirstLetterIsDrawn) {
    auto& text = Say<InlieText>("l\n  l");
    const auto& corners = text.GetMesh().vertices;
    EXPECT_FLOAT_EQ(corners[4 * 4].position.x, corners[0].position.x);
    EXPECT_LT(corners[0].position.x, Say("l").GetMesh().vertices[0].position.x);
}

TEST_F(InlineText, LinksAreClicked) {
    auto& text = SayWithPictures("go <a href=shop>Shop</a> now <a href=home>a long\nway home</a>");
    EXPECT_EQ(text.m_HrefInfos[0].startIndex, 60);
    EXPECT_EQ(text.m_HrefInfos[0].endIndex, 75);
    EXPECT_EQ(text.m_HrefInfos[0].boxes.size(), 1u);
    ASSERT_EQ(text.m_HrefInfos[1].boxes.size(), 2u);
    std::string clicked;
    text.onHrefClick.Add([&](std::string target) { clicked += target + " "; });
    for (auto& box : {text.m_HrefInfos[0].boxes[0], text.m_HrefInfos[1].boxes[1], engine::Rect{390, 5, 0, 0}}) {
        game.Step(0.01f);
        engine::Input::Press(box.Center());
        game.Step(0.01f);
        engine::Input::Release();
        game.Step(0.01f);
    }
    EXPECT_EQ(clicked, "shop home ");
}

} // namespace
