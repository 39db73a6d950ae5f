#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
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

} // namespace
