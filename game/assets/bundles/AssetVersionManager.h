// Knows which version of the content this device has, which one the content server offers, and for which one each file
// was downloaded: a companion file beside it says that. It also keeps an index of files for each announced directory.
#pragma once
#include "game/assets/bundles/AssetIndex.h"
#include "game/assets/loading/AssetLocation.h"
#include "game/assets/update/Version.h"
#include "game/framework/core/Singleton.h"

class AssetLoadingContext;

namespace TolvanEngine {

struct AssetVersionInfo { // a directory, and the revision of its index
    std::string m_name;
    int m_version = 0;
    const std::string& name() const { return m_name; }
    int version() const { return m_version; }
};

class AssetVersionManager : public Singleton<AssetVersionManager> {
public:
    static constexpr const char *VERSION_FILE_EXTENTION = ".version", *SavedKey = "AssetVersionSaved";

    // ---- versions
    static std::string AssetVersionSaved(); // of the last set that was installed completely
    static void SetAssetVersionSaved(const std::string& version);
    static Version LatestVersion(); // the announced one, else the saved one
    static void SetLatestVersion(const Version& version);
    static std::optional<Version> GetLatestAssetVersion(const AssetLocation& location);
    static std::string BuildAssetVerion(); // "1.0.0(1.0.7)", for the player

    // ---- downloaded files
    static std::string CacheFolderName();
    static std::string AssetHostDomain(); // the content server; the client's own content until one is chosen
    static void SetAssetHostDomain(const std::string& address);
    static std::string GetFileCacheURL(const AssetLocation& location);
    static std::string GetCachedVersion(const AssetLocation& location); // "0.0.0.0" without a valid companion
    static bool UpdateAvailable(const AssetLocation& location);
    // The work of writing a file and its companion, for any thread. It returns whether both were written.
    static std::function<bool()> Store(std::string bytes, const AssetLocation& location);
    static void DeleteCache(const AssetLocation& location);

    // ---- indexes of directories
    void UpdateAssetVersionInfo(std::vector<AssetVersionInfo> versionInfoList);
    std::vector<Ptr<AssetLoadingContext>> LoadAssetIndex(Action<bool> onComplete);
    // Null if the directory's index is up to date.
    Ptr<AssetLoadingContext> UpdateVersion(const AssetVersionInfo& versionInfo, Action<bool> onComplete);
    Ptr<AssetLoadingContext> DownloadAssetIndex(const AssetVersionInfo& versionInfo, Action<bool> onComplete);
    static int LoadIndexVersion(const AssetVersionInfo& versionInfo) { return GetIndexVersion(versionInfo.m_name); }
    static int GetIndexVersion(const std::string& name);
    static void SaveIndexVersion(const AssetVersionInfo& versionInfo);
    static std::string GetSaveKey(const std::string& name) { return name; }
    int GetVersionForDirectory(const std::string& dir) const;
    const AssetIndex::Entry* GetEntry(const AssetLocation& location) const; // null if there is none
    std::vector<std::string> GetIds(const std::string& directoryName) const;
    int GetLatestVersion(const AssetLocation& location) const;
    bool isLoading() const { return loadingCount > 0; }

    int loadingCount = 0;
    std::vector<AssetVersionInfo> m_versionInfoList;
    OrderedMap<std::string, Ptr<AssetIndex>> m_versions;
    Signal<std::string, Ptr<AssetIndex>, Ptr<AssetIndex>> OnIndexUpdated; // the directory, its old index and its new
    bool autoUpdate = false;

private:
    Ptr<AssetIndex> IndexOf(const std::string& directory) const;

    std::optional<Version> m_LatestVersion;
    std::optional<std::string> m_AssetHostDomain;
};

} // namespace TolvanEngine

using TolvanEngine::AssetVersionManager;
