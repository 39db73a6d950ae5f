// Turns locations into loaded holders: one load per location, however many ask for it; the most urgent first. Finished
// holders are shared until nothing holds them and unused assets are unloaded.
#pragma once
#include "game/assets/loading/AssetLoadingContext.h"
#include "game/framework/core/BetterQueue.h"
#include "game/framework/core/SingletonBehaviour.h"

#include <map>

class AssetLoader : public SingletonBehaviour<AssetLoader> {
public:
    using Callback = AssetLoadingContext::Callback;
    static constexpr const char *defaultLabel = "default", *logtag = "AssetLoader";

    // Starts a load or joins one. The callback may run before this returns. Null once the loader is gone.
    Ptr<AssetLoadingContext> LoadAsset(const AssetLocation& location, Callback callback,
                                       const std::string& label = defaultLabel, int timeout = 0,
                                       bool requestImmediate = false);
    Ptr<AssetHolder> GetAndAcquireLoadedAsset(const AssetLocation& location, const std::string& label); // may be null

    void RequestUnload(Ptr<AssetHolder> holder, const std::string& label); // releases it in the next frame
    void Unload(Ptr<AssetHolder> holder);
    void UnloadUnusedAssets(); // those that nothing holds
    void UnloadALL();

    std::vector<Ptr<AssetHolder>> GetAll() const;
    void Dump() const; // into the log
    int count() const { return int(m_loadedHolders.size()); }
    bool IsLoading() const { return numProcessing > 0; }
    int numProcessing = 0; // excluding those that wait for a download

    void Update() override;
    void OnDestroy() override;

private:
    using Queue = TolvanEngine::DataStructures::BetterQueue<Ptr<AssetLoadingContext>>;

    Routine ProcessLoad(Ptr<AssetLoadingContext> context);
    static bool HasValidCache(const AssetLocation& location);
    static Ptr<AssetHolder> TryLoadImmediate(const AssetLoadingContext& context); // null if it isn't here yet

    OrderedMap<std::string, Ptr<AssetHolder>> m_loadedHolders;           // by the location's hash
    OrderedMap<std::string, Ptr<AssetLoadingContext>> m_loadingContexts; // by the location's hash
    std::map<LoadingPriority, Queue> m_LoadingPriorityQueue;
    std::vector<std::pair<std::string, Ptr<AssetHolder>>> m_unloadingHolders;
    bool m_toBeDestroyed = false;
};
