// Stands for a template in another one and is filled when the object appears.
#pragma once
#include "engine/content/Template.h"
#include "game/Common.h"

ENUMERATION(PrefabInstantiateMode, int, Replace, Nest);

class PrefabReference : public Component {
public:
    using InstantiateMode = PrefabInstantiateMode;

    Held<engine::Template> prefab;
    InstantiateMode instantiateMode = InstantiateMode::Nest; // Replace puts it in this object's place

    Ref<SceneObject> Instance(); // made on first use
    void Instantiate();
    SceneObject& SpawnDuplicate(); // another one
    template <class T> Ref<T> GetInstance() {
        auto instance = Instance();
        return instance ? instance->template Get<T>() : nullptr;
    }

    void OnCreate() override;

    Ref<SceneObject> m_instance;
};
