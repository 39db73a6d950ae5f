#include "game/assets/bundles/AssetDownloader.h"

#include "engine/content/BundleCache.h"
#include "engine/io/Files.h"
#include "engine/io/ThreadPool.h"
#include "engine/io/WebRequest.h"
#include "game/assets/bundles/AssetBundleManager.h"
#include "game/assets/bundles/AssetVersionManager.h"
#include "game/assets/files/PathUtils.h"
#include "game/assets/update/RetryController.h"
#include "game/framework/core/LogManager.h"
#include "game/net/web/Addresses.h"
#include "game/platform/PlatformTools.h"

using enum AssetLocationType;

// ---- one download

const Ptr<AssetDownloadingContext>& AssetDownloadingContext::nullContext() {
    static PerGame<Ptr<AssetDownloadingContext>> done;
    if (!*done) {
        *done = std::make_shared<AssetDownloadingContext>();
        (*done)->finished = true;
    }
    return *done;
}

std::string AssetDownloadingContext::hash() const {
    HOOK_RETURN(this);
    return location.partialPath();
}

void AssetDownloadingContext::ChangePriority(LoadingPriority newPriority) {
    HOOK(this, newPriority);
    priority = newPriority;
}

void AssetDownloadingContext::Finish(bool succeeded) {
    HOOK(this, succeeded);
    std::exchange(OnFinish, {}).Guarded("the end of a download", succeeded);
    finished = true;
}

