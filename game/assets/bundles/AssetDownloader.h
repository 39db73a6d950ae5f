// Downloads bundles into the engine's cache, and other files into the client's folder: ten at a time, the most urgent
// first, each tried once more three seconds after a failure. Requests for a file on its way share that download.
#pragma once
#include "game/assets/loading/AssetLocation.h"
#include "game/framework/core/BetterQueue.h"
#include "game/framework/core/IProgressable.h"
#include "game/framework/core/SingletonBehaviour.h"

#include <map>

class Logger;

class AssetDownloadingContext final : public IProgressable { // one download
public:
    explicit AssetDownloadingContext(AssetLocation what = {})
        : location(std::move(what)), priority(location.priority) {}
    static const Ptr<AssetDownloadingContext>& nullContext(); // for what needs no download; already finished

    std::string hash() const; // the file's: all assets of a bundle share it
    void ChangePriority(LoadingPriority newPriority);
    void Finish(bool succeeded);
    float value() const override { return progress; }

    Signal<bool> OnFinish;
    bool finished = false;
    AssetLocation location;
    LoadingPriority priority;
    float progress = 0;
    std::string error; // of the last attempt
};

namespace TolvanEngine {

class AssetDownloader : public SingletonBehaviour<AssetDownloader> {
public:
    using Context = Ptr<AssetDownloadingContext>;
    static constexpr int MAX_PROCESSING = 10, MaxRetryCount = 2;
    static inline int DOWNLOAD_TIMEOUT = 60; // seconds without any data; tests are less patient
    static constexpr const char* logtag = "AssetDownloader";

    static std::string CachePath(); // the folder for downloaded files; "" if there is none
    static std::string GetURL(const AssetLocation& location);
    static std::string GetURLParameter(const AssetLocation& location);
    static std::string GetCachePath(const AssetLocation& location); // "" for a name that leads out of the folder
    static bool IsCached(const AssetLocation& location);

    // Calls back once, perhaps before this returns: true if the file, or all of them, are here.
    Context RequestDownload(const AssetLocation& location, Action<bool> callback);
    std::vector<Context> RequestDownload(const std::vector<AssetLocation>& locations, Action<bool> callback);

    void Update() override;
    bool TryDequeue();
    Routine ProcessDownload(Context context);
    Routine ProcessDownloadByBundleCache(Context context);
    static Logger& logger();

    int numProcessing = 0; // excluding those that wait for their second attempt

private:
    using Attempt = Routine (AssetDownloader::*)(Context); // leaves its error in the context
    Routine Try(Context context, Attempt attempt);
    Routine FetchFile(Context context);
    Routine FetchBundle(Context context);
    void End(const Context& context);

    OrderedMap<std::string, Context> m_downloadings; // waiting or running, by hash
    std::map<LoadingPriority, DataStructures::BetterQueue<Context>> m_queue;
};

} // namespace TolvanEngine

using TolvanEngine::AssetDownloader;
