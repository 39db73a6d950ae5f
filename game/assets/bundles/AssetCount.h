// Sits on an object that shows a loaded asset: it counts as one user of the asset, and releases it when the object is
// destroyed. It can also hold an asset to be shown later.
#pragma once
#include "game/Common.h"

class AssetHolder;

class AssetCount : public Component {
public:
    static constexpr float Unseen = 0.01f; // the alpha of an image without a sprite

    void UseAsset(Ptr<AssetHolder> assetHolder); // null stands for the one from WaitAssetHorder
    void WaitAssetHorder(Ptr<AssetHolder> assetHolder);
    void UnLoad();
    void UnLoadImage(); // hides the image's sprite and releases it
    void LoadImage();   // shows it again

    void OnDestroy() override;

    Ptr<AssetHolder> m_assetHolder, m_waitHolder;
    Action<Ptr<AssetHolder>> onChange;
    std::string m_readyAssetName;      // the last one requested; an older load that ends later isn't shown
    std::string m_hideUnLoadImageName; // what UnLoadImage hid
};
