#include "game/framework/core/BetterQueue.h"
#include "game/framework/core/LogManager.h"
#include "game/framework/core/MaxStack.h"
#include "game/framework/core/MonoSingleton.h"
#include "game/framework/core/SingletonScriptableObject.h"
#include "game/framework/core/StaticRoutine.h"

#include "engine/io/Preferences.h"
#include "engine/object/Game.h"
#include "engine/object/Scene.h"

#include <gtest/gtest.h>

using namespace TolvanEngine::DataStructures;
using engine::Game, engine::LogLevel, engine::Preferences;

// ---- singletons that are rarer

namespace sample {

struct Guide : MonoSingleton<Guide> {
    int inits = 0;
    void Init() override { ++inits; }
};
struct Shy : MonoSingleton<Shy> {};
struct Setting : SingletonScriptableObject<Setting> {
    float volume = 1;
};

} // namespace sample
using namespace sample;

CLASS(Shy, Base<Component>, Marked<AutoSingletonAttribute{false}>);

TEST(CoreTest, AMonoSingletonStaysAwayOnceDestroyed) {
    Game game;
    SceneObject::Make("root").SetName("BootObj");
    Ref<Guide> guide = Guide::Instance();
    EXPECT_EQ(guide->Name(), "Guide");
    EXPECT_EQ(guide->Owner().Parent()->Name(), "BootObj");
    EXPECT_EQ(guide->inits, 1);

    engine::LogCapture log;
    Ref<Guide> second = &SceneObject::Make("second").Add<Guide>();
    EXPECT_TRUE(log.Contains("Warning: More than one instance of singleton sample.Guide existing."));
    EXPECT_EQ(second->inits, 1);
    game.Step(0.1f);
    EXPECT_FALSE(second);
    EXPECT_EQ(Guide::Instance(), guide);

    Guide::DestroyInstance();
    EXPECT_FALSE(Guide::Instance());
    game.Step(0.1f);
    EXPECT_FALSE(guide);
    EXPECT_FALSE(Guide::Instance());
    Guide::ClearDestroy();
    EXPECT_TRUE(Guide::Instance());

    EXPECT_FALSE(Shy::Instance()); // never made by itself
    Shy& shy = SceneObject::Make("shy").Add<Shy>();
    EXPECT_EQ(Shy::Instance(), &shy);
}

TEST(CoreTest, SettingsAreFoundByTheirClass) {
    Game game;
    EXPECT_FALSE(Setting::Instance());
    auto made = engine::MakeAsset<Setting>("made");
    EXPECT_EQ(Setting::Instance(), made);
    EXPECT_TRUE(Setting::hasInstance());
    made->Unload();
    EXPECT_FALSE(Setting::hasInstance());
}

// ---- logs

TEST(CoreTest, EachLogHasItsRememberedSwitch) {
    auto key = [](int number) { return "LOGGER_ENABLE_SAVE_" + std::to_string(number); };
    for (int i = 0; i < 8; ++i) Preferences::Delete(key(i));
    engine::LogCapture log;
    {
        Game game;
        LogManager::AILogger().Log("Commander", "quiet");
        LogManager::AILogger().LogWarning("Commander", "warned");
        LogManager::AILogger().LogFormat(LogLevel::Error, "Commander", "{0} of {1}", 1, 2);
        LogManager::AILogger().LogException(std::runtime_error("broken"));
        EXPECT_EQ(log.All(), "Commander: warned\nCommander: 1 of 2\nstd::runtime_error: broken\n");
        LogManager::Instance().SetEnabled(GameLogType::AI, true);
    }
    EXPECT_EQ(Preferences::GetInt(key(5)), 1);
    Game game; // as after a restart
    LogManager::AILogger().Log("Commander", "talkative");
    EXPECT_TRUE(log.Contains("Commander: talkative"));

    LogManager::Instance().SetlogEnabled(false);
    LogManager::AILogger().LogError("Commander", "off");
    LogManager::UILogger().LogError("Screen", "made later, so it starts switched on");
    EXPECT_FALSE(log.Contains("off"));
    EXPECT_TRUE(log.Contains("made later"));
    Preferences::Delete(key(5));
}

TEST(CoreTest, TheFirstLogGovernsPlainLines) {
    engine::LogCapture log;
    {
        Game game;
        LogManager::Instance().SetLogType(GameLogType::Default, LogLevel::Error);
        engine::LogWarning("hidden");
        engine::LogError("shown");
    }
    EXPECT_EQ(log.All(), "shown\n");
    engine::LogInfo("as before the game");
    EXPECT_TRUE(log.Contains("as before"));
}

// ---- routines

static std::string path;
static Routine Walk() {
    path += "a";
    co_await Seconds(0.25f);
    path += "b";
}

TEST(CoreTest, TheHostFinishesRoutinesOfOthers) {
    Game game;
    path.clear();
    int completed = 0;
    auto complete = [&] { ++completed; };
    StaticRoutine::DoRoutine(Walk(), complete);
    StaticRoutine::DoRoutine(Walk());
    RoutineHandle stopped = StaticRoutine::DoRoutine(Walk(), complete);
    StaticRoutine::DoStopRoutine(stopped); // its callback only
    engine::Scene::Define("next", {});
    engine::Scene::Load("next");
    game.Run(0.5f);
    EXPECT_EQ(path, "aaabbb");
    EXPECT_EQ(completed, 1);
}

// ---- containers

TEST(CoreTest, AFullStackForgetsItsOldest) {
    MaxStack<char> stack(10);
    EXPECT_FALSE(stack.IsTop('A') || stack.Contains('A'));
    EXPECT_THROW(stack.Pop(), std::logic_error);
    for (char c = 'A'; c <= 'K'; ++c) stack.Push(c);
    EXPECT_EQ(std::string(stack.begin(), stack.end()), "KJIHGFEDCB");
    EXPECT_EQ(stack.Pop(), 'K');
    EXPECT_TRUE(stack.IsTop('J') && !stack.Contains('A'));
    EXPECT_EQ(stack.Count(), 9);
}

TEST(CoreTest, AQueueCanLoseWhatIsInIt) {
    BetterQueue<int> queue;
    for (int i : {1, 2, 3}) queue.Enqueue(i);
    std::erase(queue, 2);
    EXPECT_EQ(queue.Dequeue(), 1);
    EXPECT_EQ(queue.Dequeue(), 3);
    EXPECT_THROW(queue.Dequeue(), std::out_of_range);
}
