// What screens show: texts in the language's font, sprites that arrive late.
#include "game/framework/base/TolvanExtensions.h"

#include "engine/text/Font.h"
#include "engine/text/TextMesh.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/assets/bundles/AssetCount.h"
#include "game/config/LanguageType.h"
#include "game/ui/widgets/TextEffects.h"
#include "tests/game/assets/Loads.h"

using engine::Image;
using engine::TextMesh;

namespace {

struct TextsAndSprites : Loads {
    TextsAndSprites() {
        for (const char* name : {"red", "blue", "flag__en", "flag__cn", "hat__cn"})
            Write(std::string("sprites/") + name + ".svg",
                  R"(<svg xmlns="http://www.w3.org/2000/svg" width="32" height="16"/>)");
        for (const char* name : {"cn", "en"}) Write(std::string("fonts/commonFont_SDF__") + name + ".font", "");
        Tol::inst().language = LanguageType::en;
    }

    template <class T> T& Make(const char* name) { return SceneObject::MakeUI(name).Add<T>(); }
    void Show(Image& image, const std::string& name, float scale = 0, bool isWait = false) {
        TolvanExtensions::SetSprite(
            image, name, [this, name](Ref<SceneObject>, const Value::List&) { diary += name + " "; }, scale, isWait);
    }
};

TEST_F(TextsAndSprites, TheLatestSpriteWins) {
    auto& image = Make<Image>("icon");
    Show(image, "red");
    EXPECT_EQ(image.color.a, 0.01f);
    Show(image, "blue");
    Settle();
    EXPECT_EQ(image.sprite->name, "blue");
    EXPECT_EQ(image.color.a, 1);
    EXPECT_EQ(diary, "blue ");
    Show(image, "blue"); // nothing to load
    EXPECT_EQ(diary, "blue blue ");
    Show(image, "red");
    Show(image, "blue"); // which it still shows
    Settle();
    EXPECT_EQ(image.sprite->name, "blue");
    diary = "blue blue ";
    engine::LogCapture log;
    Show(image, "");
    EXPECT_TRUE(log.Contains("icon  SetSprite _name is null"));
    EXPECT_EQ(image.sprite->name, "blue");

    auto& gone = Make<Image>("gone");
    Show(gone, "hat__cn");
    engine::DestroyNow(&gone.Owner());
    Settle();
    EXPECT_EQ(diary, "blue blue  ");

    auto& half = Make<Image>("half");
    half.SetColor({1, 1, 1, 0.5f});
    Show(half, "flag__xx");
    Settle();
    EXPECT_EQ(half.sprite->name, "flag__en");
    EXPECT_EQ(half.color.a, 0.5f);
    Show(half, "hat__en");
    Settle();
    EXPECT_EQ(half.sprite->name, "hat__cn");
}

TEST_F(TextsAndSprites, SpritesGiveTheirSizeAndCanWait) {
    auto& image = Make<Image>("icon");
    for (auto [scale, width] : {std::pair{0.0f, 100.0f}, {1.0f, 32.0f}, {0.0f, 32.0f}}) {
        image.SetSprite(nullptr);
        Show(image, "red", scale);
        Settle();
        EXPECT_EQ(image.Rect().Size().x, width);
    }
    Show(image, "blue", 2);
    Settle();
    EXPECT_EQ(image.Rect().Size().x, 2 * image.sprite->Size().x);

    Show(image, "red", 0, true);
    Settle();
    EXPECT_EQ(image.sprite->name, "blue");
    Tol::AssetCount(image.Owner()).UseAsset(nullptr);
    EXPECT_EQ(image.sprite->name, "red");
}

TEST_F(TextsAndSprites, TextsWaitForTheirFont) {
    auto& text = Make<TextMesh>("label");
    text.SetFont(engine::Assets::Load<engine::Font>("commonFont_SDF__cn"));
    text.SetText("old");
    TolvanExtensions::SetTextExt(text, "new");
    EXPECT_EQ(text.text, "old");
    Settle();
    EXPECT_EQ(text.text, "new");
    EXPECT_EQ(text.font->name, "commonFont_SDF__en");
    TolvanExtensions::SetTextExt(text, "at once");
    EXPECT_EQ(text.text, "at once");

    text.SetFont(nullptr);
    TolvanExtensions::DoTextTypeWriter(text, "<color=#ff0000>ten</color> letter");
    EXPECT_EQ(text.visible, 0);
    game.Run(0.2f);
    EXPECT_EQ(text.visible, 6);
    game.Run(0.15f); // 10 letters of 0.03 seconds
    EXPECT_EQ(text.visible, -1);
    EXPECT_EQ(text.text, "<color=#ff0000>ten</color> letter");
}

TEST_F(TextsAndSprites, OutlinesByTheText) {
    struct {
        const char *text, *shown;
        bool outlined;
    } cases[] = {
        {"ff0000<out>name", "name", true},
        {"my<out>ff0000<out> name", "my name", true},
        {"a<out>ff0000<out>b<out>c", "ab", true},
        {"zzzzzz<out>name", "name", false}, // no colour
    };
    for (auto& c : cases) {
        engine::LogCapture log;
        auto& text = Make<TextMesh>("label");
        TolvanExtensions::SetOutText(text, c.text);
        EXPECT_EQ(text.text, c.shown);
        EXPECT_EQ(text.OwnMaterial()->Keyword("OUTLINE_ON"), c.outlined) << c.text;
        EXPECT_EQ(text.OwnMaterial()->GetFloat("dilate") > 0, c.outlined) << c.text; // otherwise its letters are normal
        EXPECT_EQ(log.Count(engine::LogLevel::Error), !c.outlined);
        if (c.outlined) EXPECT_EQ(text.OwnMaterial()->GetColor("outlineColor"), engine::Color(1, 0, 0));
    }
    auto& plain = Make<TextMesh>("plain");
    TolvanExtensions::SetOutText(plain, "plain");
    EXPECT_FALSE(plain.Owner().Get<TextMeshExtensions>());
}

TEST_F(TextsAndSprites, OrdersOfDrawing) {
    SceneObject& panel = SceneObject::MakeUI("panel");
    engine::LogCapture log;
    EXPECT_EQ(TolvanExtensions::GetCanvaOrder(panel), 0);
    EXPECT_TRUE(log.Contains("panel get sortingOrder fail"));
    TolvanExtensions::CanvasSort(panel, 250);
    EXPECT_EQ(TolvanExtensions::GetCanvaOrder(panel), 250);
    EXPECT_TRUE(panel.Get<engine::Canvas>()->overrideSorting);
    EXPECT_FALSE(TolvanExtensions::GetSelfChild(panel, "btn"));
    EXPECT_TRUE(log.Contains("panel  child btn is not find"));
}

} // namespace
