#include "game/devtools/ContentPack.h"

#include "engine/base/Strings.h"
#include "engine/content/BundleWriter.h"
#include "engine/content/FolderSource.h"
#include "engine/io/PathParts.h"
#include "game/assets/bundles/AssetBundleManager.h"
#include "game/assets/loading/AssetInfoManager.h"
#include "game/assets/update/Version.h"
#include "game/config/DataEnum.h"
#include "game/config/DataManager.h"
#include "game/config/LanguageType.h"
#include "game/config/TableForm.h"

#include <map>

using AssetBundles::Utility;

namespace {

std::string Stem(const std::string& path) {
    const std::string file = engine::FileNameOf(path);
    return file.substr(0, file.rfind('.'));
}

bool IsPacked(const std::string& path) {
    return !path.starts_with(std::string(Utility::AssetBundlesOutputPath) + "/") && !Stem(path).empty() &&
           !AssetInfoManager::IsOnlyBuiltIn(Stem(path));
}

// A file's subject is its folder, two levels deep at most. Tables of one language are a subject of their own.
std::string SubjectOf(const std::string& path) {
    auto parts = engine::Split(path, "/");
    parts.resize(std::min<size_t>(parts.size() - 1, 2));
    if (const size_t mark = path.rfind("__"); path.starts_with("tables/") && mark != path.npos)
        parts.push_back(path.substr(mark + 2, 2));
    std::string subject = parts.empty() ? "top" : engine::ToLower(engine::Join(parts, "_"));
    std::ranges::replace_if(subject, [](unsigned char c) { return c > 127 || !std::isalnum(c); }, '_');
    return subject + "." + Utility::AssetBundle_Extension;
}

std::string CatalogueText(const std::vector<AssetFileInfo>& assets) {
    engine::JsonWriter json;
    json.BeginObject();
    json.Key("AllAssets").BeginList();
    for (auto& info : assets) {
        json.BeginObject();
        json.Key("fileName").Write(info.fileName);
        json.Key("baseName").Write(info.baseName);
        json.Key("suffix").Write(info.suffix);
        json.Key("AssetObjectType").Write(int(info.AssetObjectType));
        json.Key("assetPath").Write(info.assetPath);
        json.Key("assetBundlename").Write(info.assetBundlename);
        json.EndObject();
    }
    json.EndList();
    json.EndObject();
    return json.Text();
}

std::vector<engine::BundlePlan> Plan(const std::string& content) {
    const engine::FolderSource source(content);
    // The catalogue has one bundle for each name, so all files of a name go into the bundle of the first of them.
    std::map<std::string, std::string> homes;
    std::map<std::string, std::vector<std::string>> files;
    for (auto& path : source.Files())
        if (IsPacked(path)) files[homes.try_emplace(Stem(path), SubjectOf(path)).first->second].push_back(path);

    std::vector<AssetFileInfo> assets;
    for (auto& info : AssetFileInfo::AllIn(source))
        if (IsPacked(info.assetPath.substr(AssetFileInfo::ResourcesFolder.size()))) assets.push_back(info);
    auto catalogue = [assets](const auto& bundleOf) mutable {
        for (auto& info : assets) info.assetBundlename = bundleOf(Stem(info.assetPath));
        return engine::PackedFiles{
            {std::string(AssetInfoManager::AssetInfoAssetName) + ".data", CatalogueText(assets)}};
    };

    std::vector<engine::BundlePlan> plans;
    for (auto& [name, paths] : files) plans.push_back({.name = name, .files = paths});
    plans.push_back({.name = engine::ToLower(AssetInfoManager::AssetInfoAssetBundleName), .made = catalogue});
    return plans;
}

// The first table that can't be read, and where. The server wouldn't start with it, and players would miss its rows.
std::string DamagedTable(const std::string& content) {
    std::string json, fault;
    const auto note = [&](const std::string& what) { fault = what; };
    TableRows rows;
    for (auto& kind : engine::MembersOf<DataEnum>)
        for (auto& language : engine::MembersOf<LanguageType>) {
            const std::string record = FileDataManager::RecordName(kind.name, LanguageType(language.value));
            const std::string file = "tables/" + record + ".json";
            if (engine::ReadFile(content + "/" + file, json) &&
                !ReadTable(TableForm::Of(DataEnum(kind.value)), json, rows, note))
                return file + ": " + fault;
        }
    return "";
}

// The time of packing in UTC: "1.0.26361.1431" is on the 361st day of 2026. Clients look for new bundles only when the
// number differs, and a mere counter would repeat one after an older folder was restored. Their ping has 16 bits for
// the third part.
Version NextVersion(const Version& last) {
    using engine::DateTime;
    const DateTime now = DateTime::UtcNow();
    const auto day = int((now.ticks - DateTime::Of(now.Year(), 1, 1).ticks) / DateTime::TicksPerDay) + 1;
    Version next{{last.parts[0], last.parts[1], now.Year() % 100 * 1000 + day, engine::ToInt(now.Text("HHmm"))}};
    if (next > last) return next;
    next = last;
    ++next.parts.back();
    return next;
}

} // namespace

