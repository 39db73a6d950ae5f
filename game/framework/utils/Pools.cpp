#include "game/framework/utils/Pools.h"

#include <algorithm>

namespace Unitilities::Pools {

CLASS(PoolManager, Base<Component>, Member<&PoolManager::defaultPrefillQuantity>,
      Member<&PoolManager::createChildForPools>, Member<&PoolManager::forceRecycleCleanup>);

// ---- one pool

static auto Find(const std::vector<Ref<SceneObject>>& list, const SceneObject& object) {
    return std::ranges::find_if(list, [&](auto& one) { return one.get() == &object; });
}

Pool::Pool(Ref<SceneObject> templateObject, Ref<Transform> parentForPooled, Ref<Transform> parentForSpawned,
           int prefill)
    : templateObject(templateObject), prefillQuantity(prefill), parentForPooled(parentForPooled),
      parentForSpawned(parentForSpawned) {
    PreFill();
}

void Pool::Init() {
    spawned.clear();
    stored.clear();
}

void Pool::FillPool(int quantity) {
    for (int i = 0; i < quantity; ++i) {
        SceneObject& copy = templateObject->CopyAt({}, {});
        copy.GetTransform().SetParent(parentForPooled.get(), false);
        copy.SetActive(false);
        stored.push_back(&copy);
    }
}

SceneObject& Pool::Spawn(const SpawnPlace& place) {
    std::erase_if(stored, [](auto& object) { return !object; }); // destroyed by others
    Ref<SceneObject> object;
    if (stored.empty())
        object = &templateObject->CopyAt(place.position, place.rotation);
    else {
        object = stored.back();
        stored.pop_back();
        object->GetTransform().SetPosition(place.position);
        object->SetActive(true);
    }
    Transform* parent = place.customParent ? &place.customParent->GetTransform() : parentForSpawned.get();
    object->GetTransform().SetParent(parent, false);
    spawned.push_back(object);
    return *object;
}

bool Pool::IsStored(const SceneObject& object) const { return Find(stored, object) != stored.end(); }

void Pool::Recycle(SceneObject& object) {
    if (IsStored(object)) return;
    auto found = Find(spawned, object);
    if (found == spawned.end() || !templateObject) return Destroy(&object);
    spawned.erase(found);
    ResetInstanceTransform(object);
    object.SetActive(false);
    object.GetTransform().SetParent(parentForPooled.get(), false);
    stored.push_back(&object);
}

void Pool::ResetInstanceTransform(SceneObject& object) {
    Transform& place = object.GetTransform();
    const Transform& original = templateObject->GetTransform();
    place.SetParent(nullptr);
    place.SetPosition(original.Position());
    place.SetLocalScale(original.LocalScale());
    place.SetRotation(original.Rotation());
}

void Pool::Flush(bool destroyStoredElements) {
    if (destroyStoredElements)
        for (auto& object : stored) Destroy(object.get());
    stored.clear();
}

// ---- all of them

void PoolManager::OnCreate() {
    SingletonBehaviour::OnCreate();
    relObjectPool.clear();
    relTemplatePool.clear();
    std::erase_if(pools, [](auto& pool) { return !pool || !pool->templateObject; });
    for (auto& pool : pools) {
        pool->Init();
        if (!pool->parentForPooled)
            pool->parentForPooled = MakeHolder("[Pool Holder: " + pool->templateObject->Name() + "]");
        pool->PreFill();
        relTemplatePool.insert_or_assign(pool->templateObject, pool);
    }
}

Ref<Transform> PoolManager::MakeHolder(const std::string& name) {
    return createChildForPools ? &SceneObject::Make(name, &Owner()).GetTransform() : &GetTransform();
}

Ptr<Pool> PoolManager::CreatePool(SceneObject& templateObject, Ref<Transform> parentForSpawned, int prefill) {
    if (auto known = relTemplatePool.find(&templateObject); known != relTemplatePool.end()) return known->second;
    ForgetLost();
    auto pool = std::make_shared<Pool>(&templateObject, MakeHolder("[Pool: " + templateObject.Name() + "]"),
                                       parentForSpawned, prefill);
    pools.push_back(pool);
    relTemplatePool.insert_or_assign(&templateObject, pool);
    return pool;
}

// A pool ends with its template; otherwise lists that create rows from a template of their own would fill the memory.
void PoolManager::ForgetLost() {
    std::erase_if(pools, [this](auto& pool) {
        if (pool->templateObject) return false;
        pool->Flush(true);
        if (Transform* holder = pool->parentForPooled.get(); holder && holder->Parent() == &GetTransform())
            Destroy(&holder->Owner());
        return true;
    });
    for (auto* known : {&relTemplatePool, &relObjectPool})
        for (auto entry = known->begin(); entry != known->end();)
            if (entry->first)
                ++entry;
            else
                entry = known->erase(entry);
}

Ref<SceneObject> PoolManager::Spawn(Ref<SceneObject> templateObject, const SpawnPlace& place) {
    if (!templateObject) return nullptr;
    auto pool = CreatePool(*templateObject, place.customParent ? &place.customParent->GetTransform() : nullptr);
    SceneObject& object = pool->Spawn(place);
    relObjectPool.insert_or_assign(&object, pool);
    return &object;
}

void PoolManager::Recycle(SceneObject& object) {
    if (std::ranges::any_of(pools, [&](auto& pool) { return pool->IsStored(object); })) return;
    auto known = relObjectPool.find(&object);
    if (known == relObjectPool.end()) return Destroy(&object);
    Ptr<Pool> pool = known->second;
    if (forceRecycleCleanup) relObjectPool.erase(known);
    pool->Recycle(object);
}

void PoolManager::ResetInstanceTransform(SceneObject& object) {
    if (auto known = relObjectPool.find(&object); known != relObjectPool.end())
        known->second->ResetInstanceTransform(object);
}

void PoolManager::ClearPools(bool deleteChildren) {
    pools.clear();
    relObjectPool.clear();
    relTemplatePool.clear();
    if (!deleteChildren) return;
    for (Transform* child : GetTransform().Children()) Destroy(&child->Owner());
}

std::vector<Ref<SceneObject>> PoolManager::GetAllSpawnedFrom(SceneObject& object) const {
    auto known = relObjectPool.find(&object);
    return known == relObjectPool.end() ? std::vector<Ref<SceneObject>>() : known->second->spawned;
}

} // namespace Unitilities::Pools

namespace TolvanEngine::Pool {

void ReportReleasedTwice() {
    engine::LogError("Internal error. Trying to destroy object that is already released to pool.");
}

} // namespace TolvanEngine::Pool
