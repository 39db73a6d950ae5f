#include "engine/object/Scene.h"

#include "engine/base/Log.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneBook.h"

namespace engine {

namespace {
struct Known {
    std::vector<std::pair<std::string, Action<>>> scenes;
    Signal<std::string, std::string> changed;
};
PerGame<Known> known;
} // namespace

void Scene::Define(std::string name, Action<> build) {
    for (auto& [defined, how] : known->scenes)
        if (defined == name) {
            how = std::move(build);
            return;
        }
    known->scenes.emplace_back(std::move(name), std::move(build));
}

void Scene::Load(std::string_view name) {
    for (auto& [defined, build] : known->scenes)
        if (defined == name) {
            SceneBook::Inst().wantedScene = name;
            SceneBook::Inst().sceneWanted = true;
            return;
        }
    LogError("There is no scene \"{0}\"", name);
}

void Scene::Load(int index) {
    if (index < 0 || size_t(index) >= known->scenes.size()) return LogError("There is no scene {0}", index);
    Load(std::string(known->scenes[size_t(index)].first));
}

Scene& Scene::Active() { return SceneBook::Inst().scene; }
int Scene::Count() { return 1; }
Signal<std::string, std::string>& Scene::ActiveChanged() { return known->changed; }

void SceneBook::ChangeScene() {
    sceneWanted = false;
    const std::string before = scene.name_, now = std::exchange(wantedScene, "");
    for (SceneObject* root : std::vector(scene.roots_)) DestroyTree(*root);
    while (!scene.roots_.empty()) DestroyTree(*scene.roots_.back()); // created while the others were destroyed
    scene.name_ = now;
    scene.built_ = false;
    for (auto& [name, build] : known->scenes)
        if (name == now) {
            try {
                build();
            } catch (...) { LogException(Format("building the scene {0}", now)); }
            break;
        }
    scene.built_ = true;
    std::vector<Component*> all;
    for (Scene* one : {&kept, &scene})
        for (SceneObject* root : one->roots_) root->UpdateFlags(all);
    Activate(all);
    known->changed.Guarded("a listener of the scene change", before, now);
}

} // namespace engine
