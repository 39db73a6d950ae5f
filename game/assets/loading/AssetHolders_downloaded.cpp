// The holders for assets in bundles and in downloaded files.
#include "game/assets/loading/AssetHolders.h"

#include "engine/io/Files.h"
#include "engine/io/ThreadPool.h"
#include "game/assets/bundles/AssetBundleManager.h"
#include "game/assets/bundles/AssetIndex.h"
#include "game/assets/loading/AssetLoadingContext.h"
#include "game/framework/core/LogManager.h"
#include "game/framework/utils/MsgPackSerializer.h"

static constexpr LogLines Tell{LogManager::AssetLogger, "AssetHolder"};

static engine::Condition Finished(const engine::Job& job) {
    return Until([job] { return job.Done(); });
}

// ---- from a bundle

Routine CacheAssetBundleHolder::Load(Ptr<AssetLoadingContext> context) {
    const AssetLocation location = context->location;
    Tell("start load CacheAssetBundle {0}", m_AssetbundleName);
    co_await Until([] { return engine::BundleCache::Ready() && !AssetBundleManager::isInitializing(); });
    if (!AssetBundleManager::AssetBundleManifest())
        co_return OnLoadFailed("That AssetBundle does not in the manifest.");

    context->LoadingProgress = 0;
    std::string failure;
    for (int attempt = 1; attempt <= 2; ++attempt) {
        const auto operation = AssetBundleManager::LoadAssetAsync(m_AssetbundleName, m_AssetName, *location.assetType);
        generation_ = AssetBundleManager::state().generation;
        co_await Until([operation] { return operation->IsDone(); });
        asset = operation->GetAsset();
        failure = operation->m_DownloadingError;
        if (failure.empty()) break;
        if (attempt == 1)
            LogManager::AssetLogger().LogError("AssetHolder",
                                               Format("下载错误: {0} 可能CRC 错误 重新重新加载一次", failure));
    }
    Tell("load CacheAssetBundle {0} finish ", m_AssetbundleName);
    context->LoadingProgress = 1;
    if (!failure.empty())
        co_return OnLoadFailed(
            Format("Loaded AssetBundle has Error : {0} , Location : {1}", failure, location.ToString()));
    if (asset)
        OnLoadSuccessed();
    else
        OnLoadFailed(Format("asset is null {0}", location.ToString()));
    if (m_autoRelease) Tell("autoRelease : {0}, holdername: {1}", m_AssetbundleName, AssetName);
    if (m_autoRelease || !asset) GiveBack();
}

void CacheAssetBundleHolder::LoadImmediate(const AssetLocation&) {
    OnLoadFailed("Not support LoadImmediate :" + m_AssetbundleName);
}

void CacheAssetBundleHolder::GiveBack() {
    if (std::exchange(generation_, -1) == AssetBundleManager::state().generation)
        AssetBundleManager::UnloadAssetBundle(m_AssetbundleName);
}

void CacheAssetBundleHolder::Unload() {
    Tell("unload: {0}", m_AssetbundleName);
    GiveBack();
    AssetHolder::Unload();
}

// ---- a file's bytes

Routine FileCacheAssetHolder::Load(Ptr<AssetLoadingContext> context) {
    Tell("start load FileAssetHolder {0} assetype : {1} ", m_FileName, engine::PlainName(*context->location.assetType));
    const std::string path = context->location.cachePath();
    const auto read = std::make_shared<std::optional<std::string>>();
    co_await Finished(engine::RunJob([read, path] {
        if (!engine::ReadFile(path, read->emplace())) read->reset();
    }));
    context->LoadingProgress = 1;
    if (!*read) co_return OnLoadFailed("cannot read " + path);
    bytes = std::move(**read);
    OnLoadSuccessed();
}

void FileCacheAssetHolder::LoadImmediate(const AssetLocation& location) {
    if (!engine::ReadFile(location.cachePath(), bytes)) return OnLoadFailed("cannot read " + location.cachePath());
    OnLoadSuccessed();
}

void FileCacheAssetHolder::Unload() {
    bytes.clear();
    AssetHolder::Unload();
}

// ---- an index

Routine AssetIndexHolder::Load(Ptr<AssetLoadingContext> context) {
    std::string bytes;
    if (!engine::ReadFile(context->location.cachePath(), bytes))
        co_return OnLoadFailed("cannot read " + context->location.cachePath());
    const auto index = std::make_shared<Ptr<AssetIndex>>();
    co_await Finished(
        engine::RunJob([index, bytes] { *index = Rovorovur::MsgPackSerializer::Deserialize<AssetIndex>(bytes); }));
    Take(*index);
}

void AssetIndexHolder::LoadImmediate(const AssetLocation& location) {
    std::string bytes;
    if (!engine::ReadFile(location.cachePath(), bytes)) return OnLoadFailed("cannot read " + location.cachePath());
    Take(Rovorovur::MsgPackSerializer::Deserialize<AssetIndex>(bytes));
}

void AssetIndexHolder::Take(Ptr<AssetIndex> index) {
    auto container = engine::MakeAsset<AssetIndexContainer>("index");
    container->assetIndex = std::move(index);
    asset = container;
}

void AssetIndexHolder::Unload() {
    const auto container = asset;
    AssetHolder::Unload();
    if (container) container->Unload();
}
