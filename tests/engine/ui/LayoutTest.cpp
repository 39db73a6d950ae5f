#include "engine/base/Log.h"
#include "engine/object/Class.h"
#include "engine/ui/AspectFitter.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/SizeFitter.h"
#include "engine/ui/widgets/ScrollView.h"
#include "tests/engine/ui/Widgets.h"

using namespace engine;

namespace {

// Stands for a text: as wide as its letters on one line, and higher where it has to wrap.
struct Words : Graphic, Measured {
    float letters = 10;
    float Preferred(Axis axis) const override {
        if (axis == Horizontal) return letters * 10;
        return std::ceil(letters * 10 / std::max(10.0f, Rect().Size().x)) * 20;
    }
    void Say(float count) { letters = count, SetAllDirty(); }
};
CLASS(Words, Base<Graphic>, Implements<Measured>, Member<&Words::letters>);

struct Layouts : UITest {
    SceneObject& canvas = MakeCanvas();
    SceneObject& panel = Put(canvas, "panel", {0, 0, 300, 200}).Owner();
    SceneObject& Item(float width, float height) { return Put(panel, "item", {7, 7, width, height}).Owner(); }
};

TEST_F(Layouts, LinesPlaceTheirChildren) {
    struct {
        const char* what;
        void (*set)(LineLayout&);
        const char* expected;
    } cases[] = {
        {"plain", [](LineLayout&) {}, "0,0,50,40 50,0,100,20"},
        {"spacing and padding", [](LineLayout& l) { l.spacing = 10, l.padding = {5, 6, 7, 8}; },
         "5,8,50,40 65,8,100,20"},
        {"centred", [](LineLayout& l) { l.alignment = Alignment::MiddleCenter; }, "75,80,50,40 125,90,100,20"},
        {"lower right", [](LineLayout& l) { l.alignment = Alignment::LowerRight; }, "150,160,50,40 200,180,100,20"},
        {"reversed", [](LineLayout& l) { l.reversed = true; }, "100,0,50,40 0,0,100,20"},
        {"spread", [](LineLayout& l) { l.expandWidth = true; }, "0,0,50,40 125,0,100,20"},
        {"sized", [](LineLayout& l) { l.controlWidth = l.controlHeight = true; }, "0,0,120,30 120,0,0,0"},
        {"sized and spread",
         [](LineLayout& l) { l.controlWidth = l.controlHeight = l.expandWidth = l.expandHeight = true; },
         "0,0,210,200 210,0,90,200"},
    };
    for (auto& one : cases) {
        SceneObject& line = Put(canvas, one.what, {0, 0, 300, 200}).Owner();
        auto& first = Put(line, "a", {9, 9, 50, 40}).Owner().Add<LayoutElement>();
        first.preferredWidth = 120, first.preferredHeight = 30;
        Put(line, "b", {9, 9, 100, 20});
        one.set(line.Add<HorizontalLayout>());
        game.Step(0.1f);
        EXPECT_EQ(Places(line), one.expected) << one.what;
    }
}

TEST_F(Layouts, TooLittleRoomTakesFromPreferredDownToMinimum) {
    for (int i = 0; i < 2; ++i) {
        auto& element = Item(10, 10).Add<LayoutElement>();
        element.minWidth = 100, element.preferredWidth = i ? 300 : 200;
    }
    panel.Add<HorizontalLayout>().controlWidth = true;
    game.Step(0.1f);
    EXPECT_EQ(Places(panel), "0,0,133,10 133,0,167,10");
}

TEST_F(Layouts, GridsFillTheirCells) {
    for (int i = 0; i < 5; ++i) Item(10, 10);
    auto& grid = panel.Add<GridLayout>();
    grid.cellSize = {90, 50}, grid.spacing = {10, 5};
    game.Step(0.1f);
    EXPECT_EQ(Places(panel), "0,0,90,50 100,0,90,50 200,0,90,50 0,55,90,50 100,55,90,50");
    grid.SetConstraint(GridConstraint::FixedColumnCount, 2);
    game.Step(0.1f);
    EXPECT_EQ(Places(panel), "0,0,90,50 100,0,90,50 0,55,90,50 100,55,90,50 0,110,90,50");
    grid.startCorner = GridCorner::LowerRight, grid.byColumns = true;
    grid.SetConstraint(GridConstraint::FixedRowCount, 2);
    game.Step(0.1f);
    EXPECT_EQ(Places(panel), "200,55,90,50 200,0,90,50 100,55,90,50 100,0,90,50 0,55,90,50");
}

TEST_F(Layouts, ChildrenThatComeGoHideOrMoveAreNoticedInTheSameFrame) {
    panel.Add<VerticalLayout>();
    SceneObject &a = Item(10, 10), &b = Item(20, 20), &c = Item(30, 30);
    game.Step(0.1f);
    EXPECT_EQ(Places(panel), "0,0,10,10 0,10,20,20 0,30,30,30");
    a.SetActive(false);
    game.Step(0.1f);
    EXPECT_EQ(Places(panel), "0,0,20,20 0,20,30,30");
    a.SetActive(true);
    Destroy(&b);
    game.Step(0.1f);
    EXPECT_EQ(Places(panel), "0,0,10,10 0,10,30,30");
    c.GetTransform().SetSiblingIndex(0);
    game.Step(0.1f);
    EXPECT_EQ(Places(panel), "0,0,30,30 0,30,10,10");
    c.Rect()->SetSize({30, 5});
    game.Step(0.1f);
    EXPECT_EQ(Places(panel), "0,0,30,5 0,5,10,10");
    auto& element = c.Add<LayoutElement>();
    element.ignoreLayout = true, element.SetChanged();
    game.Step(0.1f);
    EXPECT_EQ(Place(a).y, 0);
}

TEST_F(Layouts, SwitchedOffItLeavesTheChildrenAndOnAgainItPlacesThemAnew) {
    auto& lines = panel.Add<VerticalLayout>();
    SceneObject &a = Item(10, 10), &b = Item(20, 20);
    game.Step(0.1f);
    lines.SetEnabled(false);
    a.SetActive(false);
    b.Rect()->SetAnchoredPosition({50, -60});
    game.Step(0.1f);
    EXPECT_EQ(Places(panel), "50,40,20,20");
    lines.SetEnabled(true);
    game.Step(0.1f);
    EXPECT_EQ(Places(panel), "0,0,20,20");
    b.Rect()->SetAnchoredPosition({50, -60});
    panel.SetActive(false);
    panel.SetActive(true);
    game.Step(0.1f);
    EXPECT_EQ(Places(panel), "0,0,20,20");
}

// A list of messages: each as high as its text, and the list as high as all of them.
TEST_F(Layouts, SizesFollowFromTextsThroughEveryLevel) {
    auto& list = panel.Add<VerticalLayout>();
    list.SetSpacing(5);
    panel.Add<SizeFitter>().SetVertical(Fit::Preferred);
    std::vector<Words*> texts;
    for (int i = 0; i < 3; ++i) {
        SceneObject& item = Item(100, 10);
        auto& inner = item.Add<VerticalLayout>();
        inner.controlWidth = inner.controlHeight = inner.expandWidth = true;
        item.Add<SizeFitter>().vertical = Fit::Preferred;
        texts.push_back(&SceneObject::MakeUI("text", &item).Add<Words>());
    }
    game.Step(0.1f);
    EXPECT_EQ(Places(panel), "0,0,100,20 0,25,100,20 0,50,100,20");
    EXPECT_EQ(panel.Rect()->Size().y, 70);

    texts[0]->Say(25); // three lines
    EXPECT_EQ(panel.Rect()->Size().y, 70);
    Layout::Now(*panel.Rect());
    EXPECT_EQ(Places(panel), "0,0,100,60 0,65,100,20 0,90,100,20");
    EXPECT_EQ(panel.Rect()->Size().y, 110);

    for (Words* text : texts) text->Owner().Parent()->Rect()->SetSize({50, 10});
    game.Step(0.1f);
    EXPECT_EQ(Places(panel), "0,0,50,100 0,105,50,40 0,150,50,40");
}

TEST_F(Layouts, AFitterAppliesOneAxisInsideTheCall) {
    Words& text = Put<Words>(canvas, "text", {0, 0, 70, 1});
    auto& fitter = text.Owner().Add<SizeFitter>();
    fitter.vertical = Fit::Preferred;
    fitter.ApplyVertical();
    EXPECT_EQ(text.Rect().Size(), Vector2(70, 40));
    text.letters = 30;
    fitter.ApplyVertical();
    EXPECT_EQ(text.Rect().Size(), Vector2(70, 100));
    fitter.horizontal = Fit::Preferred;
    fitter.SetChanged();
    game.Step(0.1f);
    EXPECT_EQ(text.Rect().Size(), Vector2(300, 20));
}

TEST_F(Layouts, AspectFollowsTheParentAndItsOwnSize) {
    SceneObject& picture = Item(10, 10);
    auto& fitter = picture.Add<AspectFitter>();
    fitter.ratio = 2;
    struct {
        AspectMode mode;
        Vector2 parent, expected;
    } cases[] = {{AspectMode::FitInParent, {300, 200}, {300, 150}},
                 {AspectMode::FitInParent, {300, 100}, {200, 100}},
                 {AspectMode::EnvelopeParent, {300, 200}, {400, 200}},
                 {AspectMode::EnvelopeParent, {300, 100}, {300, 150}},
                 {AspectMode::WidthControlsHeight, {300, 100}, {300, 150}}};
    for (auto& one : cases) {
        fitter.SetMode(one.mode);
        panel.Rect()->SetSize(one.parent);
        game.Step(0.1f);
        EXPECT_EQ(picture.Rect()->Size(), one.expected) << int(one.mode);
    }
}

TEST_F(Layouts, ACopyLaysOutAsItsTemplate) {
    SceneObject& model = SceneObject::MakeDetached("model", true);
    auto& lines = model.Add<HorizontalLayout>();
    lines.spacing = 3;
    SceneObject& copy = model.Copy(&panel);
    SceneObject::Discard(model);
    Put(copy, "a", {0, 0, 10, 10});
    Put(copy, "b", {0, 0, 10, 10});
    game.Step(0.1f);
    EXPECT_EQ(Places(copy), "0,0,10,10 13,0,10,10");
}

TEST_F(Layouts, ALayoutWithoutARectangleIsReportedAndSpoilsNothing) {
    LogCapture log;
    SceneObject& plain = SceneObject::Make("plain");
    plain.Add<VerticalLayout>().controlHeight = true;
    UIRect& item = *Put(plain, "item", {0, 0, 20, 20}).Owner().Rect();
    plain.Add<ScrollView>().content = &item;
    item.Owner().Add<HorizontalLayout>();
    game.Run(0.2f, 0.1f);
    EXPECT_TRUE(log.Contains("\"plain\" has no rectangle for its VerticalLayout"));
    EXPECT_EQ(item.Size(), Vector2(20, 20));
}

} // namespace
