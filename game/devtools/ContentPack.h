// Packs a content folder for a content server: a bundle for each subject, the catalogue, the manifest and the info
// file, all in "OUT/AssetBundles/Linux". The same files give the same bytes, so players fetch only what has changed.
#pragma once
#include <string>
#include <vector>

struct ContentPack {
    // By default the version is the time of packing; the last version stays if nothing has changed.
    static ContentPack Write(const std::string& content, const std::string& out, const std::string& version = "");

    std::string fault; // empty if all is written
    std::string version;
    size_t bundles = 0;
    std::vector<std::string> changed; // the bundles that are new or differ from those that were there
};
