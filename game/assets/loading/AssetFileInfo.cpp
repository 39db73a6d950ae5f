#include "game/assets/loading/AssetFileInfo.h"

#include "engine/content/Template.h"
#include "engine/io/PathParts.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"
#include "game/assets/bundles/AssetVersionManager.h"
#include "game/assets/files/FileUtility.h"
#include "game/assets/files/PathUtils.h"

struct AssetFileInfo::Members : MEMBERS(AssetFileInfo, fileName, baseName, suffix, AssetObjectType, assetPath,
                                        assetBundlename, assetBundleVariant, Resources_RelativePath) {};

CLASS(AssetInfoScriptableObject, Base<engine::DataAsset>);
CLASS(AssetFileInfoListScriptableObject, Base<AssetInfoScriptableObject>,
      Member<&AssetFileInfoListScriptableObject::AllAssets>);

// ---- one asset

AssetFileInfo::AssetFileInfo(std::string path) {
    if (path.ends_with(".meta")) {
        engine::LogError("can't b meta path : {0}", path);
        return;
    }
    assetPath = PathUtils::CleanPathSeparators(std::move(path));
    fileName = engine::FileNameOf(assetPath);
    baseName = fileName.substr(0, fileName.rfind('.'));
    suffix = fileName.substr(baseName.size());
    Resources_RelativePath = FileUtility::GetRelativeResourcesPath(assetPath);
}

static AssetFileInfo::ObjectType TypeOfFile(std::string_view suffix) {
    using enum AssetObjectType;
    static const std::pair<std::string_view, AssetObjectType> types[] = {
        {".xml", Prefab}, {".svg", Sprite}, {".png", Sprite}, {".jpg", Sprite}, {".jpeg", Sprite}, {".atlas", Sprite},
        {".ogg", Audio},  {".wav", Audio},  {".flac", Audio}, {".txt", Text},   {".json", Text},   {".csv", Text}};
    for (auto& [known, type] : types)
        if (known == suffix) return type;
    return EngineAsset;
}

std::vector<AssetFileInfo> AssetFileInfo::AllIn(const engine::AssetSource& content) {
    std::vector<AssetFileInfo> all;
    OrderedSet<std::string> names;
    for (auto& [path, name] : content.Contents()) {
        if (!names.insert(name).second) continue; // a figure's picture has the same name as the figure's file
        AssetFileInfo& info = all.emplace_back(std::string(ResourcesFolder) + path);
        info.AssetObjectType = TypeOfFile(info.suffix);
        if (info.baseName != name) info.baseName = info.Resources_RelativePath = name; // one of several in its file
    }
    return all;
}

const std::type_info& AssetFileInfo::AssetType() const {
    switch (AssetObjectType) {
    case ObjectType::Prefab: return typeid(engine::Template);
    case ObjectType::Texture: return typeid(engine::Texture);
    case ObjectType::Sprite: return typeid(engine::Sprite);
    default: return typeid(engine::Asset); // its file decides
    }
}

AssetLocation AssetFileInfo::GetAssetLocation(AssetLocation::Type type) const {
    switch (type) {
    case AssetLocation::Type::ASSET_BUNDLE:
        return AssetLocation::AssetBundle(assetBundlename, baseName, AssetType(), LoadingPriority::MIDDLE);
    case AssetLocation::Type::RESOURCES:
        return AssetLocation::Resources(Resources_RelativePath, AssetType(), LoadingPriority::MIDDLE);
    case AssetLocation::Type::FileCache:
        return AssetLocation::FileCache(AssetVersionManager::CacheFolderName(), fileName, AssetType(),
                                        LoadingPriority::MIDDLE);
    default: return AssetLocation::Unknown(assetPath, AssetType(), LoadingPriority::MIDDLE);
    }
}

// ---- all of them

void AssetFileInfoListScriptableObject::GetByAllAssets() {
    if (AllAssets.empty()) return;
    for (auto* map : {&AllResources, &AllAssetBundles, &AllUnknows}) map->clear();
    for (const AssetFileInfo& info : AllAssets) {
        if (TryGetInfo(info.baseName)) {
            engine::WriteLog({engine::LogLevel::Exception, "资源assetName 重复 : " + info.assetPath});
            continue;
        }
        const bool resource = !info.Resources_RelativePath.empty(), bundle = !info.assetBundlename.empty();
        if (resource) AllResources[info.baseName] = &info;
        if (bundle) AllAssetBundles[info.baseName] = &info;
        if (!resource && !bundle) AllUnknows[info.baseName] = &info;
    }
}

const AssetFileInfo* AssetFileInfoListScriptableObject::TryGetInfo(std::string_view name) const {
    for (auto* map : {&AllAssetBundles, &AllResources, &AllUnknows})
        if (auto found = map->find(name); found != map->end()) return found->second;
    return nullptr;
}

std::vector<std::string> AssetFileInfoListScriptableObject::GetAllFilePath() const {
    std::vector<std::string> paths;
    for (auto& info : AllAssets) paths.push_back(info.assetPath);
    return paths;
}
