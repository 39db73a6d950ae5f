#include "engine/content/DataAsset.h"

#include "engine/base/Log.h"
#include "engine/content/Data.h"
#include "engine/object/Class.h"

#include <boost/json/value.hpp>

namespace engine {

static std::vector<DataAsset*> all; // only for the main thread

DataAsset::DataAsset() { all.push_back(this); }
DataAsset::~DataAsset() { std::erase(all, this); }
const std::vector<DataAsset*>& DataAsset::All() { return all; }

void DataAsset::Fill(const JsonValue& json, const AssetFile& file) {
    Data data = TreeOf(json);
    std::erase_if(data.parts, [](const Data& part) { return part.name == "class"; });
    const ClassInfo* info = FindClass(detail::QualifiedName(typeid(*this)));
    SettingReader(file).Read(*info, *this, data);
}

static Held<DataAsset> LoadData(const AssetFile& file) {
    JsonValue json;
    if (!ParseJson(file.bytes, json)) return nullptr;
    std::string className = file.name;
    if (const JsonValue* named = JsonMember(json, "class")) ReadJson(*named, className);
    const ClassInfo* info = FindClass(className);
    if (!info || !info->make || !info->Is(ClassOf<DataAsset>())) {
        LogError("{0}: there is no data class \"{1}\"", file.Place(), className);
        return nullptr;
    }
    std::shared_ptr<DataAsset> asset(static_cast<DataAsset*>(info->make()));
    asset->Fill(json, file);
    return asset;
}

static Held<TextAsset> LoadText(const AssetFile& file) {
    auto asset = std::make_shared<TextAsset>();
    asset->text = file.bytes;
    return asset;
}

CLASS(DataAsset);
ASSET_KIND(DataAsset, ".data", LoadData);
ASSET_KIND(TextAsset, ".txt .json .bytes .lua .csv", LoadText);

} // namespace engine
