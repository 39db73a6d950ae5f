#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Random.h"
#include "engine/io/MainQueue.h"
#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/Scene.h"
#include "engine/object/SceneBook.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/object/Transform.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

std::string diary;
void Note(const std::string& line) { diary += line + " "; }
std::string Read() { return std::exchange(diary, ""); }

struct Watcher : Component {
    std::string tag = "w";
    Ref<Watcher> friend_;
    Ref<SceneObject> place;
    std::vector<Ref<Watcher>> more;
    OrderedMap<std::string, Ref<Watcher>> named;
    void OnCreate() override { Note("create:" + tag + ":" + Name()); }
    void OnEnable() override { Note("enable:" + tag); }
    void Start() override { Note("start:" + tag); }
    void Update() override { Note("update:" + tag); }
    void LateUpdate() override { Note("late:" + tag); }
    void OnDisable() override { Note("disable:" + tag); }
    void OnDestroy() override { Note("destroy:" + tag); }
    void OnQuit() override { Note("quit:" + tag); }
    void Hear(int n) { Note("hear:" + tag + std::to_string(n)); }
};
CLASS(Watcher, Base<Component>, Member<&Watcher::tag>, Member<&Watcher::friend_>, Member<&Watcher::place>,
      Member<&Watcher::more>, Member<&Watcher::named>, Call<&Watcher::Hear>);

struct Speaking {
    virtual ~Speaking() = default;
    virtual std::string Say() = 0;
};
struct Parrot : Watcher, Speaking {
    std::string Say() override { return "hello"; }
};
CLASS(Parrot, Base<Watcher>, Implements<Speaking>);

struct LifeCycle : testing::Test {
    Game game;
    LifeCycle() { Read(); }
};

TEST_F(LifeCycle, CreationRunsInsideTheAddCallAndStartInTheNextFrame) {
    auto& object = SceneObject::Make("box");
    auto& watcher = object.Add<Watcher>();
    EXPECT_EQ(Read(), "create:w:box enable:w ");
    watcher.tag = "set"; // what the caller sets before the frame, start sees
    game.Step(0.1f);
    EXPECT_EQ(Read(), "start:set update:set late:set ");
    game.Step(0.1f);
    EXPECT_EQ(Read(), "update:set late:set ");
}

TEST_F(LifeCycle, UnderAnInactiveParentEverythingWaitsForTheActivation) {
    auto& parent = SceneObject::Make("parent");
    parent.SetActive(false);
    auto& child = SceneObject::Make("child", &parent);
    child.Add<Watcher>().tag = "a";
    child.Add<Watcher>().tag = "b";
    game.Step(0.1f);
    EXPECT_EQ(Read(), "");
    parent.SetActive(true);
    EXPECT_EQ(Read(), "create:a:child enable:a create:b:child enable:b ");
    parent.SetActive(false); // before its first frame: it never starts
    EXPECT_EQ(Read(), "disable:a disable:b ");
    game.Step(0.1f);
    EXPECT_EQ(Read(), "");
    EXPECT_TRUE(child.Active());
    EXPECT_FALSE(child.ActiveInHierarchy());
}

TEST_F(LifeCycle, DisablingOneselfOnCreationGivesNoStartUntilEnabled) {
    struct Shy : Watcher {
        void OnCreate() override { SetEnabled(false); }
    };
    auto& shy = SceneObject::Make("x").Add<Shy>();
    game.Step(0.1f);
    EXPECT_EQ(Read(), "");
    shy.SetEnabled(true);
    EXPECT_EQ(Read(), "enable:w ");
    game.Step(0.1f);
    EXPECT_EQ(Read(), "start:w update:w late:w ");
}

TEST_F(LifeCycle, FramesCallInOrderOfCreationWhateverTheOrderOfEnabling) {
    auto& a = SceneObject::Make("1").Add<Watcher>();
    auto& b = SceneObject::Make("2").Add<Watcher>();
    auto& c = SceneObject::Make("3").Add<Watcher>();
    a.tag = "a", b.tag = "b", c.tag = "c";
    game.Step(0.1f);
    a.SetEnabled(false);
    game.Step(0.1f);
    a.SetEnabled(true);
    Read();
    game.Step(0.1f);
    EXPECT_EQ(Read(), "update:a update:b update:c late:a late:b late:c ");
}

