// Templates that nobody has drawn yet, laid out from their lists of widgets.
#include "game/ui/kit/Layouts.h"

#include "engine/content/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Scaler.h"
#include "engine/ui/Taps.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/RecyclingList.h"
#include "engine/ui/widgets/Toggle.h"
#include "tests/game/facade/SmallContent.h"

using engine::Template;

namespace {

struct LayoutsTest : SmallContent {
    SceneObject& canvas = SceneObject::MakeUI("canvas");
    LayoutsTest() {
        canvas.Add<engine::Canvas>();
        canvas.Add<engine::Scaler>();
        canvas.Add<engine::TapTester>();
    }
};

TEST_F(LayoutsTest, AWidgetListIsEnoughForATemplate) {
    Layouts::Add("DreamPanel", "btn_close, btn_buyAll, lbl_title, spr_star_{0}, obj_on:Toggle, :Image, Content, "
                               "ScrollView_1");
    Layouts::Add("DreamPanel", "lbl_title, default_");
    File("widget.btn_close.xml", "<ui size='9 9'><Toggle/></ui>");
    engine::LogCapture log;
    SceneObject& panel = engine::Assets::Load<Template>("DreamPanel")->Copy(&canvas);
    EXPECT_EQ(log.All(), "");
    EXPECT_EQ(panel.Name(), "DreamPanel(Clone)");
    EXPECT_TRUE(panel.Get<engine::Image>());
    EXPECT_TRUE(panel.Find("btn_close")->Get<engine::Toggle>()); // it has a drawing of its own
    EXPECT_TRUE(panel.Find("obj_on")->Get<engine::Toggle>());
    EXPECT_EQ(player.Text("btn_buyAll"), "Buy all");
    EXPECT_EQ(player.Text("lbl_title"), "Title");
    EXPECT_EQ(player.Text("DreamPanel/(title)"), "Dream");
    EXPECT_EQ(panel.FindInTree("Content")->Parent()->Parent()->Name(), "ScrollView_1");
    std::map<std::string, int> times;
    for (SceneObject* object : panel.Tree()) ++times[object->Name()];
    for (auto& name : Layouts::Widgets("DreamPanel")) EXPECT_EQ(times[name], 1) << name;
    EXPECT_EQ(times["spr_star_9"], 1);
    EXPECT_EQ(times["default"], 1);
    EXPECT_EQ(engine::Assets::Load<Template>("DreamPanel").Share(),
              engine::Assets::Load<Template>("DreamPanel").Share());
}

TEST_F(LayoutsTest, WidgetsOfAFormThatNobodyHasDrawnWork) {
    Layouts::Add("WidgetsForm", "rankScroll, inp_name");
    SceneObject& form = Layouts::Build("WidgetsForm")->Copy(&canvas);
    EXPECT_TRUE(player.Type("inp_name", "Bob")) << player.Why();
    EXPECT_EQ(form.FindInTree("inp_name")->Get<engine::InputField>()->text, "Bob");

    auto& list = *form.FindInTree("rankScroll")->Get<engine::RecyclingList>();
    SceneObject& cell = SceneObject::MakeUI("cell");
    cell.Rect()->SetSizeDelta({100, 30});
    list.cellTemplate = &cell;
    list.totalCount = 100;
    list.RefillCells();
    EXPECT_EQ(list.Cells().size(), 4u); // the view is 120 high
    EXPECT_TRUE(player.DragBy("rankScroll", {0, 45})) << player.Why();
    EXPECT_EQ(list.Cells().size(), 5u);
}

} // namespace
