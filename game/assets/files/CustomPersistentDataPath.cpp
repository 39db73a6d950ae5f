#include "game/assets/files/CustomPersistentDataPath.h"

#include "engine/base/Log.h"
#include "engine/io/Device.h"
#include "engine/io/Files.h"
#include "engine/io/PathParts.h"
#include "engine/object/PerGame.h"

#include <algorithm>

// ---- folders

static std::vector<std::string> FindPaths() {
    using Folder = CustomPersistentDataPath;
    const std::string id = engine::ThisDevice().packageId;
    const std::vector<std::vector<std::string>> kinds[] = {
        {{"storage", "emulated", "0", "Android", "data", id, "files"}, {"data", "data", id, "files"}},
        {{"storage", "sdcard0", "Android", "data", id, "files"},
         {"storage", "sdcard1", "Android", "data", id, "files"},
         {"mnt", "sdcard", "Android", "data", id, "files"}}};
    std::vector<std::string> found;
    for (auto& kind : kinds)
        for (auto& parts : kind)
            if (std::string path = Folder::GetPersistentDataPath(parts); !path.empty()) {
                found.push_back(path);
                break;
            }
    const std::string& platform = engine::GetFolders().persistent;
    if (!platform.empty() && std::ranges::find(found, platform) == found.end()) found.push_back(platform);
    return found;
}

const std::vector<std::string>& CustomPersistentDataPath::persistentDataPaths() {
    static engine::PerGame<std::optional<std::vector<std::string>>> paths;
    if (!*paths) *paths = FindPaths();
    return **paths;
}

std::string CustomPersistentDataPath::persistentDataPath() {
    return persistentDataPaths().empty() ? "" : persistentDataPaths().front();
}

std::string CustomPersistentDataPath::GetPersistentDataPath(const std::vector<std::string>& parts) {
    std::string path;
    for (auto& part : parts) path += "/" + part;
    if (!engine::FolderExists(engine::FolderOf(path))) return "";
    if (!engine::FolderExists(path)) {
        engine::LogInfo("creating directory: {0}", path);
        engine::CreateFolder(path);
    }
    if (IsDirectoryWritable(path)) return path;
    engine::LogWarning("persistent data path not writable: {0}", path);
    return "";
}

bool CustomPersistentDataPath::IsDirectoryWritable(const std::string& folder) {
    if (!engine::FolderExists(folder)) return false;
    const std::string probe = folder + "/.writable";
    if (!engine::WriteFile(probe, "")) return false;
    engine::DeleteFile(probe);
    return true;
}

// ---- files

bool CustomPersistentDataPath::FileExists(const std::string& folder, const std::string& relativePath) {
    const std::string path = engine::PathInside(folder, relativePath);
    return !path.empty() && engine::FileExists(path);
}

std::string CustomPersistentDataPath::GetPersistentFile(const std::string& relativePath) {
    if (relativePath.empty()) return "";
    for (auto& folder : persistentDataPaths())
        if (FileExists(folder, relativePath)) return engine::PathInside(folder, relativePath);
    return "";
}

static bool Write(const std::string& path, std::string_view bytes) {
    if (engine::WriteFile(path, bytes)) return true;
    engine::LogWarning("couldn't save data to: {0}", path);
    return false;
}

// Returns where it was written; "" if no folder accepts it.
static std::string WriteInto(const std::vector<std::string>& folders, size_t first, const std::string& relativePath,
                             std::string_view bytes) {
    for (size_t i = first; i < folders.size(); ++i) {
        const std::string path = engine::PathInside(folders[i], relativePath);
        if (path.empty()) continue;
        if (!engine::FolderExists(engine::FolderOf(path))) {
            engine::LogInfo("creating directory: {0}", engine::FolderOf(path));
            engine::CreateFolder(engine::FolderOf(path));
        }
        if (Write(path, bytes)) return path;
    }
    engine::LogWarning("couldn't save data to any persistent data path");
    return "";
}

bool CustomPersistentDataPath::SaveData(const std::string& relativePath, std::string_view bytes) {
    const std::string old = GetPersistentFile(relativePath);
    if (!old.empty() && Write(old, bytes)) return true;
    const std::string fresh = WriteInto(persistentDataPaths(), 0, relativePath, bytes);
    if (!fresh.empty() && fresh != old) engine::DeleteFile(old); // or it would still be found first
    return !fresh.empty();
}

bool CustomPersistentDataPath::SaveData(const std::string& relativePath, std::string_view bytes,
                                        size_t firstCandidate) {
    return !WriteInto(persistentDataPaths(), firstCandidate, relativePath, bytes).empty();
}