TEST_F(LifeCycle, AnErrorInOneCallbackIsLoggedAndTheOthersGoOn) {
    struct Failing : Component {
        void OnCreate() override { throw std::runtime_error("broken create"); }
        void Update() override { throw std::runtime_error("broken update"); }
    };
    LogCapture log;
    SceneObject::Make("x").Add<Failing>();
    SceneObject::Make("y").Add<Watcher>();
    game.Step(0.1f);
    EXPECT_TRUE(log.Contains("broken create"));
    EXPECT_TRUE(log.Contains("broken update"));
    EXPECT_EQ(Read(), "create:w:y enable:w start:w update:w late:w ");
}

TEST_F(LifeCycle, DestructionIsDeferredAndThenEveryReferenceReadsNone) {
    auto& object = SceneObject::Make("x");
    SceneObject::Make("child", &object).Add<Watcher>();
    Ref<Watcher> watcher = object.GetInChildren<Watcher>();
    Ref<SceneObject> gone = &object;
    Read();
    Destroy(&object);
    Destroy(&object);
    EXPECT_TRUE(gone && watcher);
    EXPECT_EQ(watcher->Owner().Parent(), &object);
    game.Step(0.1f); // it still gets this frame
    EXPECT_EQ(Read(), "start:w update:w late:w disable:w destroy:w ");
    EXPECT_FALSE(gone || watcher);
    EXPECT_EQ(gone, nullptr);
    EXPECT_THROW(watcher->Hear(1), Missing);
}

TEST_F(LifeCycle, DestroyingNowTakesTheChildAwayInsideTheCall) {
    auto& object = SceneObject::Make("x");
    for (int i = 0; i < 3; ++i) SceneObject::Make("child", &object).Add<Watcher>();
    while (object.ChildCount() > 0) DestroyNow(&object.Child(0));
    EXPECT_EQ(object.ChildCount(), 0);
}

TEST_F(LifeCycle, AnEndingParentCanSaveItsChildren) { // as a list does that gives its cells back to a pool
    struct List : Component {
        Ref<SceneObject> pool;
        void OnDestroy() override {
            while (Owner().ChildCount() > 1) Owner().Child(0).GetTransform().SetParent(&pool->GetTransform());
        }
    };
    auto& pool = SceneObject::Make("pool");
    auto& object = SceneObject::Make("list");
    for (const char* name : {"a", "b", "c"}) SceneObject::Make(name, &object).Add<Watcher>().tag = name;
    object.Add<List>().pool = &pool;
    Ref<SceneObject> last = &object.Child(2);
    Read();
    DestroyNow(&object);
    EXPECT_EQ(Read(), "disable:c destroy:c ");
    EXPECT_FALSE(last);
    EXPECT_EQ(pool.ChildCount(), 2);
    game.Step(0.1f);
    EXPECT_EQ(Read(), "start:a start:b update:a update:b late:a late:b ");
    DestroyNow(&pool);
    EXPECT_EQ(game.Leap(5), 5); // nothing is called any more
}

TEST_F(LifeCycle, TheDestroyCallbackRunsForAComponentThatWasNeverActive) {
    auto& object = SceneObject::Make("x");
    object.SetActive(false);
    object.Add<Watcher>();
    Destroy(&object);
    game.Step(0.1f);
    EXPECT_EQ(Read(), "destroy:w ");
}

