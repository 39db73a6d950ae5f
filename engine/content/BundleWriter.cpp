#include "engine/content/BundleWriter.h"

#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Strings.h"
#include "engine/content/BundleFormat.h"
#include "engine/content/Data.h"
#include "engine/content/FolderSource.h"
#include "engine/content/SpriteFile.h"
#include "engine/io/Codec.h"
#include "engine/io/Files.h"
#include "engine/io/Json.h"
#include "engine/io/PathParts.h"
#include "engine/skeleton/SkeletonFile.h"

#include <boost/json/value.hpp>

namespace engine {

std::string PackBundle(const PackedFiles& files) {
    std::string head(bundleformat::magic), body;
    bundleformat::Put(head, uint32_t(files.size()));
    for (auto& [path, bytes] : files) {
        std::string packed = GzipCompress(bytes);
        const std::string& smaller = packed.size() < bytes.size() ? packed : bytes;
        bundleformat::Put(head, uint32_t(path.size()));
        head += path;
        bundleformat::Put(head, uint32_t(smaller.size()));
        bundleformat::Put(head, uint32_t(bytes.size()));
        bundleformat::Put(head, Crc32(bytes));
        body += smaller;
    }
    return head + body;
}

namespace {
// Every text in a file that may be an asset's name.
void CollectNames(const Data& data, OrderedSet<std::string>& names) {
    for (auto& one : Split(data.text, ",", true)) names.insert(Trim(one));
    for (const Data& part : data.parts) CollectNames(part, names);
}
OrderedSet<std::string> NamesIn(const std::string& path, const std::string& bytes) {
    OrderedSet<std::string> names;
    Data root;
    std::string error;
    JsonValue json;
    if (path.ends_with(".xml") && ReadXml(bytes, root, error))
        CollectNames(root, names);
    else if (path.ends_with(".data") && ParseJson(bytes, json))
        CollectNames(TreeOf(json), names);
    else if (const JsonValue* like =
                 path.ends_with(".skeleton") && ParseJson(bytes, json) ? JsonMember(json, "like") : nullptr)
        CollectNames(TreeOf(*like), names);
    return names;
}
std::string AssetName(std::string path) {
    path = path.substr(path.rfind('/') + 1);
    return path.substr(0, path.rfind('.'));
}
} // namespace

std::vector<WrittenBundle> WriteBundles(const std::string& content, const std::vector<BundlePlan>& plans,
                                        const std::string& folder, const std::string& platform) {
    std::vector<WrittenBundle> written;
    auto write = [&](const std::string& name, const std::string& bytes) {
        const std::string path = PathInside(folder, name);
        if (path.empty() || !CreateFolder(FolderOf(path)) || !WriteFile(path, bytes)) {
            LogError("The bundle \"{0}\" can't be written to {1}", name, folder);
            return false;
        }
        written.push_back({name, int64_t(bytes.size()), Crc32(bytes)});
        return true;
    };

    const FolderSource source(content);
    OrderedMap<std::string, std::string> homes; // the bundle of each asset
    for (auto& plan : plans)
        for (auto& file : plan.files) homes.try_emplace(AssetName(file), plan.name);

    JsonWriter manifest(true);
    manifest.BeginObject();
    manifest.Key("class").Write("BundleManifest");
    manifest.Key("bundles").BeginList();
    for (auto& plan : plans) { // drawings take their time
        LogInfo("Packing {0} of {1}: {2}", &plan - plans.data() + 1, plans.size(), plan.name);
        PackedFiles files = plan.made;
        OrderedSet<std::string> needs;
        for (auto& path : plan.files) {
            std::string bytes;
            if (!ReadFile(PathInside(content, path), bytes)) {
                LogError("{0}/{1} can't be read for the bundle \"{2}\"", content, path, plan.name);
                return {};
            }
            for (auto& name : NamesIn(path, bytes))
                if (auto home = homes.find(name); home != homes.end() && home->second != plan.name)
                    needs.insert(home->second);
            if (path.ends_with(".svg"))
                for (auto& file : DrawnForBundle(path, bytes)) files.push_back(std::move(file));
            else if (path.ends_with(".portraits"))
                for (auto& file : PortraitsForBundle(source, path)) files.push_back(std::move(file));
            else
                files.emplace_back(path, std::move(bytes));
            if (path.ends_with(".skeleton"))
                for (auto& file : FigureForBundle(source, path)) files.push_back(std::move(file));
        }
        const std::string packed = PackBundle(files);
        if (!write(plan.name, packed)) return {};
        manifest.BeginObject();
        manifest.Key("name").Write(plan.name);
        manifest.Key("variant").Write(plan.variant);
        manifest.Key("hash").Write(Md5Hex(packed));
        manifest.Key("needs").BeginList();
        for (auto& need : needs) manifest.Write(need);
        manifest.EndList();
        manifest.EndObject();
    }
    manifest.EndList();
    manifest.EndObject();
    if (!write(platform, PackBundle({{"AssetBundleManifest.data", manifest.Text()}}))) return {};
    return written;
}

} // namespace engine
