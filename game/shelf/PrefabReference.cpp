#include "game/shelf/PrefabReference.h"

CLASS(PrefabReference, Base<Component>, Member<&PrefabReference::prefab>, Member<&PrefabReference::instantiateMode>);

void PrefabReference::OnCreate() { Instance(); }

Ref<SceneObject> PrefabReference::Instance() {
    if (!m_instance && prefab) Instantiate();
    return m_instance;
}

void PrefabReference::Instantiate() {
    SceneObject& instance = prefab->Copy(&Owner());
    m_instance = &instance;
    if (instantiateMode == InstantiateMode::Nest) return instance.SetName("Instance");
    instance.SetName(prefab->name);
    instance.GetTransform().SetParent(GetTransform().Parent());
    engine::DestroyNow(&Owner());
}

SceneObject& PrefabReference::SpawnDuplicate() {
    SceneObject& copy = prefab->CopyAt(GetTransform().Position(), GetTransform().Rotation(), &Owner());
    copy.GetTransform().SetLocalScale({1, 1, 1});
    copy.SetName(prefab->name + "-Duplicate");
    return copy;
}
