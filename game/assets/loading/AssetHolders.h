// The kinds of holders, by where their assets come from.
#pragma once
#include "game/assets/loading/AssetHolder.h"

class AssetIndex;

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

class CacheAssetBundleHolder : public AssetHolder { // counts as one user of its bundle
public:
    CacheAssetBundleHolder(std::string bundle, std::string asset)
        : m_AssetbundleName(std::move(bundle)), m_AssetName(std::move(asset)) {}
    Routine Load(Ptr<AssetLoadingContext> context) override;
    void LoadImmediate(const AssetLocation& location) override; // always fails
    void Unload() override;

    bool m_autoRelease = false; // releases the bundle as soon as it has the asset
    std::string m_AssetbundleName, m_AssetName;

private:
    void GiveBack();
    int generation_ = -1; // the bundle manager's when the asset was requested
};

class FileCacheAssetHolder : public AssetHolder { // the bytes of a downloaded file; it has no asset
public:
    explicit FileCacheAssetHolder(std::string file) : m_FileName(std::move(file)) {}
    Routine Load(Ptr<AssetLoadingContext> context) override;
    void LoadImmediate(const AssetLocation& location) override;
    void Unload() override;

    std::string m_FileName, bytes;
};

class AssetIndexHolder : public AssetHolder { // an AssetIndexContainer with the decoded index
public:
    Routine Load(Ptr<AssetLoadingContext> context) override;
    void LoadImmediate(const AssetLocation& location) override;
    void Unload() override;
    static Ptr<AssetIndex> TryLoadCompressed(std::string_view /*bytes*/) { return nullptr; }

private:
    void Take(Ptr<AssetIndex> index);
};

class EditorAssetHolder : public AssetHolder { // in the catalogue, but not in this client: loads nothing
public:
    explicit EditorAssetHolder(std::string path) : m_AssetPath(std::move(path)) {}
    Routine Load(Ptr<AssetLoadingContext>) override { co_return; }
    void LoadImmediate(const AssetLocation&) override { OnLoadSuccessed(); }

    std::string m_AssetPath;
};

class NullHolder : public AssetHolder { // see AssetHolder::NULL_
public:
    Routine Load(Ptr<AssetLoadingContext>) override { co_return OnLoadSuccessed(); }
    void LoadImmediate(const AssetLocation&) override { OnLoadSuccessed(); }
};

// Keeps an asset loaded as long as its object lives.
class AssetHolderAutoRelease : public Component {
public:
    void Set(Ptr<AssetHolder> holder);
    void OnDestroy() override;

    Ptr<AssetHolder> m_holder;
};
