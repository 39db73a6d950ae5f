#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/object/Class.h"
#include "engine/object/Time.h"
#include "engine/ui/Group.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/RecyclingList.h"
#include "engine/ui/widgets/Scrollbar.h"
#include "tests/engine/ui/Widgets.h"

using namespace engine;

namespace {

struct Carousel : Component, DragHandler { // sits beside a scroll view
    int begun = 0, ended = 0;
    void OnBeginDrag(PointerEvent&) override { ++begun; }
    void OnEndDrag(PointerEvent&) override { ++ended; }
};
CLASS(Carousel, Base<Component>);

struct Scrolling : UITest {
    SceneObject& canvas = MakeCanvas();

    // A viewport of 200 x 300 whose top is at 400, on content of twice its height.
    template <class T> T& MakeView() {
        SceneObject& object = SceneObject::MakeUI("view", &canvas);
        UIRect& rect = *object.Rect();
        rect.SetAnchors({0, 0}, {0, 0});
        rect.SetPivot({0, 0});
        rect.SetAnchoredPosition({100, 100});
        rect.SetSizeDelta({200, 300});
        UIRect& content = *SceneObject::MakeUI("content", &object).Rect();
        content.SetAnchors({0, 1}, {1, 1});
        content.SetPivot({0.5f, 1});
        content.SetAnchoredPosition({0, 0});
        content.SetSizeDelta({0, 600});
        T& view = object.Add<T>();
        view.content = &content;
        view.horizontal = false;
        Frame();
        return view;
    }
    void Frame() { game.Step(0.02f); }
    void Drag(float up, int frames = 1) {
        Input::Press({200, 250});
        Frame();
        for (int i = 1; i <= frames; ++i) {
            Input::Move({200, 250 + up * float(i) / float(frames)});
            Frame();
        }
    }
    void Release() {
        Input::Release();
        Frame();
    }
    static float Height(ScrollView& view) { return view.content->AnchoredPosition().y; }
};

TEST_F(Scrolling, TheWheelMovesOnlyAFreeListUnderTheMouse) {
    ScrollView& view = MakeView<ScrollView>();
    const auto turnAt = [&](Vector2 mouse) {
        Input::Move(mouse);
        Input::Wheel(-1);
        Frame();
        return Height(view);
    };
    EXPECT_EQ(turnAt({600, 250}), 0);
    const float moved = turnAt({200, 250});
    EXPECT_GT(moved, 0);
    view.Owner().Add<Carousel>();
    EXPECT_EQ(turnAt({200, 250}), moved);
}

TEST_F(Scrolling, TheBarShowsWhatIsSeenAndMovesTheContent) {
    ScrollView& view = MakeView<ScrollView>();
    SceneObject& bar = SceneObject::MakeUI("bar", &view.Owner());
    bar.Rect()->SetAnchors({0.9f, 0}, {1, 1});
    UIRect& handle = *SceneObject::MakeUI("handle", &bar).Rect();
    for (UIRect* rect : {bar.Rect(), &handle}) rect->SetSizeDelta({0, 0}), rect->SetAnchoredPosition({0, 0});
    bar.Add<Scrollbar>().handle = &handle;
    Frame();
    EXPECT_NEAR(handle.AnchorMin().y, 0.5f, 0.001f);
    EXPECT_NEAR(handle.AnchorMax().y, 1, 0.001f);

    Input::Press({290, 390}); // on the handle, which doesn't jump
    Frame();
    EXPECT_NEAR(Height(view), 0, 0.01f);
    Input::Move({290, 340});
    Frame();
    Release();
    EXPECT_NEAR(Height(view), 100, 0.01f);

    Input::Press({290, 105}); // beside the handle, near the end
    Frame();
    Release();
    EXPECT_NEAR(Height(view), 300, 0.01f);
    EXPECT_NEAR(handle.AnchorMin().y, 0, 0.001f);

    view.content->SetSizeDelta({0, 200});
    Frame();
    EXPECT_EQ(bar.Get<Group>()->alpha, 0);
    EXPECT_FALSE(bar.Get<Group>()->blocksTaps);
}

TEST_F(Scrolling, ContentFollowsTheFingerAndKeepsToItsEdges) {
    struct {
        ScrollMovement movement;
        float whileHeld, afterwards;
    } cases[] = {{ScrollMovement::Unrestricted, -100, -100},
                 {ScrollMovement::Clamped, 0, 0},
                 {ScrollMovement::Elastic, -46.5f, 0}};
    for (auto& one : cases) {
        auto& view = MakeView<ScrollView>();
        view.movement = one.movement;
        view.inertia = false;
        Drag(80);
        EXPECT_FLOAT_EQ(Height(view), 80);
        Release();
        game.Run(1, 0.02f);
        EXPECT_NEAR(Height(view), 80, 0.01f);
        Drag(-180); // over the upper edge
        EXPECT_NEAR(Height(view), one.whileHeld, 0.1f) << int(one.movement);
        Release();
        for (int i = 0; i < 60; ++i) {
            Frame();
            EXPECT_LE(Height(view), 0) << "it swings over";
        }
        EXPECT_NEAR(Height(view), one.afterwards, 0.01f) << int(one.movement);
        Destroy(&view.Owner());
        Frame();
    }
}

TEST_F(Scrolling, ItGoesOnAfterAFlickUntilATouchOrTheCallerStopsIt) {
    auto& view = MakeView<ScrollView>();
    auto& carousel = view.Owner().Add<Carousel>();
    Drag(60, 6);
    EXPECT_EQ(carousel.begun, 1); // what is beside it gets the drag, too
    Release();
    EXPECT_EQ(carousel.ended, 1);
    const float speed = view.velocity.y, height = Height(view);
    EXPECT_GT(speed, 200); // that of the finger was 500
    Frame();
    EXPECT_GT(Height(view), height + 2);
    EXPECT_LT(view.velocity.y, speed);
    Input::Press({200, 250});
    Frame();
    EXPECT_EQ(view.velocity, Vector2());
    Release();
    const float rest = Height(view);
    Frame();
    EXPECT_EQ(Height(view), rest);

    view.vertical = false; // as a guide does to keep the list still
    Drag(60, 6);
    Release();
    EXPECT_EQ(Height(view), rest);
}

TEST_F(Scrolling, SmallContentRestsAtItsPivotsSide) {
    auto& view = MakeView<ScrollView>();
    view.content->SetSizeDelta({0, 100});
    Drag(90);
    EXPECT_GT(Height(view), 20);
    Release();
    game.Run(1, 0.02f);
    EXPECT_NEAR(Height(view), 0, 0.01f);
}

// ---- lists
struct Cell : Component {
    int filled = 0;
    std::string shows;
    void ScrollCellReturn() { returned += shows + " "; }
    static inline std::string returned;
};
CLASS(Cell, Base<Component>, Call<&Cell::ScrollCellReturn>);

struct Lists : Scrolling {
    static inline int made = 0;
    RecyclingList::Supply before = RecyclingList::supply;

