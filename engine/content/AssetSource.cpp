#include "engine/content/AssetSource.h"

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/content/Assets.h"
#include "engine/object/ClassInfo.h"

#include <algorithm>

namespace engine {

namespace {
std::vector<AssetKind>& Kinds() { // templates first, then in order of their names
    static auto* kinds = new std::vector<AssetKind>;
    return *kinds;
}
std::string_view FileName(std::string_view path) { return path.substr(path.rfind('/') + 1); }
std::string_view Extension(std::string_view path) {
    auto name = FileName(path);
    return name.find('.') == name.npos ? "" : name.substr(name.rfind('.'));
}
std::string_view WithoutExtension(std::string_view path) {
    return path.substr(0, path.size() - Extension(path).size());
}
bool Reads(const AssetKind& kind, std::string_view path) {
    return std::ranges::find(kind.extensions, Extension(path)) != kind.extensions.end();
}
} // namespace

bool RegisterAssetKind(const std::type_info& type, std::string_view extensions, Held<Asset> (*load)(const AssetFile&),
                       std::vector<std::string> (*names)(std::string_view)) {
    std::string name = PlainName(type);
    AssetKind kind{name.substr(name.rfind(':') + 1), &type, Split(extensions, " ", true), load, names};
    auto& kinds = Kinds();
    auto rank = [](const AssetKind& one) { return std::pair(one.name != "Template", one.name); };
    kinds.insert(std::ranges::upper_bound(kinds, rank(kind), {}, rank), std::move(kind));
    return true;
}

bool IsKindOf(const Asset& asset, const std::type_info& type) {
    if (type == typeid(Asset) || type == typeid(asset)) return true;
    for (auto* info = FindClass(detail::QualifiedName(typeid(asset))); info; info = info->base)
        if (*info->type == type) return true;
    return false;
}

// ---- loading a file
Held<Asset> AssetFile::Load(std::string_view wanted, const std::type_info& type) const {
    return Assets::Load(wanted, type, &source);
}
bool AssetFile::Beside(std::string_view extension, std::string& result) const {
    return source.Read(std::string(WithoutExtension(path)) + std::string(extension), result);
}
std::string AssetFile::Place() const { return source.Where() + path; }

// ---- finding
void AssetSource::SetFiles(std::vector<std::string> paths) {
    files_ = std::move(paths);
    std::ranges::sort(files_, {}, [](const std::string& path) {
        return std::pair(std::ranges::count(path, '/'), std::string_view(path));
    });
    for (const std::string& path : files_) {
        std::string name(WithoutExtension(FileName(path))), bytes;
        auto collection = std::ranges::find_if(Kinds(), [&](auto& kind) { return kind.names && Reads(kind, path); });
        if (collection != Kinds().end()) {
            if (Read(path, bytes))
                for (auto& one : collection->names(bytes)) Enter(one, {path, one});
            continue;
        }
        for (const std::string& key : {name, std::string(FileName(path)), std::string(WithoutExtension(path)), path})
            Enter(key, {path, name});
    }
}
void AssetSource::Enter(const std::string& key, const Place& place) {
    auto& places = byName_[key];
    if (places.empty() || places.back().path != place.path) places.push_back(place);
}

std::vector<AssetSource::Place> AssetSource::Contents() const {
    std::vector<Place> all;
    for (const std::string& path : files_) {
        auto kind = std::ranges::find_if(Kinds(), [&](auto& one) { return Reads(one, path); });
        if (kind == Kinds().end()) continue; // it only accompanies another file
        std::string bytes;
        if (!kind->names)
            all.push_back({path, std::string(WithoutExtension(FileName(path)))});
        else if (Read(path, bytes))
            for (auto& name : kind->names(bytes)) all.push_back({path, name});
    }
    return all;
}

Held<Asset> AssetSource::Load(std::string_view name, const std::type_info& type) const {
    auto found = byName_.find(std::string(name));
    if (found == byName_.end()) return nullptr;
    const std::vector<Place> places = found->second;
    const bool exact = std::ranges::any_of(Kinds(), [&](auto& kind) { return *kind.type == type; });
    for (const AssetKind& kind : Kinds()) {
        if (exact && *kind.type != type) continue;
        for (const Place& place : places) {
            if (!Reads(kind, place.path)) continue;
            Held<Asset> asset = LoadFile(kind, place);
            if (asset && IsKindOf(*asset, type)) return asset;
        }
    }
    return nullptr;
}

Held<Asset> AssetSource::LoadFile(const AssetKind& kind, const Place& place) const {
    const std::string key = kind.name + ":" + place.path + ":" + place.name;
    if (auto known = loaded_.find(key); known != loaded_.end() && known->second) return known->second;
    AssetFile file{*this, place.name, place.path, {}};
    Held<Asset> asset;
    if (!open_.insert(key).second) {
        LogError("{0} needs itself", file.Place());
        return nullptr;
    }
    try {
        if (Read(place.path, file.bytes)) asset = kind.load(file);
    } catch (...) { LogException(file.Place()); }
    open_.erase(key);
    if (!asset) {
        LogError("{0} can't be read as {1}", file.Place(), kind.name);
        return nullptr;
    }
    if (asset->name.empty()) asset->name = place.name;
    asset->path = place.path;
    loaded_[key] = asset;
    return asset;
}

size_t AssetSource::DropUnused() const {
    size_t all = 0;
    while (true) { // dropping one may make others unused
        std::vector<Held<Asset>> dropped;
        for (auto& [key, asset] : loaded_)
            if (asset.Share().use_count() == 1) dropped.push_back(std::exchange(asset, nullptr));
        std::erase_if(loaded_, [](auto& entry) { return !entry.second.Share(); });
        if (dropped.empty()) return all;
        all += dropped.size();
    }
}

} // namespace engine
