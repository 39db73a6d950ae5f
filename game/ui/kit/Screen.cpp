#include "game/ui/kit/Screen.h"

#include "engine/content/Template.h"
#include "game/assets/bundles/AssetCount.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/LoadEvent.h"
#include "game/assets/loading/ResManager.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/ui/stack/GUIScreenManager.h"

void screen_words::Open(const std::string& screen, const std::string& param) {
    GUIScreenManager::ShowScreen(screen, [param](Ref<GUIScreen> opened) {
        if (!param.empty()) opened->DemandOpen(param);
    });
}

void screen_words::Rows(const UINode& grid, const char* asset, size_t count, Action<SceneObject&, size_t> fill) {
    if (!grid.SceneObject()) { // which logs that it is missing
        grid.show();
        return;
    }
    auto event = engine::New<LoadEvent>();
    event->ParamSet(
        [grid = grid.SceneObject(), count, fill](Ptr<LoadEvent> ended) {
            if (!grid || !fill) return;
            auto* row = dynamic_cast<engine::Template*>(ended->m_AssetHolder->asset.get());
            for (size_t i = 0; i < count; ++i) {
                if (int(i) == grid->ChildCount()) {
                    if (!row) return;
                    Tol::AssetCount(Tol::AddChild(*row, grid.get())).UseAsset(ended->m_AssetHolder);
                }
                SceneObject& one = grid->Child(int(i));
                one.SetActive(true);
                fill(one, i);
            }
            for (int i = int(count); i < grid->ChildCount(); ++i) grid->Child(i).SetActive(false);
        },
        grid.Transform().get(), {}, true);
    Tol::inst().CreateManagers();
    Tol::inst().resManager->LoadRes(TolvanExtensions::ResNameByLanguage(asset), event, LoadingPriority::HIGH,
                                    &typeid(engine::Template));
}
