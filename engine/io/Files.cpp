#include "engine/io/Files.h"

#include "engine/io/Codec.h"
#include <algorithm>
#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace engine {

namespace fs = std::filesystem;

static Folders folders;

// An interrupted write leaves "NAME.PROCESS-NUMBER.new" behind. If that process still runs, it is still being written.
static void RemoveLeftovers(const std::string& folder) {
    if (folder.empty()) return;
    for (const std::string& path : ListFiles(folder, true)) {
        if (!path.ends_with(".new")) continue;
        const size_t mark = path.rfind('.', path.size() - 5);
        int process = 0, end = 0;
        if (mark == path.npos || std::sscanf(path.c_str() + mark, ".%9d-%*u.new%n", &process, &end) != 1) continue;
        if (mark + size_t(end) == path.size() && process > 0 && ::kill(process, 0) != 0 && errno == ESRCH)
            ::unlink(path.c_str());
    }
}

bool SetFolders(Folders set) {
    folders = std::move(set);
    RemoveLeftovers(folders.persistent);
    RemoveLeftovers(folders.temporary);
    if (!folders.temporary.empty() && !CreateFolder(folders.temporary)) {
        if (folders.persistent.empty()) return false;
        folders.temporary.clear();
    }
    return folders.persistent.empty() || CreateFolder(folders.persistent);
}

const Folders& GetFolders() { return folders; }

static std::string Home() {
    if (const char* set = std::getenv("HOME"); set && *set) return set;
    const passwd* user = ::getpwuid(::getuid()); // some launchers don't set the variable
    return user ? user->pw_dir : "/tmp";
}

Folders UserFolders(std::string_view application) {
    auto home = [](const char* variable, const char* below) -> std::string {
        if (const char* set = std::getenv(variable); set && *set == '/') return set;
        return Home() + below;
    };
    std::string name = "/" + std::string(application);
    return {home("XDG_DATA_HOME", "/.local/share") + name, home("XDG_CACHE_HOME", "/.cache") + name, "", ""};
}

bool ReadFile(const std::string& path, std::string& bytes, size_t limit) {
    bytes.clear();
    int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return false;
    struct stat info{};
    std::string result;
    bool good = ::fstat(file, &info) == 0 && S_ISREG(info.st_mode) && uint64_t(info.st_size) <= limit;
    if (good) result.resize(size_t(info.st_size));
    for (size_t at = 0; good && at < result.size();) {
        ssize_t count = ::read(file, result.data() + at, result.size() - at);
        if (count > 0)
            at += size_t(count);
        else if (count == 0)
            result.resize(at); // it has been truncated meanwhile
        else
            good = errno == EINTR;
    }
    ::close(file);
    if (good) bytes = std::move(result);
    return good;
}

static std::atomic<bool> lackedRoom;
static void NoteFailure(int error) {
    if (error == ENOSPC || error == EDQUOT || error == EFBIG) lackedRoom = true;
}
bool TakeLackOfRoom() { return lackedRoom.exchange(false); }

bool WriteFile(const std::string& path, std::string_view bytes, bool secret) {
    static std::atomic<unsigned> count;
    std::string fresh = path + "." + std::to_string(::getpid()) + "-" + std::to_string(++count) + ".new";
    int file = ::open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, secret ? 0600 : 0644);
    if (file < 0) {
        NoteFailure(errno);
        return false;
    }
    bool good = true;
    while (good && !bytes.empty()) {
        ssize_t written = ::write(file, bytes.data(), bytes.size());
        if (written >= 0)
            bytes.remove_prefix(size_t(written));
        else
            good = errno == EINTR;
    }
    good = good && ::fdatasync(file) == 0; // or a power cut could leave the new name with an empty file
    if (!good) NoteFailure(errno);
    good = ::close(file) == 0 && good && ::rename(fresh.c_str(), path.c_str()) == 0;
    if (!good) ::unlink(fresh.c_str());
    return good;
}

bool FileExists(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error);
}

bool FolderExists(const std::string& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}

int64_t FileSize(const std::string& path) {
    struct stat info{};
    return ::stat(path.c_str(), &info) == 0 && S_ISREG(info.st_mode) ? int64_t(info.st_size) : -1;
}

DateTime LastWriteUtc(const std::string& path) {
    struct stat info{};
    if (::stat(path.c_str(), &info) != 0) return {};
    return {DateTime::UnixEpoch + int64_t(info.st_mtim.tv_sec) * DateTime::TicksPerSecond + info.st_mtim.tv_nsec / 100};
}

bool DeleteFile(const std::string& path) { return !FolderExists(path) && ::unlink(path.c_str()) == 0; }

bool DeleteFolder(const std::string& path) {
    std::error_code error;
    return FolderExists(path) && fs::remove_all(path, error) > 0 && !error;
}

bool MoveFile(const std::string& from, const std::string& to) {
    return FileExists(from) && ::rename(from.c_str(), to.c_str()) == 0;
}

bool CreateFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    return FolderExists(path);
}

template <class Walk> static std::vector<std::string> List(const std::string& folder, bool folders) {
    std::vector<std::string> found;
    std::error_code error;
    for (Walk at(folder, fs::directory_options::skip_permission_denied, error), end; !error && at != end;
         at.increment(error)) {
        std::error_code unknown;
        if (folders ? at->is_directory(unknown) : at->is_regular_file(unknown)) found.push_back(at->path().string());
    }
    std::sort(found.begin(), found.end());
    return found;
}

std::vector<std::string> ListFiles(const std::string& folder, bool withSubfolders) {
    return withSubfolders ? List<fs::recursive_directory_iterator>(folder, false)
                          : List<fs::directory_iterator>(folder, false);
}

std::vector<std::string> ListFolders(const std::string& folder) { return List<fs::directory_iterator>(folder, true); }

std::string PathInside(const std::string& folder, std::string_view name) {
    if (name.find('\0') != std::string_view::npos) return "";
    for (size_t from = 0; from <= name.size();) { // backslashes count too, since they are converted later
        size_t to = std::min(name.find_first_of("/\\", from), name.size());
        std::string_view part = name.substr(from, to - from);
        if (part.empty() || part == "." || part == "..") return "";
        from = to + 1;
    }
    return folder + "/" + std::string(name);
}

std::string FileAddress(const std::string& path) {
    auto plain = [](unsigned char c) {
        return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
               std::string_view("/-._~=+,@").find(char(c)) != std::string_view::npos;
    };
    return "file://" + PercentEncode(fs::absolute(path).lexically_normal().string(), plain);
}

} // namespace engine
