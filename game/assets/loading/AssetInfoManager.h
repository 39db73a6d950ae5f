// Knows where each named asset is, and loads it from there. A name is looked up in the downloaded bundles first, then
// in the packed ones, then among the built-in resources.
#pragma once
#include "game/assets/loading/AssetFileInfo.h"
#include "game/assets/loading/AssetLoader.h"

class AssetBundleInfoList;
namespace engine {
class Bundle;
}

class AssetInfoManager : public SingletonBehaviour<AssetInfoManager> {
public:
    using Callback = AssetLoader::Callback;
    using Failure = Action<const std::exception&>;
    static constexpr const char *AssetInfoAssetName = "AssetFileInfoListScriptableObject", *logtag = "AssetInfo";
    static constexpr const char* AssetInfoAssetBundleName = "AssetFileInfoListScriptableObject.assetbundle";

    static bool isReady();                 // the catalogue can be used
    void InitializeResources();            // the built-in catalogue; throws if there is none
    Routine InitAssetBundle(Failure fail); // the bundles in the client's own content, if there are any

    // ---- the content server's lists, through the cache. The first failure ends the update.
    Routine LoadAssetHostInfo(Failure fail, Action<float> onProgress);
    Ptr<AssetLoadingContext> LoadAssetBundleInfo(Failure fail);
    Ptr<AssetLoadingContext> LoadAssetBundleManifest(Failure fail); // unloads every asset and bundle
    Ptr<AssetLoadingContext> LoadDownloadAssetInfo(Failure fail);
    void SetAssetBundleInfo(const std::string& json); // throws if it isn't such a list
    static AssetLocation CacheAssetBundleInfoLocation();
    static AssetLocation CacheManifestLocation();
    Ptr<AssetBundleInfoList> AssetBundleInfos;
    // True from the loading of those lists until all their bundles are here. Meanwhile built-in assets are preferred,
    // so that the update's own screens download nothing before the player has agreed.
    bool isUpdating = false;

    // ---- assets by name
    static bool IsOnlyBuiltIn(std::string_view name); // it never comes from a bundle
    static bool EnableEditorAsset();                  // a preference that only scripts use
    static void SetEnableEditorAsset(bool on);
    bool IsHaveAsset(const std::string& name);
    const AssetFileInfo* TryGetAssetFileInfo(const std::string& name); // null if there is none
    bool isOnlyLoadPackAsset() const { return !Download_AssetFileInfos && Native_AssetFileInfos; }

    // The callback gets the holder, perhaps before this returns. To keep the asset, acquire it there. For an unknown
    // name it gets AssetHolder::NULL_.
    Ptr<AssetLoadingContext> LoadOneAsset(const std::string& name, Callback callback, LoadingPriority priority,
                                          const std::type_info* loadType = nullptr);
    Ptr<AssetLoadingContext> LoadAsset(const AssetLocation& location, Callback callback);

    Held<AssetFileInfoListScriptableObject> Native_AssetFileInfos, Download_AssetFileInfos;

private:
    static Held<AssetFileInfoListScriptableObject> BuiltInCatalogue();
    const AssetFileInfo* InBundle(const std::string& name) const;
    Held<engine::Bundle> HomeOf(std::string_view name) const;
    void LoadFinish(Ptr<AssetHolder> holder, const Callback& callback);

    bool ready_ = false;
};
