#include "game/framework/utils/TemplatePools.h"

#include "engine/content/Template.h"
#include "engine/ui/widgets/RecyclingList.h"
#include "game/assets/bundles/AssetCount.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/ResManager.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"

namespace SG {

CLASS(PoolObject, Base<Component>, KEEPS(PoolObject, isPooled), Member<&PoolObject::poolName>);

static void TearOff(SceneObject& object) {
    object.GetTransform().SetParent(nullptr);
    Destroy(&object);
}

void PoolObject::OnDestory() {
    HOOK(this);
    if (!isPooled) PoolTools::Instance().DestoryReturnObjectToPool(this);
}

// ---- one pool

void Pool::Create(const std::string& name, const SceneObject& template_, SceneObject& parent, int initialCount,
                  PoolInflationType type, Ptr<AssetHolder> holder) {
    HOOK(this, name, template_, parent, initialCount, type, holder);
    poolName = name;
    inflationType = type;
    rootObj = &SceneObject::Make(name + "Pool", &parent);
    if (holder) rootObj->GetOrAdd<AssetCount>().UseAsset(holder);

    auto& first = template_.Copy(rootObj.get()).GetOrAdd<PoolObject>();
    first.poolName = name;
    AddObjectToPool(&first);
    populatePool(std::max(initialCount, 1));
}

void Pool::AddObjectToPool(const Ref<PoolObject>& po) {
    HOOK(this, po);
    if (!po) return;
    SceneObject& object = po->Owner();
    if (!rootObj) return TearOff(object);
    object.SetActive(false);
    object.SetName(poolName);
    for (auto* counter : object.GetAllInChildren<AssetCount>(true)) counter->UnLoadImage();
    po->isPooled = true;
    availableObjStack.push_back(po);
    object.GetTransform().SetParent(&rootObj->GetTransform(), false);
}

void Pool::populatePool(int count) {
    HOOK(this, count);
    for (; count > 0 && !availableObjStack.empty() && availableObjStack.back(); --count)
        AddObjectToPool(availableObjStack.back()->Owner().Copy(rootObj.get()).Get<PoolObject>());
}

Ref<SceneObject> Pool::NextAvailableObject(bool autoActive) {
    HOOK_RETURN(this, autoActive);
    std::erase_if(availableObjStack, [](auto& po) { return !po; }); // somebody may have destroyed one
    if (availableObjStack.size() < 2) {
        const int free = int(availableObjStack.size());
        if (free == 0 || !engine::IsListed<PoolInflationType>(int(inflationType))) return nullptr;
        populatePool(inflationType == PoolInflationType::INCREMENT ? 1 : free + std::max(objectsInUse, 0));
    }
    PoolObject& next = *availableObjStack.back();
    availableObjStack.pop_back();
    ++objectsInUse;
    next.isPooled = false;
    if (autoActive) next.Owner().SetActive(true);
    return &next.Owner();
}

void Pool::ReturnObjectToPool(PoolObject& po) {
    HOOK(this, po);
    if (po.poolName != poolName) return;
    --objectsInUse;
    if (!po.isPooled) AddObjectToPool(&po);
}

void Pool::DestoryRetun(const PoolObject& po) {
    HOOK(this, po);
    if (po.poolName == poolName) --objectsInUse;
}

bool Pool::Clear() {
    HOOK_RETURN(this);
    if (!rootObj) return true;
    if (objectsInUse > 0) return false;
    for (auto& po : std::exchange(availableObjStack, {})) {
        if (!po) continue;
        po->isPooled = true;
        Destroy(&po->Owner());
    }
    Destroy(rootObj.get());
    return true;
}

// ---- all pools

PoolTools& PoolTools::Instance() {
    static PerGame<PoolTools> tools;
    return *tools;
}

SceneObject& PoolTools::sceneObject() {
    HOOK_RETURN(this);
    if (!mInstance) {
        mInstance = &SceneObject::Make("PoolTools");
        mInstance->KeepOverScenes();
    }
    return *mInstance;
}

bool PoolTools::PoolIsInited(const std::string& poolName) {
    HOOK_RETURN(this, poolName);
    return poolDict.contains(poolName);
}

void PoolTools::Add(const std::string& poolName, const SceneObject& template_, int size, PoolInflationType type,
                    Ptr<AssetHolder> holder) {
    auto pool = std::make_shared<Pool>();
    pool->Create(poolName, template_, sceneObject(), size, type, std::move(holder));
    poolDict[poolName] = pool;
}

void PoolTools::InitPool(const std::string& poolName, int size, PoolInflationType type) {
    HOOK(this, poolName, size, type);
    auto& assets = Tol::inst().resManager;
    if (PoolIsInited(poolName) || !assets || !assets->IsLoaded(poolName)) return;
    auto holder = assets->GetLoadedAssetHolder(poolName);
    const auto found = engine::Template::Of(holder ? holder->asset.get() : nullptr);
    if (!found) return;
    holder->asset = found; // a template made from a skeleton has no other owner
    Add(poolName, found->Root(), size, type, holder);
}

void PoolTools::InitPool(const std::string& poolName, const SceneObject* template_, int size, PoolInflationType type) {
    HOOK(this, poolName, template_, size, type);
    if (!PoolIsInited(poolName) && template_) Add(poolName, *template_, size, type, nullptr);
}

Ref<SceneObject> PoolTools::GetObjectFromPool(const std::string& poolName, bool autoActive, int autoCreate) {
    HOOK_RETURN(this, poolName, autoActive, autoCreate);
    if (autoCreate > 0) InitPool(poolName, autoCreate, PoolInflationType::INCREMENT);
    auto pool = poolDict.find(poolName);
    return pool == poolDict.end() ? nullptr : pool->second->NextAvailableObject(autoActive);
}

void PoolTools::ReturnObjectToPool(SceneObject* go) {
    HOOK(this, go);
    if (!go) return;
    auto* po = go->Get<PoolObject>();
    auto pool = po ? poolDict.find(po->poolName) : poolDict.end();
    if (pool == poolDict.end()) return TearOff(*go);
    pool->second->ReturnObjectToPool(*po);
}

void PoolTools::ReturnTransformToPool(Transform* t) {
    HOOK(this, t);
    if (!t) return;
    t->Owner().SetActive(false);
    t->SetParent(nullptr, false);
    ReturnObjectToPool(&t->Owner());
}

void PoolTools::DestoryReturnObjectToPool(const PoolObject* po) {
    HOOK(this, po);
    if (!po) return;
    if (auto pool = poolDict.find(po->poolName); pool != poolDict.end()) pool->second->DestoryRetun(*po);
}

void PoolTools::Remove(const std::string& poolName) {
    HOOK(this, poolName);
    if (auto pool = poolDict.find(poolName); pool != poolDict.end() && pool->second->Clear()) poolDict.erase(pool);
}

// ---- cells of recycling lists

namespace {
// A list that is destroyed destroys its cells. If they still counted as in use, the pool would grow by them each time
// the screen is opened.
class ListCell : public Component {
public:
    void OnDestroy() override {
        if (auto* po = Owner().Get<PoolObject>()) po->OnDestory();
    }
};
CLASS(ListCell, Base<Component>);
} // namespace

static SceneObject* TakeCell(engine::RecyclingList& list) {
    auto& tools = PoolTools::Instance();
    const auto& source = list.cellTemplate;
    const std::string name = source && list.cellName.empty() ? source->Name() : list.cellName;
    if (source)
        tools.InitPool(name, source.get(), list.poolSize, PoolInflationType::DOUBLE);
    else
        tools.InitPool(name, list.poolSize, PoolInflationType::INCREMENT);
    auto cell = tools.GetObjectFromPool(name, true, 0);
    if (cell) cell->GetOrAdd<ListCell>();
    return cell.get();
}

[[maybe_unused]] static const bool lists = [] {
    engine::RecyclingList::supply = {
        .take = TakeCell,
        .giveBack = [](SceneObject& cell) { PoolTools::Instance().ReturnObjectToPool(&cell); },
        .filled = [](SceneObject& cell,
                     const Value& entry) { Tol::inst().Notify(NotifyConst::SCROLL_CELL_CONTENT, {&cell, entry}); },
    };
    return true;
}();

} // namespace SG

CLASS(PoolMono, Base<Component>);
