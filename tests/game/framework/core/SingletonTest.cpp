#include "game/framework/core/Singleton.h"
#include "game/framework/core/SingletonBehaviour.h"

#include "engine/object/Game.h"
#include "engine/object/Scene.h"

#include <gtest/gtest.h>

namespace sample {

class Keeper : public SingletonBehaviour<Keeper> {
public:
    int created = 0;
    void OnCreate() override {
        SingletonBehaviour::OnCreate();
        ++created;
    }
};

class Passing : public SingletonBehaviour<Passing> {
public:
    Passing() { isPersistent = false; }
};

class Book : public Singleton<Book> {
public:
    static inline int open = 0;
    Book() { ++open; }
    void Init() override { opened = &Instance() == this; }
    void UnInit() override { --open; }
    bool opened = false;
};

} // namespace sample

using namespace sample;

TEST(SingletonTest, IsMadeOnFirstUseAndStaysOverScenes) {
    engine::Game game;
    engine::LogCapture log;
    EXPECT_FALSE(Keeper::hasInstance());
    Ref<Keeper> keeper = Keeper::Instance();
    EXPECT_EQ(keeper->Name(), "Singleton_sample.Keeper");
    EXPECT_EQ(keeper->created, 1);
    EXPECT_EQ(Keeper::Instance(), keeper);
    EXPECT_EQ(log.Count(engine::LogLevel::Warning), 1);
    EXPECT_TRUE(log.Contains("An instance of sample.Keeper is needed in the scene, but there is none. "
                             "Generated automatically."));

    Ref<Passing> passing = Passing::Instance();
    engine::Scene::Define("next", {});
    engine::Scene::Load("next");
    game.Step(0.1f);
    game.Step(0.1f);
    EXPECT_EQ(Keeper::Instance(), keeper);
    EXPECT_FALSE(passing);
    EXPECT_FALSE(Passing::hasInstance());
    EXPECT_TRUE(Passing::Instance()); // a new one
}

TEST(SingletonTest, ASecondOneDestroysItsObject) {
    engine::Game game;
    SceneObject& first = SceneObject::Make("first");
    Keeper& keeper = first.Add<Keeper>();
    engine::LogCapture log;
    SceneObject& other = SceneObject::Make("other");
    Ref<Keeper> second = &other.Add<Keeper>();
    EXPECT_TRUE(log.Contains("Warning: More than one instance of singleton sample.Keeper existing."));
    EXPECT_FALSE(second->IsCurrentSingleton());
    game.Step(0.1f);
    EXPECT_FALSE(second);
    EXPECT_EQ(Keeper::Instance(), &keeper);

    DestroyNow(&first);
    EXPECT_FALSE(Keeper::hasInstance());
}

TEST(SingletonTest, OneThatIsFoundBeforeItsCreationEndsWithItsScene) {
    struct Finder : Component {
        Ref<Keeper> found;
        int created = -1;
        void OnCreate() override { found = Keeper::Instance(), created = found->created; }
    };
    engine::Game game;
    SceneObject& object = SceneObject::Make("object");
    object.SetActive(false);
    Finder& finder = object.Add<Finder>();
    Ref<Keeper> keeper = &object.Add<Keeper>();
    object.SetActive(true);
    EXPECT_EQ(finder.found, keeper);
    EXPECT_EQ(finder.created, 0);
    EXPECT_EQ(keeper->created, 1);
    engine::Scene::Define("next", {});
    engine::Scene::Load("next");
    game.Step(0.1f);
    EXPECT_FALSE(keeper);
}

TEST(SingletonTest, NothingIsMadeAfterTheGameHasQuit) {
    static bool asked, none;
    asked = none = false;
    struct Late : Component {
        void OnDestroy() override { asked = true, none = !Keeper::Instance() && !Passing::Instance(); }
    };
    {
        engine::Game game;
        Keeper::Instance();
        SceneObject::Make().Add<Late>();
        DestroyNow(&Keeper::Instance()->Owner());
    }
    EXPECT_TRUE(asked && none);
}

TEST(SingletonTest, APlainOneMayUseItselfWhileItStarts) {
    engine::Game game;
    EXPECT_FALSE(Book::HasInstance());
    EXPECT_TRUE(Book::Instance().opened);
    EXPECT_EQ(Book::open, 1);
    Book::DestroyInstance();
    EXPECT_FALSE(Book::HasInstance());
    EXPECT_EQ(Book::open, 0);
}
