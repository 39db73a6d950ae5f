// Which bundles there are, in which version, and where.
#include "game/assets/bundles/AssetBundleManager.h"

#include "engine/base/Strings.h"
#include "engine/io/Files.h"
#include "game/assets/bundles/AssetVersionManager.h"
#include "game/assets/files/PathUtils.h"
#include "game/assets/files/WWWRequest.h"
#include "game/net/web/Addresses.h"

#include <filesystem>

namespace AssetBundles {

using Manager = AssetBundleManager;
using enum Manager::LogType;

std::string Utility::GetPlatformForAssetBundles(engine::Platform platform) {
    switch (platform) {
    case engine::Platform::Android: return "Android";
    case engine::Platform::IPhone: return "iOS";
    case engine::Platform::Windows: return "Windows";
    case engine::Platform::Mac: return "OSX";
    case engine::Platform::Linux: return "Linux";
    }
    return "";
}

std::string Utility::GetPlatformName() { return engine::ThisDevice().bundleFolder; }

// ---- where bundles are

static std::string Joined(const std::string& folder, const std::string& name) {
    return folder.ends_with('/') ? folder + name : folder + "/" + name;
}

static std::string PackageFolder() {
    const std::string& folder = engine::GetFolders().package;
    return folder.empty() ? "" : PathUtils::CleanPathSeparators(std::filesystem::absolute(folder).string());
}

std::string Manager::GetStreamingAssetsPath() {
    HOOK_RETURN();
    return WWWCacheHelp::GetWWWURI(PackageFolder());
}

std::string Manager::AssetBundleStreamingAssetPath() {
    HOOK_RETURN();
    return Joined(GetStreamingAssetsPath(), Utility::AssetBundlesOutputPath);
}

std::string Manager::StreamingAssetBaseURL() {
    HOOK_RETURN();
    return Joined(AssetBundleStreamingAssetPath(), Utility::GetPlatformName()) + "/";
}

bool Manager::HasPackedBundles() {
    return !PackageFolder().empty() && engine::FolderExists(Joined(PackageFolder(), AssetBundleDirectory()));
}

std::string Manager::AssetBundleHostDomain() {
    HOOK_RETURN();
    return Joined(AssetVersionManager::AssetHostDomain(), Utility::AssetBundlesOutputPath);
}

std::string Manager::AssetBundleDirectory() {
    HOOK_RETURN();
    return Joined(Utility::AssetBundlesOutputPath, Utility::GetPlatformName());
}

std::string Manager::EditorAssetBundlesDirectory() {
    HOOK_RETURN();
    return WWWCacheHelp::GetWWWURI(
        PathUtils::CleanPathSeparators(std::filesystem::absolute(Utility::AssetBundlesOutputPath).string()));
}

std::string Manager::AssetBundleManifestBundleName() {
    HOOK_RETURN();
    return Utility::GetPlatformName();
}

std::string Manager::BaseDownloadingURL() {
    HOOK_RETURN();
    return state().m_BaseDownloadingURL;
}

void Manager::SetBaseDownloadingURL(std::string url) {
    HOOK(url);
    state().m_BaseDownloadingURL = std::move(url);
}

void Manager::SetSourceAssetBundleURL(const std::string& absolutePath) {
    HOOK(absolutePath);
    SetBaseDownloadingURL(Joined(absolutePath, Utility::GetPlatformName()) + "/");
}

void Manager::SetSourceAssetBundleDirectory(const std::string& relativePath) {
    HOOK(relativePath);
    SetBaseDownloadingURL(GetStreamingAssetsPath() + relativePath);
}

void Manager::SetDevelopmentAssetBundleServer() {
    HOOK();
    const auto file = engine::Assets::BuiltIn().Load("AssetBundleServerURL", typeid(engine::TextAsset));
    const std::string address = file ? engine::Trim(static_cast<engine::TextAsset&>(*file).text) : "";
    if (address.empty()) return Log(Error, "Development Server URL could not be found.");
    SetSourceAssetBundleURL(address);
}

std::string Manager::GetAssetBundleBaseDownloadingURL(Name bundleName) {
    HOOK_RETURN(bundleName);
    std::string base;
    for (auto& ask : std::vector(state().overrideBaseDownloadingURL))
        if (ask(bundleName, base); !base.empty()) return base;
    return BaseDownloadingURL();
}

std::string Manager::GetAssetBundleDownloadingURL(Name assetBundleName) {
    HOOK_RETURN(assetBundleName);
    const bool own = isHasLocalVersionAssetBundle(assetBundleName);
    return Joined(own ? StreamingAssetBaseURL() : GetAssetBundleBaseDownloadingURL(assetBundleName), assetBundleName);
}

bool Manager::isLocalAsset(const std::string& url) {
    HOOK_RETURN(url);
    if (IsWebAddress(url)) return false; // even if its path contains the package's folder
    return url.starts_with("file://") || (!PackageFolder().empty() && url.find(PackageFolder()) != url.npos);
}

// ---- the manifest

void Manager::SetAssetBundleManifestObject(Held<engine::BundleManifest> manifest) {
    HOOK(manifest);
    if (!manifest) return;
    CheckInstance();
    state().m_AssetBundleManifest = manifest;
    state().AllAssetBundleNames = manifest->Names();
    InitAllDependencies();
}

Held<engine::BundleManifest> Manager::AssetBundleManifest() {
    HOOK_RETURN();
    return state().m_AssetBundleManifest;
}

void Manager::InitAllDependencies() {
    HOOK();
    state().m_AllDependencies.clear();
    for (auto& name : state().AllAssetBundleNames) {
        Names needs = AssetBundleManifest()->AllNeeds(RemapVariantName(name));
        for (auto& need : needs) need = RemapVariantName(need);
        state().m_AllDependencies[name] = std::move(needs);
    }
}

bool Manager::isInitializing() {
    HOOK_RETURN();
    return state().m_DownloadingBundles.contains(AssetBundleManifestBundleName());
}

bool Manager::isInitialized() {
    HOOK_RETURN();
    return AssetBundleManifest() && !isInitializing();
}

bool Manager::GetInitializeResult(std::string& errorMessage) {
    HOOK_RETURN(engine::hook::Out(errorMessage));
    errorMessage = GetDownloadingError(AssetBundleManifestBundleName());
    if (errorMessage.empty() && !AssetBundleManifest()) errorMessage = "AssetBundleManifest is null";
    return errorMessage.empty();
}

bool Manager::isValid() {
    HOOK_RETURN();
    std::string error;
    return isInitialized() && GetInitializeResult(error);
}

bool Manager::HasValidAssetBundle(Name assetName, Name assetBundleName) {
    HOOK_RETURN(assetName, assetBundleName);
    return !assetBundleName.empty() && isValid() && state().m_AllDependencies.contains(assetBundleName);
}

bool Manager::UsesExternalBundleVariantResolutionMechanism(Name baseAssetBundleName) {
    HOOK_RETURN(baseAssetBundleName);
    return false;
}

Manager::Names Manager::ActiveVariants() {
    HOOK_RETURN();
    return state().m_ActiveVariants;
}

void Manager::SetActiveVariants(Names variants) {
    HOOK(variants);
    state().m_ActiveVariants = std::move(variants);
}

std::string Manager::RemapVariantName(Name assetBundleName) {
    HOOK_RETURN(assetBundleName);
    const std::string base = assetBundleName.substr(0, assetBundleName.find('.'));
    if (UsesExternalBundleVariantResolutionMechanism(base)) return base;
    if (!AssetBundleManifest()) return assetBundleName;
    const Names active = ActiveVariants();
    std::string chosen;
    auto best = active.end();
    for (auto& candidate : AssetBundleManifest()->WithVariant()) {
        if (!candidate.starts_with(base + ".")) continue;
        const auto place = std::ranges::find(active, candidate.substr(base.size() + 1));
        if (chosen.empty() || place < best) {
            chosen = candidate;
            best = place;
        }
    }
    if (chosen.empty()) return assetBundleName;
    if (best == active.end())
        Log(Warning, "Ambigious asset bundle variant chosen because there was no matching active variant: " + chosen);
    return chosen;
}

// ---- versions

void Manager::SetCRC(BundleNumbers crc) {
    HOOK(crc);
    state().crcDict = std::move(crc);
}

void Manager::SetVersion(BundleNumbers verion) {
    HOOK(verion);
    state().VersionDict = std::move(verion);
}

static uint32_t NumberOf(const BundleNumbers& numbers, const std::string& bundle) {
    auto found = numbers.find(bundle);
    return found == numbers.end() ? 0 : found->second;
}

uint32_t Manager::GetVersion(Name assetbundleName) {
    HOOK_RETURN(assetbundleName);
    if (state().VersionDict.empty()) {
        engine::LogError("AssetBundle GetVersion VersionDict is Null  : {0}", assetbundleName);
        engine::LogError("GetVersion assetBundleName : {0}verion is 0", assetbundleName);
    }
    return NumberOf(state().VersionDict, assetbundleName);
}

uint32_t Manager::GetCRC(Name assetbundleName) {
    HOOK_RETURN(assetbundleName);
    if (state().crcDict.empty()) engine::LogError("GetCRC assetBundleName : {0}crc is 0", assetbundleName);
    return NumberOf(state().crcDict, assetbundleName);
}

bool Manager::HasLocalVersion(Name AssetBundleName, uint32_t version) {
    HOOK_RETURN(AssetBundleName, version);
    auto& own = state().VersionDict_PackIn;
    if (own.empty() && HasPackedBundles()) engine::LogError("VersionDict_PackIn is Null");
    return own.contains(AssetBundleName) && NumberOf(own, AssetBundleName) == version;
}

bool Manager::isHasLocalVersionAssetBundle(Name assetBundleName) {
    HOOK_RETURN(assetBundleName);
    return !state().VersionDict.empty() && HasLocalVersion(assetBundleName, GetVersion(assetBundleName));
}

Routine Manager::GetPackInAssetBundleInfo(Action<const std::exception&> fail) {
    HOOK_ROUTINE(this, fail);
    const std::string path = Joined(Joined(PackageFolder(), AssetBundleDirectory()), Utility::AssetBundleInfoFileName);
    try {
        std::string text;
        if (!engine::ReadFile(path, text)) throw std::runtime_error("the file cannot be read");
        state().crcDict_PackIn = state().VersionDict_PackIn = AssetBundleInfoList::Read(text)->GetAssetBundleCRC();
    } catch (const std::exception& error) {
        engine::LogError("{0}", error.what());
        fail(std::runtime_error(Format("GetPackInAssetBundleInfo : {0}Crcpath : {1}", error.what(), path)));
    }
}

bool Manager::IsCached(Name assetBundleName) {
    HOOK_RETURN(assetBundleName);
    return isInitialized() && (isLocalAsset(GetAssetBundleDownloadingURL(assetBundleName)) ||
                               engine::BundleCache::Has(assetBundleName, GetVersion(assetBundleName)));
}

Manager::Names Manager::GetAssetbundlesNeedsUpdate() {
    HOOK_RETURN();
    if (!AssetBundleManifest()) Log(Error, "Loadnew Manifest first");
    Names missing = state().AllAssetBundleNames;
    std::erase_if(missing, IsCached);
    for (auto& name : missing) Log(Info, Format("bundle: {0} need Update ", name));
    return missing;
}

Manager::Names Manager::GetAssetbundlesNeedsUpdate(const engine::BundleManifest& servermanifest,
                                                   const engine::BundleManifest& localmanifest) {
    HOOK_RETURN(this, servermanifest, localmanifest);
    Names changed;
    for (auto& name : servermanifest.Names()) {
        Log(Info, "compare hash for bundle:" + name);
        if (servermanifest.Hash(name) != localmanifest.Hash(name)) changed.push_back(name);
    }
    return changed;
}

} // namespace AssetBundles
