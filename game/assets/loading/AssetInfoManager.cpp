#include "game/assets/loading/AssetInfoManager.h"

#include "engine/io/PathParts.h"
#include "game/assets/bundles/AssetBundleManager.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/framework/core/LogManager.h"
#include "game/ui/kit/Layouts.h"

CLASS(AssetInfoManager, Base<Component>, KEEPS(AssetInfoManager, Native_AssetFileInfos, Download_AssetFileInfos),
      Call<&AssetInfoManager::isReady>, Call<&AssetInfoManager::IsHaveAsset>,
      Call<&AssetInfoManager::isOnlyLoadPackAsset>, Call<&AssetInfoManager::EnableEditorAsset>,
      Call<&AssetInfoManager::SetEnableEditorAsset>);

// ---- the catalogue

// If there is no catalogue file, the content folder is listed. That includes templates that exist only as lists of
// widgets.
Held<AssetFileInfoListScriptableObject> AssetInfoManager::BuiltInCatalogue() {
    const auto file = engine::Assets::BuiltIn().Load(AssetInfoAssetName, typeid(AssetFileInfoListScriptableObject));
    Held catalogue(dynamic_cast<AssetFileInfoListScriptableObject*>(file.get()));
    if (!catalogue) {
        catalogue = engine::MakeAsset<AssetFileInfoListScriptableObject>(AssetInfoAssetName);
        catalogue->AllAssets = AssetFileInfo::AllIn(engine::Assets::BuiltIn());
        for (auto& name : Layouts::Names()) {
            if (engine::Assets::Has(name)) continue;
            AssetFileInfo& info = catalogue->AllAssets.emplace_back("Assets/Resources/" + name + ".xml");
            info.AssetObjectType = AssetObjectType::Prefab;
        }
    }
    catalogue->GetByAllAssets();
    return catalogue;
}

bool AssetInfoManager::isReady() {
    HOOK_RETURN();
    return hasInstance() && Instance()->ready_;
}

void AssetInfoManager::InitializeResources() {
    HOOK(this);
    Native_AssetFileInfos = BuiltInCatalogue();
    if (Native_AssetFileInfos->AllAssets.empty()) {
        Native_AssetFileInfos = nullptr;
        throw std::runtime_error("there are no built-in resources");
    }
    engine::Bundle::HomeFinder() = [self = Ref<AssetInfoManager>(this)](std::string_view name) {
        return self ? self->HomeOf(name) : nullptr;
    };
    ready_ = true;
}

const AssetFileInfo* AssetInfoManager::TryGetAssetFileInfo(const std::string& name) {
    HOOK_RETURN(this, name);
    if (!Native_AssetFileInfos) Native_AssetFileInfos = BuiltInCatalogue();
    const AssetFileInfo* found = Download_AssetFileInfos ? Download_AssetFileInfos->TryGetInfo(name) : nullptr;
    return found ? found : Native_AssetFileInfos->TryGetInfo(name);
}

bool AssetInfoManager::IsHaveAsset(const std::string& name) {
    HOOK_RETURN(this, name);
    return TryGetAssetFileInfo(name);
}

// ---- loading

static const AssetFileInfo* In(const OrderedMap<std::string, const AssetFileInfo*>& map, const std::string& name) {
    auto found = map.find(name);
    return found == map.end() ? nullptr : found->second;
}

bool AssetInfoManager::IsOnlyBuiltIn(std::string_view name) {
    static constexpr std::string_view names[] = {
        "ClientSettings", "GameSetting", "ServiceScript",   AssetInfoAssetName, // a download must not change these
        "StartPicture",   "TolvanKing",  "GUIScreenManager"};                   // used before there is an update
    return std::ranges::count(names, name);
}

// The record of a name that is to be loaded from a bundle, or null.
const AssetFileInfo* AssetInfoManager::InBundle(const std::string& name) const {
    auto& catalogue = Download_AssetFileInfos ? Download_AssetFileInfos : Native_AssetFileInfos;
    const AssetFileInfo* info = catalogue ? In(catalogue->AllAssetBundles, name) : nullptr;
    if (!info || IsOnlyBuiltIn(name) || (isUpdating && In(Native_AssetFileInfos->AllResources, name))) return nullptr;
    return AssetBundleManager::HasValidAssetBundle(name, info->assetBundlename) ? info : nullptr;
}

// Opens the bundle that contains the asset, or returns null. The engine may also ask by the file's name or its path.
Held<engine::Bundle> AssetInfoManager::HomeOf(std::string_view name) const {
    const std::string file(engine::FileNameOf(name));
    const AssetFileInfo* info = InBundle(file);
    if (!info && file.find('.') != file.npos) info = InBundle(file.substr(0, file.rfind('.')));
    return info ? AssetBundleManager::KeepOpen(info->assetBundlename) : nullptr;
}

Ptr<AssetLoadingContext> AssetInfoManager::LoadOneAsset(const std::string& name, Callback callback,
                                                        LoadingPriority priority, const std::type_info* loadType) {
    HOOK_RETURN(this, name, callback, priority, loadType);
    if (!Native_AssetFileInfos) Native_AssetFileInfos = BuiltInCatalogue();
    const AssetFileInfo* inResources = In(Native_AssetFileInfos->AllResources, name);
    const AssetFileInfo* packed = In(Native_AssetFileInfos->AllAssetBundles, name);
    const AssetFileInfo* downloaded =
        Download_AssetFileInfos ? In(Download_AssetFileInfos->AllAssetBundles, name) : nullptr;
    const AssetFileInfo* info = downloaded ? downloaded : packed ? packed : inResources;
    Logger& logger = LogManager::AssetLogger();
    if (!info) {
        logger.LogError(logtag, "找不到资源列表里的资源 : " + name);
        callback(AssetHolder::NULL_());
        return AssetLoadingContext::nullContext();
    }
    auto type = AssetLocation::Type::Unknown;
    if (InBundle(name))
        type = AssetLocation::Type::ASSET_BUNDLE;
    else if (inResources) {
        type = AssetLocation::Type::RESOURCES;
        info = inResources;
    } else
        logger.LogError(logtag, "既不是resourcese 也不是assetbundle : " + info->assetPath);
    logger.LogFormat(engine::LogLevel::Information, logtag, "加载的 AssetLocation.Type : {0} Path : {1}",
                     engine::NameOfValue(type), info->assetPath);
    AssetLocation location = info->GetAssetLocation(type);
    if (loadType) location.assetType = loadType;
    location.priority = priority;
    return LoadAsset(location, std::move(callback));
}

Ptr<AssetLoadingContext> AssetInfoManager::LoadAsset(const AssetLocation& location, Callback callback) {
    HOOK_RETURN(this, location, callback);
    auto finish = [this, callback](Ptr<AssetHolder> holder) {
        if (!holder->error.empty()) LogManager::AssetLogger().LogError(logtag, "Load Asset Faild : " + holder->error);
        LoadFinish(holder, callback);
    };
    return AssetLoader::Instance()->LoadAsset(location, {this, finish});
}

void AssetInfoManager::LoadFinish(Ptr<AssetHolder> holder, const Callback& callback) {
    HOOK(this, holder, callback);
    holder->RequestRelease(AssetLoader::defaultLabel); // in the next frame, even if the callback throws
    callback(holder);
}
