// Frames, routines and copies, each compared with calls of a virtual method or with plain code.
#include "bench/Ratio.h"
#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"

using namespace engine;

namespace {

struct Counter : Component {
    int frames = 0;
    void Update() override { ++frames; }
};
CLASS(Counter, Base<Component>, Member<&Counter::frames>);

struct Quiet : Component {
    int frames = 0;
    std::string text;
    Ref<Quiet> next;
    Routine Tick() {
        for (;;) {
            co_await NextFrame();
            ++frames;
        }
    }
    Routine Sleep() { co_await Seconds(1e9f); }
};
CLASS(Quiet, Base<Component>, Member<&Quiet::frames>, Member<&Quiet::text>, Member<&Quiet::next>);

// The yardstick: a plain loop over virtual calls. It has its own objects, made like those it is compared with.
struct Calls {
    std::vector<Component*> all;
    explicit Calls(int count) {
        for (int i = 0; i < count; ++i) all.push_back(&SceneObject::Make().Add<Counter>());
        for (Component* component : all) component->SetEnabled(false); // the game leaves them alone
    }
    void operator()() const {
        for (Component* component : all) component->Update();
    }
};

void FrameOfCallbacks(benchmark::State& state) {
    Game game;
    Calls calls(10'000);
    for (int i = 0; i < 10'000; ++i) SceneObject::Make().Add<Counter>();
    game.Step(0.1f);
    Compare(state, 3, calls, [&] { game.Step(0.1f); });
}
BENCHMARK(FrameOfCallbacks)->Name("Frame/10000_callbacks")->UseManualTime();

enum Waiting { None, Routines, Timers };

void IdleFrame(benchmark::State& state, Waiting waiting) {
    Game game;
    Calls calls(1000);
    for (int i = 0; i < 1000; ++i) {
        auto& quiet = SceneObject::Make().Add<Quiet>();
        if (waiting == Routines) quiet.StartRoutine(quiet.Sleep());
        if (waiting == Timers) quiet.CallAfter(1e9f, [] {});
    }
    game.Step(0.1f);
    Compare(state, 1, calls, [&] { game.Step(0.1f); });
}
BENCHMARK_CAPTURE(IdleFrame, 1000_objects, None)->UseManualTime();
BENCHMARK_CAPTURE(IdleFrame, 1000_sleeping_routines, Routines)->UseManualTime();
BENCHMARK_CAPTURE(IdleFrame, 1000_sleeping_timers, Timers)->UseManualTime();

void ResumeRoutine(benchmark::State& state) {
    Game game;
    Calls calls(10'000);
    for (int i = 0; i < 10'000; ++i) {
        auto& quiet = SceneObject::Make().Add<Quiet>();
        quiet.StartRoutine(quiet.Tick());
    }
    game.Step(0.1f);
    Compare(state, 30, calls, [&] { game.Step(0.1f); });
}
BENCHMARK(ResumeRoutine)->Name("Routine/resume")->UseManualTime();

void Fill(SceneObject& root) { // 99 more objects, ten to a branch
    SceneObject* parent = &root;
    for (int i = 1; i < 100; ++i) {
        auto& object = SceneObject::Make("object", i % 10 ? parent : &root);
        if (i % 10 == 0) parent = &object;
        object.Add<Quiet>().text = "a text of some length";
        object.Add<Quiet>().frames = i;
    }
}

void CopyTemplate(benchmark::State& state) {
    Game game;
    auto& source = SceneObject::MakeDetached("template", false);
    Fill(source);
    SceneObject* made = nullptr;
    Compare(
        state, 3,
        [&] {
            made = &SceneObject::Make("template");
            Fill(*made);
        },
        [&] { made = &source.Copy(); },
        [&] {
            DestroyNow(made);
            game.Step(0.1f);
        });
    SceneObject::Discard(source);
}
BENCHMARK(CopyTemplate)->Name("Template/copy_100_objects")->UseManualTime();

} // namespace
