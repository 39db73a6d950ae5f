#include "engine/content/SpawnPool.h"

#include "engine/base/Log.h"
#include "engine/object/Class.h"
#include "engine/object/Copier.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"

namespace engine {

SpawnPool& SpawnPool::Make(SceneObject& owner, std::string name) {
    auto& pool = owner.Add<SpawnPool>();
    pool.name_ = std::move(name);
    return pool;
}
SpawnPool* SpawnPool::Find(const SceneObject& owner, std::string_view name) {
    for (SpawnPool* pool : owner.GetAll<SpawnPool>())
        if (pool->name_ == name) return pool;
    return nullptr;
}

bool SpawnPool::Has(const SceneObject& source) const { return waiting_.contains(source.InstanceId()); }

SceneObject& SpawnPool::Copy(const SceneObject& source) { // inactive, so its creation waits for its first use
    SceneObject& copy = Copier::Copy(source);
    copy.SetActive(false);
    copy.GetTransform().SetParent(&GetTransform(), false);
    return copy;
}

void SpawnPool::Prepare(const SceneObject& source, int count) {
    auto& waiting = waiting_[source.InstanceId()];
    while (int(waiting.size()) < count) waiting.emplace_back(&Copy(source));
}

SceneObject& SpawnPool::Spawn(const SceneObject& source, SceneObject& parent) {
    auto& waiting = waiting_[source.InstanceId()];
    SceneObject* object = nullptr;
    while (!object && !waiting.empty()) { // skips those destroyed meanwhile
        object = waiting.front().get();
        waiting.erase(waiting.begin());
    }
    if (!object) object = &Copy(source);
    used_[object->InstanceId()] = source.InstanceId();
    object->GetTransform().SetParent(&parent.GetTransform(), false);
    object->GetTransform().SetAsLast();
    object->SetActive(true);
    return *object;
}

void SpawnPool::Return(SceneObject& spawned) {
    auto used = used_.find(spawned.InstanceId());
    if (used == used_.end()) return LogError("\"{0}\" is not in use from the pool \"{1}\"", spawned.Name(), name_);
    waiting_[used->second].emplace_back(&spawned);
    used_.erase(used);
    spawned.SetActive(false);
    spawned.GetTransform().SetParent(&GetTransform(), false);
}

CLASS(SpawnPool, Base<Component>);

} // namespace engine
