#include "game/assets/loading/ResManager.h"

#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/AssetInfoManager.h"
#include "game/assets/loading/LoadEvent.h"
#include "game/assets/loading/PreLoad.h"
#include "game/facade/Tol.h"
#include "game/ui/widgets/ItemNodes.h"

// The hot-fix scripts know it as `self`.
CLASS(ResManager, Base<Component>, KEEPS(ResManager, assetHolderDic), Call<&ResManager::IsLoaded>,
      Call<&ResManager::CheckAssetInvalidRef>, Call<&ResManager::ClearAll>, Call<&ResManager::DontDestroyResLoad>,
      Call<&ResManager::GetExcelRecordName>, Member<&ResManager::waitRelease>);

ResManager::ResManager() = default;
ResManager::~ResManager() = default;

void ResManager::Start() {
    HOOK(this);
    Owner().KeepOverScenes();
}

// ---- loading

static void End(const std::vector<Ptr<LoadEvent>>& waiting, const Ptr<AssetHolder>& holder) {
    for (auto& event : waiting) {
        try {
            if (event) event->LoadEnd(holder);
        } catch (...) { engine::LogException("the end of loading " + holder->AssetName); }
    }
}

void ResManager::LoadRes(const std::string& name, Ptr<LoadEvent> loadEvent, LoadingPriority priority,
                         const std::type_info* type) {
    HOOK(this, name, loadEvent, priority, type);
    if (name.empty()) return;
    Tol::inst().LoadUp();
    if (auto held = assetHolderDic.find(name); held != assetHolderDic.end()) {
        if (held->second->asset) return loadEvent->LoadEnd(Ptr<AssetHolder>(held->second));
        assetHolderDic.erase(held);
    }
    auto [waiting, isFirst] = m_waitLoadDic.try_emplace(name);
    waiting->second.push_back(std::move(loadEvent));
    if (isFirst) TolvanLoadRes(name, priority, type);
}

Ptr<AssetLoadingContext> ResManager::TolvanLoadRes(const std::string& name, LoadingPriority priority,
                                                   const std::type_info* type) {
    HOOK_RETURN(this, name, priority, type);
    auto loaded = [this, name, generation = generation_](Ptr<AssetHolder> holder) {
        if (generation == generation_) Loaded(name, holder);
    };
    return AssetInfoManager::Instance()->LoadOneAsset(name, {this, loaded}, priority, type);
}

void ResManager::Loaded(const std::string& name, const Ptr<AssetHolder>& holder) {
    if (!holder->asset) engine::LogError("holder.asset is null {0}", name);
    if (!AssetHolder::IsEmpty(holder.get()) && assetHolderDic.try_emplace(name, holder).second) {
        holder->AssetName = name;
        holder->Acquire(AssetLoader::defaultLabel);
    }
    auto waiting = m_waitLoadDic.find(name);
    if (waiting == m_waitLoadDic.end()) return;
    const auto events = std::move(waiting->second);
    m_waitLoadDic.erase(waiting); // anything that they request now is a new load
    End(events, holder);
}

Ptr<AssetHolder> ResManager::GetLoadedAssetHolder(const std::string& name) const {
    HOOK_RETURN(this, name);
    auto held = assetHolderDic.find(name);
    return held == assetHolderDic.end() ? nullptr : held->second;
}

// ---- releasing

void ResManager::AssetRelease(Ptr<AssetHolder> holder) {
    HOOK(this, holder);
    if (!holder->asset) return;
    if (waitRelease <= 0) return Forget(holder);
    if (!Owner().ActiveInHierarchy()) return;
    holder->m_waitUnload.Stop();
    holder->m_waitUnload = StartRoutine(ReleaseConfirm(holder));
}

Routine ResManager::ReleaseConfirm(Ptr<AssetHolder> holder) {
    HOOK_ROUTINE(this, holder);
    co_await Seconds(waitRelease);
    if (holder->m_refRealCount() == 0) Forget(holder);
}

void ResManager::Forget(const Ptr<AssetHolder>& holder) {
    holder->m_waitUnload = {};
    auto held = assetHolderDic.find(holder->AssetName);
    if (held == assetHolderDic.end() || held->second != holder) return; // already forgotten, and perhaps loaded again
    assetHolderDic.erase(held);
    holder->Release(AssetLoader::defaultLabel);
}

void ResManager::CheckAssetInvalidRef() {
    HOOK(this);
    std::vector<Ptr<AssetHolder>> unused;
    std::vector<std::string> gone;
    for (auto& [name, holder] : assetHolderDic) {
        if (!holder->asset)
            gone.push_back(name);
        else if (holder->m_refRealCount() == 0 && holder->m_waitUnload.Done())
            unused.push_back(holder);
    }
    for (auto& name : gone) assetHolderDic.erase(name);
    for (auto& holder : unused) AssetRelease(holder);
}

void ResManager::ClearAll() {
    HOOK(this);
    if (m_preLoad) std::exchange(m_preLoad, nullptr)->Unload();
    ++generation_;
    auto waiting = std::exchange(m_waitLoadDic, {});
    assetHolderDic.clear();
    lastTimeDic.clear();
    for (auto& [_, events] : waiting) End(events, AssetHolder::NULL_());
}

// ---- the start

void ResManager::DontDestroyResLoad() {
    HOOK(this);
    if (m_preLoad) return Tol::inst().FinalInitCallBack();
    m_preLoad = std::make_shared<PreLoad>(this);
    for (const char* name : {"audio_ui_onclick", "audio_ui_onclick_1", "ui_eff_revealquality2", EquipitemNode::Asset})
        m_preLoad->AddPreLoadName(name);
    m_preLoad->StartPerLoad([] { Tol::inst().FinalInitCallBack(); });
}

bool ResManager::IsLoaded(const std::string& name) const {
    HOOK_RETURN(this, name);
    return assetHolderDic.contains(name);
}
