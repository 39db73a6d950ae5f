// What it takes to load a template of 100 objects and a sprite. Copying templates is measured in object_bench.cpp.
#include "engine/base/Color.h"
#include "engine/content/Template.h"
#include "engine/io/Files.h"
#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Sprite.h"

#include <benchmark/benchmark.h>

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

void ReadTemplate(benchmark::State& state) { // from its text
    Game game;
    SceneObject& source = SceneObject::MakeDetached("panel", true);
    Fill(source);
    struct NoFiles : AssetSource {
        bool Read(const std::string&, std::string&) const override { return false; }
        std::string Where() const override { return ""; }
    } none;
    const AssetFile file{none, "panel", "panel.xml", Template::Write(source)};
    for (auto _ : state) benchmark::DoNotOptimize(Template::Read(file));
    SceneObject::Discard(source);
}
BENCHMARK(ReadTemplate)->Unit(benchmark::kMicrosecond);

void LoadSprite(benchmark::State& state) { // from SVG text, without a picture
    Game game;
    SetFolders({.builtIn = "content"});
    for (auto _ : state) {
        benchmark::DoNotOptimize(Assets::Load<Sprite>("figure_shadow"));
        Assets::UnloadUnused();
    }
    SetFolders({});
}
BENCHMARK(LoadSprite)->Unit(benchmark::kMicrosecond);

} // namespace
