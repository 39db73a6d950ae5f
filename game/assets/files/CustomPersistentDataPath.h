// Folders in which the client can keep its files when the platform names none, in order of preference.
#pragma once
#include <string>
#include <string_view>
#include <vector>

class CustomPersistentDataPath {
public:
    static const std::vector<std::string>& persistentDataPaths(); // determined once
    static std::string persistentDataPath();                      // the first, or ""

    static std::string GetPersistentDataPath(const std::vector<std::string>& parts); // "" if it can't be used
    static bool IsDirectoryWritable(const std::string& folder);
    static std::string GetPersistentFile(const std::string& relativePath); // the first that exists, or ""
    static bool FileExists(const std::string& folder, const std::string& relativePath);

    // Overwrites the existing file, else writes to the first folder that accepts it.
    static bool SaveData(const std::string& relativePath, std::string_view bytes);
    static bool SaveData(const std::string& relativePath, std::string_view bytes, size_t firstCandidate);
};
