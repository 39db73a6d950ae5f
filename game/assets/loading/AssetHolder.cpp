#include "game/assets/loading/AssetHolders.h"

#include "engine/content/Assets.h"
#include "game/assets/loading/AssetLoader.h"
#include "game/assets/loading/ResManager.h"
#include "game/facade/Tol.h"
#include "game/framework/core/LogManager.h"

#include <algorithm>

using engine::LogLevel;

static constexpr const char* logtag = "AssetHolder";

CLASS(AssetHolderAutoRelease, Base<Component>, KEEPS(AssetHolderAutoRelease, m_holder));

// ---- every holder

Ptr<AssetHolder> AssetHolder::Create(const AssetLocation& location, std::string_view label) {
    HOOK_RETURN(location, std::string(label));
    Ptr<AssetHolder> holder;
    switch (location.type) {
    case AssetLocation::Type::RESOURCES: holder = std::make_shared<ResourcesAssetHolder>(location.assetName); break;
    case AssetLocation::Type::EditorAsset:
    case AssetLocation::Type::Unknown: holder = std::make_shared<EditorAssetHolder>(location.assetName); break;
    case AssetLocation::Type::ASSET_BUNDLE:
        holder = std::make_shared<CacheAssetBundleHolder>(location.fileName, location.assetName);
        break;
    case AssetLocation::Type::FileCache: holder = std::make_shared<FileCacheAssetHolder>(location.fileName); break;
    default: return nullptr;
    }
    holder->AssetName = location.type == AssetLocation::Type::ASSET_BUNDLE ? location.assetName : location.baseName();
    holder->SetHash(location.hash());
    return holder;
}

const Ptr<AssetHolder>& AssetHolder::NULL_() {
    static PerGame<Ptr<AssetHolder>> empty;
    if (!*empty) *empty = std::make_shared<NullHolder>();
    return *empty;
}

bool& AssetHolder::AutoUnloader() {
    static PerGame<bool> autoUnloader;
    return *autoUnloader;
}

void AssetHolder::Unload() {
    HOOK(this);
    OnUnload();
    asset = nullptr;
}

void AssetHolder::OnLoadFailed(const std::string& reason) {
    HOOK(this, reason);
    error = reason;
    LogManager::AssetLogger().LogError(logtag, reason);
}

void AssetHolder::OnLoadSuccessed() { HOOK(this); }

void AssetHolder::SetHash(std::string value) {
    HOOK(this, value);
    hash = std::move(value);
}

// ---- labels

void AssetHolder::AddLabel(std::string label) {
    HOOK(this, label);
    m_labels.push_back(std::move(label));
}

void AssetHolder::RemoveLabel(const std::string& label) {
    HOOK(this, label);
    if (auto found = std::ranges::find(m_labels, label); found != m_labels.end()) m_labels.erase(found);
}

std::string AssetHolder::ToString() const {
    HOOK_RETURN(this);
    return Format("{0}, {1}", asset ? asset->name : "", engine::Join(m_labels, ", "));
}

// ---- counting

void AssetHolder::Acquire(std::string_view label) {
    HOOK(this, std::string(label));
    if (!IsEmpty(this)) ++m_refCount;
}

void AssetHolder::Release(std::string_view label) {
    HOOK(this, std::string(label));
    if (IsEmpty(this)) return;
    if (m_refCount < 1) return LogManager::AssetLogger().LogError(logtag, "Release次数异常: " + hash);
    if (--m_refCount == 0 && AutoUnloader() && AssetLoader::hasInstance())
        AssetLoader::Instance()->Unload(shared_from_this());
}

void AssetHolder::RequestRelease(std::string_view label) {
    HOOK(this, std::string(label));
    if (AssetLoader::hasInstance()) AssetLoader::Instance()->RequestUnload(shared_from_this(), std::string(label));
}

void AssetHolder::RefUp(const Component* obj) {
    HOOK(this, obj);
    if (IsEmpty(this)) return;
    m_refList.emplace_back(obj);
    std::exchange(m_waitUnload, {}).Stop();
}

void AssetHolder::RefDown(const Component* obj) {
    HOOK(this, obj);
    if (IsEmpty(this)) return;
    if (auto user = std::ranges::find(m_refList, obj); user != m_refList.end()) m_refList.erase(user);
    if (m_refList.empty() && Tol::inst().resManager) Tol::inst().resManager->AssetRelease(shared_from_this());
}

int AssetHolder::m_refRealCount() {
    HOOK_RETURN(this);
    std::erase_if(m_refList, [](auto& user) { return !user; });
    return int(m_refList.size());
}

// ---- built-in resources

Routine ResourcesAssetHolder::Load(Ptr<AssetLoadingContext> context) {
    const AssetLocation location = context->location;
    LogManager::AssetLogger().LogFormat(LogLevel::Information, logtag, "start load ResourcesAsset {0} assetype : {1}",
                                        m_ResourcePath, engine::PlainName(*location.assetType));
    engine::Loading loading = engine::Assets::LoadAsync(m_ResourcePath, *location.assetType);
    while (!loading.Done()) {
        context->LoadingProgress = loading.Progress();
        co_await NextFrame();
    }
    context->LoadingProgress = loading.Progress();
    Take(loading.Get(), location);
}

void ResourcesAssetHolder::LoadImmediate(const AssetLocation& location) {
    Take(engine::Assets::Load(m_ResourcePath, *location.assetType), location);
}

void ResourcesAssetHolder::Take(Held<engine::Asset> loaded, const AssetLocation& location) {
    asset = std::move(loaded);
    if (!asset) return OnLoadFailed(Format("asset is null {0}", location.ToString()));
    OnLoadSuccessed();
}

void ResourcesAssetHolder::Unload() {
    if (asset) LogManager::AssetLogger().LogFormat(LogLevel::Information, logtag, "unload: {0}", asset->name);
    AssetHolder::Unload();
}

// ---- held by an object

void AssetHolderAutoRelease::Set(Ptr<AssetHolder> holder) {
    holder->Acquire("autorelease");
    if (auto before = std::exchange(m_holder, std::move(holder))) before->Release("autorelease");
}

void AssetHolderAutoRelease::OnDestroy() {
    if (m_holder) std::exchange(m_holder, nullptr)->Release("autorelease");
}
