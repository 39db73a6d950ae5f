#include "game/config/DataManager.h"
#include "engine/base/Log.h"
#include "engine/io/Files.h"
#include "engine/script/Hook.h"
#include "game/config/TableForm.h"
#include "game/facade/LanguageType.h"

using engine::Ptr;

void DataManager::AddList(const std::vector<Ptr<BaseData>>& rows, DataEnum kind) {
    HOOK(this, rows, kind);
    const std::string_view surface = kind == DataEnum::Skill   ? "equipItem_skillFrame"
                                     : kind == DataEnum::Actor ? "equipItem_headFrame"
                                                               : "";
    DataCache.reserve(DataCache.size() + rows.size());
    for (auto& row : rows) {
        row->baseDataType = kind;
        if (!surface.empty()) row->surface = surface;
        auto [at, added] = DataCache.try_emplace(row->id, row);
        if (added) continue;
        shared_ |= at->second->baseDataType != kind;
        at->second = row;
    }
    DataDictCache[size_t(kind)] = TableForm::Of(kind).collect(rows);
}

void DataManager::ClearAllData() {
    HOOK(this);
    IsLoaded = shared_ = false;
    DataCache.clear();
    DataDictCache = {};
}

Ptr<BaseData> DataManager::TryGetBaseData(int id) const {
    HOOK_RETURN(this, id);
    auto at = DataCache.find(id);
    return at == DataCache.end() ? nullptr : at->second;
}

bool DataManager::IsTypeOf(int id, DataEnum kind) const {
    HOOK_RETURN(this, id, kind);
    auto at = DataCache.find(id);
    return at != DataCache.end() && at->second->baseDataType == kind;
}

void DataManager::TellMissing(DataEnum kind, int id) const {
    if (auto row = TryGetBaseData(id))
        engine::LogError("Error: <{0}Data> DOES not contains ID {1} <{2}Data>", engine::NameOfValue(kind), id,
                         engine::NameOfValue(row->baseDataType));
    else
        engine::LogError("Error: <{0}Data> DOES NOT contains id: {1}", engine::NameOfValue(kind), id);
}

std::string FileDataManager::RecordName(std::string_view table, LanguageType language, LanguageType voice) {
    HOOK_RETURN(table, language, voice);
    const LanguageType own = table == "Sound" ? voice : table == "Word" ? language : LanguageType::cn;
    std::string name(table);
    if (own != LanguageType::cn) name.append("__").append(engine::NameOfValue(own));
    return name + "Record";
}

void FileDataManager::InitDataManager(std::string_view record, std::string_view json, DataManager& store) {
    HOOK(record, json, engine::hook::Out(store));
    if (!record.ends_with("Record")) return;
    record.remove_suffix(6);
    const auto kind = engine::ValueOfName<DataEnum>(record.substr(0, record.find("__")));
    if (!kind) return;
    TableRows rows;
    if (ReadTable(TableForm::Of(*kind), json, rows, [](const std::string& what) { engine::LogError("{0}", what); }))
        store.AddList(rows, *kind);
}

bool FileDataManager::LoadFolder(const std::string& folder, LanguageType language, DataManager& store) {
    HOOK_RETURN(folder, language, engine::hook::Out(store));
    store.ClearAllData();
    bool complete = true;
    std::string json;
    for (auto& kind : engine::MembersOf<DataEnum>) {
        const std::string record = RecordName(kind.name, language, language);
        if (engine::ReadFile(folder + "/" + record + ".json", json))
            InitDataManager(record, json, store);
        else
            engine::LogError("holder.asset is null {0}", record), complete = false;
    }
    store.IsLoaded = true;
    return complete;
}
