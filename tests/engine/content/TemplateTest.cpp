#include "tests/engine/content/Fixture.h"

#include "engine/base/Color.h"
#include "engine/base/Curve.h"
#include "engine/base/Log.h"
#include "engine/content/DataAsset.h"
#include "engine/content/Template.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"

using namespace engine;

namespace {

struct Step {
    float seconds = 0;
    Ref<SceneObject> target;
    struct Members;
};
struct Step::Members : MEMBERS(Step, seconds, target) {};

ENUMERATION(Mode, int, Simple, Sliced, Tiled);

struct Panel : Component {
    bool on = false;
    int count = 0, layer = 0, mask = 0;
    int64_t large = 0;
    float speed = 0;
    std::string title;
    Mode mode{};
    Vector2 offset;
    Color tint;
    Curve curve;
    std::vector<float> weights;
    std::vector<Vector2> points;
    std::vector<std::string> words;
    std::vector<Step> steps;
    Ref<SceneObject> target;
    Ref<Panel> other;
    Held<TextAsset> note;
    std::string created;
    void OnCreate() override { created = Name(); }
};
CLASS(Panel, Base<Component>, Member<&Panel::on>, Member<&Panel::count>, Member<&Panel::layer>, Member<&Panel::mask>,
      Member<&Panel::large>, Member<&Panel::speed>, Member<&Panel::title>, Member<&Panel::mode>, Member<&Panel::offset>,
      Member<&Panel::tint>, Member<&Panel::curve>, Member<&Panel::weights>, Member<&Panel::points>,
      Member<&Panel::words>, Member<&Panel::steps>, Member<&Panel::target>, Member<&Panel::other>,
      Member<&Panel::note>);

struct Templates : ContentTest {
    SceneObject& Copy(std::string_view name) { return Assets::Load<Template>(name)->Copy(); }
};

TEST_F(Templates, EveryKindOfSettingIsReadFromAttributesAndElements) {
    Write("texts/hello.txt", "Hello");
    Write("templates/Shop.xml", R"(<?xml version="1.0"?>
<ui stretch="0">
  <Panel on="true" count="-3" layer="UI" mask="UI, Default" large="9007199254740993" speed="0.5" title="A &amp; B"
         mode="Sliced" offset="1 2" tint="#FF000080" curve="0 0, 2 1" weights="1, 2.5" words="a, b c" note="hello"
         target="deep" other="list/row">
    <points><item>1 2</item><item>3 4</item></points>
    <steps>
      <step seconds="1" target="."/>
      <step seconds="2"><target>/list</target></step>
    </steps>
  </Panel>
  <ui name="list" active="false"><ui name="row"><Panel enabled="false"/><object name="deep"/></ui></ui>
</ui>)");
    LogCapture log;
    SceneObject& shop = Copy("Shop");
    EXPECT_EQ(log.All(), "");
    EXPECT_EQ(shop.Name(), "Shop(Clone)");
    EXPECT_EQ(shop.Layer(), LayerUI);
    Panel& panel = *shop.Get<Panel>();
    EXPECT_EQ(panel.created, "Shop(Clone)");
    EXPECT_TRUE(panel.on);
    EXPECT_EQ(panel.count, -3);
    EXPECT_EQ(panel.layer, 5);
    EXPECT_EQ(panel.mask, 0b100001);
    EXPECT_EQ(panel.large, 9007199254740993);
    EXPECT_EQ(panel.speed, 0.5f);
    EXPECT_EQ(panel.title, "A & B");
    EXPECT_EQ(panel.mode, Mode::Sliced);
    EXPECT_EQ(panel.offset, Vector2(1, 2));
    EXPECT_EQ(panel.tint.Bytes(), (Color32{255, 0, 0, 128}));
    EXPECT_FLOAT_EQ(panel.curve.At(0.5f), 0.25f);
    EXPECT_EQ(panel.weights, (std::vector{1, 2.5f}));
    EXPECT_EQ(panel.points, (std::vector<Vector2>{{1, 2}, {3, 4}}));
    EXPECT_EQ(panel.words, (std::vector<std::string>{"a", "b c"}));
    EXPECT_EQ(panel.note->text, "Hello");
    // References point into the copy.
    SceneObject* list = shop.Find("list");
    EXPECT_EQ(panel.target, list->Find("row/deep"));
    EXPECT_EQ(panel.other, list->Find("row")->Get<Panel>());
    EXPECT_FALSE(panel.other->Enabled());
    ASSERT_EQ(panel.steps.size(), 2u);
    EXPECT_EQ(panel.steps[0].target, &shop);
    EXPECT_EQ(panel.steps[1].target, list);

    // Written and read again, it is the same.
    const std::string written = Template::Write(shop);
    struct Source : AssetSource {
        bool Read(const std::string&, std::string&) const override { return false; }
        std::string Where() const override { return ""; }
    } none;
    auto again = Template::Read({none, "Again", "Again.xml", written});
    ASSERT_TRUE(again);
    EXPECT_EQ(Template::Write(again->Root()), written);
    Panel& same = *again->Root().Get<Panel>();
    EXPECT_EQ(same.steps[1].target, again->Root().Find("list"));
    EXPECT_EQ(same.note, panel.note);
    EXPECT_EQ(same.curve, panel.curve);
    EXPECT_EQ(log.All(), "");
}

TEST_F(Templates, PlacesAreWrittenTheWayPeopleThink) {
    Write("T.xml", R"(<ui size="400 300">
  <ui name="bar" dock="top wide" size="-20 50" at="0 -10"/>
  <ui name="corner" dock="right bottom" size="80 40" at="-5 5"/>
  <ui name="inner" stretch="10 20 30 40" pivot="0 1"/>
  <object name="figure" at="1 2 3" rotation="90" scale="2"/>
</ui>)");
    SceneObject& root = Copy("T");
    auto corners = [&](const char* name) {
        Vector3 c[4], origin[4];
        root.Find(name)->Rect()->WorldCorners(c);
        root.Rect()->WorldCorners(origin);
        Vector3 low = c[0] - origin[0], high = c[2] - origin[0];
        return Vector4(low.x, low.y, high.x, high.y);
    };
    EXPECT_EQ(corners("bar"), Vector4(10, 240, 390, 290));
    EXPECT_EQ(corners("corner"), Vector4(315, 5, 395, 45));
    EXPECT_EQ(corners("inner"), Vector4(10, 20, 370, 260));
    Transform& figure = root.Find("figure")->GetTransform();
    EXPECT_EQ(figure.LocalPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(figure.LocalScale(), Vector3(2, 2, 2));
    EXPECT_LT((figure.ToWorld({1, 0, 0}) - figure.Position() - Vector3(0, 2, 0)).Length(), 1e-4f);
}

TEST_F(Templates, ACopyCanBePlacedInTheWorld) {
    Write("T.xml", "<object at='5 5 5'><Panel/></object>");
    auto& parent = SceneObject::Make("parent");
    parent.GetTransform().SetPosition({1, 2, 3});
    parent.GetTransform().SetRotation(Quaternion::Euler(0, 0, 90));
    auto source = Assets::Load<Template>("T");
    for (SceneObject* above : {&parent, static_cast<SceneObject*>(nullptr)}) {
        Transform& copy = source->CopyAt({10, 0, 0}, Quaternion::Euler({0, 90, 0}), above).GetTransform();
        EXPECT_LT((copy.Position() - Vector3(10, 0, 0)).Length(), 1e-4f);
        EXPECT_LT((copy.ToWorld({0, 0, 1}) - Vector3(11, 0, 0)).Length(), 1e-4f);
        EXPECT_EQ(copy.Owner().Parent(), above);
    }
    EXPECT_EQ(source->Copy().GetTransform().Position(), Vector3(5, 5, 5));
}

TEST_F(Templates, WhatIsUnknownIsLoggedWithItsLineAndSkipped) {
    Write("Bad.xml", "<ui>\n <Nowhere/>\n <Panel colour='1'\n  count='many'/>\n <Panel target='ghost' note='none'/>\n"
                     " <window/>\n <use template='missing'/>\n <ui name='good' tint='1'/>\n</ui>");
    LogCapture log;
    SceneObject& root = Copy("Bad");
    EXPECT_TRUE(root.Find("good"));
    EXPECT_EQ(root.GetAll<Panel>().size(), 2u);
    for (auto line :
         {"Bad.xml:2: there is no component class \"Nowhere\"", "Bad.xml:3: Panel has no setting \"colour\"",
          "Bad.xml:3: \"many\" is not a whole number", "Bad.xml:5: there is no object \"ghost\"",
          "Bad.xml:5: there is no engine::TextAsset \"none\"", "Bad.xml:6: ", "Bad.xml:7: ", "Bad.xml:8: "})
        EXPECT_TRUE(log.Contains(line)) << line << "\n" << log.All();
    Write("../x", "");
    LogCapture more;
    EXPECT_FALSE(Assets::Load<Template>("None at all"));
    EXPECT_EQ(more.All(), "");
}

TEST_F(Templates, NestedTemplatesAreChangedFromOutside) {
    Write("Icon.xml",
          "<ui size='64 64'><Panel title='icon' count='1'/><ui name='label'><Panel title='old'/></ui></ui>");
    Write("Row.xml", R"(<ui>
  <use template="Icon" name="hero" at="10 0"><Panel title="hero"/><edit name="label"><Panel title="new"/></edit>
    <ui name="star"/></use>
  <use template="Icon"/>
  <use template="Row" name="endless"/>
</ui>)");
    LogCapture log;
    SceneObject& row = Copy("Row");
    EXPECT_TRUE(log.Contains("Row.xml needs itself"));
    ASSERT_EQ(row.ChildCount(), 2);
    SceneObject& hero = row.Child(0);
    EXPECT_EQ(hero.Name(), "hero");
    EXPECT_EQ(hero.GetAll<Panel>().size(), 1u);
    EXPECT_EQ(hero.Get<Panel>()->title, "hero");
    EXPECT_EQ(hero.Get<Panel>()->count, 1);
    EXPECT_EQ(hero.Find("label")->Get<Panel>()->title, "new");
    EXPECT_TRUE(hero.Find("star"));
    EXPECT_EQ(row.Child(1).Name(), "Icon");
    EXPECT_EQ(row.Child(1).Find("label")->Get<Panel>()->title, "old");
}

} // namespace
