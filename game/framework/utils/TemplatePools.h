// Pools of reusable objects, by name. All objects of a pool are copies of one template.
//
//   SG::PoolTools::Instance().InitPool("HitNum", 5, SG::PoolInflationType::INCREMENT);   its asset must be loaded
//   auto number = SG::PoolTools::Instance().GetObjectFromPool("HitNum", true, 0);
//   SG::PoolTools::Instance().ReturnObjectToPool(number.get());
//
// The cells of recycling lists come from here, too.
#pragma once
#include "game/Common.h"

class AssetHolder;

namespace SG {

ENUMERATION(PoolInflationType, int, INCREMENT, DOUBLE); // a pool that runs out grows by one object, or doubles

class PoolObject : public Component { // on each object of a pool
public:
    std::string poolName;
    bool isPooled = false; // it is waiting in the pool

    void OnDestory(); // call it when destroying one in use, or its pool can never be removed
};

class Pool {
public:
    void Create(const std::string& name, const SceneObject& template_, SceneObject& parent, int initialCount,
                PoolInflationType type, Ptr<AssetHolder> holder); // keeps the template's asset loaded
    void AddObjectToPool(const Ref<PoolObject>& po);
    void populatePool(int count); // adds copies of the object on top
    Ref<SceneObject> NextAvailableObject(bool autoActive);
    void ReturnObjectToPool(PoolObject& po);
    void DestoryRetun(const PoolObject& po);
    bool Clear(); // false, without doing anything, while some are in use

    std::vector<Ref<PoolObject>> availableObjStack; // the next one last; one always stays, to be copied
    Ref<SceneObject> rootObj;
    PoolInflationType inflationType{};
    std::string poolName;
    int objectsInUse = 0; // one that is returned twice counts twice
};

class PoolTools {
public:
    static PoolTools& Instance();

    SceneObject& sceneObject(); // the parent of all pools, in any scene
    bool PoolIsInited(const std::string& poolName);
    // Does nothing if the pool exists already, or if its asset isn't loaded.
    void InitPool(const std::string& poolName, int size, PoolInflationType type);
    void InitPool(const std::string& poolName, const SceneObject* template_, int size, PoolInflationType type);
    // Null without such a pool; with `autoCreate` above 0, a pool of that size is created first.
    Ref<SceneObject> GetObjectFromPool(const std::string& poolName, bool autoActive, int autoCreate);
    void ReturnObjectToPool(SceneObject* go); // destroys an object that isn't from a pool
    void ReturnTransformToPool(Transform* t);
    void DestoryReturnObjectToPool(const PoolObject* po);
    void Remove(const std::string& poolName); // unless some are in use

    OrderedMap<std::string, Ptr<Pool>> poolDict;
    Ref<SceneObject> mInstance;

private:
    void Add(const std::string& poolName, const SceneObject& template_, int size, PoolInflationType type,
             Ptr<AssetHolder> holder);
};

} // namespace SG

class PoolMono : public Component {}; // marks the object of a pool
