#include "game/config/DataManager.h"
#include "engine/base/Log.h"
#include "engine/io/Files.h"
#include "engine/script/Hook.h"
#include "game/config/LanguageType.h"
#include "game/config/TableForm.h"

using engine::Ptr;

RowIndex::RowIndex(size_t count) {
    while ((size_t(1) << (32 - shift_)) < count * 2) --shift_; // at least half of it stays empty
    mask_ = (uint32_t(1) << (32 - shift_)) - 1;
    slots_ = std::make_unique<const int*[]>(size_t(mask_) + 1);
}

void RowIndex::Add(const int* entry) {
    uint32_t i = First(*entry);
    while (slots_[i]) {
        i = (i + 1) & mask_;
        ++displaced_;
    }
    slots_[i] = entry;
}

// Uses the low bits of the ids as slots if that works as well: in most tables the ids grow in even steps, so that each
// finds a free slot.
void RowIndex::Finish() {
    RowIndex plain(size_t(mask_ + 1) / 2);
    plain.factor_ = 1u << shift_;
    for (uint32_t i = 0; i <= mask_ && plain.displaced_ <= displaced_; ++i)
        if (slots_[i]) plain.Add(slots_[i]);
    if (plain.displaced_ <= displaced_) *this = std::move(plain);
}

void RowIndex::Remove(int id) {
    uint32_t i = First(id);
    while (slots_[i] && *slots_[i] != id) i = (i + 1) & mask_;
    slots_[i] = nullptr;
    // The entries after it move up.
    for (i = (i + 1) & mask_; slots_[i]; i = (i + 1) & mask_) Add(std::exchange(slots_[i], nullptr));
}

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
        if (at->second->baseDataType != kind)
            if (auto& other = DataDictCache[size_t(at->second->baseDataType)]) other->Remove(row->id);
        at->second = row;
    }
    DataDictCache[size_t(kind)] = TableForm::Of(kind).collect(rows);
}

void DataManager::ClearAllData() {
    HOOK(this);
    IsLoaded = false;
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

bool FileDataManager::IsLanguage(std::string_view table) { return table == "Word" || table == "Sound"; }

std::string FileDataManager::RecordName(std::string_view table, LanguageType language) {
    HOOK_RETURN(table, language);
    std::string name(table);
    if (language != LanguageType::cn) name.append("__").append(engine::NameOfValue(language));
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
        const std::string record = RecordName(kind.name, IsLanguage(kind.name) ? language : LanguageType::cn);
        if (engine::ReadFile(folder + "/" + record + ".json", json))
            InitDataManager(record, json, store);
        else
            engine::LogError("{0} has no table {1}", folder, record);
        complete = complete && store.DataDictCache[size_t(kind.value)];
    }
    store.IsLoaded = true;
    return complete;
}
