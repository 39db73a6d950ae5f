// Pools of reusable objects. New code should use `engine::SpawnPool` (engine/content/SpawnPool.h): it belongs to an
// object and is destroyed with it. The others stay for code that uses them by name: the two kinds here, and
// `SG::PoolTools` (TemplatePools.h), whose pools have names and outlive a scene.
//
//   SceneObject& row = *Spawn(rowTemplate, {.customParent = &list});
//   Recycle(row);                                     the next Spawn may return the same one
//
// Copies of a template wait, inactive, in the pool of that template until they are needed. `TolvanEngine::Pool` has one
// for plain objects.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"

namespace Unitilities::Pools {

using engine::Quaternion;

struct SpawnPlace {
    Vector3 position;    // in the world, or relative to the parent if there is one
    Quaternion rotation; // for new ones; reused ones have the template's
    SceneObject* customParent = nullptr;
};

class Pool {
public:
    explicit Pool(Ref<SceneObject> templateObject, Ref<Transform> parentForPooled = nullptr,
                  Ref<Transform> parentForSpawned = nullptr, int prefill = 0);

    void Init(); // forgets all that it has created
    void PreFill() { FillPool(prefillQuantity); }
    void FillPool(int quantity);
    virtual SceneObject& Spawn(const SpawnPlace& place = {});
    void Recycle(SceneObject& object); // does nothing if it is stored already; destroys one from elsewhere
    void ResetInstanceTransform(SceneObject& object);
    void Flush(bool destroyStoredElements); // false: they leave the pool, but stay where they are

    const Ref<SceneObject>& Template() const { return templateObject; }
    const std::vector<Ref<SceneObject>>& Spawned() const { return spawned; }
    bool IsStored(const SceneObject& object) const;

    Ref<SceneObject> templateObject;
    int prefillQuantity = 0;
    Ref<Transform> parentForPooled, parentForSpawned;
    std::vector<Ref<SceneObject>> spawned, stored; // in use, and free; Spawn takes the last free one

    virtual ~Pool() = default;
};

class PoolManager : public SingletonBehaviour<PoolManager> {
public:
    int defaultPrefillQuantity = 0;
    bool createChildForPools = true;  // each pool keeps its objects below an object of its own
    bool forceRecycleCleanup = false; // forgets where a recycled object came from
    std::vector<Ptr<Pool>> pools;     // those listed before OnCreate are set up there

    void OnCreate() override;

    // The pool of a template, created by the first call; later calls don't change it.
    Ptr<Pool> CreatePool(SceneObject& templateObject, Ref<Transform> parentForSpawned, int prefill);
    Ptr<Pool> CreatePool(SceneObject& templateObject, Ref<Transform> parentForSpawned = nullptr) {
        return CreatePool(templateObject, parentForSpawned, defaultPrefillQuantity);
    }
    // Null without a template. Objects without a parent of their own get the parent of the template's first object.
    Ref<SceneObject> Spawn(Ref<SceneObject> templateObject, const SpawnPlace& place = {});
    void Recycle(SceneObject& object); // destroys an object that isn't from a pool
    void ResetInstanceTransform(SceneObject& object);
    void ClearPools(bool deleteChildren);
    std::vector<Ref<SceneObject>> GetAllSpawnedFrom(SceneObject& object) const; // those from the same pool

private:
    Ref<Transform> MakeHolder(const std::string& name);
    void ForgetLost();
    OrderedMap<Ref<SceneObject>, Ptr<Pool>> relObjectPool, relTemplatePool;
};

inline Ptr<Pool> CreatePool(SceneObject& templateObject, Ref<Transform> parentForSpawned, int prefill) {
    return PoolManager::Instance()->CreatePool(templateObject, parentForSpawned, prefill);
}
inline Ptr<Pool> CreatePool(SceneObject& templateObject, Ref<Transform> parentForSpawned = nullptr) {
    return PoolManager::Instance()->CreatePool(templateObject, parentForSpawned);
}
inline Ref<SceneObject> Spawn(Ref<SceneObject> templateObject, const SpawnPlace& place = {}) {
    return PoolManager::Instance()->Spawn(templateObject, place);
}
inline void Recycle(SceneObject& object) { PoolManager::Instance()->Recycle(object); }
inline void ResetInstanceTransform(SceneObject& object) { PoolManager::Instance()->ResetInstanceTransform(object); }

} // namespace Unitilities::Pools

namespace TolvanEngine::Pool {

void ReportReleasedTwice();

template <class T> class ObjectPool {
public:
    explicit ObjectPool(Action<T&> onGet = {}, Action<T&> onRelease = {})
        : m_ActionOnGet(std::move(onGet)), m_ActionOnRelease(std::move(onRelease)) {}

    Ptr<T> Get() {
        if (m_Stack.empty()) {
            m_Stack.push_back(std::make_shared<T>());
            ++countAll_;
        }
        Ptr<T> element = std::move(m_Stack.back());
        m_Stack.pop_back();
        m_ActionOnGet(*element);
        return element;
    }
    void Release(Ptr<T> element) {
        if (!m_Stack.empty() && m_Stack.back() == element) return ReportReleasedTwice(); // or two users would share it
        m_ActionOnRelease(*element);
        m_Stack.push_back(std::move(element));
    }

    int countAll() const { return countAll_; } // all that were ever created
    int countInactive() const { return int(m_Stack.size()); }
    int countActive() const { return countAll() - countInactive(); }

private:
    std::vector<Ptr<T>> m_Stack;
    Action<T&> m_ActionOnGet, m_ActionOnRelease;
    int countAll_ = 0;
};

} // namespace TolvanEngine::Pool
