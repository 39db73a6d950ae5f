// Knows where the asset of a name lives, and has it loaded from there. Names in downloaded bundles come before those in
// packed ones, and these before the built-in resources.
#pragma once
#include "game/assets/loading/AssetFileInfo.h"
#include "game/assets/loading/AssetLoader.h"

class AssetInfoManager : public SingletonBehaviour<AssetInfoManager> {
public:
    using Callback = AssetLoader::Callback;
    static constexpr const char *AssetInfoAssetName = "AssetFileInfoListScriptableObject", *logtag = "AssetInfo";

    static bool isReady();      // the catalogue can be used
    void InitializeResources(); // the built-in catalogue; raises an error if there is none
    Routine InitAssetBundle(Action<const std::exception&> fail);

    bool IsHaveAsset(const std::string& name);
    const AssetFileInfo* TryGetAssetFileInfo(const std::string& name); // or none
    bool isOnlyLoadPackAsset() const { return !Download_AssetFileInfos && Native_AssetFileInfos; }

    // The callback gets the holder, perhaps before this returns. Whoever wants to keep the asset acquires it there.
    // Without such a name it gets AssetHolder::NULL_.
    Ptr<AssetLoadingContext> LoadOneAsset(const std::string& name, Callback callback, LoadingPriority priority,
                                          const std::type_info* loadType = nullptr);
    Ptr<AssetLoadingContext> LoadAsset(const AssetLocation& location, Callback callback);

    Held<AssetFileInfoListScriptableObject> Native_AssetFileInfos, Download_AssetFileInfos;

private:
    static Held<AssetFileInfoListScriptableObject> BuiltInCatalogue();
    void LoadFinish(Ptr<AssetHolder> holder, const Callback& callback);

    bool ready_ = false;
};
