#include "game/assets/loading/AssetLoader.h"

#include "engine/content/Assets.h"
#include "game/assets/bundles/AssetDownloader.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/ResManager.h"
#include "game/facade/Tol.h"
#include "game/framework/core/LogManager.h"

#include <algorithm>

CLASS(AssetLoader, Base<Component>, KEEPS(AssetLoader, numProcessing), Call<&AssetLoader::UnloadUnusedAssets>,
      Call<&AssetLoader::UnloadALL>, Call<&AssetLoader::Dump>, Call<&AssetLoader::count>,
      Call<&AssetLoader::IsLoading>);

static constexpr LogLines Tell{LogManager::AssetLogger, AssetLoader::logtag};

// ---- requests

Ptr<AssetLoadingContext> AssetLoader::LoadAsset(const AssetLocation& location, Callback callback,
                                                const std::string& label, int timeout, bool requestImmediate) {
    HOOK_RETURN(this, location, callback, label, timeout, requestImmediate);
    if (m_toBeDestroyed) return nullptr;
    Tell("LoadAsset {0}", location.cachePath());
    const std::string hash = location.hash();
    if (auto found = m_loadingContexts.find(hash); found != m_loadingContexts.end()) {
        Ptr<AssetLoadingContext> context = found->second;
        if (location.priority < context->location.priority) { // moves it forward in the queue, if it hasn't started yet
            Queue& queue = m_LoadingPriorityQueue[context->location.priority];
            if (std::erase(queue, context)) m_LoadingPriorityQueue[location.priority].Enqueue(context);
            context->location.priority = location.priority;
        }
        context->AddObserver(std::move(callback), timeout, label);
        return context;
    }
    if (Ptr<AssetHolder> holder = GetAndAcquireLoadedAsset(location, label)) {
        callback(holder);
        return AssetLoadingContext::nullContext();
    }
    Ptr<AssetLoadingContext> context = std::make_shared<AssetLoadingContext>(location, label);
    context->AddObserver(std::move(callback), timeout, label);
    if (requestImmediate)
        if (Ptr<AssetHolder> holder = TryLoadImmediate(*context)) {
            context->Finish(holder);
            return context;
        }
    m_loadingContexts[hash] = context;
    m_LoadingPriorityQueue[location.priority].Enqueue(context);
    return context;
}

Ptr<AssetHolder> AssetLoader::GetAndAcquireLoadedAsset(const AssetLocation& location, const std::string& label) {
    HOOK_RETURN(this, location, label);
    auto found = m_loadedHolders.find(location.hash());
    if (found == m_loadedHolders.end()) return nullptr;
    found->second->Acquire(label);
    return found->second;
}

Ptr<AssetHolder> AssetLoader::TryLoadImmediate(const AssetLoadingContext& context) {
    HOOK_RETURN(context);
    if (!HasValidCache(context.location)) return nullptr;
    Ptr<AssetHolder> holder = AssetHolder::Create(context.location, context.label);
    if (holder) holder->LoadImmediate(context.location);
    return holder;
}

bool AssetLoader::HasValidCache(const AssetLocation& location) {
    HOOK_RETURN(location);
    return location.isCached() || location.isExistStreamingAssets();
}

// ---- loading

void AssetLoader::Update() {
    HOOK(this);
    for (bool started = true; started;) { // a load may add a more urgent one
        started = false;
        for (auto& [_, queue] : m_LoadingPriorityQueue) {
            if (queue.empty()) continue;
            StartRoutine(ProcessLoad(queue.Dequeue()));
            started = true;
            break;
        }
    }
    for (auto& [label, holder] : std::exchange(m_unloadingHolders, {})) holder->Release(label);
}

Routine AssetLoader::ProcessLoad(Ptr<AssetLoadingContext> context) {
    HOOK_ROUTINE(this, context);
    const AssetLocation location = context->location;
    const std::string path = location.cachePath();
    Tell("start load asset {0}", path);
    Ptr<AssetHolder> holder = AssetHolder::NULL_();
    std::string error;
    ++numProcessing;
    bool hasCache = HasValidCache(location);
    Tell("hasCache {0}", hasCache);
    if (!hasCache) {
        --numProcessing;
        auto arrived = std::make_shared<bool>(false);
        auto download =
            AssetDownloader::Instance()->RequestDownload(location, [arrived](bool here) { *arrived |= here; });
        while (!download->finished) {
            context->SetdownloadProgress(download->value());
            context->ProcessTimeouts();
            co_await NextFrame();
        }
        ++numProcessing;
        hasCache = *arrived;
        if (!download->error.empty())
            error = "assetloader ProcessLoad download.error: " + download->error + "path: " + path;
    }
    context->SetdownloadProgress(1);
    if (hasCache) {
        if (Ptr<AssetHolder> created = AssetHolder::Create(location, context->label)) {
            holder = created;
            try {
                co_await holder->Load(context);
            } catch (const std::exception& thrown) { holder->error = thrown.what(); }
            if (holder->error.empty())
                Tell("complete LoadAsset {0}", path);
            else
                error = "assetloader ProcessLoad holder.error: " + holder->error + "path: " + path;
        }
    }
    if (!error.empty()) LogManager::AssetLogger().LogError(logtag, Format("{0}, ({1})", error, path));
    --numProcessing;
    m_loadingContexts.erase(location.hash());
    if (error.empty() && holder->asset) m_loadedHolders[location.hash()] = holder;
    // The empty holder is shared by all: it has this error only while those who waited for this load are called back.
    const std::string before = std::exchange(holder->error, error);
    context->Finish(holder);
    if (AssetHolder::IsEmpty(holder.get())) holder->error = before;
}

// ---- releasing

void AssetLoader::RequestUnload(Ptr<AssetHolder> holder, const std::string& label) {
    HOOK(this, holder, label);
    if (!AssetHolder::IsEmpty(holder.get())) m_unloadingHolders.emplace_back(label, std::move(holder));
}

void AssetLoader::Unload(Ptr<AssetHolder> holder) {
    HOOK(this, holder);
    if (AssetHolder::IsEmpty(holder.get())) return;
    holder->Unload();
    m_loadedHolders.erase(holder->hash);
    Tell("unload: {0}", holder->hash);
}

void AssetLoader::UnloadUnusedAssets() {
    HOOK(this);
    if (Tol::inst().resManager) Tol::inst().resManager->CheckAssetInvalidRef();
    for (auto& holder : GetAll())
        if (holder->RefCount() == 0) Unload(holder);
}

void AssetLoader::UnloadALL() {
    HOOK(this);
    for (auto& holder : GetAll()) Unload(holder);
    engine::Assets::UnloadUnused();
}

std::vector<Ptr<AssetHolder>> AssetLoader::GetAll() const {
    HOOK_RETURN(this);
    std::vector<Ptr<AssetHolder>> all;
    for (auto& [_, holder] : m_loadedHolders) all.push_back(holder);
    return all;
}

void AssetLoader::Dump() const {
    HOOK(this);
    for (auto& [_, context] : m_loadingContexts)
        Tell("assetName : {0}, isDone : {1} ", context->location.assetName, context->isDone());
    for (auto& [hash, holder] : m_loadedHolders) Tell("AssetHolder : {0}, refCount : {1} ", hash, holder->RefCount());
}

void AssetLoader::OnDestroy() {
    HOOK(this);
    m_toBeDestroyed = true;
    UnloadALL();
    SingletonBehaviour::OnDestroy();
}
