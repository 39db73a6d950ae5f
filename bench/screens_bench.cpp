// Opening a screen of 200 widgets whose template is loaded, compared with just copying that template. No frame is part
// of either.
#include "bench/Ratio.h"
#include "engine/content/Template.h"
#include "engine/object/Game.h"
#include "game/facade/Tol.h"
#include "game/ui/kit/BaseNode.h"
#include "game/ui/stack/GUIScreenManager.h"

namespace {

#define TEN(n) n##0, n##1, n##2, n##3, n##4, n##5, n##6, n##7, n##8, n##9
#define FIFTY(n) TEN(n##0), TEN(n##1), TEN(n##2), TEN(n##3), TEN(n##4)
#define WIDGETS(Map, asset, ...) WIDGET_MAP(Map, asset, __VA_ARGS__)
WIDGETS(BenchpanelNode, "BenchPanel", FIFTY(btn_), FIFTY(lbl_), FIFTY(spr_), FIFTY(obj_));

class BenchPanelMono : public GUIScreen {
public:
    static constexpr ScreenInfo Info{.asset = "BenchPanel"};
    void Preload() override {
        BaseNode::Of<BenchpanelNode>(Owner());
        GUIScreen::Preload();
    }
};
SCREEN(BenchPanelMono);

void OpenScreen(benchmark::State& state) {
    engine::SetLogEnabled(false);
    engine::Game game;
    auto manager = GUIScreenManager::Instance();
    auto panel = engine::Assets::Load<engine::Template>("BenchPanel");
    GUIScreenManager::AsyncLoad_Delegate() = [panel](std::string, Action<Ref<SceneObject>> loaded) {
        loaded(&Tol::AddChild(*panel, nullptr));
    };
    SceneObject& layer = manager->m_LayerTransforms[GUILayerType::Normal]->Owner();
    Ref<SceneObject> made;
    Compare(
        state, 2, [&] { made = &panel->Copy(&layer); },
        [&] {
            manager->_LoadScreen(&engine::ClassOf<BenchPanelMono>(), "BenchPanel",
                                 [&](Ref<GUIScreen> screen) { made = &screen->Owner(); });
            manager->_PushScreen(made->Get<GUIScreen>());
        },
        [&] {
            DestroyNow(made.get());
            game.Step(1 / 60.0f);
        });
    engine::SetLogEnabled(true);
}
BENCHMARK(OpenScreen)->UseManualTime();

} // namespace
