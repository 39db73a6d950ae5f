// A placeholder for one template inside another. It is filled when its object is created.
#pragma once
#include "engine/content/Template.h"
#include "game/Common.h"

ENUMERATION(PrefabInstantiateMode, int, Replace, Nest);

class PrefabReference : public Component {
public:
    using InstantiateMode = PrefabInstantiateMode;

    Held<engine::Template> prefab;
    InstantiateMode instantiateMode = InstantiateMode::Nest; // Replace puts it in this object's place

    Ref<SceneObject> Instance(); // created on first use
    void Instantiate();
    SceneObject& SpawnDuplicate(); // another copy
    template <class T> Ref<T> GetInstance() {
        auto instance = Instance();
        return instance ? instance->template Get<T>() : nullptr;
    }

    void OnCreate() override;

    Ref<SceneObject> m_instance;
};
