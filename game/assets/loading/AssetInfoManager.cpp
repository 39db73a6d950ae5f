#include "game/assets/loading/AssetInfoManager.h"

#include "engine/content/Layouts.h"
#include "game/assets/bundles/ContentHost.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/framework/core/LogManager.h"

CLASS(AssetInfoManager, Base<Component>);

// ---- the catalogue

static AssetFileInfo::ObjectType TypeOfFile(std::string_view suffix) {
    using enum AssetObjectType;
    static const std::pair<std::string_view, AssetObjectType> types[] = {
        {".xml", Prefab}, {".svg", Sprite}, {".png", Sprite}, {".jpg", Sprite}, {".jpeg", Sprite}, {".atlas", Sprite},
        {".ogg", Audio},  {".wav", Audio},  {".flac", Audio}, {".txt", Text},   {".json", Text},   {".csv", Text}};
    for (auto& [known, type] : types)
        if (known == suffix) return type;
    return EngineAsset;
}

// Without a catalogue of its own, the content folder is listed. Templates that exist only as lists of widgets belong
// to it too.
Held<AssetFileInfoListScriptableObject> AssetInfoManager::BuiltInCatalogue() {
    auto catalogue = engine::Assets::Load<AssetFileInfoListScriptableObject>(AssetInfoAssetName);
    if (!catalogue) {
        catalogue = engine::MakeAsset<AssetFileInfoListScriptableObject>(AssetInfoAssetName);
        OrderedSet<std::string> names;
        for (auto& [path, name] : engine::Assets::BuiltIn().Contents()) {
            if (!names.insert(name).second) continue; // a figure's picture beside the figure
            AssetFileInfo& info = catalogue->AllAssets.emplace_back("Assets/Resources/" + path);
            info.AssetObjectType = TypeOfFile(info.suffix);
            if (info.baseName != name) info.baseName = info.Resources_RelativePath = name; // one of several in the file
        }
        for (auto& name : engine::Layouts::Names()) {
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
    ready_ = true;
}

Routine AssetInfoManager::InitAssetBundle(Action<const std::exception&> fail) {
    HOOK_ROUTINE(this, fail);
    ready_ = true; // there are no packed bundles to open
    co_return;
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
    const bool valid = ContentHost::Inst() && ContentHost::Inst()->HasValidAssetBundle(info->assetBundlename);
    auto type = AssetLocation::Type::Unknown;
    if (valid && (downloaded || (packed && isOnlyLoadPackAsset())))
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
    holder->RequestRelease(AssetLoader::defaultLabel); // in the next frame, and also if the callback fails
    callback(holder);
}
