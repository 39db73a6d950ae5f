// What tells the client which content is new: the info file of a set of bundles, a version as the web API names it, and
// the companion of a downloaded file. The input is taken as each of them.
#include "engine/object/Game.h"
#include "fuzz/Samples.h"
#include "fuzz/Scratch.h"
#include "game/assets/bundles/AssetBundleInfo.h"
#include "game/assets/bundles/AssetVersionManager.h"

#include <fstream>

static void AsInfoFile(std::string_view text) {
    Ptr<AssetBundleInfoList> list;
    try {
        list = AssetBundleInfoList::Read(text);
    } catch (const std::runtime_error&) { return; }
    if (!Version::Parse(list->Verion) || list->GetAssetBundleCRC().size() != list->AllAssetBundles.size()) std::abort();
    for (auto& info : list->AllAssetBundles) {
        if (info.fileSize < 0 || !list->TryGetByAssetBundleName(info.assetBundleName)) std::abort();
        // The file must be in the client's folder, even if the bundle's name leads out of it.
        const auto place = AssetLocation::FileCache("AssetBundles", info.assetBundleName, typeid(engine::Asset), {});
        const std::string path = std::filesystem::path(place.cachePath()).lexically_normal();
        if (!path.empty() && !path.starts_with(engine::GetFolders().persistent + "/")) std::abort();
    }
}

static void AsVersion(std::string_view text) {
    if (auto version = Version::Parse(text); version && Version::Parse(version->ToString()) != version) std::abort();
}

static void AsCompanion(std::string_view bytes) {
    const auto place = AssetLocation::FileCache("AssetBundles", "file", typeid(engine::Asset), {});
    const std::filesystem::path path = place.cachePath() + AssetVersionManager::VERSION_FILE_EXTENTION;
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary) << bytes;
    if (!Version::Parse(AssetVersionManager::GetCachedVersion(place))) std::abort();
    AssetVersionManager::UpdateAvailable(place);
}

std::vector<std::string> Samples() {
    AssetBundleInfoList list;
    list.AllAssetBundles = {{"tables.assetbundle", 1200, 77, 1}, {"../sprites/ui.assetbundle", 90000, 4000000000, 3}};
    return {engine::ToJson(list), "1.0.12.3", "\0051.0.2"};
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static Scratch scratch;
    static engine::Game game;
    const std::string_view text(reinterpret_cast<const char*>(data), size);
    AsInfoFile(text);
    AsVersion(text);
    AsCompanion(text);
    return 0;
}
