// The content server: a folder of packed bundles, or else an empty set.
#include "server/web/WebServer.h"

#include "engine/base/Format.h"
#include "engine/content/BundleWriter.h"
#include "engine/io/Codec.h"
#include "engine/io/Files.h"
#include "engine/io/PathParts.h"
#include "server/GameServer.h"

#include <boost/json/value.hpp>
#include <filesystem>

namespace server {

static constexpr const char *Folder = "/AssetBundles/Linux/", *InfoFile = "AssetBundleInfoFile.json";

// A manifest that lists only an empty catalogue. Its version is lower than any that is packed.
static const std::map<std::string, std::string>& EmptySet() {
    static const auto files = [] {
        const std::string name = "assetfileinfolistscriptableobject.assetbundle";
        const std::string catalogue =
            engine::PackBundle({{"AssetFileInfoListScriptableObject.data", R"({"AllAssets": []})"}});
        const std::string manifest = R"({"class": "BundleManifest", "bundles": [{"name": ")" + name + R"("}]})";
        const std::string entry =
            engine::Format(R"("assetBundleName": "{0}", "fileSize": {1}, "CRC": {2}, "Version": 1)", name,
                           catalogue.size(), engine::Crc32(catalogue));
        return std::map<std::string, std::string>{
            {Folder + name, catalogue},
            {Folder + std::string("Linux"), engine::PackBundle({{"AssetBundleManifest.data", manifest}})},
            {Folder + std::string(InfoFile), R"({"Verion": "0.0.0", "AllAssetBundles": [{)" + entry + "}]}"}};
    }();
    return files;
}

void WebReply::Load() {
    if (!file.empty() && !engine::ReadFile(std::exchange(file, ""), body)) *this = NotFound();
}

static WebReply Offer(const std::string& file, const char* type) {
    return file.empty() ? WebReply::NotFound() : WebReply{.type = type, .file = file};
}

static WebReply Bundle(const std::string& path, const std::string& offered) {
    constexpr const char* type = "application/octet-stream";
    if (!offered.empty()) return Offer(engine::PathInside(offered, path.substr(1)), type);
    const auto found = EmptySet().find(path);
    return found == EmptySet().end() ? WebReply::NotFound() : WebReply{.body = found->second, .type = type};
}

std::optional<WebReply> WebServer::WithoutGame(const std::string& path) const {
    if (path == "/ping") return WebReply{200, "pong", "text/plain"};
    if (path.starts_with("/AssetBundles/")) return Bundle(path, bundles);
    if (path.starts_with("/served/"))
        return Offer(engine::PathInside(options_.content + "/served", engine::FileNameOf(path)),
                     path.ends_with(".png") ? "image/png" : "image/jpeg");
    return {};
}

void WebServer::OfferPictures() {
    std::lock_guard lock(lock_);
    game_.world.pictures.clear();
    for (const std::filesystem::path file : engine::ListFiles(options_.content + "/served"))
        game_.world.pictures[file.stem().string()] = address_ + "/served/" + file.filename().string();
}

std::string WebServer::ContentVersion() const { // read each time, since the folder may have been packed again
    std::string version;
    WebReply file = Bundle(Folder + std::string(InfoFile), bundles);
    file.Load();
    engine::ParseJson(file.body, [&](const engine::JsonValue& info) {
        if (auto* told = engine::JsonMember(info, "Verion")) engine::ReadJson(*told, version);
    });
    return version;
}

} // namespace server
