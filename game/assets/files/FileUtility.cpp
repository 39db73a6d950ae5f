#include "game/assets/files/FileUtility.h"

#include "engine/base/Strings.h"
#include "engine/io/Files.h"
#include "game/assets/files/PathUtils.h"

#include <filesystem>
#include <fnmatch.h>

namespace fs = std::filesystem;
using engine::ListFiles, engine::ListFolders;
using Names = FileUtility::Names;

static std::string NameOf(const fs::path& path) {
    return (path.has_filename() ? path : path.parent_path()).filename().string();
}
static std::string Beside(const std::string& source, const std::string& targetFolder) {
    return (fs::path(targetFolder) / NameOf(source)).string();
}

// ---- paths

std::string FileUtility::GetRelativeResourcesPath(std::string_view fullPath) {
    static constexpr std::string_view folder = "/Resources/";
    const size_t at = fullPath.rfind(folder);
    if (at == fullPath.npos || at == 0) return "";
    std::string_view inside = fullPath.substr(at + folder.size());
    return std::string(inside.substr(0, inside.rfind('.')));
}

std::string FileUtility::AbsoluteToRelativePath(Path root, Path absolutePath) {
    std::string path = PathUtils::CleanPathSeparators(absolutePath);
    const size_t at = path.rfind(root);
    if (at == path.npos) return path;
    path.erase(0, at + root.size());
    return path.starts_with('/') ? path.substr(1) : path;
}

bool FileUtility::IsStreamingAssetFile(Path path) {
    const std::string& package = engine::GetFolders().package;
    return !package.empty() &&
           PathUtils::IsUnderDirectory(fs::absolute(path).lexically_normal(), fs::absolute(package));
}

bool FileUtility::PathIsDirectory(Path path) { return engine::FolderExists(path); }

bool FileUtility::IsIgnoreFile(Path fileName, const Names& extensions) {
    return std::ranges::count(extensions, fs::path(fileName).extension().string());
}

bool FileUtility::IsIgnoreFolder(Path path, const Names& folderNames) {
    return std::ranges::count(folderNames, NameOf(path));
}

// ---- listing

static void List(const std::string& folder, const std::string& pattern, bool folders, bool below, Names& found) {
    for (auto& path : folders ? ListFolders(folder) : ListFiles(folder))
        if (fnmatch(pattern.c_str(), NameOf(path).c_str(), 0) == 0) found.push_back(path);
    if (below)
        for (auto& inner : ListFolders(folder))
            if (!fs::is_symlink(inner)) List(inner, pattern, folders, below, found);
}

static Names ListAll(const std::string& folder, const Names& patterns, bool folders, FileUtility::SearchOption option) {
    Names found;
    for (auto& pattern : patterns)
        List(folder, pattern, folders, option == FileUtility::SearchOption::AllDirectories, found);
    return found;
}

Names FileUtility::GetResourcesDirectories() {
    Names found, left{engine::GetFolders().package};
    while (!left.empty()) {
        const std::string folder = std::move(left.back());
        left.pop_back();
        std::error_code error;
        for (auto& entry : fs::directory_iterator(folder, error)) {
            if (!entry.is_directory() || entry.is_symlink()) continue;
            left.push_back(entry.path());
            if (entry.path().filename() == "Resources") found.push_back(PathUtils::CleanPathSeparators(entry.path()));
        }
        if (error) engine::LogError("Directory {0} couldn't be read from.", folder);
    }
    std::ranges::sort(found);
    return found;
}

Names FileUtility::DirSearch(Path folder, Path pattern) {
    return GetFiles(folder, {pattern}, SearchOption::AllDirectories);
}

Names FileUtility::GetFiles(Path folder, Path filter, SearchOption option, char split) {
    return GetFiles(folder, engine::Split(filter, std::string(1, split)), option);
}

Names FileUtility::GetFiles(Path folder, const Names& filters, SearchOption option) {
    return ListAll(folder, filters, false, option);
}

Names FileUtility::GetDirectories(Path folder, const Names& filters, SearchOption option) {
    return ListAll(folder, filters, true, option);
}

