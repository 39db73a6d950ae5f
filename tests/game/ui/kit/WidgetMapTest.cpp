// Widgets are found by name, and labels and fields speak the player's language.
#include "tests/game/ui/Screens.h"

#include "engine/text/Font.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Image.h"
#include "engine/ui/widgets/InputField.h"
#include "game/config/LanguageType.h"
#include "game/ui/widgets/ButtonStates.h"

WIDGET_MAP(SampleitemNode, "SampleItem", btn_choose, lbl_name, spr_head, default_, spr_star_1, spr_star_2, spr_star_3,
           spr_star_4, spr_star_5, spr_star_6);

namespace {

struct WidgetMap : Screens {
    SceneObject& Drawn(const char* widgets) {
        auto drawn = engine::Template::Read({*source, "drawn", "drawn", std::string("<ui>") + widgets + "</ui>"});
        return drawn->Copy();
    }
    struct NoFiles : engine::AssetSource {
        bool Read(const std::string&, std::string&) const override { return false; }
        std::string Where() const override { return ""; }
    };
    std::unique_ptr<engine::AssetSource> source = std::make_unique<NoFiles>();
};

TEST_F(WidgetMap, FindsWhatTheTemplateHas) {
    auto& n = BaseNode::Of<SampleitemNode>(Drawn(R"(
        <ui name="btn_ choose"><Image/><BtnState/></ui>
        <ui name="lbl_name"><TextMesh text="first"/></ui>
        <ui name="closed" active="false"><ui name="lbl_ name"><TextMesh text="last"/></ui></ui>
        <ui name="default"/><ui name="other"/>)"));
    EXPECT_TRUE(n.btn_choose.Image());
    EXPECT_TRUE(n.btn_choose.BtnState());
    EXPECT_EQ(n.GetUINode("btn_choose"), &n.btn_choose);
    EXPECT_FALSE(n.GetUINode("btn_ choose"));
    EXPECT_EQ(n.lbl_name.Text()->text, "last");
    EXPECT_EQ(n.default_.SceneObject()->Name(), "default");
    EXPECT_EQ(n.GetUINode("other")->Name(), "other");
    EXPECT_FALSE(n.spr_head);
    EXPECT_FALSE(n.GetUINode("spr_head"));
    EXPECT_FALSE(n.spr_head.Image());
    EXPECT_EQ(&BaseNode::Of<SampleitemNode>(n.Owner()), &n);

    engine::LogCapture log;
    EXPECT_FALSE(n.btn_choose.Text());
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
    EXPECT_FALSE(n.btn_choose.TextMesh());
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);
}

TEST_F(WidgetMap, FixedLabelsSayTheirWords) {
    engine::LogCapture log;
    SceneObject& object = Drawn(R"(<ui name="stl_str_80250044"><TextMesh/></ui>
                                   <ui name="stl_str_80250045_b"><TextMesh text="kept"/></ui>)");
    auto& n = BaseNode::Of<SampleitemNode>(object);
    game.Run(0.1f);                                                             // their font comes first
    EXPECT_EQ(n.GetUINode("stl_str_80250044")->Text()->text, "error:80250044"); // there are no words here
    EXPECT_EQ(n.GetUINode("stl_str_80250045_b")->Text()->text, "kept");
    EXPECT_TRUE(log.Contains("stl_str_80250045_bparse error, put index after the last '_' plz !!!"));
}

TEST_F(WidgetMap, InputFieldsGetTheFontOfTheLanguage) {
    for (auto [has, language, gets] : {std::tuple{"commonFont_SDF__cn", LanguageType::cn, "commonFont_SDF__cn"},
                                       {"commonFont_SDF__cn", LanguageType::jp, "commonFont_SDF__jp"},
                                       {"", LanguageType::en, "commonFont_SDF__en"}}) {
        Tol::inst().language = language;
        SceneObject& object = Drawn(R"(<ui name="inp_name"><InputField/></ui>)");
        auto* input = object.Child(0).Get<engine::InputField>();
        if (*has) input->SetFont(engine::Assets::Load<engine::Font>(has));
        BaseNode::Of<SampleitemNode>(object);
        game.Run(0.1f);
        ASSERT_TRUE(input->GetFont()) << gets;
        EXPECT_EQ(input->GetFont()->name, gets);
    }
}

TEST_F(WidgetMap, ShowsStars) {
    auto& n = BaseNode::Of<SampleitemNode>(engine::Assets::Load<engine::Template>("SampleItem")->Copy());
    for (auto [star, shown] : {std::pair{0, ""}, {4, "1111"}, {6, "111111"}, {8, "221111"}, {12, "222222"}}) {
        n.ShowStar(star);
        game.Run(0.1f);
        std::string seen;
        for (auto* one : {&n.spr_star_1, &n.spr_star_2, &n.spr_star_3, &n.spr_star_4, &n.spr_star_5, &n.spr_star_6})
            if (one->SceneObject()->Active()) seen += one->Image()->sprite->name.back();
        EXPECT_EQ(seen, shown) << star;
    }
}

TEST_F(WidgetMap, NeitherAFreshSpriteNorOneLoadedNowShowsThePictureBefore) {
    auto& n = BaseNode::Of<SampleitemNode>(Drawn(R"(<ui name="spr_head"><Image/></ui>)"));
    auto shown = [&] {
        const auto image = n.spr_head.Image();
        return image->sprite && image->color.a == 1 ? image->sprite->name : "";
    };
    n.spr_head.sprite("race1");
    game.Run(0.1f);
    EXPECT_EQ(shown(), "race1");
    n.spr_head.freshSprite("race2");
    EXPECT_EQ(shown(), "");
    n.spr_head.spriteNow("race3");
    EXPECT_EQ(shown(), "race3");
    game.Run(0.1f);
    EXPECT_EQ(shown(), "race3");

    Tol::inst().language = LanguageType::en;
    n.spr_head.spriteNow("num_1002_crit__cn");
    n.spr_head.freshSprite("num_1002_crit__cn"); // the same picture, so it stays
    EXPECT_EQ(shown(), "num_1002_crit__en");
}

} // namespace
