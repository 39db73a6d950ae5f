// Folders of assets for packing. The running game doesn't use them.
#pragma once
#include "game/assets/loading/AssetFileInfo.h"

struct AssetPathInfo {
    Held<engine::Asset> FolderObject;
    std::string FolderPath;
    std::string Patterns = "*"; // for file names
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
