#include "engine/content/Bundle.h"

#include "engine/base/Log.h"
#include "engine/content/BundleFormat.h"
#include "engine/content/Template.h"
#include "engine/io/Codec.h"
#include "engine/io/Files.h"
#include "engine/io/PathParts.h"
#include "engine/object/PerGame.h"
#include "engine/skeleton/Skeleton.h"

#include <algorithm>

namespace engine {

Held<Bundle> Bundle::Read(std::string bytes, std::string name) {
    auto bundle = MakeAsset<Bundle>(std::move(name));
    bundle->bytes_ = std::move(bytes);
    if (!bundle->ReadTable()) {
        LogError("\"{0}\" is not a bundle, or is damaged", bundle->name);
        return nullptr;
    }
    Assets::AddSource(*bundle);
    return bundle;
}

Loading Bundle::Open(const std::string& file, Action<Held<Bundle>> whenOpen) {
    Action<Held<Asset>> done;
    if (whenOpen) done = [whenOpen](Held<Asset> asset) { whenOpen(dynamic_cast<Bundle*>(asset.get())); };
    auto open = [file]() -> Held<Asset> {
        std::string bytes;
        if (!ReadFile(file, bytes)) return nullptr;
        auto bundle = Read(std::move(bytes), FileNameOf(file));
        if (bundle) bundle->path = file;
        return bundle;
    };
    return Assets::Later(file, open, std::move(done));
}

Bundle::Finder& Bundle::HomeFinder() {
    static PerGame<Finder> finder;
    return *finder;
}

Bundle::~Bundle() { Assets::RemoveSource(*this); }
void Bundle::Close() {
    Assets::RemoveSource(*this);
    Unload();
}

Loading Bundle::TakeAsync(std::string_view wanted, const std::type_info& type, Action<Held<Asset>> whenDone) {
    auto take = [self = Held<Bundle>(this), wanted = std::string(wanted), &type]() -> Held<Asset> {
        if (!self) return nullptr;
        Held<Asset> found = self->AssetSource::Load(wanted, type);
        if (found || type != typeid(Template)) return found;
        return Template::Of(self->AssetSource::Load(wanted, typeid(Skeleton)).get());
    };
    return Assets::Later(name + ":" + std::string(wanted), take, std::move(whenDone));
}

bool Bundle::ReadTable() {
    bundleformat::Reader reader{bytes_};
    if (reader.Take(bundleformat::magic.size()) != bundleformat::magic) return false;
    std::vector<std::string> paths;
    size_t whole = 0;
    for (uint32_t left = reader.Number(); left > 0 && reader.good; --left) {
        std::string path(reader.Take(reader.Number()));
        Entry entry{};
        entry.packedSize = reader.Number();
        entry.size = reader.Number();
        entry.crc = reader.Number();
        entry.at = whole;
        whole += entry.packedSize;
        if (entry.size > bundleformat::largestFile || path.empty()) return false;
        if (!entries_.emplace(path, entry).second) return false;
        paths.push_back(std::move(path));
    }
    if (!reader.good || bytes_.size() - reader.at != whole) return false;
    for (auto& [path, entry] : entries_) entry.at += reader.at;
    SetFiles(std::move(paths));
    return true;
}

bool Bundle::Read(const std::string& file, std::string& result) const {
    auto found = entries_.find(file);
    if (found == entries_.end()) return false;
    const Entry& entry = found->second;
    auto packed = std::string_view(bytes_).substr(entry.at, entry.packedSize);
    if (entry.packedSize == entry.size)
        result = packed;
    else if (!GzipDecompress(packed, entry.size, result))
        return false;
    return result.size() == entry.size && Crc32(result) == entry.crc;
}

} // namespace engine
