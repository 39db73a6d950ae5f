// Holds the manifest and the open bundles. It opens a bundle and everything that it depends on, from the client's own
// content or through the cache from the content server, counts its users, and closes it after the last one. A bundle's
// version is its checksum: if the client's own copy has the server's checksum, nothing is downloaded.
//
//   auto operation = AssetBundleManager::LoadAssetAsync("sprites_icons", "gold", typeid(engine::Sprite));
//   co_await Until([operation] { return operation->IsDone(); });
//   ...
//   AssetBundleManager::UnloadAssetBundle("sprites_icons");
#pragma once
#include "engine/content/BundleManifest.h"
#include "engine/io/Device.h"
#include "game/assets/bundles/AssetBundleInfo.h"
#include "game/assets/bundles/AssetBundleLoadOperation.h"

class Logger;

namespace AssetBundles {

struct Utility {
    static constexpr const char *AssetBundlesOutputPath = "AssetBundles",
                                *AssetBundlesOutputPath_Split = "AssetBundles_Split";
    static constexpr const char *AssetBundle_Extension = "assetbundle",
                                *AssetBundleInfoFileName = "AssetBundleInfoFile.json";

    static std::string GetPlatformForAssetBundles(engine::Platform platform); // the name of its folder and its manifest
    static std::string GetPlatformName();
};

class AssetBundleManager : public Component {
public:
    using Name = const std::string&;
    using Names = std::vector<std::string>;
    using BaseURLOverride = Action<Name, std::string&>; // gets a bundle's name, and may set its base address
    enum class LogType { Info, Warning, Error };
    static constexpr const char *logtag = "[AssetBundleManager]", *ManifestAssetName = "AssetBundleManifest";

    // ---- where bundles are
    static std::string GetStreamingAssetsPath(); // the address of the client's own content
    static std::string AssetBundleStreamingAssetPath();
    static std::string StreamingAssetBaseURL();
    static bool HasPackedBundles(); // in the client's own content; usually there are none
    static std::string AssetBundleHostDomain();
    static std::string AssetBundleDirectory(); // "AssetBundles/Linux"
    static std::string EditorAssetBundlesDirectory();
    static std::string AssetBundleManifestBundleName();
    static std::string BaseDownloadingURL();
    static void SetBaseDownloadingURL(std::string url);
    static void SetSourceAssetBundleURL(const std::string& absolutePath);
    static void SetSourceAssetBundleDirectory(const std::string& relativePath);
    static void SetDevelopmentAssetBundleServer();
    static std::string GetAssetBundleBaseDownloadingURL(Name bundleName);
    static std::string GetAssetBundleDownloadingURL(Name assetBundleName);
    static bool isLocalAsset(const std::string& url);

    // ---- the manifest
    static Ref<AssetBundleManager> CheckInstance();
    static Ptr<AssetBundleLoadManifestOperation> Initialize(Name manifestAssetBundleName = Utility::GetPlatformName());
    static Ptr<AssetBundleLoadManifestOperation> LoadManifest(Name manifestAssetBundleName);
    static void SetAssetBundleManifestObject(Held<engine::BundleManifest> manifest); // null is ignored
    static Held<engine::BundleManifest> AssetBundleManifest();
    static void InitAllDependencies();
    static bool isInitializing();
    static bool isInitialized();
    static bool GetInitializeResult(std::string& errorMessage);
    static bool isValid();
    static bool HasValidAssetBundle(Name assetName, Name assetBundleName);
    static bool UsesExternalBundleVariantResolutionMechanism(Name baseAssetBundleName);
    static Names ActiveVariants(); // the preferred one first
    static void SetActiveVariants(Names variants);
    static std::string RemapVariantName(Name assetBundleName);