TEST_F(LifeCycle, ACopyPointsIntoItselfAndKnowsItsNameWhenItIsCreated) {
    auto& outside = SceneObject::Make("outside").Add<Watcher>();
    auto& root = SceneObject::MakeDetached("X", false);
    auto& inner = SceneObject::Make("inner", &root);
    auto& first = root.Add<Watcher>();
    auto& second = inner.Add<Watcher>();
    first.tag = "1", second.tag = "2";
    first.friend_ = &second, first.place = &inner, first.more = {&second, &outside};
    first.named["second"] = &second;
    Read();

    auto& copy = root.Copy();
    EXPECT_EQ(Read(), "create:1:X(Clone) enable:1 create:2:inner enable:2 ");
    auto* copied = copy.Get<Watcher>();
    EXPECT_EQ(copied->friend_, copy.Child(0).Get<Watcher>());
    EXPECT_EQ(copied->place, &copy.Child(0));
    EXPECT_NE(copied->friend_, &second);
    EXPECT_EQ(copied->more[0], copied->friend_);
    EXPECT_EQ(copied->more[1], &outside);
    EXPECT_EQ(copied->named["second"], copied->friend_);
    SceneObject::Discard(root);
}

TEST_F(LifeCycle, ComponentsAreFoundByBaseClassInterfaceAndName) {
    auto& object = SceneObject::Make("x");
    auto& child = SceneObject::Make("y", &object);
    auto& parrot = child.Add<Parrot>();
    EXPECT_EQ(object.GetInChildren<Speaking>()->Say(), "hello");
    EXPECT_EQ(child.Get<Watcher>(), &parrot);
    EXPECT_EQ(child.Get("Watcher"), &parrot);
    EXPECT_NE(&parrot.Class(), &ClassOf<Watcher>());
    EXPECT_EQ(object.Get<Speaking>(), nullptr);
    EXPECT_EQ(FindActive<Speaking>(), &parrot);
    child.SetActive(false);
    EXPECT_EQ(object.GetInChildren<Speaking>(), nullptr);
    EXPECT_NE(object.GetInChildren<Speaking>(true), nullptr);
    EXPECT_EQ(child.GetInParents<Speaking>(), nullptr);
}

TEST_F(LifeCycle, MessagesReachEveryComponentThatKnowsThem) {
    auto& object = SceneObject::Make("x");
    object.Add<Watcher>().tag = "a";
    object.Add<Parrot>().tag = "b";
    Read();
    EXPECT_EQ(object.Send("Hear", 7), 2);
    EXPECT_EQ(Read(), "hear:a7 hear:b7 ");
    EXPECT_EQ(object.Send("Unknown"), 0);
}

TEST_F(LifeCycle, ObjectsAreFoundByPathAndInTheTree) {
    auto& a = SceneObject::Make("a");
    auto& b = SceneObject::Make("b", &a);
    auto& c = SceneObject::Make("c", &b);
    c.SetActive(false);
    EXPECT_EQ(a.Find("b/c"), &c);
    EXPECT_EQ(a.Find("c"), nullptr);
    EXPECT_EQ(a.FindInTree("c"), &c);
    EXPECT_EQ(a.FindInTree("C"), nullptr);
}

TEST_F(LifeCycle, AnotherSceneComesAtTheEndOfTheFrame) {
    Scene::Define("first", [] { SceneObject::Make("old").Add<Watcher>().tag = "old"; });
    Scene::Define("second", [] { SceneObject::Make("new").Add<Watcher>().tag = "new"; });
    Scene::ActiveChanged().Add([](const std::string& from, const std::string& to) { Note(from + ">" + to); });
    Scene::Load(0);
    game.Step(0.1f);
    auto& kept = SceneObject::Make("kept");
    kept.KeepOverScenes();
    SceneObject::Make("below", &kept).Add<Watcher>().tag = "kept";
    Read();

    Scene::Load("first");
    Scene::Load("second");
    EXPECT_EQ(Scene::Active().Name(), "first");
    game.Step(0.1f);
    EXPECT_EQ(Read(), "start:old start:kept update:old update:kept late:old late:kept disable:old destroy:old "
                      "create:new:new enable:new first>second ");
    game.Step(0.1f);
    EXPECT_EQ(Read(), "start:new update:kept update:new late:kept late:new ");
}

TEST_F(LifeCycle, ASceneIsBuiltWholeBeforeItsFirstCallback) {
    struct Seeker : Component {
        void OnCreate() override { Note(FindActive("later") && FindActive<Parrot>() ? "found" : "alone"); }
    };
    Scene::Define("scene", [] {
        auto& boot = SceneObject::Make("boot");
        boot.Add<Seeker>();
        boot.KeepOverScenes();
        SceneObject::Make("seeker").Add<Seeker>();
        SceneObject::Make("later").Add<Parrot>().tag = "set";
    });
    Scene::Load("scene");
    game.Step(0.1f);
    EXPECT_EQ(Read(), "found found create:set:later enable:set ");
}

