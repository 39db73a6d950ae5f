#include "game/assets/loading/ResManager.h"
#include "game/framework/base/BaseMono.h"
#include "game/framework/base/ClickShield.h"

#include "engine/object/Game.h"
#include "game/net/wire/OperationCode.h"

#include <gtest/gtest.h>

using engine::Game, engine::LogLevel;
using Tolvan::W5::Common::OperationCode;

// ---- the bus

TEST(NotifyTest, ListenersAreCalledInOrderAndFromTheNextTimeOn) {
    Game game;
    Tol& tol = Tol::inst();
    std::string heard;
    Tol::NotifyDelegate late = [&](auto&) { heard += "late "; };
    Tol::NotifyDelegate once;
    once = [&](const Value::List& args) {
        heard += "once" + std::to_string(args[0].To<int>()) + " ";
        tol.RemoveNotifyListener("key", once);
        tol.AddNotifyListener("key", late);
    };
    Tol::NotifyDelegate twice = [&](auto&) { heard += "twice "; };
    tol.AddNotifyListener("key", once);
    tol.AddNotifyListener("key", twice);
    tol.AddNotifyListener("key", twice);
    tol.Notify("key", {7});
    EXPECT_EQ(heard, "once7 twice twice ");
    heard.clear();
    tol.RemoveNotifyListener("key", twice);
    tol.Notify("key");
    EXPECT_EQ(heard, "twice late ");
}

TEST(NotifyTest, UnknownKeysDoNothing) {
    Game game;
    engine::LogCapture log;
    Tol& tol = Tol::inst();
    tol.Notify("nobody");
    EXPECT_EQ(log.All(), "");
    tol.RemoveNotifyListener("nobody", {});
    tol.UnRegisterDataProccessCallBack(OperationCode::GetExam, {});
    tol.UnRegisterDataProccessCallBack(OperationCode(999), {});
    tol.UnRegisterHttpCallBack("API_Mail", {});
    EXPECT_EQ(log.All(), "error: nobody remove fail!\nerror: GetExam UnRegister fail!\nerror: 999 UnRegister fail!\n"
                         "error: API_Mail UnRegister fail!\n");
    EXPECT_EQ(log.Count(LogLevel::Warning), 4);
}

TEST(NotifyTest, AnErrorEndsTheDelivery) {
    Game game;
    int heard = 0;
    Tol::inst().AddNotifyListener("key", [](auto&) { throw std::runtime_error("broken"); });
    Tol::inst().AddNotifyListener("key", [&](auto&) { ++heard; });
    EXPECT_THROW(Tol::inst().Notify("key"), std::runtime_error);
    EXPECT_EQ(heard, 0);
}

TEST(NotifyTest, TheLastLoadIsAnnounced) {
    Game game;
    int complete = 0;
    Tol::inst().LoadComplete.Add([&] { ++complete; });
    Tol::inst().LoadUp();
    Tol::inst().LoadUp();
    Tol::inst().LoadDown();
    EXPECT_EQ(complete, 0);
    Tol::inst().LoadDown();
    EXPECT_EQ(complete, 1);
}

// ---- components

namespace {
struct Panel : BaseMono {
    static inline std::string heard;
    std::string ends;
    void OnDestroyBefore() override { Notify("key"), heard += "before "; }
    void OnDestroyAfter() override { Notify("key"), heard += "after "; }
};
} // namespace

TEST(BaseMonoTest, WhatItRegisteredEndsWithIt) {
    Game game;
    Panel::heard.clear();
    SceneObject& object = SceneObject::Make("panel");
    Panel& panel = object.Add<Panel>();
    panel.AddNotifyListener("key", [](auto&) { Panel::heard += "first "; });
    panel.AddNotifyListener("key", [](auto&) { Panel::heard += "second "; }); // both stay
    int answers = 0;
    panel.RegisterDataProccessCallBack(OperationCode::GetExam, [&](auto) { ++answers; });
    panel.RegisterDataProccessCallBack(OperationCode::GetExam, [&](auto) { answers += 100; }); // the first one counts
    panel.RegisterHttpRequestCallBack("API_Mail", [&](auto) { ++answers; });
    auto answer = [] {
        Tol::inst().netDic.at(OperationCode::GetExam).callBack(nullptr);
        Tol::inst().HttpDic.at("API_Mail")(nullptr);
    };
    answer();
    EXPECT_EQ(answers, 2);
    panel.UnRegisterDataProccessCallBack(OperationCode::GetExam);
    panel.RegisterDataProccessCallBack(OperationCode::GetExam, [&](auto) { answers += 10; });
    answer();
    EXPECT_EQ(answers, 13);

    DestroyNow(&object);
    EXPECT_EQ(Panel::heard, "first second before after ");
    Tol::inst().Notify("key");
    answer();
    EXPECT_EQ(Panel::heard, "first second before after ");
    EXPECT_EQ(answers, 13);
    EXPECT_FALSE(Tol::inst().notifyDic.at("key").execute); // nothing stays on the bus
    EXPECT_FALSE(Tol::inst().netDic.at(OperationCode::GetExam).execute);
}

