// The lists that describe a set of bundles: the client's own at the start, the content server's during an update.
#include "game/assets/loading/AssetInfoManager.h"

#include "engine/base/Strings.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "game/assets/bundles/AssetBundleManager.h"
#include "game/assets/loading/AssetHolders.h"

using std::runtime_error;

namespace {
// Keeps the catalogue from being used while this lives, which ends even if a routine is stopped early.
class NotReady {
public:
    explicit NotReady(bool& ready) : ready_(ready) { ready_ = false; }
    ~NotReady() { ready_ = true; }

private:
    bool& ready_;
};

AssetLocation InBundleFolder(const std::string& file) {
    return AssetLocation::FileCache(AssetBundleManager::AssetBundleDirectory(), file, typeid(engine::Asset),
                                    LoadingPriority::IMMEDIATE);
}

// Loads the location and passes its holder to `take`; exceptions from that go to `fail`.
Ptr<AssetLoadingContext> LoadList(const AssetLocation& location, AssetInfoManager::Failure fail,
                                  Action<AssetHolder&> take) {
    return AssetLoader::Instance()->LoadAsset(location, [fail, take](Ptr<AssetHolder> holder) {
        try {
            take(*holder);
        } catch (const std::exception& error) { fail(error); }
        holder->Release(AssetLoader::defaultLabel);
    });
}

const std::string& BytesOf(const AssetHolder& holder, const char* before = "") {
    auto* file = dynamic_cast<const FileCacheAssetHolder*>(&holder);
    if (!file || !holder.error.empty()) throw runtime_error(before + holder.error);
    return file->bytes;
}
} // namespace

AssetLocation AssetInfoManager::CacheAssetBundleInfoLocation() {
    HOOK_RETURN();
    return InBundleFolder(AssetBundles::Utility::AssetBundleInfoFileName);
}

AssetLocation AssetInfoManager::CacheManifestLocation() {
    HOOK_RETURN();
    return InBundleFolder(AssetBundleManager::AssetBundleManifestBundleName());
}

bool AssetInfoManager::EnableEditorAsset() {
    HOOK_RETURN();
    return engine::Preferences::GetInt("EnableEditorAssetLoad", 1) == 1;
}

void AssetInfoManager::SetEnableEditorAsset(bool on) {
    HOOK(on);
    engine::Preferences::SetInt("EnableEditorAssetLoad", on);
}

// ---- the client's own

Routine AssetInfoManager::InitAssetBundle(Failure fail) {
    HOOK_ROUTINE(this, fail);
    const NotReady meanwhile(ready_);
    AssetBundleManager::SetSourceAssetBundleURL(AssetBundleManager::AssetBundleStreamingAssetPath());
    if (!AssetBundleManager::HasPackedBundles()) co_return;
    const auto operation = AssetBundleManager::Initialize();
    co_await Until([operation] { return operation->IsDone(); });
    const auto manifest = operation->GetAsset<engine::BundleManifest>();
    AssetBundleManager::SetAssetBundleManifestObject(manifest);
    co_await AssetBundleManager::CheckInstance()->GetPackInAssetBundleInfo(fail);
    if (!manifest)
        fail(runtime_error("AssetInfoManager AssetBundleLoadManifestOperation operation error: " +
                           operation->m_DownloadingError + "manifest: "));
}

// ---- the content server's

Routine AssetInfoManager::LoadAssetHostInfo(Failure fail, Action<float> onProgress) {
    HOOK_ROUTINE(this, fail, onProgress);
    const NotReady meanwhile(ready_);
    isUpdating = true;
    AssetBundleManager::SetSourceAssetBundleURL(AssetBundleManager::AssetBundleHostDomain());
    const auto failed = std::make_shared<bool>(false);
    const Failure noted = [failed, fail](const std::exception& error) {
        *failed = true;
        fail(error);
    };
    for (auto step : {&AssetInfoManager::LoadAssetBundleInfo, &AssetInfoManager::LoadAssetBundleManifest,
                      &AssetInfoManager::LoadDownloadAssetInfo}) {
        for (auto context = (this->*step)(noted); !context->isDone(); co_await NextFrame())
            onProgress(context->LoadingProgress);
        if (*failed) break;
    }
}

Ptr<AssetLoadingContext> AssetInfoManager::LoadAssetBundleInfo(Failure fail) {
    HOOK_RETURN(this, fail);
    return LoadList(CacheAssetBundleInfoLocation(), fail,
                    {this, [this](AssetHolder& holder) { SetAssetBundleInfo(BytesOf(holder)); }});
}

void AssetInfoManager::SetAssetBundleInfo(const std::string& json) {
    HOOK(this, json);
    AssetBundleInfos = AssetBundleInfoList::Read(json);
    AssetBundleManager::SetCRC(AssetBundleInfos->GetAssetBundleCRC());
    AssetBundleManager::SetVersion(AssetBundleInfos->GetAssetBundleCRC());
}

static Held<engine::BundleManifest> ReadManifest(const std::string& bytes) {
    auto bundle = engine::Bundle::Read(bytes, AssetBundleManager::AssetBundleManifestBundleName());
    auto manifest = bundle ? bundle->Take<engine::BundleManifest>(AssetBundleManager::ManifestAssetName) : nullptr;
    if (!manifest) throw runtime_error("the manifest cannot be read");
    const auto names = manifest->Names();
    for (auto& entry : manifest->bundles) {
        auto listed = [&](const std::string& name) { return std::ranges::count(names, name) == 1; };
        if (engine::PathInside(".", entry.name).empty() || !listed(entry.name) ||
            !std::ranges::all_of(entry.needs, listed))
            throw runtime_error("the manifest is wrong about the bundle " + entry.name);
    }
    return manifest;
}

Ptr<AssetLoadingContext> AssetInfoManager::LoadAssetBundleManifest(Failure fail) {
    HOOK_RETURN(this, fail);
    return LoadList(CacheManifestLocation(), fail, [](AssetHolder& holder) {
        // Reads the new manifest first: if it is invalid, nothing is unloaded.
        const auto manifest =
            ReadManifest(BytesOf(holder, "AssetInfoManager LoadAssetBundleManifest FileCacheAssetHolder error: "));
        AssetLoader::Instance()->UnloadALL();
        AssetBundleManager::ClearAll();
        AssetBundleManager::SetAssetBundleManifestObject(manifest);
    });
}

Ptr<AssetLoadingContext> AssetInfoManager::LoadDownloadAssetInfo(Failure fail) {
    HOOK_RETURN(this, fail);
    using Catalogue = AssetFileInfoListScriptableObject;
    const auto location = AssetLocation::AssetBundle(engine::ToLower(AssetInfoAssetBundleName), AssetInfoAssetName,
                                                     typeid(Catalogue), LoadingPriority::IMMEDIATE);
    auto take = [this](AssetHolder& holder) {
        Download_AssetFileInfos = dynamic_cast<Catalogue*>(holder.asset.get());
        if (!Download_AssetFileInfos) throw runtime_error("the catalogue cannot be loaded: " + holder.error);
        Download_AssetFileInfos->GetByAllAssets();
    };
    return LoadList(location, fail, {this, take});
}
