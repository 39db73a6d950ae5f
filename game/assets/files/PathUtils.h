// Paths as strings.
#pragma once
#include <string>
#include <string_view>
#include <vector>

class PathUtils {
public:
    static std::string CleanPathSeparators(std::string path);                             // "/" only
    static bool IsUnderDirectory(const std::string& fullPath, const std::string& folder); // anywhere in the path
    static std::string CombinePaths(const std::vector<std::string>& parts);               // a rooted part starts over
    // "Assets/..." for a path within the content folder; else logs a warning and returns "".
    static std::string GetRelativeAssetPathFromFullPath(const std::string& fullPath);
};
