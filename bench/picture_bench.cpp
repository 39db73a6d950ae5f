// Drawing. `calls` are the draw calls of a frame. The frames' times cover our own code and, with a driver that draws in
// software, some of the drawing itself; only Prepare is free of that.
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/SpriteRenderer.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

void MakeSprites(int count) {
    auto& camera = SceneObject::Make("camera").Add<Camera>();
    camera.near = -10;
    std::vector<Held<Sprite>> pictures;
    for (int i = 0; i < 40; ++i) {
        std::vector<Color32> pixels(24 * 24, Color32{uint8_t(i * 6), 200, 90, 255});
        pictures.push_back(Sprite::Packed(MakeAsset<Texture>("", 24, 24, std::move(pixels)), "picture"));
    }
    for (int i = 0; i < count; ++i) {
        auto& object = SceneObject::Make("sprite");
        object.GetTransform().SetPosition({float(i % 61) * 0.28f - 8, float(i % 37) * 0.25f - 4.5f, 0});
        object.Add<SpriteRenderer>().sprite = pictures[size_t(i) % pictures.size()];
    }
}

void DrawSprites2000(benchmark::State& state) {
    Game game;
    if (!Display::Open(Display::Mode::Offscreen)) return state.SkipWithError("no graphics");
    MakeSprites(2000);
    for (auto _ : state) {
        Graphics::Spoil(); // or only the first frame would be drawn
        game.Step(1 / 60.0f);
    }
    state.counters["calls"] = Graphics::LastFrame().drawCalls;
    if (Graphics::LastFrame().drawCalls > 10 || Graphics::LastFrame().pieces != 2000)
        state.SkipWithError("2,000 sprites of one texture take more than 10 draw calls");
    Display::Close();
}

void PrepareSprites2000(benchmark::State& state) { // collected and sorted
    Game game;
    MakeSprites(2000);
    for (auto _ : state) {
        Drawing drawing(Camera::Main());
        drawing.Collect();
        benchmark::DoNotOptimize(drawing.pieces.data());
    }
}

BENCHMARK(DrawSprites2000)->Unit(benchmark::kMicrosecond);
BENCHMARK(PrepareSprites2000)->Unit(benchmark::kMicrosecond);
} // namespace
