// Folders and files. Failures are returned, never thrown. All but SetFolders can be called from any thread.
#pragma once
#include "engine/base/DateTime.h"
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Folders {
    std::string persistent; // what the client keeps; with "" nothing outlives the run
    std::string temporary;
    std::string package; // the packed content, read-only
    std::string builtIn; // resources that exist before any content, read-only
};

// Creates the persistent and the temporary folder if they are missing; false when that fails. The temporary folder only
// saves time: if it can't be created but a persistent one is set, it becomes "" instead. All folders are "" until this
// is called.
bool SetFolders(Folders folders);
const Folders& GetFolders();
Folders UserFolders(std::string_view application); // where the desktop keeps this user's files of an application

bool ReadFile(const std::string& path, std::string& bytes, size_t limit = size_t(1) << 30);
// Replaces the file in one step: a reader finds the old one or the new one, even after a crash of the client. Only this
// user can read a secret file.
bool WriteFile(const std::string& path, std::string_view bytes, bool secret = false);
bool TakeLackOfRoom(); // whether, since the last call, a write failed because the disk or the user's quota is full

bool FileExists(const std::string& path);
bool FolderExists(const std::string& path);
int64_t FileSize(const std::string& path);                     // -1 when there is none
DateTime LastWriteUtc(const std::string& path);                // "not set" when there is none
bool DeleteFile(const std::string& path);                      // true when there was one
bool DeleteFolder(const std::string& path);                    // with all that is in it
bool MoveFile(const std::string& from, const std::string& to); // replaces an existing one
bool CreateFolder(const std::string& path);                    // with any missing parents
// Full paths, sorted by name.
std::vector<std::string> ListFiles(const std::string& folder, bool withSubfolders = false);
std::vector<std::string> ListFolders(const std::string& folder);

// The path of a name from an untrusted source; "" if it would lead out of the folder.
std::string PathInside(const std::string& folder, std::string_view name);
std::string FileAddress(const std::string& path); // "file:///..."

} // namespace engine
