#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/widgets/CloseUp.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Toggle.h"
#include "tests/engine/skeleton/Pup.h"
#include "tests/engine/ui/widgets/Touched.h"

using namespace engine;

namespace {

using Controls = Touched;

TEST_F(Controls, OneToggleOfAGroupIsOnAndOnlyRealChangesAreTold) {
    auto& group = canvas.Add<ToggleGroup>();
    std::vector<Toggle*> toggles;
    for (int i = 0; i < 3; ++i) {
        auto& toggle = Put<Toggle>(canvas, "toggle", {100.0f * float(i), 0, 80, 80});
        toggle.mark = &SceneObject::MakeUI("mark", &toggle.Owner());
        toggle.SetGroup(&group);
        toggle.onChanged.Add([this, i](bool on) { diary += std::to_string(i) + (on ? "on " : "off "); });
        toggles.push_back(&toggle);
    }
    struct {
        const char* what;
        std::function<void()> act;
        const char* told;
        int chosen;
    } cases[] = {
        {"the present state again", [&] { toggles[0]->SetOn(false); }, "", -1},
        {"a click", [&] { Click({50, 50}); }, "0on ", 0},
        {"a click on another", [&] { Click({250, 50}); }, "0off 2on ", 2},
        {"a click on the one that is on", [&] { Click({250, 50}); }, "", 2},
        {"by code", [&] { toggles[1]->SetOn(true); }, "2off 1on ", 1},
        {"alone", [&] { toggles[2]->SetGroup(nullptr), Click({250, 50}); }, "2on ", 1},
        {"off by code", [&] { toggles[1]->SetOn(false); }, "1off ", -1},
    };
    for (auto& one : cases) {
        one.act();
        EXPECT_EQ(Read(), one.told) << one.what;
        EXPECT_EQ(group.Chosen(), one.chosen < 0 ? nullptr : toggles[size_t(one.chosen)]) << one.what;
    }
    for (Toggle* toggle : toggles) EXPECT_EQ(toggle->mark->Active(), toggle->on);
}

TEST_F(Controls, ASliderKeepsItsValueWithinItsBounds) {
    auto& slider = Put<Slider>(canvas, "slider", {100, 0, 200, 40});
    slider.handle = Put(slider.Owner(), "handle", {0, 0, 20, 40}).Owner().Rect();
    slider.onChanged.Add([this](float value) { diary += std::to_string(int(std::lround(value))) + " "; });
    slider.SetMaximum(11);
    EXPECT_EQ(Read(), "");
    slider.SetMinimum(1); // the value was 0
    EXPECT_EQ(slider.value, 1);
    EXPECT_EQ(Read(), "1 ");
    Input::Press({200, 20});
    game.Step(0.02f);
    Input::Move({500, 700}); // the drag goes on outside
    game.Step(0.02f);
    Input::Release();
    game.Step(0.02f);
    EXPECT_EQ(Read(), "6 11 ");
    EXPECT_EQ(slider.handle->AnchorMin().x, 1);
    slider.SetMaximum(5);
    slider.SetValue(5);
    EXPECT_EQ(Read(), "5 ");
}

TEST_F(Controls, TemplatesSayHowWidgetsBelongTogether) {
    struct : AssetSource {
        bool Read(const std::string&, std::string&) const override { return false; }
        std::string Where() const override { return "test"; }
    } source;
    auto form = Template::Read({source, "Form", "Form.xml", R"(<ui stretch="0"><ToggleGroup/>
        <ui name="a" size="50" at="-100 0"><Toggle group=".." mark="mark" on="true"/><ui name="mark"/></ui>
        <ui name="b" size="50" at="100 0"><Toggle group=".." mark="mark"/><ui name="mark"/></ui></ui>)"});
    SceneObject& made = form->Copy(&canvas);
    EXPECT_FALSE(made.Find("b/mark")->Active());
    Click({767, 375});
    EXPECT_EQ(made.Get<ToggleGroup>()->Chosen(), made.Find("b")->Get<Toggle>());
    EXPECT_TRUE(made.Find("b/mark")->Active());
    EXPECT_FALSE(made.Find("a/mark")->Active());
}

TEST_F(Controls, ACloseUpDrawsItsPicturesAnew) {
    const MemoryFiles files({{"coin.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="30" height="20"/>)"},
                             {"wide.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="3000" height="20"/>)"}});
    Assets::AddSource(files);
    Image &card = Put(canvas, "card", {0, 0, 60, 60}), &row = Put(canvas, "row", {0, 0, 60, 60});
    card.Owner().Add<CloseUp>();
    row.Owner().Add<CloseUp>();
    row.Owner().Add<HorizontalLayout>();
    const Held<Sprite> coin = Assets::Load<Sprite>("coin"), photo = Sprite::Whole(MakeAsset<Texture>("", 8, 8), "");
    const Held<Sprite> wide = Assets::Load<Sprite>("wide"); // no texture could hold it twice as large
    const std::tuple<SceneObject&, Held<Sprite>, Vector2> cases[] = {{card.Owner(), coin, {60, 40}},
                                                                     {card.Owner(), photo, {8, 8}},
                                                                     {card.Owner(), wide, {3000, 20}},
                                                                     {row.Owner(), coin, {30, 20}}};
    for (auto& [parent, shown, size] : cases) {
        Image& image = Put(parent, "image", {0, 0, 30, 30});
        image.SetSprite(shown);
        for (int frame = 0; frame < 2; ++frame) game.Step(0.1f);
        EXPECT_EQ(image.sprite->Size(), size);
        EXPECT_EQ(image.sprite->name, shown->name);
    }
    Assets::RemoveSource(files);
}

} // namespace
