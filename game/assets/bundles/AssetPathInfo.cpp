#include "game/assets/bundles/AssetPathInfo.h"

struct AssetPathInfo::Members
    : engine::Named<&AssetPathInfo::FolderObject, &AssetPathInfo::FolderPath, &AssetPathInfo::Patterns> {};
struct AssetPathInfoList::Members : engine::Named<&AssetPathInfoList::assetPaths> {};

CLASS(AssetPathInfoListScriptableObject, Base<AssetInfoScriptableObject>,
      Member<&AssetPathInfoListScriptableObject::Assets>);
