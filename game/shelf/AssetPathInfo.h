// Settings that name folders of assets for packing. The running game reads none of them.
#pragma once
#include "game/assets/loading/AssetFileInfo.h"

struct AssetPathInfo {
    Held<engine::Asset> FolderObject;
    std::string FolderPath;
    std::string Patterns = "*"; // of file names
    struct Members;
};

struct AssetPathInfoList {
    std::vector<AssetPathInfo> assetPaths;
    struct Members;
};

class AssetPathInfoListScriptableObject : public AssetInfoScriptableObject {
public:
    AssetPathInfoList Assets;
};
