#include "game/assets/bundles/AssetBundleLoadOperation.h"

#include "engine/content/Template.h"
#include "engine/object/Scene.h"
#include "game/assets/bundles/AssetBundleManager.h"
#include "game/framework/core/LogManager.h"

namespace AssetBundles {

void LoadedAssetBundle::OnUnload() {
    if (m_AssetBundle) std::exchange(m_AssetBundle, nullptr)->Close();
    unload();
}

// ---- opening a bundle

bool AssetBundleDownloadOperation::Update() {
    if (!done && downloadIsDone()) {
        FinishDownload();
        done = true;
    }
    return !done;
}

void AssetBundleDownloadOperation::Take(Held<engine::Bundle> bundle, const char* failure) {
    if (bundle)
        assetBundle = engine::New<LoadedAssetBundle>({.m_AssetBundle = std::move(bundle)});
    else if (error.empty())
        error = Format(failure, assetBundleName);
}

AssetBundleDownloadFileOperation::AssetBundleDownloadFileOperation(const std::string& name, const std::string& path)
    : AssetBundleDownloadOperation(name, path), m_Operation(engine::Bundle::Open(path)) {}

void AssetBundleDownloadFileOperation::FinishDownload() {
    Take(std::exchange(m_Operation, {}).Get<engine::Bundle>(), "failed to load assetBundle {0}.");
}

AssetBundleDownloadWebRequestOperation::AssetBundleDownloadWebRequestOperation(
    const std::string& name, const std::string& url, std::unique_ptr<engine::BundleRequest> request)
    : AssetBundleDownloadOperation(name, url), m_request(std::move(request)) {
    if (!m_request) throw std::invalid_argument("request");
    m_request->Send();
}

void AssetBundleDownloadWebRequestOperation::FinishDownload() {
    const auto request = std::move(m_request);
    error = request->Error();
    Take(request->Get(), "{0} is not a valid asset bundle.");
}

// ---- loading from a bundle

bool AssetBundleLoadAssetOperationFull::Update() {
    if (m_Request) {
        if (m_Request->Done()) Arrived();
        return !m_Request->Done();
    }
    if (auto bundle = AssetBundleManager::GetLoadedAssetBundle(m_AssetBundleName, m_DownloadingError, true)) {
        AssetBundleManager::logger().Log("AssetBundleLoadOperation",
                                         "AssetBundleLoadAssetOperationFull LoadAssetAsync " + m_AssetBundleName);
        m_Request = bundle->m_AssetBundle->TakeAsync(m_AssetName, m_Type);
    } else if (m_DownloadingError.empty() && !AssetBundleManager::IsComing(m_AssetBundleName)) {
        m_DownloadingError = "Nobody loads the bundle " + m_AssetBundleName + " or one that it needs";
    }
    if (!m_DownloadingError.empty()) engine::LogError("{0}", m_DownloadingError);
    return m_DownloadingError.empty();
}

void AssetBundleLoadAssetOperationFull::Abandon() {
    m_Request.reset();
    m_DownloadingError = "The bundle " + m_AssetBundleName + " was closed meanwhile";
}

Held<engine::Asset> AssetBundleLoadAssetOperationFull::Result() const {
    return m_Request && m_Request->Done() ? m_Request->Get() : nullptr;
}

AssetBundleLoadManifestOperation::AssetBundleLoadManifestOperation(std::string bundle)
    : AssetBundleLoadAssetOperationFull(std::move(bundle), AssetBundleManager::ManifestAssetName,
                                        typeid(engine::BundleManifest)) {}

void AssetBundleLoadManifestOperation::Arrived() {
    AssetBundleManager::SetAssetBundleManifestObject(GetAsset<engine::BundleManifest>());
}

AssetBundleLoadLevelOperation::AssetBundleLoadLevelOperation(std::string bundle, std::string level, bool isAdditive)
    : AssetBundleLoadAssetOperationFull(std::move(bundle), std::move(level), typeid(engine::Template)),
      m_IsAdditive(isAdditive) {}

void AssetBundleLoadLevelOperation::Arrived() {
    const auto level = GetAsset<engine::Template>();
    if (!level) return engine::LogError("There is no scene {0} in {1}", m_AssetName, m_AssetBundleName);
    if (m_IsAdditive) {
        level->Copy();
        return;
    }
    engine::Scene::Define(m_AssetName, [level] { level->Copy(); });
    engine::Scene::Load(m_AssetName);
}

} // namespace AssetBundles
