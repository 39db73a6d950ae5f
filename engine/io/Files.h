// Folders and files. What goes wrong is an answer. Every call may come from any thread, except SetFolders.
#pragma once
#include "engine/base/DateTime.h"
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Folders {
    std::string persistent; // what the client keeps; "" keeps nothing beyond the run
    std::string temporary;
    std::string package; // the packed content, only read
    std::string builtIn; // resources that are there before any content, only read
};

// Makes the first two where they are missing; false when that fails. What only saves time can be done without: beside
// a persistent folder, a temporary one that can't be made is "". Until it is called all are "".
bool SetFolders(Folders folders);
const Folders& GetFolders();
Folders UserFolders(std::string_view application); // where the desktop keeps an application's files of this user

bool ReadFile(const std::string& path, std::string& bytes, size_t limit = size_t(1) << 30);
// Puts the whole text in place at once: a reader finds the old file or the new one, also after a crash of the client.
// A secret file can be read by this user alone.
bool WriteFile(const std::string& path, std::string_view bytes, bool secret = false);
bool TakeLackOfRoom(); // since the last call a file could not be written because the disk, or the user's part, is full

bool FileExists(const std::string& path);
bool FolderExists(const std::string& path);
int64_t FileSize(const std::string& path);                     // -1 when there is none
DateTime LastWriteUtc(const std::string& path);                // "not set" when there is none
bool DeleteFile(const std::string& path);                      // true when there was one
bool DeleteFolder(const std::string& path);                    // with all that is in it
bool MoveFile(const std::string& from, const std::string& to); // over an existing one
bool CreateFolder(const std::string& path);                    // with all that is missing above it
// Full paths in order of their names.
std::vector<std::string> ListFiles(const std::string& folder, bool withSubfolders = false);
std::vector<std::string> ListFolders(const std::string& folder);

// The path of a name that came from outside; "" when it would lead out of the folder.
std::string PathInside(const std::string& folder, std::string_view name);
std::string FileAddress(const std::string& path); // "file:///..."

} // namespace engine
