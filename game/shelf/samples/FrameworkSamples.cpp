// Samples that log what they find: clocks, the ping, the start, the table of events, random numbers.
#include "engine/base/Strings.h"
#include "engine/input/Input.h"
#include "engine/io/Ping.h"
#include "engine/object/FixedStep.h"
#include "engine/object/Game.h"
#include "engine/object/Time.h"
#include "game/framework/extensions/RichTextExtension.h"
#include "game/platform/start/TolvanEngineInitialize.h"
#include "game/shelf/GameEventSys.h"
#include "game/shelf/Ranges.h"

namespace Rich = TolvanEngine::Extensions::RichTextExtension;
using engine::FixedStep, engine::LogInfo, engine::Time;

class TestPing : public Component {
public:
    void Start() override {
        HOOK(this);
        ping_.emplace(ip);
    }
    void Update() override {
        HOOK(this);
        const bool done = ping_->Done();
        LogInfo("Ping : isDone : {0} Time: {1}", done, ping_->Time());
        if (done) ping_.emplace(ip);
    }

    std::string ip;

private:
    std::optional<engine::Ping> ping_;
};
CLASS(TestPing, Base<Component>, Member<&TestPing::ip>);

class EngineTimeTest : public Component {
public:
    void SetChange() {
        HOOK(this);
        Time::SetScale(TimeScale);
        engine::Game::SetTargetFrameRate(targetFrameRate);
    }

    void OnEnable() override { FixedStep::Each().Add(Action<>::Of<&EngineTimeTest::FixedUpdate>(this)); }
    void OnDisable() override { FixedStep::Each().RemoveOwner(this); }
    void Update() override {
        HOOK(this);
        LogClocks("Update", "red");
    }
    void FixedUpdate() {
        HOOK(this);
        LogClocks("FixedUpdate", "yellow");
    }

    static void LogTime(const std::string& prefix) { LogInfo("{0} time: {1}", prefix, Time::Now()); }
    static void LogFixedTime(const std::string& prefix) { LogInfo("{0} fixedTime: {1}", prefix, FixedStep::Now()); }
    static void LogFrameCount(const std::string& prefix) { LogInfo("{0} frameCount: {1}", prefix, Time::Frame()); }
    static void LogDeltaTime(const std::string& prefix) { LogInfo("{0} deltaTime: {1}", prefix, Time::Delta()); }

    float TimeScale = 1;
    int targetFrameRate = -1;

private:
    static void LogClocks(const char* step, const char* color) {
        auto seconds = [](double value) { return Format("{0:0.###}", value); };
        LogInfo("{0} realtimeSinceStartup: {1}", step, Rich::Color(seconds(Time::RealNow()), color));
        LogInfo("{0} time: {1}", step, Rich::Color(seconds(Time::Now()), "blue"));
        LogInfo("{0} fixedTime: {1}", step, Rich::Color(seconds(FixedStep::Now()), "green"));
    }
};
CLASS(EngineTimeTest, Base<Component>, Member<&EngineTimeTest::TimeScale>, Member<&EngineTimeTest::targetFrameRate>,
      Call<&EngineTimeTest::SetChange>, Call<&EngineTimeTest::LogTime>, Call<&EngineTimeTest::LogFixedTime>,
      Call<&EngineTimeTest::LogFrameCount>, Call<&EngineTimeTest::LogDeltaTime>);

class UpdateSystemSample : public Component {
public:
    void Start() override {
        HOOK(this);
        StartRoutine(WaitForTheEngine());
    }
    bool isOver = false;

private:
    Routine WaitForTheEngine() {
        co_await Until([] { return TolvanEngineInitialize::isReady(); });
        isOver = true;
    }
};
CLASS(UpdateSystemSample, Base<Component>, Member<&UpdateSystemSample::isOver>);

