// Lists a set of bundles. It is the asset "AssetBundleManifest" in the bundle named after the platform.
#pragma once
#include "engine/content/DataAsset.h"

namespace engine {

class BundleManifest : public DataAsset {
public:
    struct Entry {
        std::string name, variant, hash;
        std::vector<std::string> needs; // directly
        struct Members;
    };
    std::vector<Entry> bundles;

    std::vector<std::string> Names() const;
    std::vector<std::string> WithVariant() const;                   // names such as "ui.hd"
    std::vector<std::string> AllNeeds(std::string_view name) const; // indirect ones too, without itself
    std::string Hash(std::string_view name) const;                  // a hash of its content; "" for an unknown one

private:
    const Entry* Find(std::string_view name) const;
};

} // namespace engine
