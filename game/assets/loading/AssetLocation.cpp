#include "game/assets/loading/AssetLocation.h"

#include "engine/io/PathParts.h"
#include "game/assets/bundles/AssetBundleManager.h"
#include "game/assets/bundles/AssetDownloader.h"
#include "game/assets/bundles/AssetVersionManager.h"

AssetLocation AssetLocation::Resources(std::string path, const std::type_info& type, LoadingPriority priority) {
    std::string file = engine::FileNameOf(path);
    return {Type::RESOURCES, &type, priority, std::move(path), "", std::move(file)};
}

AssetLocation AssetLocation::AssetBundle(std::string bundle, std::string asset, const std::type_info& type,
                                         LoadingPriority priority) {
    return {Type::ASSET_BUNDLE, &type, priority, std::move(asset), "", std::move(bundle)};
}

AssetLocation AssetLocation::FileCache(std::string directory, std::string file, const std::type_info& type,
                                       LoadingPriority priority) {
    return {Type::FileCache, &type, priority, file, std::move(directory), file};
}

AssetLocation AssetLocation::Unknown(std::string assetPath, const std::type_info& type, LoadingPriority priority) {
    std::string file = engine::FileNameOf(assetPath);
    return {Type::Unknown, &type, priority, assetPath, assetPath, std::move(file)};
}

AssetLocation AssetLocation::AssetIndex(std::string directory, std::string file) {
    return {Type::INDEX, &typeid(engine::Asset), LoadingPriority::MIDDLE, file, std::move(directory), file};
}

AssetLocation AssetLocation::EditorAsset(std::string assetPath, const std::type_info& type, LoadingPriority priority) {
    AssetLocation location = Unknown(std::move(assetPath), type, priority);
    location.type = Type::EditorAsset;
    return location;
}

std::string AssetLocation::baseName() const { return fileName.substr(0, fileName.rfind('.')); }

std::string AssetLocation::url() const { return AssetDownloader::GetURL(*this); }
std::string AssetLocation::cachePath() const { return AssetDownloader::GetCachePath(*this); }
std::string AssetLocation::version() const { return AssetVersionManager::GetCachedVersion(*this); }
bool AssetLocation::isCached() const { return AssetDownloader::IsCached(*this); }

bool AssetLocation::isExistStreamingAssets() const {
    return type == Type::ASSET_BUNDLE && url().starts_with(AssetBundleManager::GetStreamingAssetsPath());
}
