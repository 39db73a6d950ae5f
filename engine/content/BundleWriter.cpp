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
#include <map>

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

// What a bundle has for a content file: drawings are included as pixels.
PackedFiles FilesFor(const FolderSource& source, const std::string& path, const std::string& bytes) {
    PackedFiles files;
    if (path.ends_with(".svg"))
        files = DrawnForBundle(path, bytes);
    else if (path.ends_with(".portraits"))
        files = PortraitsForBundle(source, path);
    else
        files = {{path, bytes}};
    if (path.ends_with(".skeleton"))
        for (auto& file : FigureForBundle(source, path)) files.push_back(std::move(file));
    return files;
}

// An interrupted download starts again from the beginning, so slow or unreliable connections need small bundles.
constexpr size_t Largest = 1 << 20;

struct Part {
    const BundlePlan* plan;
    std::string name;
    PackedFiles files = {};
    OrderedSet<std::string> names = {}; // names mentioned in its files
    size_t size = 0;
};

using Homes = std::map<std::string, std::string>; // the bundle of each asset

// "ui-2.assetbundle". No other bundle gets such a name.
std::string Numbered(std::string name, size_t number) {
    return name.insert(std::min(name.find('.'), name.size()), "-" + std::to_string(number));
}

// Divides a plan into parts, each as large as allowed, and adds them to `parts`. False if a file can't be read.
bool Divide(const BundlePlan& plan, const FolderSource& content, std::vector<Part>& parts, Homes& homes) {
    std::map<std::string, size_t> places; // the part of each asset in this plan; other plans may have it, too
    size_t number = 1;
    parts.push_back({&plan, plan.name});
    for (auto& path : plan.files) {
        std::string bytes;
        if (!content.Read(path, bytes)) {
            LogError("{0}/{1} can't be read for the bundle \"{2}\"", content.Path(), path, plan.name);
            return false;
        }
        PackedFiles files = FilesFor(content, path, bytes);
        const size_t size = PackBundle(files).size();
        const std::string asset = AssetName(path);
        if (!places.contains(asset) && parts.back().size > 0 && parts.back().size + size > Largest)
            parts.push_back({&plan, Numbered(plan.name, ++number)});
        Part& part = parts[places.try_emplace(asset, parts.size() - 1).first->second];
        homes.try_emplace(asset, part.name);
        part.size += size;
        for (auto& file : files) part.files.push_back(std::move(file));
        for (auto& name : NamesIn(path, bytes)) part.names.insert(name);
    }
    return true;
}
} // namespace

std::vector<WrittenBundle> WriteBundles(const std::string& content, const std::vector<BundlePlan>& plans,
                                        const std::string& folder, const std::string& platform) {
    const FolderSource source(content);
    std::vector<Part> parts;
    Homes homes;
    for (auto& plan : plans) { // logs its progress, because drawings take a while
        LogInfo("Packing {0} of {1}: {2}", &plan - plans.data() + 1, plans.size(), plan.name);
        if (!Divide(plan, source, parts, homes)) return {};
    }
    auto bundleOf = [&](const std::string& asset) {
        const auto home = homes.find(asset);
        return home == homes.end() ? "" : home->second;
    };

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
    JsonWriter manifest(true);
    manifest.BeginObject();
    manifest.Key("class").Write("BundleManifest");
    manifest.Key("bundles").BeginList();
    for (Part& part : parts) {
        if (part.plan->made && part.name == part.plan->name)
            for (auto& file : part.plan->made(bundleOf)) part.files.push_back(std::move(file));
        OrderedSet<std::string> needs;
        for (auto& name : part.names)
            if (const std::string home = bundleOf(name); !home.empty() && home != part.name) needs.insert(home);
        const std::string packed = PackBundle(part.files);
        if (!write(part.name, packed)) return {};
        manifest.BeginObject();
        manifest.Key("name").Write(part.name);
        manifest.Key("variant").Write(part.plan->variant);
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
