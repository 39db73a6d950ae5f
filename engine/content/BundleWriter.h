// Packs content into bundles, for content servers and tools.
#pragma once
#include <cstdint>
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
    PackedFiles made; // further files that are in no folder; they need nothing
};

struct WrittenBundle {
    std::string name;
    int64_t size = 0;
    uint32_t crc = 0;
};

// Writes each bundle, and the manifest into a bundle of the platform's name, which comes last in the answer. A bundle
// needs another one where a template or data file in it names an asset of the other. Empty when a file can't be read
// or written.
std::vector<WrittenBundle> WriteBundles(const std::string& content, const std::vector<BundlePlan>& plans,
                                        const std::string& folder, const std::string& platform);

} // namespace engine
