// Copying a template against building the same objects in code. `ratio` is the copy's time by the other's, from the
// best rounds of the same run.
#include "engine/base/Color.h"
#include "engine/content/Template.h"
#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"

#include <benchmark/benchmark.h>
#include <chrono>

using namespace engine;

namespace {

struct Card : Component { // as large as a widget
    std::string text;
    Color color{1, 1, 1, 1};
    bool takesTaps = true;
    float fill = 1;
    Ref<SceneObject> target;
    std::vector<float> steps;
};
CLASS(Card, Base<Component>, Member<&Card::text>, Member<&Card::color>, Member<&Card::takesTaps>, Member<&Card::fill>,
      Member<&Card::target>, Member<&Card::steps>);

void Fill(SceneObject& root) { // a root with 99 objects in three levels
    auto add = [&](SceneObject& parent, const char* name) -> SceneObject& {
        SceneObject& object = SceneObject::MakeUI(name, &parent);
        object.Rect()->SetAnchoredPosition({10, 20});
        object.Rect()->SetSizeDelta({100, 40});
        auto& card = object.Add<Card>();
        card.text = "a text that needs memory of its own";
        card.target = &root;
        card.steps = {1, 2, 3};
        return object;
    };
    for (int i = 0; i < 9; ++i) {
        SceneObject& row = add(root, "row");
        for (int j = 0; j < 10; ++j) add(row, "cell");
    }
}

void CopyTemplate(benchmark::State& state) {
    Game game;
    SceneObject& source = SceneObject::MakeDetached("panel", true);
    Fill(source);
    Template panel(source);
    double best[2] = {1e9, 1e9};
    auto measure = [&](double& least, auto make) {
        auto start = std::chrono::steady_clock::now();
        SceneObject* made = make();
        least = std::min(least, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        DestroyNow(made);
        game.Step(0.01f);
    };
    for (auto _ : state) {
        measure(best[0], [&] { return &panel.Copy(); });
        measure(best[1], [&] {
            SceneObject& root = SceneObject::MakeUI("panel");
            Fill(root);
            return &root;
        });
    }
    state.counters["ratio"] = best[0] / best[1];
    state.counters["copy_us"] = best[0] * 1e6;
}
BENCHMARK(CopyTemplate)->Unit(benchmark::kMicrosecond);

} // namespace
