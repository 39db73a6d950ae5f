// "AssetBundleInfoFile.json": the version of a set of bundles, and the size and checksum of each.
#pragma once
#include "engine/io/Json.h"
#include "game/Common.h"

struct AssetBundleInfo {
    std::string assetBundleName;
    int64_t fileSize = 0;
    uint32_t CRC = 0;     // the CRC-32 of its whole file; it is cached under this number
    uint32_t Version = 0; // incremented each time it was packed with a change
    struct Wire;
};
struct AssetBundleInfo::Wire : MEMBERS(AssetBundleInfo, assetBundleName, fileSize, CRC, Version) {};

using BundleNumbers = OrderedMap<std::string, uint32_t>; // by the bundle's name

class AssetBundleInfoList {
public:
    static Ptr<AssetBundleInfoList> Read(std::string_view json); // also builds the index; throws for an invalid list

    void RefreshIndexs();                                                          // throws if a name occurs twice
    const AssetBundleInfo* TryGetByAssetBundleName(const std::string& name) const; // null if there is none
    BundleNumbers GetAssetBundleCRC() const;
    BundleNumbers GetAssetBundleVersion() const;

    // ---- for packing
    bool TouchNew(AssetBundleInfo NewInfo); // false if the list already has exactly this one
    bool Remove(const std::string& name);

    std::string Verion = "0.0.0.0";
    std::vector<AssetBundleInfo> AllAssetBundles;
    OrderedMap<std::string, AssetBundleInfo> AssetNameDic;
    struct Wire;
};
struct AssetBundleInfoList::Wire : MEMBERS(AssetBundleInfoList, Verion, AllAssetBundles) {};
