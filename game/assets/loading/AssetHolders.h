// The kinds of holders, by where their assets come from.
#pragma once
#include "game/assets/loading/AssetHolder.h"

class ResourcesAssetHolder : public AssetHolder { // built into the client
public:
    explicit ResourcesAssetHolder(std::string path) : m_ResourcePath(std::move(path)) {}
    Routine Load(Ptr<AssetLoadingContext> context) override;
    void LoadImmediate(const AssetLocation& location) override;
    void Unload() override;

    std::string m_ResourcePath;

private:
    void Take(Held<engine::Asset> loaded, const AssetLocation& location);
};

class EditorAssetHolder : public AssetHolder { // known to the catalogue, but not in this client: nothing
public:
    Routine Load(Ptr<AssetLoadingContext>) override { co_return; }
    void LoadImmediate(const AssetLocation&) override {}
};

class NullHolder : public EditorAssetHolder {};

// Keeps an asset loaded as long as its object lives.
class AssetHolderAutoRelease : public Component {
public:
    void Set(Ptr<AssetHolder> holder);
    void OnDestroy() override;

    Ptr<AssetHolder> m_holder;
};