    Lists() {
        made = 0, Cell::returned = "";
        RecyclingList::supply.take = [](RecyclingList& list) -> SceneObject* {
            if (list.cellName == "unknown") return nullptr;
            SceneObject& cell = SceneObject::MakeUI("pooled");
            cell.Rect()->SetSizeDelta({180, 50});
            cell.Add<Image>();
            cell.Add<Cell>();
            ++made;
            return &cell;
        };
        RecyclingList::supply.filled = [](SceneObject& cell, const Value& value) {
            auto& one = *cell.Get<Cell>();
            ++one.filled;
            one.shows = value.GetKind() == Value::Text ? value.To<std::string>() : std::to_string(value.To<int>());
        };
    }
    ~Lists() override { RecyclingList::supply = before; }

    static std::string Shown(RecyclingList& list) {
        std::string all;
        int child = -1;
        for (SceneObject* cell : list.Cells()) {
            EXPECT_GT(cell->GetTransform().SiblingIndex(), std::exchange(child, cell->GetTransform().SiblingIndex()));
            all += cell->Get<Cell>()->shows + " ";
        }
        return all;
    }
};

TEST_F(Lists, OnlyTheVisibleCellsOfALongListExist) {
    auto& list = MakeView<RecyclingList>();
    for (int i = 0; i < 1000; ++i) list.entries.push_back("row" + std::to_string(i));
    list.totalCount = 1000;
    list.cellName = "MailItem";
    list.RefillCells(); // filled when it returns
    EXPECT_EQ(Shown(list), "row0 row1 row2 row3 row4 row5 ");
    EXPECT_EQ(list.Cells()[0]->Name(), "MailItem");
    EXPECT_EQ(Places(list.content->Owner()).substr(0, 25), "0,0,180,50 0,50,180,50 0,");

    Drag(75);
    EXPECT_EQ(Shown(list), "row1 row2 row3 row4 row5 row6 row7 ");
    EXPECT_EQ(Cell::returned, "row0 ");
    Drag(0);
    Release();
    list.velocity = {};
    list.content->SetAnchoredPosition({0, 50'000}); // far beyond the end: it comes back to the last one
    game.Run(2, 0.02f);
    EXPECT_EQ(Shown(list), "row994 row995 row996 row997 row998 row999 ");
    EXPECT_LT(made, 40);

    int cells = made;
    list.entries = {"a", "b"};
    list.totalCount = 2;
    list.RefillCells();
    EXPECT_EQ(Shown(list), "a b ");
    EXPECT_EQ(made, cells); // the cells that were there
    list.ClearCells();
    EXPECT_EQ(Shown(list), "");
}

TEST_F(Lists, AGridOnTheContentArrangesThem) {
    auto& list = MakeView<RecyclingList>();
    auto& grid = list.content->Owner().Add<GridLayout>();
    grid.cellSize = {60, 90}, grid.spacing = {10, 10}, grid.padding = {5, 0, 0, 20};
    list.totalCount = 10; // without entries cells are told their index
    list.RefillCells();
    EXPECT_EQ(Shown(list), "0 1 2 3 4 5 ");
    EXPECT_EQ(Places(list.content->Owner()),
              "5,20,60,90 75,20,60,90 5,120,60,90 75,120,60,90 5,220,60,90 75,220,60,90");
    EXPECT_EQ(list.content->Size().y, 20 + 5 * 100 - 10);
    Frame();
    EXPECT_EQ(Shown(list), "0 1 2 3 4 5 ");

    // Two rows that go sideways.
    grid.SetConstraint(GridConstraint::FixedRowCount, 2);
    list.horizontal = true, list.vertical = false;
    list.RefillCells();
    EXPECT_EQ(Shown(list), "0 1 2 3 4 5 ");
    EXPECT_EQ(Places(list.content->Owner()).substr(0, 33), "5,20,60,90 5,120,60,90 75,20,60,9");
}

TEST_F(Lists, ATapOnACellClicksItAndADragMovesTheList) {
    auto& list = MakeView<RecyclingList>();
    list.totalCount = 100;
    list.RefillCells();
    int clicks = 0;
    for (SceneObject* cell : list.Cells()) cell->Add<Button>().onClick.Add([&] { ++clicks; });
    Drag(0);
    Release();
    EXPECT_EQ(clicks, 1);
    Drag(30);
    Release();
    EXPECT_EQ(clicks, 1);
    EXPECT_GE(Height(list), 30);
}

TEST_F(Lists, ItsCellsMayChangeTheListWhileTheyAreTouchedOrFilled) {
    static RecyclingList* shown;
    static int fills;
    auto& list = MakeView<RecyclingList>();
    shown = &list, fills = 0;
    list.totalCount = 100;
    list.RefillCells();
    list.Cells()[3]->Add<Button>().onClick.Add([] { // where the press lands
        shown->totalCount = 2;
        shown->RefillCells(); // gives back the clicked cell, too
        shown->totalCount = 50;
    });
    Drag(0);
    Release();
    EXPECT_EQ(Shown(list), "0 1 ");

    RecyclingList::supply.filled = [](SceneObject& cell, const Value& index) {
        cell.Get<Cell>()->shows = std::to_string(index.To<int>());
        if (++fills == 3) shown->RefillCells();
        if (fills == 5) DestroyNow(&cell);
    };
    list.RefillCells();
    Frame();
    EXPECT_EQ(Shown(list), "0 1 2 3 4 5 ");
}

TEST_F(Lists, AMissingTemplateIsReportedOnce) {
    auto& list = MakeView<RecyclingList>();
    list.totalCount = 5;
    list.cellName = "unknown";
    LogCapture log;
    list.RefillCells();
    Frame();
    Frame();
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

} // namespace