// ---- making and deleting

bool FileUtility::CreateDirectory(Path path) { return !path.empty() && engine::CreateFolder(path); }

static int AttributesOf(const std::string& path) {
    const bool writable = (fs::status(path).permissions() & fs::perms::owner_write) != fs::perms::none;
    return (writable ? 0 : FileUtility::ReadOnly) | (NameOf(path).starts_with('.') ? FileUtility::Hidden : 0) |
           (fs::is_directory(path) ? FileUtility::Directory : 0);
}

void FileUtility::DeleteAllChild(Path folder, int sparedAttributes) {
    for (auto& children : {ListFiles(folder), ListFolders(folder)})
        for (auto& child : children)
            if (!(AttributesOf(child) & sparedAttributes)) fs::remove_all(child);
}

void FileUtility::DeleteFile(Path folder, Path name) { engine::DeleteFile(folder + name); }
bool FileUtility::DeleteFiles(Path folder, Path name) { return engine::DeleteFile(engine::PathInside(folder, name)); }

bool FileUtility::RemoveEmptyDirectory(Path folder) {
    if (folder.empty()) throw std::invalid_argument("Directory name is invalid.");
    std::error_code ignored;
    if (!fs::is_directory(fs::symlink_status(folder, ignored))) return false;
    for (auto& inner : ListFolders(folder)) RemoveEmptyDirectory(inner);
    return fs::remove(folder, ignored); // the system refuses one that isn't empty
}

// ---- copying

bool FileUtility::CopyFile(Path source, Path target, bool overwrite) {
    if (!engine::FileExists(source) || source == target) return false;
    CreateDirectory(fs::path(target).parent_path());
    fs::copy_file(source, target, overwrite ? fs::copy_options::overwrite_existing : fs::copy_options::none);
    return true;
}

void FileUtility::DirectoryCopy(Path source, Path target) {
    if (!engine::FolderExists(source)) return;
    const Names folders = ListFolders(source); // the target may be one of them
    fs::create_directories(target);
    for (auto& file : ListFiles(source))
        if (!file.ends_with(".meta")) fs::copy_file(file, Beside(file, target));
    for (auto& folder : folders) DirectoryCopy(folder, Beside(folder, target));
}

bool FileUtility::CopyDirectoryAllChildren(Path source, Path target, const Names& ignoredExtensions,
                                           const Names& ignoredFolders, bool overwrite, Action<std::string> notify) {
    if (IsIgnoreFolder(source, ignoredFolders)) return true;
    try {
        const Names folders = ListFolders(source);
        for (auto& file : ListFiles(source)) {
            const std::string copy = Beside(file, target);
            if (IsIgnoreFile(file, ignoredExtensions) || (!overwrite && fs::exists(copy))) continue;
            if (CopyFile(file, copy, true)) notify(copy);
        }
        for (auto& folder : folders)
            CopyDirectoryAllChildren(folder, Beside(folder, target), ignoredExtensions, ignoredFolders, overwrite,
                                     notify);
    } catch (const fs::filesystem_error& error) { engine::LogError("{0}", error.what()); }
    return true;
}

static void Mirror(const std::string& source, const std::string& target, bool keepMeta) {
    if (!engine::FolderExists(source) || (fs::exists(target) && fs::equivalent(source, target))) return;
    fs::create_directories(target);
    for (auto& file : ListFiles(target))
        if (!engine::FileExists(Beside(file, source)) && !(keepMeta && file.ends_with(".meta"))) fs::remove(file);
    for (auto& folder : ListFolders(target))
        if (!engine::FolderExists(Beside(folder, source))) fs::remove_all(folder);
    for (auto& file : ListFiles(source)) fs::copy_file(file, Beside(file, target), fs::copy_options::update_existing);
    for (auto& folder : ListFolders(source)) Mirror(folder, Beside(folder, target), false);
}

void FileUtility::SynchronizeDirectory(Path source, Path target) { Mirror(source, target, false); }
void FileUtility::SynchronizeDirectory_IgoreMeta(Path source, Path target) { Mirror(source, target, true); }
