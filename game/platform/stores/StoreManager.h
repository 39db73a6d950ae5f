// Holds this edition's one store for the whole run.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"
#include "game/platform/stores/IStoreManager.h"

class StoreManager : public SingletonBehaviour<StoreManager> {
public:
    Ref<IStoreManager> Store() const;

    Ref<IStoreManager> InitIStore(); // of the class that the edition names
    Ref<IStoreManager> MakeIStore(const engine::ClassInfo& type);
    template <class T> Ref<IStoreManager> MakeIStore() { return MakeIStore(engine::ClassOf<T>()); }

    void OnCreate() override;
    void OnDestroy() override;

    Ref<IStoreManager> m_store;
};
