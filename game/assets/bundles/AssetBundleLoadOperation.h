// The bundle manager's running operations: a bundle being opened, or something being loaded from one. The manager
// updates them once per frame, and a routine waits with `co_await Until([operation] { return operation->IsDone(); })`.
#pragma once
#include "engine/content/BundleCache.h"
#include "game/Common.h"

namespace AssetBundles {

struct LoadedAssetBundle {
    Held<engine::Bundle> m_AssetBundle;
    int m_ReferencedCount = 1;
    Signal<> unload;

    void OnUnload(); // what was loaded from it stays alive
};

class AssetBundleLoadOperation {
public:
    virtual ~AssetBundleLoadOperation() = default;
    virtual bool Update() = 0; // true while it needs more updates
    virtual bool IsDone() const = 0;
    virtual void Abandon() {} // the manager is being cleared: stop waiting for it
};

// ---- opening a bundle

class AssetBundleDownloadOperation : public AssetBundleLoadOperation {
public:
    AssetBundleDownloadOperation(std::string name, std::string url)
        : assetBundleName(std::move(name)), m_Url(std::move(url)) {}
    bool Update() override;
    bool IsDone() const override { return done; }
    const std::string& GetSourceURL() const { return m_Url; }

    bool done = false;
    std::string assetBundleName, m_Url, error;
    Ptr<LoadedAssetBundle> assetBundle;

protected:
    virtual bool downloadIsDone() = 0;
    virtual void FinishDownload() = 0;
    void Take(Held<engine::Bundle> bundle, const char* failure);
};

class AssetBundleDownloadFileOperation : public AssetBundleDownloadOperation { // from the client's own content
public:
    AssetBundleDownloadFileOperation(const std::string& name, const std::string& path);

private:
    bool downloadIsDone() override { return m_Operation.Done(); }
    void FinishDownload() override;
    engine::Loading m_Operation;
};

class AssetBundleDownloadWebRequestOperation : public AssetBundleDownloadOperation { // from the cache or the web
public:
    AssetBundleDownloadWebRequestOperation(const std::string& name, const std::string& url,
                                           std::unique_ptr<engine::BundleRequest> request); // sends the request

private:
    bool downloadIsDone() override { return !m_request || m_request->Done(); }
    void FinishDownload() override;
    std::unique_ptr<engine::BundleRequest> m_request;
};

// ---- loading from a bundle

class AssetBundleLoadAssetOperation : public AssetBundleLoadOperation {
public:
    template <class T = engine::Asset> Held<T> GetAsset() const { return dynamic_cast<T*>(Result().get()); }

protected:
    virtual Held<engine::Asset> Result() const = 0;
};

class AssetBundleLoadAssetOperationFull : public AssetBundleLoadAssetOperation { // waits for its bundle first
public:
    AssetBundleLoadAssetOperationFull(std::string bundle, std::string asset, const std::type_info& type)
        : m_AssetBundleName(std::move(bundle)), m_AssetName(std::move(asset)), m_Type(type) {}
    bool Update() override;
    bool IsDone() const override { return !m_DownloadingError.empty() || (m_Request && m_Request->Done()); }
    void Abandon() override;

    std::string m_AssetBundleName, m_AssetName, m_DownloadingError;

protected:
    Held<engine::Asset> Result() const override;
    virtual void Arrived() {} // called once, unless its bundle has failed

private:
    const std::type_info& m_Type;
    std::optional<engine::Loading> m_Request;
};

class AssetBundleLoadManifestOperation : public AssetBundleLoadAssetOperationFull { // passes it to the manager
public:
    explicit AssetBundleLoadManifestOperation(std::string bundle);

private:
    void Arrived() override;
};

// A scene in a bundle is a template, which is added to the open scene or becomes a new one.
class AssetBundleLoadLevelOperation : public AssetBundleLoadAssetOperationFull {
public:
    AssetBundleLoadLevelOperation(std::string bundle, std::string level, bool isAdditive);

private:
    void Arrived() override;
    bool m_IsAdditive;
};

class AssetBundleLoadAssetOperationSimulation : public AssetBundleLoadAssetOperation { // already has its asset
public:
    explicit AssetBundleLoadAssetOperationSimulation(Held<engine::Asset> asset) : m_SimulatedObject(std::move(asset)) {}
    bool Update() override { return false; }
    bool IsDone() const override { return true; }

private:
    Held<engine::Asset> Result() const override { return m_SimulatedObject; }
    Held<engine::Asset> m_SimulatedObject;
};

} // namespace AssetBundles
