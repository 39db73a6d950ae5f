// A downloaded bundle and every kind of file in it: manifest, catalogue, templates, figures, sounds, trees and the
// rest. The input is a file's name, a line end and its bytes, which are packed here; without a name it is the bundle
// itself.
#include "engine/content/Bundle.h"
#include "engine/content/BundleManifest.h"
#include "engine/content/BundleWriter.h"
#include "engine/content/Template.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "fuzz/Samples.h"
#include "fuzz/Scratch.h"
#include "game/assets/loading/AssetFileInfo.h"

using namespace engine;

static void Use(Asset* asset) {
    if (auto* manifest = dynamic_cast<BundleManifest*>(asset)) {
        manifest->WithVariant();
        for (auto& name : manifest->Names())
            if (std::ranges::count(manifest->AllNeeds(name), name)) std::abort();
    } else if (auto* catalogue = dynamic_cast<AssetFileInfoListScriptableObject*>(asset)) {
        catalogue->GetByAllAssets();
        catalogue->GetAllFilePath();
        for (auto& info : catalogue->AllAssets) {
            catalogue->TryGetInfo(info.baseName);
            info.GetAssetLocation(AssetLocation::Type::ASSET_BUNDLE).hash();
        }
    }
}

std::vector<std::string> Samples() {
    const std::string manifest = R"({"class": "engine::BundleManifest", "bundles": [{"name": "a", "hash": "1f",
        "needs": ["b.hd"]}, {"name": "b.hd", "variant": "hd", "needs": ["a"]}]})";
    const std::string catalogue = R"({"AllAssets": [{"fileName": "star.svg", "baseName": "star", "suffix": ".svg",
        "AssetObjectType": 5, "assetPath": "Assets/Resources/star.svg", "assetBundlename": "a"}]})";
    std::vector<std::string> samples = {"AssetBundleManifest.data\n" + manifest,
                                        "AssetFileInfoListScriptableObject.data\n" + catalogue,
                                        "\n" + PackBundle({{"a.txt", std::string(200, 'a')}, {"b/c.xml", "<c/>"}})};
    constexpr int OfEachKind = 3;
    std::map<std::string, int> taken;
    for (auto& path : ListFiles(CONTENT_DIR, true)) {
        std::string bytes;
        if (ReadFile(path, bytes, 4000) && taken[path.substr(path.rfind('.'))]++ < OfEachKind)
            samples.push_back(path.substr(path.rfind('/') + 1) + "\n" + bytes);
    }
    return samples;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static Scratch scratch;
    static Game& game = *new Game; // never destroyed: what it would save then is gone by that time
    const std::string input(reinterpret_cast<const char*>(data), size);
    const size_t end = input.find('\n');
    if (end == input.npos) return -1;
    const std::string name = input.substr(0, end), bytes = input.substr(end + 1);
    const Held<Bundle> bundle = Bundle::Read(name.empty() ? bytes : PackBundle({{name, bytes}}), "fuzz");
    if (!bundle) return 0;
    for (auto& place : bundle->Contents()) Use(bundle->Take<Asset>(place.name).get());
    bundle->Close();
    game.Step(0.1f);
    return 0;
}
