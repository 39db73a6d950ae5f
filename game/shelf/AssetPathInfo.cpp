#include "game/shelf/AssetPathInfo.h"

struct AssetPathInfo::Members : MEMBERS(AssetPathInfo, FolderObject, FolderPath, Patterns) {};
struct AssetPathInfoList::Members : MEMBERS(AssetPathInfoList, assetPaths) {};

CLASS(AssetPathInfoListScriptableObject, Base<AssetInfoScriptableObject>,
      Member<&AssetPathInfoListScriptableObject::Assets>);
