#include "game/shelf/extensions/MediaExtensions.h"

#include "engine/input/BoxCollider2D.h"
#include "engine/object/Game.h"
#include "engine/picture/SpriteRenderer.h"

#include <gtest/gtest.h>

using namespace TolvanEngine::Extensions;

namespace {

struct Bell : Component {
    int count = 0, rung = 0;
    void Ring() { ++rung; }
};
CLASS(Bell, Base<Component>, Member<&Bell::count>);

class ObjectExtensionsTest : public testing::Test {
protected:
    engine::Game game;
    SceneObject& root = SceneObject::Make("Root");
    SceneObject& a = SceneObject::Make("A", &root);
    SceneObject& b = SceneObject::Make("B", &root);
    SceneObject& a1 = SceneObject::Make("A1", &a);

    static std::string Names(const TreeWalk& places) {
        std::string names;
        for (Transform& place : places) names += place.Name() + " ";
        return names;
    }
};

TEST_F(ObjectExtensionsTest, Components) {
    Bell& bell = a1.Add<Bell>();
    a1.Add<Bell>();
    a1.SetActive(false);
    EXPECT_EQ(&GetOrAddComponent<Bell>(a1.GetTransform()), &bell);
    EXPECT_EQ(a1.GetAll<Bell>().size(), 2u);
    EXPECT_EQ(GetComponentInChildrenAlways<Bell>(root), &bell);
    EXPECT_FALSE(GetComponentInParent<Bell>(a1, false));
    EXPECT_EQ(GetComponentsInParents<Bell>(a1), std::vector{&bell});
    EXPECT_THROW(GetOrAddComponent<Bell>(Ref<SceneObject>()), engine::Missing);

    engine::LogCapture log;
    EXPECT_FALSE(GetRequiredComponent<Bell>(b));
    EXPECT_TRUE(log.Contains("Expected to find component of type "));

    bell.count = 7;
    Ref<Bell> other = &b.Add<Bell>();
    SyncComponent(other, Ref<Bell>(&bell));
    EXPECT_EQ(other->count, 7);

    Invoke<&Bell::Ring>(*other, 0.5f);
    InvokeRepeating<&Bell::Ring>(bell, 0.1f, 0.1f);
    EXPECT_TRUE(IsInvoking<&Bell::Ring>(*other));
    game.Run(0.45f, 0.05f);
    CancelInvoke<&Bell::Ring>(*other);
    game.Run(1, 0.05f);
    EXPECT_EQ(other->rung, 0);
    EXPECT_GE(bell.rung, 13);
}

TEST_F(ObjectExtensionsTest, TheTree) {
    EXPECT_EQ(Names(SelfAndAllChildren(root.GetTransform())), "Root A B A1 ");
    EXPECT_EQ(Names(GetChildren(root)), "A B ");
    EXPECT_EQ(GetFullName(a1), "/Root/A/A1");
    EXPECT_EQ(FindChild(a, "A", true), &a);
    EXPECT_FALSE(FindChild(a, "A"));
    EXPECT_EQ(FindChild(root, "A/A1"), &a1);
}

TEST_F(ObjectExtensionsTest, NewParents) {
    SetPosition(a, {10, 0, 0});
    struct {
        ReparentingMode mode;
        float x;
    } cases[] = {{ReparentingMode::KeepLocal, 11}, {ReparentingMode::KeepWorld, 1}, {ReparentingMode::ResetLocal, 10}};
    for (auto& c : cases) {
        SceneObject& one = SceneObject::Make("one");
        SetX(one, 1);
        Reparent(one, a, c.mode);
        EXPECT_EQ(one.Parent(), &a);
        EXPECT_EQ(one.GetTransform().Position(), Vector3(c.x, 0, 0));
        Reparent(one, ReparentingMode(7));
        EXPECT_EQ(one.Parent(), &a);
    }
    ReparentChilds(a, b);
    EXPECT_EQ(Names(GetChildren(b)), "A1 one one one ");
    DestroyChildren(b, [](Transform& child) { return child.Name() == "one"; });
    EXPECT_EQ(Names(GetChildren(b)), "A1 ");
    DestroyChildren(root);
    EXPECT_EQ(root.ChildCount(), 0);
}

TEST_F(ObjectExtensionsTest, Copies) {
    SetPosition(root, {0, 5, 0});
    SceneObject& copy = Clone(a1, {.position = Vector3(1, 2, 3)}); // below its parent, there at that position
    EXPECT_EQ(copy.Parent(), &a);
    EXPECT_EQ(copy.Name(), "A1");
    EXPECT_EQ(copy.GetTransform().LocalPosition(), Vector3(1, 2, 3));
    SceneObject& free = Clone(a1, {.name = "free", .parent = nullptr, .worldPositionStays = true});
    EXPECT_EQ(free.Parent(), nullptr);
    EXPECT_EQ(free.GetTransform().Position(), Vector3(0, 5, 0));

    a1.Add<Bell>();
    Bell& bell = a1.Add<Bell>();
    bell.count = 3;
    SetPosition(a1, {9, 9, 9});
    Bell& twin = Instantiate(bell, b);
    EXPECT_EQ(twin.count, 3);
    EXPECT_EQ(&twin, twin.Owner().GetAll<Bell>()[1]);
    EXPECT_EQ(twin.GetTransform().LocalPosition(), Vector3());
    EXPECT_EQ(Clone(bell, 2).size(), 2u);
    EXPECT_TRUE(Clone(bell, 0).empty());

    EXPECT_FALSE(CreateInstance(nullptr));
    EXPECT_THROW(CreateInstance("no such template"), std::invalid_argument);
    EXPECT_EQ(CreateInstance(Ref<Bell>(&bell), b)->Owner().Parent(), &b);
}

TEST_F(ObjectExtensionsTest, Bounds) {
    EXPECT_FALSE(CalcBounds(root, false));
    for (SceneObject* one : {&a1, &b}) {
        auto& shown = one->Add<engine::SpriteRenderer>();
        shown.sprite = engine::Sprite::Whole(engine::MakeAsset<engine::Texture>("", 200, 100), "");
        one->Add<engine::BoxCollider2D>().offset = {1, 0};
    }
    SetPosition(b, {5, 0, 1});
    EXPECT_EQ(CalcBounds(root, false), engine::Box::Between({-1, -0.5f, 0}, {6, 0.5f, 1}));
    EXPECT_EQ(CalcBounds(root, true), engine::Box::Between({0.5f, -0.5f, 0}, {6.5f, 0.5f, 1}));
    b.SetActive(false);
    EXPECT_EQ(CalcBounds(root, false), engine::Box::Between({-1, -0.5f, 0}, {1, 0.5f, 0}));
    SetVisualRecursively(root, false);
    EXPECT_FALSE(CalcBounds(root, false));
}

} // namespace
