// Where an asset is, and the type to load it as. Locations with equal hashes are the same place.
//
//   AssetLocation::Resources("sprites/star", typeid(engine::Sprite), LoadingPriority::MIDDLE)
#pragma once
#include "game/Common.h"

ENUMERATION(LoadingPriority, int, IMMEDIATE, HIGH, MIDDLE, LOW, END); // lower ones are served first
ENUMERATION(AssetLocationType, int, Unknown = -1, EditorAsset, ASSET_BUNDLE, RESOURCES, FileCache, INDEX);

class AssetLocation {
public:
    using Type = AssetLocationType;

    static AssetLocation Resources(std::string path, const std::type_info& type, LoadingPriority priority);
    static AssetLocation AssetBundle(std::string bundle, std::string asset, const std::type_info& type,
                                     LoadingPriority priority);
    static AssetLocation FileCache(std::string directory, std::string file, const std::type_info& type,
                                   LoadingPriority priority);
    static AssetLocation AssetIndex(std::string directory, std::string file);
    static AssetLocation EditorAsset(std::string assetPath, const std::type_info& type, LoadingPriority priority);
    static AssetLocation Unknown(std::string assetPath, const std::type_info& type, LoadingPriority priority);

    std::string baseName() const; // the file's name without its extension
    static std::string suffix() { return ""; }
    std::string partialPath() const { return directory + "/" + fileName; }
    std::string url() const;
    std::string cachePath() const;
    std::string version() const; // the one for which its file was downloaded
    bool isCached() const;
    bool isExistStreamingAssets() const; // in a bundle of the client's own content
    void ChangePriority(LoadingPriority newPriority) { priority = newPriority; }

    // It doesn't include the host: another content server may take over while an asset is held.
    std::string hash() const { return partialPath() + ":" + assetName; }
    bool operator==(const AssetLocation& other) const { return hash() == other.hash(); }
    auto operator<=>(const AssetLocation& other) const { return hash() <=> other.hash(); }
    std::string ToString() const { return partialPath(); }

    Type type = Type::Unknown;
    const std::type_info* assetType = &typeid(engine::Asset);
    LoadingPriority priority = LoadingPriority::MIDDLE;
    std::string assetName; // name or path within its bundle or folder
    std::string directory, fileName;
};