TEST_F(LifeCycle, WhatIsLoggedReachesTheGameInTheNextFrameWithItsPlace) {
    Game::LogWritten().Add([](const std::string& text, const std::string& stack, int kind) {
        Note(text + "|" + stack + "|" + std::to_string(kind));
    });
    RunOnMain([] { throw std::runtime_error("no"); });
    game.Step(0.1f);
    EXPECT_EQ(Read(), "");
    game.Step(0.1f);
    EXPECT_EQ(Read(), "queued action: std::runtime_error: no|queued action|3 ");
}

TEST(GameEnd, QuitReachesEverybodyBeforeTheFirstIsDestroyed) {
    Read();
    {
        Game game;
        SceneObject::Make("1").Add<Watcher>().tag = "a";
        SceneObject::Make("2").Add<Watcher>().tag = "b";
        Read();
    }
    EXPECT_EQ(Read(), "quit:a quit:b disable:b destroy:b disable:a destroy:a ");
}

TEST_F(LifeCycle, CallbacksMayChangeTheTreeTheyAreCalledFrom) {
    struct Wild : Component {
        void OnCreate() override { DestroyNow(GetTransform().Parent()->Child(1).Owner().Get<Watcher>()); }
        void Update() override {
            SceneObject::Make("more").Add<Watcher>();
            Destroy(&Owner());
        }
    };
    auto& root = SceneObject::Make("root");
    root.SetActive(false);
    SceneObject::Make("wild", &root).Add<Wild>();
    SceneObject::Make("victim", &root).Add<Watcher>();
    root.SetActive(true);
    EXPECT_EQ(Read(), "destroy:w ");
    game.Step(0.1f);
    EXPECT_EQ(Read(), "create:w:more enable:w ");
    game.Step(0.1f);
    EXPECT_EQ(Read(), "start:w update:w late:w ");
}

TEST_F(LifeCycle, WhatIsEndingMayBeEndedAgainFromItsOwnCallbacks) {
    struct Ender : Watcher {
        bool early = false, whole = false;
        void End() {
            if (whole)
                DestroyNow(&Owner());
            else
                DestroyNow(this);
        }
        void OnDisable() override {
            Watcher::OnDisable();
            if (early) End();
        }
        void OnDestroy() override {
            Watcher::OnDestroy();
            if (!early) End();
        }
    };
    for (int variant = 0; variant < 8; ++variant) {
        auto& object = SceneObject::Make("x");
        auto& ender = object.Add<Ender>();
        ender.early = variant & 1, ender.whole = variant & 2;
        Ref<Ender> gone = &ender;
        Read();
        if (variant & 4)
            DestroyNow(&object);
        else
            DestroyNow(&ender);
        EXPECT_EQ(Read(), "disable:w destroy:w ") << variant;
        EXPECT_FALSE(gone);
        game.Step(0.1f); // frees it, once
    }
}

TEST_F(LifeCycle, AnErrorOfAMovedComponentReachesNeitherTheMoverNorTheOthers) {
    struct Moved : Component {
        bool fails = false;
        int heard = 0;
        void OnParentChanged() override {
            ++heard;
            if (fails) throw std::runtime_error("moved badly");
        }
    };
    LogCapture log;
    auto &parent = SceneObject::Make("parent"), &child = SceneObject::Make("child");
    child.Add<Moved>().fails = true;
    auto& second = child.Add<Moved>();
    EXPECT_NO_THROW(child.GetTransform().SetParent(&parent.GetTransform()));
    EXPECT_EQ(second.heard, 1);
    EXPECT_TRUE(log.Contains("moved badly"));
}

// Every callback does something at random to something at random, itself included.
struct Chaos : Component {
    static inline Random random{1};
    static inline int acts = 0;
    bool on = false, ended = false;