TEST(BaseMonoTest, AnErrorAtItsEndLeavesNothingBehind) {
    struct Broken : BaseMono {
        void OnDestroyBefore() override { throw std::runtime_error("broken"); }
    };
    Game game;
    SceneObject& object = SceneObject::Make();
    object.Add<Broken>().AddNotifyListener("key", [](auto&) {});
    DestroyNow(&object);
    EXPECT_FALSE(Tol::inst().notifyDic.at("key").execute);
}

TEST(BaseMonoTest, ClicksAreShieldedAsLongAsOneBlockRuns) {
    Game game;
    SceneObject& object = SceneObject::Make();
    Panel& first = SceneObject::Make().Add<Panel>();
    Panel& second = object.Add<Panel>();
    first.StartRoutine(first.BlockClickEvent(0.5f));
    second.StartRoutine(second.BlockClickEvent(5));
    game.Run(1, 0.25f);
    EXPECT_TRUE(ClickShield::Up()); // the second one still runs
    Destroy(&object);
    game.Step(0.25f);
    EXPECT_FALSE(ClickShield::Up()); // its end takes the shield down
}

TEST(BaseMonoTest, RoutinesOfInactiveOnesRunOnTheResourceManager) {
    Game game;
    int done = 0;
    auto count = [&] { ++done; };
    SceneObject& object = SceneObject::Make();
    Panel& panel = object.Add<Panel>();
    auto start = [&](bool forceSafe) {
        return panel.StartRoutineSafeExt(panel.YieldWaitExecute(count, 0.5f), forceSafe);
    };
    EXPECT_TRUE(start(true)); // runs on the panel, as there is no resource manager
    object.SetActive(false);
    EXPECT_FALSE(start(false));
    object.SetActive(true);

    Tol::inst().resManager = &SceneObject::Make().Add<ResManager>();
    EXPECT_TRUE(start(false));
    EXPECT_TRUE(panel.ResRoutine.empty());
    EXPECT_TRUE(start(true));
    object.SetActive(false); // ends the one that it runs itself
    EXPECT_TRUE(start(false));
    EXPECT_EQ(panel.ResRoutine.size(), 2u);
    game.Run(1, 0.25f);
    EXPECT_EQ(done, 2);

    panel.Invoke(count, 0.5f);
    EXPECT_EQ(panel.ResRoutine.size(), 1u); // those that ended are forgotten
    DestroyNow(&object);
    game.Run(1, 0.25f);
    EXPECT_EQ(done, 2);
}

TEST(BaseMonoTest, FindsByNameAndType) {
    Game game;
    SceneObject& object = SceneObject::Make("root");
    Panel& panel = object.Add<Panel>();
    SceneObject& child = SceneObject::Make("lbl_name", &SceneObject::Make("inner", &object));
    child.SetActive(false);
    EXPECT_EQ(panel.GetSelfChild("lbl_name"), &child);
    EXPECT_EQ(panel.GetSelfChildComponent<Panel>("root"), &panel);
    engine::LogCapture log;
    EXPECT_FALSE(panel.GetSelfChildComponent<Panel>("nobody"));
    EXPECT_EQ(log.All(), "");
    EXPECT_FALSE(panel.GetSelfChildComponent<BaseMono>("lbl_name"));
    EXPECT_EQ(log.All(), "Expected to find component of type BaseMono but found none\n");
    EXPECT_THROW(panel.GetSelfChildComponent<BaseMono>("nobody")->StopAllResRoutine(), engine::Missing);
}
