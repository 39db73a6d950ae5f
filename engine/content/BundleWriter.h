// Packs content into bundles, for content servers and tools.
#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

using PackedFiles = std::vector<std::pair<std::string, std::string>>; // path and bytes
std::string PackBundle(const PackedFiles& files);

struct BundlePlan {
    std::string name;               // "ui", or "ui.hd" with a variant
    std::vector<std::string> files; // paths within the content folder
    std::string variant;
    // Creates further files that aren't on disk; they need no other bundle. It can look up the bundle of any asset.
    std::function<PackedFiles(const std::function<std::string(const std::string&)>& bundleOf)> made = {};
};

struct WrittenBundle {
    std::string name;
    int64_t size = 0;
    uint32_t crc = 0;
};

// Writes each bundle, and the manifest into a bundle with the platform's name, which comes last in the result. A bundle
// needs another if a template or data file in it names an asset of the other. One that would exceed a megabyte is
// continued in further ones, "ui-2" and so on; the files of one asset stay together. The result is empty if a file
// can't be read or written.
std::vector<WrittenBundle> WriteBundles(const std::string& content, const std::vector<BundlePlan>& plans,
                                        const std::string& folder, const std::string& platform);

} // namespace engine