ContentPack ContentPack::Write(const std::string& content, const std::string& out, const std::string& version) {
    if (!version.empty() && !Version::Parse(version)) return {version + " is not a version such as 1.0.1"};
    if (const std::string fault = DamagedTable(content); !fault.empty()) return {fault};
    const std::string folder = out + "/" + AssetBundleManager::AssetBundleDirectory();
    const std::string infoFile = folder + "/" + Utility::AssetBundleInfoFileName;
    std::string text;
    const bool again = engine::ReadFile(infoFile, text);
    auto list = engine::New<AssetBundleInfoList>();
    try {
        if (again) list = AssetBundleInfoList::Read(text);
    } catch (const std::exception& error) { return {infoFile + ": " + error.what()}; }

    // Packing takes a while, and nobody should get half a set: all files are moved into place together at the end.
    const std::string fresh = folder + ".next";
    engine::DeleteFolder(fresh);
    auto written = engine::WriteBundles(content, Plan(content), fresh, Utility::GetPlatformName());
    if (written.empty()) return {"cannot pack " + content + " into " + fresh};
    const std::string manifest = written.back().name;
    written.pop_back();

    ContentPack pack{.bundles = written.size()};
    for (auto& bundle : written)
        if (list->TouchNew({bundle.name, bundle.size, bundle.crc, 1})) pack.changed.push_back(bundle.name);
    std::vector<std::string> gone;
    for (auto& [name, crc] : list->GetAssetBundleCRC())
        if (!std::ranges::count(written, name, &engine::WrittenBundle::name)) gone.push_back(name);
    for (auto& name : gone) list->Remove(name);

    const Version last = again ? *Version::Parse(list->Verion) : Version{{1, 0}};
    const bool isNews = !pack.changed.empty();
    if (again && isNews && Version::Parse(version) == last) {
        engine::DeleteFolder(fresh);
        return {"the content has changed, and players who have " + version + " would not see it: name a new version"};
    }
    pack.version = list->Verion = Version::Parse(version).value_or(isNews ? NextVersion(last) : last).ToString();

    std::vector<std::string> names{manifest};
    for (auto& bundle : written) names.push_back(bundle.name);
    names.push_back(Utility::AssetBundleInfoFileName);
    bool good =
        engine::CreateFolder(folder) && engine::WriteFile(fresh + "/" + names.back(), engine::ToJson(*list, true));
    for (auto& name : names) good = good && engine::MoveFile(fresh + "/" + name, folder + "/" + name);
    if (!good) return {"cannot write to " + folder};
    for (auto& name : gone) engine::DeleteFile(engine::PathInside(folder, name));
    engine::DeleteFolder(fresh);
    return pack;
}
