#include "game/assets/bundles/AssetVersionManager.h"

#include "engine/io/Files.h"
#include "engine/io/PathParts.h"
#include "engine/io/Preferences.h"
#include "game/assets/bundles/AssetBundleManager.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/AssetLoader.h"
#include "game/assets/update/BuildVersionBindings.h"

using engine::Preferences;

namespace TolvanEngine {

static constexpr const char *NoVersion = "0.0.0.0", *IndexLabel = "asset version";

// ---- versions

std::string AssetVersionManager::AssetVersionSaved() { return Preferences::GetText(SavedKey, NoVersion); }
void AssetVersionManager::SetAssetVersionSaved(const std::string& version) { Preferences::SetText(SavedKey, version); }

Version AssetVersionManager::LatestVersion() {
    auto& latest = Instance().m_LatestVersion;
    if (!latest) latest = Version::OrZero(AssetVersionSaved());
    return *latest;
}

void AssetVersionManager::SetLatestVersion(const Version& version) { Instance().m_LatestVersion = version; }

std::optional<Version> AssetVersionManager::GetLatestAssetVersion(const AssetLocation&) {
    return Instance().m_LatestVersion;
}

std::string AssetVersionManager::BuildAssetVerion() {
    return BuildVersionBindings::GetBuildVersion() + "(" + AssetVersionSaved() + ")";
}

// ---- downloaded files

std::string AssetVersionManager::CacheFolderName() { return AssetBundles::Utility::GetPlatformName(); }

std::string AssetVersionManager::AssetHostDomain() {
    if (!Instance().m_AssetHostDomain) SetAssetHostDomain(AssetBundleManager::GetStreamingAssetsPath());
    return *Instance().m_AssetHostDomain;
}

void AssetVersionManager::SetAssetHostDomain(const std::string& address) {
    Instance().m_AssetHostDomain = address.empty() || address.ends_with('/') ? address : address + "/";
}

std::string AssetVersionManager::GetFileCacheURL(const AssetLocation& location) {
    return AssetHostDomain() + location.partialPath();
}

// A companion file contains the version as text, after one byte with the text's length.
std::string AssetVersionManager::GetCachedVersion(const AssetLocation& location) {
    if (location.type != AssetLocation::Type::FileCache || location.cachePath().empty()) return NoVersion;
    std::string bytes;
    if (!engine::ReadFile(location.cachePath() + VERSION_FILE_EXTENTION, bytes, 128) || bytes.empty()) return NoVersion;
    const std::string text = bytes.substr(1);
    return uint8_t(bytes[0]) == text.size() && Version::Parse(text) ? text : NoVersion;
}

bool AssetVersionManager::UpdateAvailable(const AssetLocation& location) {
    const std::string cached = GetCachedVersion(location);
    const auto latest = GetLatestAssetVersion(location);
    engine::LogInfo("AssetName : {0} CacheVersion : {1} , latestVersion: {2}", location.assetName, cached,
                    latest ? latest->ToString() : "");
    return latest && Version::OrZero(cached) < *latest;
}

std::function<bool()> AssetVersionManager::Store(std::string bytes, const AssetLocation& location) {
    return [bytes = std::move(bytes), path = location.cachePath(), version = LatestVersion().ToString()] {
        return !path.empty() && engine::CreateFolder(engine::FolderOf(path)) && engine::WriteFile(path, bytes) &&
               engine::WriteFile(path + VERSION_FILE_EXTENTION, char(version.size()) + version);
    };
}

void AssetVersionManager::DeleteCache(const AssetLocation& location) {
    const std::string path = location.cachePath();
    if (path.empty()) return;
    engine::DeleteFile(path);
    engine::DeleteFile(path + VERSION_FILE_EXTENTION);
}

// ---- indexes of directories

void AssetVersionManager::UpdateAssetVersionInfo(std::vector<AssetVersionInfo> versionInfoList) {
    m_versionInfoList = std::move(versionInfoList);
    if (autoUpdate) LoadAssetIndex({});
}

std::vector<Ptr<AssetLoadingContext>> AssetVersionManager::LoadAssetIndex(Action<bool> onComplete) {
    if (m_versionInfoList.empty()) {
        onComplete(false);
        return {};
    }
    const Action<bool> one = [onComplete, all = std::make_shared<bool>(true)](bool succeeded) {
        *all = *all && succeeded;
        if (!Instance().isLoading()) onComplete(*all);
    };
    std::vector<Ptr<AssetLoadingContext>> contexts;
    ++loadingCount; // so that the batch can't end before all of it has started
    for (auto& directory : std::vector(m_versionInfoList))
        if (auto context = UpdateVersion(directory, one)) contexts.push_back(context);
    --loadingCount;
    one(true);
    return contexts;
}

Ptr<AssetLoadingContext> AssetVersionManager::UpdateVersion(const AssetVersionInfo& versionInfo,
                                                            Action<bool> onComplete) {
    if (LoadIndexVersion(versionInfo) < versionInfo.m_version || !m_versions.contains(versionInfo.m_name))
        return DownloadAssetIndex(versionInfo, std::move(onComplete));
    onComplete(true);
    return nullptr;
}

Ptr<AssetLoadingContext> AssetVersionManager::DownloadAssetIndex(const AssetVersionInfo& versionInfo,
                                                                 Action<bool> onComplete) {
    ++loadingCount;
    auto loaded = [versionInfo, onComplete](Ptr<AssetHolder> holder) {
        auto& self = Instance();
        --self.loadingCount;
        const engine::Held<AssetIndexContainer> container = dynamic_cast<AssetIndexContainer*>(holder->asset.get());
        holder->Release(IndexLabel);
        if (!container) return onComplete(false);
        const auto previous = std::exchange(self.m_versions[versionInfo.m_name], container->assetIndex);
        SaveIndexVersion(versionInfo);
        self.OnIndexUpdated(versionInfo.m_name, previous, container->assetIndex);
        onComplete(true);
    };
    return AssetLoader::Instance()->LoadAsset(AssetLocation::AssetIndex(versionInfo.m_name, "index"), loaded,
                                              IndexLabel);
}

int AssetVersionManager::GetIndexVersion(const std::string& name) { return Preferences::GetInt(GetSaveKey(name)); }

void AssetVersionManager::SaveIndexVersion(const AssetVersionInfo& versionInfo) {
    Preferences::SetInt(GetSaveKey(versionInfo.m_name), versionInfo.m_version);
    Preferences::Save();
}

int AssetVersionManager::GetVersionForDirectory(const std::string& dir) const {
    auto found = std::ranges::find(m_versionInfoList, dir, &AssetVersionInfo::m_name);
    return found == m_versionInfoList.end() ? 0 : found->m_version;
}

Ptr<AssetIndex> AssetVersionManager::IndexOf(const std::string& directory) const {
    auto found = m_versions.find(directory);
    return found == m_versions.end() ? nullptr : found->second;
}

const AssetIndex::Entry* AssetVersionManager::GetEntry(const AssetLocation& location) const {
    auto index = IndexOf(location.directory);
    return index ? index->Get(location.fileName) : nullptr;
}

std::vector<std::string> AssetVersionManager::GetIds(const std::string& directoryName) const {
    auto index = IndexOf(directoryName);
    return index ? index->getIds() : std::vector<std::string>();
}

int AssetVersionManager::GetLatestVersion(const AssetLocation& location) const {
    if (location.type == AssetLocation::Type::INDEX) return GetVersionForDirectory(location.directory);
    auto* entry = GetEntry(location);
    return entry ? entry->version : 0;
}

} // namespace TolvanEngine
