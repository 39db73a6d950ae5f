#include "game/framework/core/SingletonBehaviour.h"

#include "engine/object/Game.h"

namespace singleton {

Component* Find(Registration& known, const engine::ClassInfo& info) {
    if (known.instance) return known.instance.get();
    for (Component* component : engine::ActiveComponents()) {
        if (!component->Class().Is(info)) continue;
        known.instance = component;
        return component;
    }
    if (known.isQuiting || engine::Game::Quitting()) return nullptr;
    engine::LogWarning("An instance of {0} is needed in the scene, but there is none. Generated automatically.",
                       info.qualified);
    known.instance = &SceneObject::Make("Singleton_" + info.qualified).Add(info);
    return known.instance.get();
}

void Enter(Registration& known, Component& created, bool persistent) {
    if (!known.instance) {
        known.instance = &created;
        if (persistent) created.Owner().KeepOverScenes();
    } else if (!OnSameObject(known.instance, created)) {
        engine::LogWarning("Warning: More than one instance of singleton {0} existing.", created.Class().qualified);
        Destroy(&created.Owner());
    }
}

bool OnSameObject(const Ref<Component>& instance, const Component& other) {
    return instance && &instance->Owner() == &other.Owner();
}

} // namespace singleton