    void Act() {
        if (random.Int(0, 3)) return;
        auto all = Scene::Active().Roots().empty() ? std::vector<SceneObject*>{} : Scene::Active().Roots()[0]->Tree();
        if (all.size() < 2) return;
        auto any = [&]() -> SceneObject& { return *all[size_t(random.Int(1, int(all.size())))]; };
        SceneObject &one = any(), &two = any();
        ++acts;
        switch (random.Int(0, 12)) {
        case 0: return one.SetActive(!one.Active());
        case 1: return SetEnabled(!Enabled());
        case 2: return Destroy(&one);
        case 3: return DestroyNow(&one);
        case 4: return Destroy(one.Get<Chaos>());
        case 5: return DestroyNow(one.Get<Chaos>());
        case 6: return DestroyNow(&Owner());
        case 7:
            if (!two.GetTransform().IsBelow(one.GetTransform())) one.GetTransform().SetParent(&two.GetTransform());
            return;
        case 8: return void(all.size() < 60 ? &one.Copy(&two) : nullptr);
        case 9: return void(one.Add<Chaos>());
        case 10: return void(Owner().ActiveInHierarchy() && !ended ? StartRoutine(Run()) : RoutineHandle());
        case 11: return CallAfter(0.1f, {this, [this] { Act(); }});
        }
    }
    Routine Run() {
        for (int i = 0; i < 3; ++i) {
            Act();
            co_await NextFrame();
            co_await EndOfFrame();
        }
    }
    void OnCreate() override { Act(); }
    void OnEnable() override {
        EXPECT_FALSE(std::exchange(on, true));
        Act();
    }
    void Start() override { Act(); }
    void Update() override { Act(); }
    void LateUpdate() override { Act(); }
    void OnDisable() override {
        EXPECT_TRUE(std::exchange(on, false));
        Act();
    }
    void OnDestroy() override {
        EXPECT_FALSE(std::exchange(ended, true));
        EXPECT_FALSE(on);
        Act();
    }
};
CLASS(Chaos, Base<Component>);

TEST_F(LifeCycle, WhatIsGoneTakesNoChildParentOrComponent) {
    auto &gone = SceneObject::Make("gone"), &other = SceneObject::Make("other");
    DestroyNow(&gone);
    EXPECT_THROW(SceneObject::Make("child", &gone), Missing);
    EXPECT_THROW(other.Copy(&gone), Missing);
    EXPECT_THROW(other.GetTransform().SetParent(&gone.GetTransform()), Missing);
    EXPECT_THROW(gone.GetTransform().SetParent(&other.GetTransform()), Missing);
    EXPECT_THROW(gone.Add<Component>(), Missing);
    game.Step(0.1f);
    EXPECT_EQ(other.ChildCount(), 0);
    EXPECT_FALSE(other.Parent());
}

struct Heir : Component { // leaves another one in the other scene, as often as it is told to
    inline static int left = 0, ended = 0;
    void OnDestroy() override {
        ++ended;
        if (left-- <= 0) return;
        SceneObject& next = SceneObject::Make("heir");
        if (left % 2) next.KeepOverScenes();
        next.Add<Heir>();
    }
};
CLASS(Heir, Base<Component>);

TEST(Quitting, GoesOnUntilBothScenesAreEmpty) {
    Heir::left = 3, Heir::ended = 0;
    Game game;
    SceneObject& first = SceneObject::Make("first");
    first.KeepOverScenes();
    first.Add<Heir>();
    SceneBook::Inst().Quit();
    EXPECT_EQ(Heir::ended, 4);
}

TEST_F(LifeCycle, AnyCallbackMayDoAnythingToAnything) {
    LogCapture log;
    for (int round = 0; round < 1000; ++round) {
        auto& top = SceneObject::Make("top");
        for (int i = 0; i < 20; ++i) SceneObject::Make("x", &top).Add<Chaos>();
        for (int frame = 0; frame < 5; ++frame) game.Step(0.05f);
        DestroyNow(&top);
    }
    EXPECT_GT(Chaos::acts, 10'000);
    EXPECT_EQ(log.Count(LogLevel::Exception), 0) << log.All().substr(0, 2000);
}

} // namespace
