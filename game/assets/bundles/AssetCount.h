// On an object that shows a loaded asset: one user of that asset, which lets it go with the object. It also keeps an
// asset that shall be shown later.
#pragma once
#include "game/Common.h"

class AssetHolder;

class AssetCount : public Component {
public:
    static constexpr float Unseen = 0.01f; // the alpha of what has no sprite yet

    void UseAsset(Ptr<AssetHolder> assetHolder); // none shows the waiting one
    void WaitAssetHorder(Ptr<AssetHolder> assetHolder);
    void UnLoad();
    void UnLoadImage(); // hides the image's sprite and lets it go
    void LoadImage();   // shows it again

    void OnDestroy() override;

    Ptr<AssetHolder> m_assetHolder, m_waitHolder;
    Action<Ptr<AssetHolder>> onChange;
    std::string m_readyAssetName;      // asked for last; an older load that ends later isn't shown
    std::string m_hideUnLoadImageName; // what UnLoadImage hid
};
