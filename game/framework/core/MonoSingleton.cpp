#include "game/framework/core/MonoSingleton.h"

#include "engine/object/Game.h"
#include "engine/object/Scene.h"

namespace singleton {

static bool FindInScenes(MonoRegistration& known, const engine::ClassInfo& info) {
    for (Component* component : engine::ActiveComponents())
        if (component->Class().Is(info)) {
            known.instance = component;
            return true;
        }
    return false;
}

Component* Find(MonoRegistration& known, const engine::ClassInfo& info) {
    if (known.instance) return known.instance.get();
    if (known._destroyed) return nullptr;
    if (FindInScenes(known, info)) return known.instance.get();
    if (known.isQuiting || engine::Game::Quitting()) return nullptr;
    auto* automatic = info.FindMarker<AutoSingletonAttribute>();
    if (automatic && !automatic->bAutoCreate) return nullptr;

    SceneObject& object = SceneObject::Make(info.name);
    known.instance = &object.Add(info);
    for (SceneObject* root : engine::Scene::Active().Roots()) {
        SceneObject* boot = root->FindInTree("BootObj");
        if (!boot) continue;
        object.GetTransform().SetParent(&boot->GetTransform());
        break;
    }
    return known.instance.get();
}

void Enter(MonoRegistration& known, Component& created, const engine::ClassInfo& info, bool persistent) {
    if (!known.instance && !known._destroyed) FindInScenes(known, info);
    if (!known.instance) known.instance = &created;
    if (&known.instance->Owner() != &created.Owner()) {
        engine::LogWarning("Warning: More than one instance of singleton {0} existing.", info.qualified);
        Destroy(&created.Owner());
    }
    if (persistent) created.Owner().KeepOverScenes();
}

void Leave(MonoRegistration& known) {
    if (known.instance) Destroy(&known.instance->Owner());
    known.instance = nullptr;
    known._destroyed = true;
}

} // namespace singleton
