#include "game/assets/files/PathUtils.h"

#include "engine/base/Log.h"
#include "engine/io/Files.h"

#include <algorithm>
#include <filesystem>

std::string PathUtils::CleanPathSeparators(std::string path) {
    std::ranges::replace(path, '\\', '/');
    return path;
}

bool PathUtils::IsUnderDirectory(const std::string& fullPath, const std::string& folder) {
    return CleanPathSeparators(fullPath).find(CleanPathSeparators(folder) + "/") != std::string::npos;
}

std::string PathUtils::CombinePaths(const std::vector<std::string>& parts) {
    std::filesystem::path path;
    for (auto& part : parts) path /= part;
    return path.string();
}

std::string PathUtils::GetRelativeAssetPathFromFullPath(const std::string& fullPath) {
    std::string path = CleanPathSeparators(fullPath);
    const std::string& data = engine::GetFolders().package;
    if (size_t at = data.empty() ? path.npos : path.find(data); at != path.npos)
        return path.replace(at, data.size(), "Assets");
    engine::LogWarning("Path does not point to a location within Assets: {0}", fullPath);
    return "";
}
