#include "engine/content/BundleManifest.h"

#include "engine/base/OrderedMap.h"
#include "engine/object/Class.h"

#include <algorithm>

namespace engine {

struct BundleManifest::Entry::Members : MEMBERS(Entry, name, variant, hash, needs) {};

const BundleManifest::Entry* BundleManifest::Find(std::string_view name) const {
    auto found = std::ranges::find(bundles, name, &Entry::name);
    return found == bundles.end() ? nullptr : &*found;
}

std::vector<std::string> BundleManifest::Names() const {
    std::vector<std::string> names;
    for (auto& bundle : bundles) names.push_back(bundle.name);
    return names;
}
std::vector<std::string> BundleManifest::WithVariant() const {
    std::vector<std::string> names;
    for (auto& bundle : bundles)
        if (!bundle.variant.empty()) names.push_back(bundle.name);
    return names;
}
std::vector<std::string> BundleManifest::AllNeeds(std::string_view name) const {
    std::vector<std::string> all;
    if (const Entry* entry = Find(name)) all = entry->needs;
    OrderedSet<std::string> known{std::string(name)};
    std::vector<std::string> result;
    for (size_t i = 0; i < all.size(); ++i) { // the loop adds to `all`
        if (!known.insert(all[i]).second) continue;
        result.push_back(all[i]);
        if (const Entry* entry = Find(all[i])) all.insert(all.end(), entry->needs.begin(), entry->needs.end());
    }
    return result;
}
std::string BundleManifest::Hash(std::string_view name) const {
    const Entry* entry = Find(name);
    return entry ? entry->hash : "";
}

CLASS(BundleManifest, Base<DataAsset>, Member<&BundleManifest::bundles>);

} // namespace engine
