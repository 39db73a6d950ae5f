// The catalogue of assets: where to find each name.
#pragma once
#include "engine/base/Fields.h"
#include "engine/content/DataAsset.h"
#include "game/assets/loading/AssetLocation.h"

ENUMERATION(AssetObjectType, int, Prefab, EngineAsset, Text, Audio, Texture, Sprite);

struct AssetFileInfo {
    using ObjectType = ::AssetObjectType;

    AssetFileInfo() = default;
    explicit AssetFileInfo(std::string path); // "Assets/Resources/sprites/star.svg"
    static constexpr std::string_view ResourcesFolder = "Assets/Resources/";
    static std::vector<AssetFileInfo> AllIn(const engine::AssetSource& content); // one per name

    std::string fileName, baseName, suffix; // "star.svg", "star", ".svg"; the game asks by the base name
    ObjectType AssetObjectType = ObjectType::Prefab;
    std::string assetPath; // in the project; identifies the record
    std::string assetBundlename, assetBundleVariant;
    std::string Resources_RelativePath; // empty if it isn't built in

    const std::string& assetName() const { return baseName; }
    bool isSprite() const { return AssetObjectType == ObjectType::Sprite; }
    bool isHasResources() const { return !Resources_RelativePath.empty(); }
    bool isHasAssetBundle() const { return !assetBundlename.empty(); }
    const std::type_info& AssetType() const;
    AssetLocation GetAssetLocation(AssetLocation::Type type) const;

    struct Members;
};

class AssetInfoScriptableObject : public engine::DataAsset {};

class AssetFileInfoListScriptableObject : public AssetInfoScriptableObject {
public:
    std::vector<AssetFileInfo> AllAssets;

    void GetByAllAssets(); // fills the maps; the first of two with the same name counts
    const AssetFileInfo* TryGetInfo(std::string_view name) const; // null if there is none
    std::vector<std::string> GetAllFilePath() const;

    OrderedMap<std::string, const AssetFileInfo*> AllResources, AllAssetBundles, AllUnknows; // by base name
};
