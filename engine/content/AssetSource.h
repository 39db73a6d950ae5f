// A set of content files in which assets are found by name: the content folder, or an open bundle.
//
// Each part of the engine that adds a kind of asset registers its loader, once, in its source file:
//
//   static Held<Font> LoadFont(const AssetFile& file) { return Font::Read(file.bytes); }
//   ASSET_KIND(Font, ".ttf .otf", LoadFont);
//
// Two kinds may share an extension: a picture loads as a texture and as a sprite.
#pragma once
#include "engine/content/Asset.h"

#include <string>
#include <string_view>
#include <typeinfo>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace engine {

class AssetSource;

struct AssetFile { // what a loader gets
    const AssetSource& source;
    std::string name; // the asset's
    std::string path; // within the source: "sprites/star.svg"
    std::string bytes;

    // Another asset that this one needs. This file's source is searched first.
    Held<Asset> Load(std::string_view name, const std::type_info& type) const;
    template <class T> Held<T> Load(std::string_view name) const {
        return dynamic_cast<T*>(Load(name, typeid(T)).get());
    }
    // The file of the same name with another extension, such as ".sprite"; false if there is none.
    bool Beside(std::string_view extension, std::string& bytes) const;
    std::string Place() const; // for log lines
};

struct AssetKind {
    std::string name; // the class's, without its namespace
    const std::type_info* type;
    std::vector<std::string> extensions;
    Held<Asset> (*load)(const AssetFile& file); // null if it can't be read; exceptions are logged
    std::vector<std::string> (*names)(std::string_view bytes) = nullptr; // the names in a collection
};

bool RegisterAssetKind(const std::type_info& type, std::string_view extensions, Held<Asset> (*load)(const AssetFile&),
                       std::vector<std::string> (*names)(std::string_view) = nullptr);
template <class T, auto Load> Held<Asset> LoadAs(const AssetFile& file) { return Held<T>(Load(file)); }
#define ASSET_KIND(Type, extensions, load)                                                                             \
    [[maybe_unused]] static const bool assetKind##Type =                                                               \
        engine::RegisterAssetKind(typeid(Type), extensions, engine::LoadAs<Type, load>)
// For files that hold several assets: `names` lists them, and each is loaded by its own name.
#define ASSET_COLLECTION(Type, extensions, load, names)                                                                \
    [[maybe_unused]] static const bool assetCollection##Type =                                                         \
        engine::RegisterAssetKind(typeid(Type), extensions, engine::LoadAs<Type, load>, names)

class AssetSource {
public:
    virtual ~AssetSource() = default;
    virtual bool Read(const std::string& path, std::string& bytes) const = 0;
    virtual std::string Where() const = 0;        // for log lines
    virtual bool Trusted() const { return true; } // whether it came with the program, not over the network

    bool Has(std::string_view name) const { return byName_.contains(std::string(name)); }
    const std::vector<std::string>& Files() const { return files_; }
    struct Place {
        std::string path, name;
    };
    std::vector<Place> Contents() const; // every asset, in the order of the files

    // By name ("star"), file name ("star.svg") or path ("sprites/star"). Null if there is none of that type. If the
    // type is `Asset`, it is loaded as a template, or else as the first kind, by name, that reads such files.
    Held<Asset> Load(std::string_view name, const std::type_info& type) const;
    size_t DropUnused() const; // drops those that nothing else holds; returns how many
    size_t LoadedCount() const { return loaded_.size(); }

protected:
    void SetFiles(std::vector<std::string> paths); // those in higher folders come first

private:
    void Enter(const std::string& key, const Place& place);
    Held<Asset> LoadFile(const AssetKind& kind, const Place& place) const;

    std::vector<std::string> files_;
    std::unordered_map<std::string, std::vector<Place>> byName_;
    mutable std::unordered_map<std::string, Held<Asset>> loaded_; // by kind, path and name
    mutable std::unordered_set<std::string> open_;                // being loaded
};

bool IsKindOf(const Asset& asset, const std::type_info& type);

} // namespace engine
