// The rows of all configuration tables. The game reads them through its facade: Tol::inst().GetExcelData<ItemData>(id).
#pragma once
#include "game/config/BaseData.h"
#include "game/config/RowTable.h"

#include <array>
#include <memory>
#include <string_view>
#include <vector>

enum class LanguageType : int;

class DataManager {
public:
    template <class T> using Table = RowTable<T>;

    // Adds a table, replacing the previous one of its kind. If ids repeat, the last row counts; if another table takes
    // over a row's id, the old table still lists that row but no longer finds it.
    template <class T> void AddList(const std::vector<engine::Ptr<T>>& rows) {
        AddList({rows.begin(), rows.end()}, T::Kind);
    }
    void AddList(const std::vector<engine::Ptr<BaseData>>& rows, DataEnum kind);
    void ClearAllData();

    engine::Ptr<BaseData> TryGetBaseData(int id) const; // of any table
    bool IsTypeOf(int id, DataEnum kind) const;
    template <class T> const engine::Ptr<T>& TryGet(int id) const {
        auto* row = Find<T>(id);
        return row ? *row : None<T>();
    }
    template <class T> const engine::Ptr<T>& TryGetE(int id) const { // like TryGet, but logs a missing row
        if (auto* row = Find<T>(id)) return *row;
        TellMissing(T::Kind, id);
        return None<T>();
    }
    template <class T> const engine::Ptr<T>* Find(int id) const { // null when there is none
        auto* table = static_cast<const Table<T>*>(DataDictCache[size_t(T::Kind)].get());
        return table ? table->Find(id) : nullptr;
    }
    template <class T> [[gnu::cold, gnu::noinline]] static const engine::Ptr<T>& None() {
        static const engine::Ptr<T> none;
        return none;
    }

    // A whole table, in order; null if it isn't loaded.
    template <class T> engine::Ptr<const Table<T>> TryGetAll() const {
        return std::static_pointer_cast<const Table<T>>(DataDictCache[size_t(T::Kind)]);
    }

    bool IsLoaded = false; // loading has finished, even if a table is missing

    engine::OrderedMap<int, engine::Ptr<BaseData>> DataCache;
    std::array<std::shared_ptr<RowIndex>, 70> DataDictCache; // by kind: a Table of its rows

private:
    void TellMissing(DataEnum kind, int id) const;
};

// Puts tables into a store.
struct FileDataManager {
    static bool IsLanguage(std::string_view table); // words and sounds have a file for each language
    // The file of a table: "Item" is "ItemRecord", the Korean words are "Word__krRecord".
    static std::string RecordName(std::string_view table, LanguageType language);
    // A record that isn't named like a table adds nothing; what can't be read in it is logged.
    static void InitDataManager(std::string_view record, std::string_view json, DataManager& store);
    // All tables from a folder, for programs without a client. False when one is missing.
    static bool LoadFolder(const std::string& folder, LanguageType language, DataManager& store);
};
