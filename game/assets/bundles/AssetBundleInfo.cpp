#include "game/assets/bundles/AssetBundleInfo.h"

#include "game/assets/update/Version.h"

#include <boost/json/value.hpp>

RECORDS(AssetBundleInfoList);

static constexpr int64_t LargestBundle = int64_t(1) << 40; // so that the sum of all sizes fits into 64 bits

Ptr<AssetBundleInfoList> AssetBundleInfoList::Read(std::string_view json) {
    engine::JsonValue root;
    if (!engine::ParseJson(json, root) || !root.is_object())
        throw std::runtime_error("the bundle info is not valid JSON");
    auto list = engine::New<AssetBundleInfoList>();
    engine::ReadJson(root, *list);
    if (!Version::Parse(list->Verion)) throw std::runtime_error("the bundle info names no version: " + list->Verion);
    for (auto& info : list->AllAssetBundles)
        if (info.fileSize < 0 || info.fileSize > LargestBundle)
            throw std::runtime_error("the bundle info names no size for " + info.assetBundleName);
    list->RefreshIndexs();
    return list;
}

template <class T, class Take> static OrderedMap<std::string, T> ByName(const AssetBundleInfoList& list, Take take) {
    OrderedMap<std::string, T> map;
    for (auto& info : list.AllAssetBundles)
        if (!map.try_emplace(info.assetBundleName, std::invoke(take, info)).second)
            throw std::runtime_error("the bundle info names " + info.assetBundleName + " twice");
    return map;
}

void AssetBundleInfoList::RefreshIndexs() { AssetNameDic = ByName<AssetBundleInfo>(*this, std::identity()); }
BundleNumbers AssetBundleInfoList::GetAssetBundleCRC() const { return ByName<uint32_t>(*this, &AssetBundleInfo::CRC); }
BundleNumbers AssetBundleInfoList::GetAssetBundleVersion() const {
    return ByName<uint32_t>(*this, &AssetBundleInfo::Version);
}

const AssetBundleInfo* AssetBundleInfoList::TryGetByAssetBundleName(const std::string& name) const {
    auto found = AssetNameDic.find(name);
    return found == AssetNameDic.end() ? nullptr : &found->second;
}

bool AssetBundleInfoList::TouchNew(AssetBundleInfo NewInfo) {
    const std::string name = NewInfo.assetBundleName;
    if (const AssetBundleInfo* old = TryGetByAssetBundleName(name)) {
        if (old->CRC == NewInfo.CRC && old->fileSize == NewInfo.fileSize) return false;
        NewInfo.Version = old->Version + 1;
        Remove(name);
        engine::LogInfo("老的 assetbundle : {0} 新的version {1}: ", name, NewInfo.Version);
    } else {
        engine::LogInfo("新的 assetbundle : {0} , version {1}:", name, NewInfo.Version);
    }
    AssetNameDic[name] = NewInfo;
    AllAssetBundles.push_back(std::move(NewInfo));
    return true;
}

bool AssetBundleInfoList::Remove(const std::string& name) {
    if (!AssetNameDic.erase(name)) return false;
    std::erase_if(AllAssetBundles, [&](auto& info) { return info.assetBundleName == name; });
    return true;
}