namespace TolvanEngine {

CLASS(AssetDownloader, Base<Component>, Member<&AssetDownloader::numProcessing>);

static constexpr int FirstWait = 3; // seconds
static constexpr size_t LargestFile = 64 << 20;

Logger& AssetDownloader::logger() { return LogManager::DownloadLogger(); }

static constexpr LogLines Tell{AssetDownloader::logger, AssetDownloader::logtag};

// ---- where things are

std::string AssetDownloader::CachePath() {
    HOOK_RETURN();
    const engine::Folders& folders = engine::GetFolders();
    const bool keepsNothing = folders.persistent.empty() && !folders.temporary.empty();
    return keepsNothing ? folders.temporary : PlatformTools::persistentDataPath();
}

std::string AssetDownloader::GetURL(const AssetLocation& location) {
    HOOK_RETURN(location);
    switch (location.type) {
    case ASSET_BUNDLE:
        return PathUtils::CleanPathSeparators(AssetBundleManager::GetAssetBundleDownloadingURL(location.fileName));
    case FileCache: return PathUtils::CleanPathSeparators(AssetVersionManager::GetFileCacheURL(location));
    default: return location.partialPath();
    }
}

std::string AssetDownloader::GetURLParameter(const AssetLocation& location) {
    HOOK_RETURN(location);
    return "";
}

static std::string Inside(const std::string& folder, std::string_view name) {
    return folder.empty() ? "" : engine::PathInside(folder, name);
}

static std::string PathOfAddress(const std::string& address) {
    const size_t scheme = address.find("://");
    const size_t slash = scheme == address.npos ? scheme : address.find('/', scheme + 3);
    return slash == address.npos ? address : address.substr(slash + 1);
}

std::string AssetDownloader::GetCachePath(const AssetLocation& location) {
    HOOK_RETURN(location);
    switch (location.type) {
    case RESOURCES: return location.partialPath();
    case ASSET_BUNDLE: return GetURL(location);
    case FileCache: return Inside(CachePath(), location.directory.empty() ? location.fileName : location.partialPath());
    default: return Inside(engine::GetFolders().temporary, PathOfAddress(GetURL(location)));
    }
}

bool AssetDownloader::IsCached(const AssetLocation& location) {
    HOOK_RETURN(location);
    switch (location.type) {
    case ASSET_BUNDLE: return AssetBundleManager::IsCached(location.fileName);
    case FileCache:
    case INDEX: return engine::FileSize(GetCachePath(location)) > 0;
    default: return true;
    }
}

// ---- requests

AssetDownloader::Context AssetDownloader::RequestDownload(const AssetLocation& location, Action<bool> callback) {
    HOOK_RETURN(this, location, callback);
    Tell("request download {0}", location.url());
    Context context = std::make_shared<AssetDownloadingContext>(location);
    if (auto known = m_downloadings.find(context->hash()); known != m_downloadings.end()) {
        context = known->second;
        if (location.priority < context->priority) {
            if (std::erase(m_queue[context->priority], context)) m_queue[location.priority].Enqueue(context);
            context->ChangePriority(location.priority);
        }
    } else if (IsCached(location)) {
        callback(true);
        Tell("already download return null {0}", location.url());
        return AssetDownloadingContext::nullContext();
    } else {
        m_downloadings[context->hash()] = context;
        m_queue[location.priority].Enqueue(context);
    }
    context->OnFinish.Add(std::move(callback));
    return context;
}

std::vector<AssetDownloader::Context> AssetDownloader::RequestDownload(const std::vector<AssetLocation>& locations,
                                                                       Action<bool> callback) {
    HOOK_RETURN(this, locations, callback);
    struct Batch {
        size_t loading;
        bool succeeded = true;
    };
    // Counts one more than there are files, so that the batch can't end before all have been requested.
    const Action<bool> one = [callback, batch = std::make_shared<Batch>(Batch{locations.size() + 1})](bool succeeded) {
        batch->succeeded &= succeeded;
        if (--batch->loading == 0) callback(batch->succeeded);
    };
    std::vector<Context> contexts;
    for (auto& location : locations) contexts.push_back(RequestDownload(location, one));
    one(true);
    return contexts;
}

// ---- fetching

void AssetDownloader::Update() {
    HOOK(this);
    while (TryDequeue()) {}
}

bool AssetDownloader::TryDequeue() {
    HOOK_RETURN(this);
    if (numProcessing >= MAX_PROCESSING) return false;
    for (auto& [priority, queue] : m_queue) {
        if (queue.empty()) continue;
        const Context context = queue.Dequeue();
        StartRoutine(context->location.type == ASSET_BUNDLE ? ProcessDownloadByBundleCache(context)
                                                            : ProcessDownload(context));
        return true;
    }
    return false;
}

Routine AssetDownloader::Try(Context context, Attempt attempt) {
    Tell("start download {0}", context->location.url());
    for (RetryController retry(FirstWait, MaxRetryCount);;) {
        context->error.clear();
        try {
            co_await (this->*attempt)(context);
        } catch (const std::exception& thrown) { context->error = thrown.what(); }
        if (context->error.empty()) break;
        context->progress = 0;
        --numProcessing;
        co_await retry.RetryAndWait();
        ++numProcessing;
        if (retry.failed()) break;
        engine::LogInfo("Start Retry: {0} count :{1}", context->location.url(), retry.count());
    }
}

void AssetDownloader::End(const Context& context) {
    m_downloadings.erase(context->hash());
    --numProcessing;
    context->Finish(context->error.empty());
}

template <class Transfer> static engine::Condition Following(Transfer& transfer, AssetDownloadingContext& context) {
    return Until([&] {
        const bool done = transfer.Done();
        context.progress = transfer.Progress();
        return done;
    });
}

Routine AssetDownloader::ProcessDownload(Context context) {
    HOOK_ROUTINE(this, context);
    ++numProcessing;
    co_await Try(context, &AssetDownloader::FetchFile);
    End(context);
}

Routine AssetDownloader::FetchFile(Context context) {
    const AssetLocation& location = context->location;
    const std::string address = GetURL(location) + GetURLParameter(location), path = GetCachePath(location);
    auto fail = [&](const std::string& why) {
        context->error = why;
        logger().LogWarning(logtag, Format("{0}, ({1})", why, address));
    };
    if (path.empty()) co_return fail("there is no place for this file");
    if (!IsWebAddress(address) && !address.starts_with(AssetBundleManager::GetStreamingAssetsPath() + "/"))
        co_return fail("this is not a web address");

    engine::WebRequest request(address);
    request.SetPatience(DOWNLOAD_TIMEOUT);
    request.SetReplyLimit(LargestFile);
    request.Send();
    co_await Following(request, *context);
    if (!request.Error().empty()) co_return fail(request.Error());

    Tell("start write to: {0}", path);
    const auto written = std::make_shared<bool>(false);
    const auto job = engine::RunJob(
        [written, store = AssetVersionManager::Store(request.Reply(), location)] { *written = store(); });
    co_await Until([job] { return job.Done(); });
    Tell("complete download {0}, download({1}), write({2})", path, true, *written);
    if (!*written) fail("cannot write " + path);
}

Routine AssetDownloader::ProcessDownloadByBundleCache(Context context) {
    HOOK_ROUTINE(this, context);
    ++numProcessing;
    co_await Until([] { return engine::BundleCache::Ready() && AssetBundleManager::isInitialized(); });
    const std::string address = context->location.url();
    if (IsWebAddress(address))
        co_await Try(context, &AssetDownloader::FetchBundle);
    else
        context->error = "a bundle of the client's own cannot be fetched: " + address;
    Tell("complete download {0}, download({1}))", address, context->error.empty());
    End(context);
}

Routine AssetDownloader::FetchBundle(Context context) {
    const std::string name = context->location.fileName, address = context->location.url();
    std::string ignored;
    if (auto old = AssetBundleManager::GetLoadedAssetBundle(name, ignored, true)) {
        old->m_ReferencedCount = 1;
        AssetBundleManager::UnloadAssetBundle(name);
    }
    engine::BundleRequest request(address, name, AssetBundleManager::GetVersion(name));
    request.SetPatience(DOWNLOAD_TIMEOUT);
    request.SetRedirectLimit(1);
    request.Send();
    co_await Following(request, *context);
    if (request.Error().empty() && IsCached(context->location)) co_return;
    context->error = Format("{0} , {1}, {2} ,({3}) , isTimeout : {4} ", request.NetworkError(), request.Error(),
                            request.Status(), address, request.TimedOut());
    logger().LogError(logtag, context->error);
}

} // namespace TolvanEngine
