#include "game/platform/stores/StoreManager.h"

#include "game/platform/EditionClass.h"
#include "game/platform/GameSetting.h"

CLASS(StoreManager, Base<Component>, KEEPS(StoreManager, m_store), Call<&StoreManager::Store>,
      Call<&StoreManager::InitIStore>);

void StoreManager::OnCreate() {
    HOOK(this);
    SingletonBehaviour::OnCreate();
    if (IsCurrentSingleton()) m_store = InitIStore();
}

void StoreManager::OnDestroy() {
    HOOK(this);
    if (auto store = std::exchange(m_store, nullptr)) Destroy(&store->Owner());
    SingletonBehaviour::OnDestroy();
}

Ref<IStoreManager> StoreManager::Store() const {
    HOOK_RETURN(this);
    return m_store;
}

Ref<IStoreManager> StoreManager::InitIStore() {
    HOOK_RETURN(this);
    return MakeIStore(EditionClass(GameSetting::Instance()->store, engine::ClassOf<IStoreManager>()));
}

Ref<IStoreManager> StoreManager::MakeIStore(const engine::ClassInfo& type) {
    HOOK_RETURN(this, type);
    SceneObject& object = SceneObject::Make(type.name);
    object.KeepOverScenes();
    auto& store = dynamic_cast<IStoreManager&>(object.Add(type));
    object.GetTransform().SetParent(&GetTransform(), false);
    return &store;
}
