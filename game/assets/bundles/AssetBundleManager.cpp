// Opening and closing bundles.
#include "game/assets/bundles/AssetBundleManager.h"

#include "engine/base/Strings.h"
#include "engine/io/Files.h"
#include "game/assets/bundles/AssetDownloader.h"
#include "game/assets/files/PathUtils.h"
#include "game/framework/core/LogManager.h"
#include "game/framework/extensions/RichTextExtension.h"

namespace AssetBundles {

using Manager = AssetBundleManager;
using enum Manager::LogType;

CLASS(AssetBundleManager, Base<Component>, Call<&Manager::isValid>, Call<&Manager::BaseDownloadingURL>,
      Call<&Manager::SetBaseDownloadingURL>, Call<&Manager::ActiveVariants>, Call<&Manager::SetActiveVariants>,
      Call<&Manager::IsCached>, Call<&Manager::GetVersion>, Call<&Manager::HasValidAssetBundle>,
      Call<&Manager::LoadAssetBundle>, Call<&Manager::UnloadAssetBundle>, Call<&Manager::IsAssetBundleDownloaded>,
      Call<&Manager::CleaupAssetBundleAllCache>, Call<&Manager::DumpAllLoadedAssetBundle>);

static constexpr const char* NoManifest =
    "Please initialize AssetBundleManifest by calling AssetBundleManager.Initialize()";

Manager::State& Manager::state() {
    static PerGame<State> state;
    return *state;
}

Logger& Manager::logger() { return LogManager::AssetBundleLogger(); }

void Manager::Log(LogType logType, const std::string& text) {
    HOOK(logType, text);
    using engine::LogLevel;
    const LogLevel level = logType == Info      ? LogLevel::Information
                           : logType == Warning ? LogLevel::Warning
                                                : LogLevel::Error;
    logger().LogFormat(level, logtag, "{0}", text);
}

// Logs a line about a bundle, whose name replaces {0}.
template <class... A> static void Tell(std::string_view pattern, const std::string& bundle, const A&... args) {
    if (Manager::logger().Passes(engine::LogLevel::Information))
        Manager::Log(Info, Format(pattern, TolvanEngine::Extensions::RichTextExtension::Red(bundle), args...));
}

static Manager::Names NeedsOf(const std::string& bundle) {
    auto found = Manager::state().m_AllDependencies.find(bundle);
    return found == Manager::state().m_AllDependencies.end() ? Manager::Names() : found->second;
}

static Ptr<LoadedAssetBundle> Loaded(const std::string& bundle) {
    auto found = Manager::state().m_LoadedAssetBundles.find(bundle);
    return found == Manager::state().m_LoadedAssetBundles.end() ? nullptr : found->second;
}

template <class Operation, class... A> static Ptr<Operation> Begin(A&&... args) {
    Ptr<Operation> operation = std::make_shared<Operation>(std::forward<A>(args)...);
    Manager::state().m_InProgressOperations.push_back(operation);
    return operation;
}

static std::string FileOf(const std::string& url) { return url.starts_with("file://") ? url.substr(7) : url; }

// ---- the component

Ref<Manager> Manager::CheckInstance() {
    HOOK_RETURN();
    if (!state().Instance) {
        SceneObject& object = SceneObject::Make("AssetBundleManager");
        object.KeepOverScenes();
        state().Instance = &object.Add<AssetBundleManager>();
    }
    return state().Instance;
}

void Manager::Update() {
    HOOK(this);
    auto& operations = state().m_InProgressOperations;
    for (size_t i = 0; i < operations.size();) {
        const auto operation = operations[i];
        if (operation->Update()) {
            ++i;
            continue;
        }
        std::erase(operations, operation);
        ProcessFinishedOperation(operation);
    }
}

void Manager::ProcessFinishedOperation(const Ptr<AssetBundleLoadOperation>& operation) {
    HOOK(operation);
    auto* download = dynamic_cast<AssetBundleDownloadOperation*>(operation.get());
    if (!download) return;
    const std::string& name = download->assetBundleName;
    state().m_DownloadingBundles.erase(name);
    if (auto open = Loaded(name)) { // KeepOpen has opened it meanwhile
        if (download->assetBundle) download->assetBundle->OnUnload();
        ++open->m_ReferencedCount;
    } else if (download->error.empty()) {
        state().m_LoadedAssetBundles[name] = download->assetBundle;
    } else {
        state().m_FixReferencedCounts.erase(name); // requests that waited for this download have nothing to release
        const std::string fault =
            Format("Failed downloading bundle {0} from {1}: {2}", name, download->GetSourceURL(), download->error);
        state().m_DownloadingErrors[name] = fault;
        return Log(Error, fault);
    }
    AddFixReferencedCount(name);
}

void Manager::OnDestroy() {
    HOOK(this);
    ClearAll();
}

void Manager::DumpAllLoadedAssetBundle() {
    HOOK(this);
    for (auto& [name, bundle] : state().m_LoadedAssetBundles)
        engine::LogInfo("m_LoadedAssetBundles : {0}, refCount : {1} ", name, bundle->m_ReferencedCount);
    for (auto& name : state().m_DownloadingBundles) engine::LogInfo("m_DownloadingBundles : {0} ", name);
}

// ---- opening

Ptr<AssetBundleLoadManifestOperation> Manager::Initialize(Name manifestAssetBundleName) {
    HOOK_RETURN(manifestAssetBundleName);
    CheckInstance();
    return LoadManifest(manifestAssetBundleName);
}

Ptr<AssetBundleLoadManifestOperation> Manager::LoadManifest(Name manifestAssetBundleName) {
    HOOK_RETURN(manifestAssetBundleName);
    LoadAssetBundle(manifestAssetBundleName, true);
    return Begin<AssetBundleLoadManifestOperation>(manifestAssetBundleName);
}

Ptr<AssetBundleLoadAssetOperationFull> Manager::LoadAssetAsync(Name assetBundleName, Name assetName,
                                                               const std::type_info& type) {
    HOOK_RETURN(assetBundleName, assetName, &type);
    Tell("Loading {1} from {0} bundle", assetBundleName, assetName);
    const std::string name = RemapVariantName(assetBundleName);
    LoadAssetBundle(name);
    return Begin<AssetBundleLoadAssetOperationFull>(name, assetName, type);
}

Ptr<AssetBundleLoadLevelOperation> Manager::LoadLevelAsync(Name assetBundleName, Name levelName, bool isAdditive) {
    HOOK_RETURN(assetBundleName, levelName, isAdditive);
    Tell("Loading {1} from {0} bundle", assetBundleName, levelName);
    const std::string name = RemapVariantName(assetBundleName);
    LoadAssetBundle(name);
    return Begin<AssetBundleLoadLevelOperation>(name, levelName, isAdditive);
}

void Manager::LoadAssetBundle(Name assetBundleName, bool isLoadingAssetBundleManifest) {
    HOOK(assetBundleName, isLoadingAssetBundleManifest);
    Tell(isLoadingAssetBundleManifest ? "Loading Asset Bundle Manifest: {0}" : "Loading Asset Bundle : {0}",
         assetBundleName);
    if (!isLoadingAssetBundleManifest && !AssetBundleManifest()) return Log(Error, NoManifest);
    const bool known = LoadAssetBundleInternal(assetBundleName, isLoadingAssetBundleManifest, false);
    Tell("isAlreadyProcessed :{1}isLoadingAssetBundleManifest : {2} assetBundleName: {0}", assetBundleName, known,
         isLoadingAssetBundleManifest);
    if (!isLoadingAssetBundleManifest) LoadDependencies(assetBundleName);
}

void Manager::LoadDependencies(Name assetBundleName) {
    HOOK(assetBundleName);
    if (!AssetBundleManifest()) return Log(Error, NoManifest);
    for (auto& need : NeedsOf(assetBundleName)) LoadAssetBundleInternal(need, false, true);
}

bool Manager::LoadAssetBundleInternal(Name name, bool isLoadingAssetBundleManifest, bool isDependent) {
    HOOK_RETURN(name, isLoadingAssetBundleManifest, isDependent);
    const auto open = Loaded(name);
    if (open) {
        ++open->m_ReferencedCount;
        Tell("AssetBundleName {0} ReferencedCount++ : {1}", name, open->m_ReferencedCount);
    }
    if (open || state().m_DownloadingBundles.contains(name)) {
        AddFixReferencedCount(name);
        return true;
    }

    if (isHasLocalVersionAssetBundle(name))
        Tell("包内有资源 用包加载 : {1} assetBundle name : {0} ver: {2}", name, StreamingAssetBaseURL(),
             GetVersion(name));
    const std::string url = PathUtils::CleanPathSeparators(GetAssetBundleDownloadingURL(name));
    if (const std::string scheme = engine::ToLower(url.substr(0, 6)); scheme == "odr://" || scheme == "res://")
        throw std::runtime_error(Format("Can't load bundle {0} through {1}: this build target doesn't support it.",
                                        name, scheme == "odr://" ? "on-demand resources" : "an asset catalogue"));
    Tell("LoadAssetBundleInternal assetbundle : {0} url :{1}", name, url);
    if (isLocalAsset(url)) {
        Begin<AssetBundleDownloadFileOperation>(name, FileOf(url));
    } else {
        auto request = isLoadingAssetBundleManifest
                           ? std::make_unique<engine::BundleRequest>(url)
                           : std::make_unique<engine::BundleRequest>(url, name, GetVersion(name));
        request->SetPatience(AssetDownloader::DOWNLOAD_TIMEOUT);
        Begin<AssetBundleDownloadWebRequestOperation>(name, url, std::move(request));
    }
    state().m_DownloadingErrors.erase(name);
    state().m_DownloadingBundles.insert(name);
    return false;
}

Ptr<LoadedAssetBundle> Manager::GetLoadedAssetBundle(Name assetBundleName, std::string& error, bool checkdependent) {
    HOOK_RETURN(assetBundleName, engine::hook::Out(error), checkdependent);
    auto isOpen = [&](Name name) {
        error = GetDownloadingError(name);
        return error.empty() && Loaded(name);
    };
    if (!isOpen(assetBundleName)) return nullptr;
    return !checkdependent || std::ranges::all_of(NeedsOf(assetBundleName), isOpen) ? Loaded(assetBundleName) : nullptr;
}

bool Manager::IsComing(Name assetBundleName) {
    // A bundle that failed counts, too, because its error ends the waiting.
    auto coming = [](Name name) {
        return Loaded(name) || state().m_DownloadingBundles.contains(name) ||
               state().m_DownloadingErrors.contains(name);
    };
    return coming(assetBundleName) && std::ranges::all_of(NeedsOf(assetBundleName), coming);
}

bool Manager::IsAssetBundleDownloaded(Name assetBundleName) {
    HOOK_RETURN(assetBundleName);
    return bool(Loaded(assetBundleName));
}

std::string Manager::GetDownloadingError(Name assetBundleName) {
    HOOK_RETURN(assetBundleName);
    auto found = state().m_DownloadingErrors.find(assetBundleName);
    return found == state().m_DownloadingErrors.end() ? "" : found->second;
}

static Held<engine::Bundle> OpenNow(const std::string& name) {
    const std::string url = Manager::GetAssetBundleDownloadingURL(name);
    if (!Manager::isLocalAsset(url)) return engine::BundleCache::Open(name, Manager::GetVersion(name));
    std::string bytes;
    return engine::ReadFile(FileOf(url), bytes) ? engine::Bundle::Read(std::move(bytes), name) : nullptr;
}

Held<engine::Bundle> Manager::KeepOpen(Name assetBundleName) {
    const std::string name = RemapVariantName(assetBundleName);
    auto open = Loaded(name);
    if (!open) {
        auto bundle = OpenNow(name);
        if (!bundle) return nullptr;
        open = state().m_LoadedAssetBundles[name] = engine::New<LoadedAssetBundle>({bundle, 0});
        state().m_DownloadingErrors.erase(name);
    }
    if (state().keptOpen.insert(name).second) {
        ++open->m_ReferencedCount;
        AddFixReferencedCount(name);
    }
    return open->m_AssetBundle;
}

// ---- closing

void Manager::AddFixReferencedCount(Name name) {
    HOOK(name);
    const int count = ++state().m_FixReferencedCounts[name];
    Tell("AddFixReferencedCount: {0} ReferencedCount: {1}", name, count);
}

void Manager::RemoveFixReferencedCount(Name name) {
    HOOK(name);
    if (!state().m_FixReferencedCounts.contains(name)) return Log(Error, "RemoveReferencedCount error: " + name);
    --state().m_FixReferencedCounts[name];
}

void Manager::UnloadAssetBundle(Name assetBundleName) {
    HOOK(assetBundleName);
    Tell("UnloadAssetBundle: {0}", assetBundleName);
    const std::string name = RemapVariantName(assetBundleName);
    UnloadAssetBundleInternal(name, false);
    UnloadDependencies(name);
}

void Manager::UnloadDependencies(Name assetBundleName) {
    HOOK(assetBundleName);
    for (auto& need : NeedsOf(assetBundleName)) UnloadAssetBundleInternal(need, true);
    Tell("UnloadDependencies {0}", assetBundleName);
}

void Manager::UnloadAssetBundleInternal(Name name, bool isDependent) {
    HOOK(name, isDependent);
    Tell("UnloadAssetBundleInternal {0} isDependent: {1}", name, isDependent);
    std::string error;
    const auto bundle = GetLoadedAssetBundle(name, error, !isDependent);
    if (!bundle) return Log(Error, "GetLoadedAssetBundle is null " + name);
    RemoveFixReferencedCount(name);
    --bundle->m_ReferencedCount;
    Tell("AssetBundleName {0} ReferencedCount-- : {1}", name, bundle->m_ReferencedCount);
    if (bundle->m_ReferencedCount > 0) return;

    const int byName = state().m_FixReferencedCounts[name];
    if (byName < 0) return Log(Error, Format("惊天大Bug 引用计数 : {0}修复计数 : {1}", name, byName));
    if (byName > 0) { // users who came while it was being opened
        bundle->m_ReferencedCount = byName;
        return Log(Warning, Format("Bug 引用计数 : {0}修复计数 : {1}", name, byName));
    }
    state().m_LoadedAssetBundles.erase(name);
    state().keptOpen.erase(name);
    bundle->OnUnload();
    Tell("{0} has been unloaded successfully isDependent", name);
}

void Manager::ClearAll() {
    HOOK();
    for (auto& operation : std::exchange(state().m_InProgressOperations, {})) operation->Abandon();
    state().AllAssetBundleNames.clear();
    state().m_AssetBundleManifest = nullptr;
    state().m_DownloadingErrors.clear();
    state().m_DownloadingBundles.clear();
    state().m_AllDependencies.clear();
    ClearAllLoaded();
    Log(Info, "ClearAll");
}

void Manager::ClearAllLoaded() {
    HOOK();
    for (auto& [name, bundle] : std::exchange(state().m_LoadedAssetBundles, {})) bundle->OnUnload();
    state().m_FixReferencedCounts.clear();
    state().keptOpen.clear();
    ++state().generation;
}

void Manager::CleaupAssetBundleAllCache() {
    HOOK();
    ClearAllLoaded();
    Log(Info, Format("The cache of bundles is empty: {0}", engine::BundleCache::Clear()));
}

} // namespace AssetBundles