// An event has handlers of one kind only, so the second one here is never called.
class GameEventSysTest : public Component {
public:
    void OnCreate() override {
        HOOK(this);
        Events().AddEventHandler(Event, Plain());
        Events().AddEventHandler(Event, WithPayload());
    }
    void Start() override {
        HOOK(this);
        TestEventClass payload{100};
        Events().SendEvent(Event, payload);
        Events().SendEvent(Event);
    }
    void Update() override {
        HOOK(this);
        Events().UpdateEvent();
    }
    void PostEvent() {
        HOOK(this);
        Events().PostEvent(Event, TestEventClass{200});
    }
    void OnDestroy() override {
        HOOK(this);
        Events().RmvEventHandler(Event, Plain());
        Events().RmvEventHandler(Event, WithPayload());
    }

private:
    static constexpr GameEventDef Event = GameEventDef::Event_GameEnd;
    static GameEventSys<GameEventDef>& Events() { return GameEventSys<GameEventDef>::Instance(); }
    Action<> Plain() { return Action<>::Of<&GameEventSysTest::Callback>(this); }
    RefAction<TestEventClass> WithPayload() {
        return RefAction<TestEventClass>::Of<&GameEventSysTest::CallbackWith>(this);
    }
    void Callback() { LogInfo("Callback"); }
    void CallbackWith(TestEventClass& payload) { LogInfo("Callback{0}", payload.a); }
};
CLASS(GameEventSysTest, Base<Component>, Call<&GameEventSysTest::PostEvent>);

class ExtRandomTest : public Component {
public:
    void OnCreate() override {
        HOOK(this);
        const int halves = Count([] { return Words::SplitChance(); }),
                  hits = Count([] { return Words::Chance(32, 100); });
        LogInfo("After 50mil tests, SplitChance() results are as follows:\nFirst half: {0}\nSecond half: {1}", halves,
                draws - halves);
        LogInfo("After 50mil tests, Chance() results are as follows:\n{0}\n{1}", Against("True", 32, hits),
                Against("False", 68, draws - hits));
        for (const bool weighted : {false, false, true, true}) LogChoices(weighted); // arrays and lists are the same
    }

    void Update() override {
        HOOK(this);
        if (engine::Input::PressedNow(engine::Key::O) || engine::Input::PressedNow(engine::Key::P))
            LogInfo("Shuffled: {0}", engine::Join(Words::Shuffle(words_), "  ,  "));
    }

    int draws = 50'000'000;

private:
    using Words = ExtRandom<std::string>;

    int Count(auto happens) const {
        int count = 0;
        for (int i = 0; i < draws; ++i) count += happens();
        return count;
    }
    std::string Against(const char* name, int percent, int count) const {
        return Format("{0}: Expected: {1}  ; Actual: {2}", name, float(percent) / 100, float(count) / float(draws));
    }
    void LogChoices(bool weighted) const {
        static constexpr const char* names[] = {"First", "Second", "Third", "Fourth", "Fifth", "Sixth"};
        int counts[6] = {};
        for (int i = 0; i < draws; ++i)
            ++counts[&(weighted ? Words::WeightedChoice(words_, weights_) : Words::Choice(words_)) - words_.data()];
        std::string text =
            Format("After 50mil tests, {0}() results are as follows:", weighted ? "WeightedChoice" : "Choice");
        for (size_t i = 0; i < 6; ++i)
            text +=
                "\n" + (weighted ? Against(names[i], weights_[i], counts[i]) : Format("{0}: {1}", names[i], counts[i]));
        LogInfo("{0}", text);
    }

    const std::vector<std::string> words_{"who", "what", "where", "when", "why", "how"};
    const std::vector<int> weights_{3, 16, 33, 12, 1, 35};
};
CLASS(ExtRandomTest, Base<Component>, Member<&ExtRandomTest::draws>);

struct Injection { // a named object for a script
    std::string name;
    Ref<SceneObject> value;
    struct Members;
};
struct Injection::Members : MEMBERS(Injection, name, value) {};
RECORDS(Injection);
