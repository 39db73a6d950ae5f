// Works on whole directory trees. The game itself only needs the first function; the rest is for tools. Functions that
// copy or mirror pass the system's errors on unless noted otherwise.
#pragma once
#include "game/Common.h"

class FileUtility {
public:
    using Path = const std::string&;
    using Names = std::vector<std::string>;
    enum Attribute { ReadOnly = 1, Hidden = 2, Directory = 16 };
    enum class SearchOption { TopDirectoryOnly, AllDirectories };

    // ---- paths
    // "Assets/Resources/ui/icon.png" gives "ui/icon"; "" if it isn't in a folder of resources.
    static std::string GetRelativeResourcesPath(std::string_view fullPath);
    static std::string AbsoluteToRelativePath(Path root, Path absolutePath); // what follows the root's last occurrence
    static bool IsStreamingAssetFile(Path path);
    static bool PathIsDirectory(Path path);
    static bool IsIgnoreFile(Path fileName, const Names& extensions); // ".png"
    static bool IsIgnoreFolder(Path path, const Names& folderNames);

    // ---- listing, sorted by name. A pattern looks like "*.png".
    static Names GetResourcesDirectories();
    static Names DirSearch(Path folder, Path pattern); // a folder's files come before those in its subfolders
    static Names GetFiles(Path folder, Path filter, SearchOption option, char split);
    static Names GetFiles(Path folder, const Names& filters, SearchOption option);
    static Names GetDirectories(Path folder, const Names& filters, SearchOption option);

    // ---- making and deleting
    static bool CreateDirectory(Path path);
    static void DeleteAllChild(Path folder, int sparedAttributes);
    static void DeleteFile(Path folder, Path name); // joined without a separator
    static bool DeleteFiles(Path folder, Path name);
    static bool RemoveEmptyDirectory(Path folder); // including empty folders in it; true if it is gone

    // ---- copying
    static bool CopyFile(Path source, Path target, bool overwrite);
    static void DirectoryCopy(Path source, Path target); // skips ".meta" files; throws if a file exists already
    // Logs errors, and still returns true. `notify` gets each file that was written.
    static bool CopyDirectoryAllChildren(Path source, Path target, const Names& ignoredExtensions = {},
                                         const Names& ignoredFolders = {}, bool overwrite = true,
                                         Action<std::string> notify = {});
    static void SynchronizeDirectory(Path source, Path target);           // newer files in the target are kept
    static void SynchronizeDirectory_IgoreMeta(Path source, Path target); // also keeps ".meta" files at its top
};
