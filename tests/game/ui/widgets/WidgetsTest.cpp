// The widgets that screens share.
#include "game/ui/widgets/ButtonStates.h"
#include "game/ui/widgets/Followers.h"
#include "game/ui/widgets/GUIElementList.h"
#include "game/ui/widgets/MorloScrollSnap.h"

#include "engine/input/Input.h"
#include "engine/object/Layers.h"
#include "engine/text/Text.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/widgets/Dropdown.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/ScrollView.h"
#include "tests/engine/ui/Widgets.h"

using engine::Image;
using engine::Input;
using engine::ScrollView;
using TolvanEngine::UIGrayScaleHelper;

namespace {

struct Item : GUIElement_Field {
    std::string word;
    std::vector<std::string> GetFieldsOptions() override { return {"word"}; }
    bool Filter(const std::string& field, const std::string& wanted) override {
        return field == "word" && word.find(wanted) != word.npos;
    }
};
CLASS(Item, Base<GUIElement_Field>);

struct Widgets : UITest {
    SceneObject& canvas = MakeCanvas();
    void Frame(int count = 1) {
        while (count-- > 0) game.Step(0.02f);
    }
};

TEST_F(Widgets, GreyAndBack) {
    auto& panel = Put(canvas, "panel", {0, 0, 100, 100});
    auto& label = Put<engine::TextMesh>(panel.Owner(), "label", {0, 0, 10, 10});
    auto& plain = Put<engine::Text>(panel.Owner(), "plain", {0, 0, 10, 10});
    auto& shining = Put(panel.Owner(), "shining", {0, 0, 10, 10});
    const auto own = engine::MakeAsset<engine::Material>("own", "UI/Add");
    shining.SetMaterial(own);
    UIGrayScaleHelper::SetDefaultUIGrayScale(panel, true, true);
    EXPECT_EQ(panel.material, UIGrayScaleHelper::UIGrayScaleMaterial());
    EXPECT_EQ(plain.material, panel.material);
    EXPECT_FALSE(label.material);
    EXPECT_EQ(shining.material, own);
    UIGrayScaleHelper::SetDefaultUIGrayScale(panel.GetTransform(), false, true);
    EXPECT_FALSE(panel.material);
    EXPECT_EQ(shining.material, own);
}

TEST_F(Widgets, OneOfSeveralIsChosenByAClick) {
    auto& group = canvas.Add<ToggleExt>();
    std::vector<SceneObject*> marks;
    for (int i = 0; i < 3; ++i) {
        auto& tab = Put(canvas, "tab", {float(i) * 100, 0, 100, 100});
        tab.Owner().SetActive(false);
        auto& child = tab.Owner().Add<ToggleChildExt>();
        child.m_toggleGroup = &group;
        marks.push_back(&SceneObject::MakeUI("mark", &tab.Owner()));
        child.m_activeBtn = marks.back();
        tab.Owner().SetActive(true);
    }
    auto click = [&](float x) {
        Frame();
        Input::Press({x, 50});
        Frame();
        Input::Release();
        Frame();
    };
    auto chosen = [&] {
        std::string all;
        for (auto* mark : marks) all += mark->Active() ? '1' : '0';
        return all;
    };
    click(150);
    EXPECT_EQ(chosen(), "010");
    marks[1]->Parent()->SetActive(false);
    click(50);
    EXPECT_EQ(chosen(), "110"); // the hidden one keeps its look
}

TEST_F(Widgets, ListsUseTheirItemsAgain) {
    SceneObject& row = SceneObject::MakeUI("row");
    auto& list = canvas.Add<GUIElementList>();
    EXPECT_EQ(list.ElementCount(), 0);
    list.elementTemplate = &row;
    list.Resize(5);
    const auto third = list.GetElementAt(2), last = list.GetElementAt(4);
    for (int i = 0; i < 5; ++i) list.GetOrAddElementAt<Item>(i).word = std::string(1, char('a' + i));
    auto words = [&] {
        std::string all;
        list.ForEachElement<Item>([&](Item& item) { all += item.word; });
        return all;
    };
    list.Resize(3);
    EXPECT_EQ(list.GetElementAt(2), third);
    EXPECT_FALSE(last->Active());
    list.GetOrAddElementAt<Item>(7).word = "x";
    EXPECT_EQ(words(), "abcx");
    list.MoveElement(3, 0);
    list.Swap(1, 2);
    EXPECT_EQ(words(), "xbac");
    list.SortElements<Item>([](Item& a, Item& b) { return a.word.compare(b.word); });
    EXPECT_EQ(words(), "abcx");
    EXPECT_EQ(list.FindElementIndex<Item>([](Item& item) { return item.word == "c"; }), 2);
    engine::LogCapture log;
    list.RemoveElement<Item>([](Item& item) { return item.word == "z"; });
    EXPECT_TRUE(log.Contains("Could not find element to remove"));
    EXPECT_EQ(list.RemoveAllElements<Item>([](Item& item) { return item.word < "c"; }), 2);
    EXPECT_EQ(words(), "cx");
}

TEST_F(Widgets, ListsAreSearched) {
    SceneObject& panel = SceneObject::MakeUI("panel", &canvas);
    panel.SetActive(false);
    SceneObject& content = SceneObject::MakeUI("content", &panel);
    SceneObject::MakeUI("Element_Template", &content).Add<Item>();
    SceneObject::MakeUI("Dropdown_SearchType", &panel).Add<engine::Dropdown>();
    auto& input = SceneObject::MakeUI("InputField_SearchName", &panel).Add<engine::InputField>();
    auto& filter = panel.Add<GUIElementListFilter>();
    panel.SetActive(true);
    for (const char* word : {"red", "blue"}) filter.AddElement<Item>().word = word;
    auto shown = [&] {
        std::string all;
        for (auto& element : filter.m_elements) all += element->Owner().ActiveInHierarchy() ? '1' : '0';
        return all;
    };
    input.SetText("lu");
    filter.UpdateFilterElements();
    EXPECT_EQ(shown(), "01");
    filter.AddElement<Item>();
    EXPECT_EQ(shown(), "011"); // until the next search
    input.SetText("");
    filter.UpdateAllElements();
    EXPECT_EQ(shown(), "111");
    filter.DelElement(*filter.m_elements[0]);
    filter.ClearElements();
    EXPECT_FALSE(content.GetInChildren<Item>());
}

struct Carousel : Widgets { // three pages of 200 in a view of that width
    Carousel() {
        SceneObject& object = Put<engine::Image>(canvas, "view", {100, 100, 200, 100}).Owner();
        object.SetActive(false);
        view = &object.Add<ScrollView>();
        view->vertical = false;
        view->movement = engine::ScrollMovement::Unrestricted;
        UIRect& content = *SceneObject::MakeUI("content", &object).Rect();
        content.SetSizeDelta({600, 100});
        view->content = &content;
        snap = &object.Add<MorloScrollSnap>();
        for (int i = 0; i < 3; ++i) {
            SceneObject& page = Put(content.Owner(), "page", {float(i) * 200, 0, 200, 100}).Owner();
            page.Rect()->SetPivot({0.5f, 0.5f});
            page.Rect()->SetAnchoredPosition({float(i) * 200 + 100, 50});
            snap->_arrayOfElements.push_back(&page);
        }
        snap->UseFastSwipe = true;
        snap->StartingIndex = 1;
        snap->OnSnapCenter = [this](Ref<SceneObject> page) {
            diary += std::to_string(snap->GetElementIndex(page.get()));
        };
        snap->NextButton = next = &SceneObject::MakeUI("next", &canvas);
        object.SetActive(true);
        Frame(2);
    }
    void Drag(float by, int frames) {
        Input::Press({200, 150});
        Frame();
        for (int i = 1; i <= frames; ++i) {
            Input::Move({200 + by * float(i) / float(frames), 150});
            Frame();
        }
        Input::Release();
        Frame(30);
    }
    float Away(int page) const {
        return (snap->FindElement(page)->GetTransform().Position() - snap->_center->Position()).x;
    }

