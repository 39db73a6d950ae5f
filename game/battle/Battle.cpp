#include "game/battle/Battle.h"

#include "engine/object/Scene.h"
#include "game/battle/director/BattleManager.h"
#include "game/framework/core/StaticRoutine.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <list>

namespace {
using Objects = std::vector<std::unique_ptr<engine::Object>>;

struct Store {
    Store();
    Objects present;
    std::list<Objects> ended; // those of ended battles whose HUD or director still exists
};
PerGame<Store> store;

Routine FreeAfter(Ref<Component> hud, Ref<Component> director, std::list<Objects>::iterator objects) {
    while (hud || director) co_await NextFrame();
    store->ended.erase(objects);
}

void SceneChanged(std::string previous, std::string) {
    if (previous != Tol::BattleSence || store->present.empty()) return;
    auto objects = store->ended.insert(store->ended.end(), std::exchange(store->present, {}));
    StaticRoutine::DoRoutine(
        FreeAfter(GUIScreenManager::GetScreenFromName("battlePanel"), Tol::inst().battleManager, objects));
}

Store::Store() { engine::Scene::ActiveChanged().Add(&SceneChanged); }
} // namespace

void Battle::Keep(std::unique_ptr<engine::Object> object) { store->present.push_back(std::move(object)); }

size_t Battle::ObjectCount() const {
    size_t count = store->present.size();
    for (auto& objects : store->ended) count += objects.size();
    return count;
}
