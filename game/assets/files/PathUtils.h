// Paths as texts.
#pragma once
#include <string>
#include <string_view>
#include <vector>

class PathUtils {
public:
    static std::string CleanPathSeparators(std::string path);                             // "/" only
    static bool IsUnderDirectory(const std::string& fullPath, const std::string& folder); // anywhere in the path
    static std::string CombinePaths(const std::vector<std::string>& parts);               // a rooted part starts anew
    // "Assets/..." for a path within the content folder; else a warning and "".
    static std::string GetRelativeAssetPathFromFullPath(const std::string& fullPath);
};
