// The two halves of a path with "/" in it. Neither looks at any file.
#pragma once
#include <string>
#include <string_view>

namespace engine {

inline std::string FileNameOf(std::string_view path) { return std::string(path.substr(path.rfind('/') + 1)); }

// The part before the last "/"; "" for a bare name.
inline std::string FolderOf(std::string_view path) {
    const size_t slash = path.rfind('/');
    return std::string(path.substr(0, slash == path.npos ? 0 : slash));
}

} // namespace engine