    Ref<ScrollView> view;
    Ref<MorloScrollSnap> snap;
    Ref<SceneObject> next;
    std::string diary;
};

TEST_F(Carousel, PagesComeToRestInTheCentre) {
    EXPECT_EQ(diary.back(), '1');
    EXPECT_NEAR(Away(1), 0, 0.01f);
    diary.clear();
    snap->ForceSnapToElement(2, false);
    EXPECT_EQ(diary, "2");
    EXPECT_FALSE(next->Active());
    snap->NextElement(false);
    snap->ForceSnapToElement(-1, false);
    EXPECT_EQ(diary, "2");

    diary.clear();
    Input::Press({200, 150});
    for (float x : {260.0f, 200.0f}) Input::Move({x, 150}), Frame(20); // away, and back to where it was
    EXPECT_EQ(diary, "");
    Input::Release();
    Frame(2);
    EXPECT_EQ(diary, "2");

    Drag(60, 40); // slowly, and not half way
    EXPECT_NEAR(Away(2), 0, 0.01f);
    Drag(60, 3);
    EXPECT_EQ(snap->CurrentElementIndex(), 1);
    EXPECT_NEAR(Away(1), 0, 0.01f);
    EXPECT_TRUE(next->Active());
    Drag(-130, 40);
    EXPECT_EQ(snap->CurrentElementIndex(), 2);

    engine::DestroyNow(snap->FindElement(2).get());
    Frame(15);
    EXPECT_EQ(snap->ElementCount(), 2);
    EXPECT_NEAR(Away(1), 0, 0.01f);
}

TEST_F(Carousel, ThePageInTheCentreIsTheLargestAlsoAfterAJump) {
    snap->EnableScale = true;
    for (const int centre : {0, 2, 0}) {
        snap->ForceSnapToElement(centre, false);
        Frame(2);
        for (int page = 0; page < 3; ++page)
            EXPECT_EQ(snap->FindElement(page)->GetTransform().LocalScale().x == 1, page == centre) << page;
    }
}

TEST_F(Widgets, FollowersGoAlong) {
    auto& camera = SceneObject::Make("camera").Add<engine::Camera>();
    camera.size = 375;
    camera.GetTransform().SetPosition({0, 0, -10});
    SceneObject& unit = SceneObject::Make("unit");
    auto& name = Put(canvas, "name", {0, 0, 10, 10}).Owner().Add<UIFollower>();
    name.SetFollower(&unit.GetTransform(), &camera, {0, 50, 0});
    EXPECT_NEAR(name.GetTransform().Position().y, 375 + 50, 0.1f);
    unit.GetTransform().SetPosition({100, 0, 0});
    Frame();
    EXPECT_NEAR(name.GetTransform().Position().x, 667 + 100, 0.1f);

    UIRect& button = *Put(canvas, "button", {300, 200, 80, 40}).Owner().Rect();
    auto& cover = SceneObject::MakeUI("click", &canvas).Add<UpdateClickPostion>();
    cover.SetFollower(button.Owner());
    EXPECT_EQ(Place(cover.Owner()), Place(button.Owner()));
    button.SetSize({100, 20});
    Frame();
    EXPECT_EQ(Place(cover.Owner()), Place(button.Owner()));

    SceneObject& table = Put(canvas, "table", {0, 0, 100, 100}).Owner();
    for (float height : {40.0f, 60.0f, 20.0f}) Put(table, "cell", {0, 0, 50, height});
    table.Add<CCTable>().TimeToRefreshExclaMark();
    EXPECT_EQ(Places(table), "0,0,50,40 0,40,50,60 0,100,50,20");
    EXPECT_EQ(table.Rect()->SizeDelta().y, 120);

    auto& layers = unit.Add<LayerControl>();
    unit.SetLayer(engine::LayerOf("AI"));
    layers.HideLayer("hide");
    layers.HideLayer("hide");
    EXPECT_EQ(unit.Layer(), engine::LayerOf("hide"));
    layers.ShowLayer("UI");
    EXPECT_EQ(unit.Layer(), engine::LayerOf("AI"));
}

} // namespace
