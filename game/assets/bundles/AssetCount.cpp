#include "game/assets/bundles/AssetCount.h"

#include "engine/ui/Image.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/framework/base/TolvanExtensions.h"

CLASS(AssetCount, Base<Component>,
      KEEPS(AssetCount, m_readyAssetName, m_assetHolder, m_waitHolder, m_hideUnLoadImageName));

void AssetCount::UseAsset(Ptr<AssetHolder> assetHolder) {
    HOOK(this, assetHolder);
    if (!assetHolder) {
        if (!m_waitHolder) return;
        assetHolder = m_waitHolder;
        auto* image = Owner().Get<engine::Image>();
        if (auto* sprite = dynamic_cast<engine::Sprite*>(assetHolder->asset.get()); image && sprite) {
            image->SetSprite(sprite);
            if (image->color.a == Unseen) image->SetColor(image->color.WithAlpha(1));
        }
    }
    if (assetHolder != m_assetHolder) {
        assetHolder->RefUp(this);
        if (auto before = std::exchange(m_assetHolder, assetHolder)) before->RefDown(this);
        onChange(m_assetHolder);
    }
    if (m_waitHolder) std::exchange(m_waitHolder, nullptr)->RefDown(this);
}

void AssetCount::WaitAssetHorder(Ptr<AssetHolder> assetHolder) {
    HOOK(this, assetHolder);
    assetHolder->RefUp(this);
    if (auto before = std::exchange(m_waitHolder, assetHolder)) before->RefDown(this);
}

void AssetCount::UnLoad() {
    HOOK(this);
    if (auto before = std::exchange(m_assetHolder, nullptr)) before->RefDown(this);
}

void AssetCount::UnLoadImage() {
    HOOK(this);
    auto* image = Owner().Get<engine::Image>();
    if (!image || !m_assetHolder) return;
    if (m_assetHolder->asset && !dynamic_cast<engine::Sprite*>(m_assetHolder->asset.get())) return;
    m_hideUnLoadImageName = m_assetHolder->AssetName;
    image->SetSprite(nullptr);
    UnLoad();
}

void AssetCount::LoadImage() {
    HOOK(this);
    const std::string name = std::exchange(m_hideUnLoadImageName, "");
    if (auto* image = Owner().Get<engine::Image>(); image && !name.empty()) TolvanExtensions::SetSprite(*image, name);
}

void AssetCount::OnDestroy() {
    HOOK(this);
    UnLoad();
    if (m_waitHolder) std::exchange(m_waitHolder, nullptr)->RefDown(this);
}
