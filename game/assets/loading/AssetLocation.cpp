#include "game/assets/loading/AssetLocation.h"

static std::string FileOf(const std::string& path) { return path.substr(path.rfind('/') + 1); }

AssetLocation AssetLocation::Resources(std::string path, const std::type_info& type, LoadingPriority priority) {
    std::string file = FileOf(path);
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
    std::string file = FileOf(assetPath);
    return {Type::Unknown, &type, priority, assetPath, assetPath, std::move(file)};
}

std::string AssetLocation::baseName() const { return fileName.substr(0, fileName.rfind('.')); }

std::string AssetLocation::url() const { return type == Type::RESOURCES ? assetName : ToString(); }