    // ---- versions
    static void SetCRC(BundleNumbers crc);
    static void SetVersion(BundleNumbers verion);
    static uint32_t GetVersion(Name assetbundleName); // 0 for an unknown bundle
    static uint32_t GetCRC(Name assetbundleName);     // 0 for an unknown bundle
    static bool HasLocalVersion(Name AssetBundleName, uint32_t version);
    static bool isHasLocalVersionAssetBundle(Name assetBundleName);
    Routine GetPackInAssetBundleInfo(Action<const std::exception&> fail);
    static bool IsCached(Name assetBundleName); // true if it opens without a download
    static Names GetAssetbundlesNeedsUpdate();
    Names GetAssetbundlesNeedsUpdate(const engine::BundleManifest& servermanifest,
                                     const engine::BundleManifest& localmanifest);

    // ---- opening. Each call counts as one user of the bundle and of everything that it depends on.
    static Ptr<AssetBundleLoadAssetOperationFull> LoadAssetAsync(Name assetBundleName, Name assetName,
                                                                 const std::type_info& type);
    static Ptr<AssetBundleLoadLevelOperation> LoadLevelAsync(Name assetBundleName, Name levelName, bool isAdditive);
    static void LoadAssetBundle(Name assetBundleName, bool isLoadingAssetBundleManifest = false);
    static bool LoadAssetBundleInternal(Name assetBundleName, bool isLoadingAssetBundleManifest, bool isDependent);
    static void LoadDependencies(Name assetBundleName);
    static Ptr<LoadedAssetBundle> GetLoadedAssetBundle(Name assetBundleName, std::string& error, bool checkdependent);
    static bool IsComing(Name assetBundleName); // it and everything that it depends on are open or being opened
    static bool IsAssetBundleDownloaded(Name assetBundleName);
    static std::string GetDownloadingError(Name assetBundleName);
    // Opens it at once, for assets taken directly from the engine; it stays open until everything is cleared. Null if
    // it would have to be downloaded.
    static Held<engine::Bundle> KeepOpen(Name assetBundleName);

    // ---- closing
    static void UnloadAssetBundle(Name assetBundleName);
    static void UnloadAssetBundleInternal(Name assetBundleName, bool isDependent);
    static void UnloadDependencies(Name assetBundleName);
    static void AddFixReferencedCount(Name name);
    static void RemoveFixReferencedCount(Name name);
    static void ClearAll(); // including the manifest and running operations
    static void ClearAllLoaded();
    static void CleaupAssetBundleAllCache();

    static Logger& logger();
    static void Log(LogType logType, const std::string& text);
    void DumpAllLoadedAssetBundle();
    void Update() override;
    void OnDestroy() override;

    struct State {
        std::string m_BaseDownloadingURL;
        std::vector<BaseURLOverride> overrideBaseDownloadingURL;
        Names m_ActiveVariants; // the preferred one first
        Held<engine::BundleManifest> m_AssetBundleManifest;
        Names AllAssetBundleNames;
        OrderedMap<std::string, Names> m_AllDependencies; // including indirect ones
        BundleNumbers crcDict, VersionDict;               // of the content server's bundles
        BundleNumbers crcDict_PackIn, VersionDict_PackIn; // of the client's own

        OrderedMap<std::string, Ptr<LoadedAssetBundle>> m_LoadedAssetBundles;
        OrderedMap<std::string, int> m_FixReferencedCounts; // includes users who came while it was being opened
        OrderedSet<std::string> keptOpen;
        OrderedMap<std::string, std::string> m_DownloadingErrors;
        OrderedSet<std::string> m_DownloadingBundles;
        std::vector<Ptr<AssetBundleLoadOperation>> m_InProgressOperations;
        int generation = 0; // incremented whenever all bundles are closed: earlier users then have nothing to release
        Ref<AssetBundleManager> Instance;
    };
    static State& state();

private:
    static void ProcessFinishedOperation(const Ptr<AssetBundleLoadOperation>& operation);
};

} // namespace AssetBundles

using AssetBundles::AssetBundleManager;
