#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/script/Interpreter.h"
#include "game/config/DataManager.h"
#include "game/config/LanguageType.h"
#include "game/config/TableForm.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/config/rows/TextRows.h"
#include "game/facade/Tol.h"

#include <gtest/gtest.h>

using engine::LogCapture, engine::New, engine::OrderedSet, engine::Ptr;

static std::string Shown(const auto& map) {
    std::string text;
    for (auto& [key, value] : map) text += engine::Format("{0}:{1} ", key, value);
    return text;
}

TEST(BaseData, ReadsListsAndPairs) {
    EXPECT_EQ(Shown(BaseData::SplitToInt32Dict("43000001*100|43000002*5", '|', '*')), "43000001:100 43000002:5 ");
    EXPECT_EQ(Shown(BaseData::SplitToInt32Dict("1*2*3|4*5", '|', '*')), "4:5 ");
    EXPECT_EQ(Shown(BaseData::SplitToInt32Dict("1*x|2*3", '|', '*')), "2:3 ");
    EXPECT_EQ(Shown(BaseData::SplitToInt32Dict("1*2|3*4|1*7", '|', '*')), "1:7 3:4 ");
    EXPECT_EQ(Shown(BaseData::SplitToDict<int, int>("1*2|3*4|1*7", '|', '*')), "1:7 3:4 ");
    EXPECT_EQ(Shown(BaseData::SplitToSingleDict("3000*0.5|3003*1e2", '|', '*')), "3000:0.5 3003:100 ");
    EXPECT_EQ(Shown(BaseData::SplitToStringDict("a*b| c*|d|a*e", '|', '*')), "a:e  c: ");
    EXPECT_EQ(Shown(BaseData::SplitToInt32List("5|x|7", '|')), "0:5 2:7 ");
    EXPECT_EQ(Shown(BaseData::SplitListToDict<float>("1.5||x|2", '|')), "0:1.5 2:2 ");
    EXPECT_EQ(BaseData::SplitToInt32ListError("5|x|7|", '|', -1), (std::vector{5, -1, 7, -1}));
    EXPECT_TRUE(BaseData::SplitToInt32ListError("", '|', 0).empty());
    EXPECT_EQ(BaseData::SplitToStringList("a||b|", '|'), (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(BaseData::SplitToInt32HashSet("1|2|2| 3|99999999999", '|'), (OrderedSet<int>{1, 2, 3}));
}

TEST(BaseData, ReadsEquipmentIds) {
    for (auto [id, number] : std::vector<std::pair<std::string, int>>{
             {"!", 0}, {"#", 2}, {"!#", 2}, {"#!", 188}, {"a b", 0}, {"", 0}, {"~~~~", 94 * 94 * 94 * 94 - 1}})
        EXPECT_EQ(BaseData::ConvertEquipIdToInt32(id), number) << id;
}

TEST(Tables, AllAreKnown) {
    for (auto& kind : engine::MembersOf<DataEnum>) {
        auto& form = TableForm::Of(DataEnum(kind.value));
        ASSERT_TRUE(form.make) << kind.name;
        EXPECT_EQ(form.name, kind.name);
    }
}

TEST(Tables, TextBecomesRows) {
    LogCapture log;
    DataManager store;
    FileDataManager::InitDataManager("EffRecord", R"(// effects
        [{"id": 5, "icon": "a\nb", "scale": 2, "time": 0.25, "order": 3.0, "effModel": "aura"},
         {"id": 3, "scale": 1.5, "order": null, "icon": "x"}, {"id": 4, "effModel": "late", "unused": [1, {"a": "b"}]},])",
                                     store);
    auto rows = store.TryGetAll<EffData>();
    ASSERT_EQ(rows->size(), 3u);
    EXPECT_EQ(rows->begin()->second->id, 5);
    auto& row = *store.TryGet<EffData>(5);
    EXPECT_EQ(row.icon, "a\nb");
    EXPECT_EQ(row.effModel, "aura");
    EXPECT_EQ(row.scale, 2);
    EXPECT_EQ(row.time, 0.25f);
    EXPECT_EQ(row.order, 3);
    EXPECT_EQ(row.baseDataType, DataEnum::Eff);
    EXPECT_EQ(store.TryGet<EffData>(3)->scale, 1.5f);
    EXPECT_EQ(store.TryGet<EffData>(4)->effModel, "late");
    EXPECT_TRUE(log.Contains("Eff, row 3 (4): there is no column \"unused\""));
}

TEST(Tables, WhatDoesNotFitIsToldAndLeftOut) {
    auto faults = [](std::string_view json, size_t rows) {
        std::string told;
        TableRows read;
        const bool good =
            ReadTable(TableForm::Of(DataEnum::Item), json, read, [&](auto& what) { told += what + "\n"; });
        EXPECT_EQ(read.size(), rows) << json;
        EXPECT_EQ(good, rows > 0) << json;
        return told;
    };
    EXPECT_EQ(faults(R"([{"id": 1, "max": "5", "icon": 3, "star": 1.5, "quality": 3000000000, "type": true}])", 1),
              "Item, row 1 (1): \"max\" can't be a text\nItem, row 1 (1): \"icon\" can't be this number\n"
              "Item, row 1 (1): \"star\" can't be this number\nItem, row 1 (1): \"quality\" can't be this number\n"
              "Item, row 1 (1): \"type\" can't be true or false\n");
    EXPECT_EQ(faults(R"([{"id": 1}, {"icon": "a"}])", 1), "Item, row 2 (0): has no id\n");
    for (std::string_view broken : {"", "{}", "[1]", "[[]]", "3", "\"a\"", "null", "[{\"id\": 1}", "[{\"id\": 1}] x"})
        EXPECT_EQ(faults(broken, 0), "Item, line 1: this is not a list of rows\n") << broken;
    EXPECT_EQ(faults("[{\"id\": 1},\n{\"id\" 2}]", 0), "Item, line 2: this is not a list of rows\n");
}

TEST(Tables, RowsAreFoundById) {
    engine::Game game;
    LogCapture log;
    Tol& tol = Tol::inst();
    auto add = [&](std::string_view record, std::string_view json) {
        FileDataManager::InitDataManager(record, json, tol.dataManager);
    };
    add("ItemRecord", R"([{"id": 7, "icon": "old"}, {"id": 9}, {"id": 7, "icon": "new"}])");
    add("ActorRecord", R"([{"id": 1, "surface": "own"}])");
    add("NothingRecord", "[{}]");
    EXPECT_EQ(tol.GetExcelData<ItemData>(7)->icon, "new");
    EXPECT_EQ(tol.GetExcelDic<ItemData>()->begin()->first, 7);
    EXPECT_EQ(tol.GetExcelData<ActorData>(1)->surface, "equipItem_headFrame");
    EXPECT_FALSE(tol.GetExcelData<ItemData>(0));
    EXPECT_FALSE(tol.GetBaseData(0));
    EXPECT_TRUE(tol.dataManager.IsTypeOf(7, DataEnum::Item));
    EXPECT_FALSE(tol.dataManager.IsTypeOf(1, DataEnum::Item));
    EXPECT_EQ(log.All(), "");

    EXPECT_FALSE(tol.GetExcelData<ItemData>(1));
    EXPECT_TRUE(log.Contains("Error: < ItemData > not contains id:<color=red>1</color>"));
    EXPECT_EQ(tol.GetBaseData(1), tol.GetExcelData<ActorData>(1));
    EXPECT_FALSE(tol.GetExcelDic<SkillData>());
    EXPECT_TRUE(log.Contains("Error: not table : SkillData"));
    EXPECT_FALSE(tol.GetBaseData(8));
    EXPECT_TRUE(log.Contains("Error: do not contains id:8"));
    EXPECT_FALSE(tol.dataManager.TryGetE<ItemData>(1));
    EXPECT_TRUE(log.Contains("Error: <ItemData> DOES not contains ID 1 <ActorData>"));

    // An id belongs to the table that was loaded last; the other one still lists its row.
    add("SkillRecord", R"([{"id": 9}])");
    EXPECT_FALSE(tol.GetExcelData<ItemData>(9));
    EXPECT_TRUE(tol.GetExcelData<SkillData>(9));
    EXPECT_EQ(tol.GetExcelDic<ItemData>()->nth(1)->first, 9);
}

TEST(Tables, ScriptsSeeAllColumns) {
    engine::Game game;
    FileDataManager::InitDataManager("ItemRecord", R"([{"id": 7, "icon": "coin", "location": 3}])",
                                     Tol::inst().dataManager);
    engine::Interpreter lua;
    lua.Run("row = Tol.inst():GetBaseData(7); text = row.icon .. row.location", "test");
    EXPECT_EQ(lua.Globals().Get("text").To<std::string>(), "coin3");
}

TEST(Tables, RowsOutliveTheirTable) {
    DataManager store;
    FileDataManager::InitDataManager("ItemRecord", R"([{"id": 7, "icon": "old"}])", store);
    const Ptr<ItemData> held = store.TryGet<ItemData>(7);
    const auto table = store.TryGetAll<ItemData>();
    FileDataManager::InitDataManager("ItemRecord", R"([{"id": 7, "icon": "new"}])", store);
    EXPECT_EQ(store.TryGet<ItemData>(7)->icon, "new");
    store.ClearAllData();
    EXPECT_FALSE(store.TryGet<ItemData>(7));
    EXPECT_FALSE(store.TryGetAll<ItemData>());
    EXPECT_EQ(held->icon, "old");
    EXPECT_EQ(*table->Find(7), held);
}

TEST(Tables, AnyNumberingFindsItsRows) {
    for (int step : {1, 3, 10, 1000, 65536, -7, 1 << 20, 0x9E3779B}) {
        std::vector<Ptr<ItemData>> rows;
        for (int i = 0; i < 1500; ++i) {
            rows.push_back(New<ItemData>());
            rows.back()->id = int(43000001u + uint32_t(i) * uint32_t(step));
        }
        const RowTable<ItemData> table(rows);
        for (auto& row : rows) ASSERT_EQ(*table.Find(row->id), row) << step;
        for (int id : {0, 1, 42999999, -1}) EXPECT_FALSE(table.Find(id)) << step;
        EXPECT_EQ(table.nth(7)->second, rows[7]);
        EXPECT_EQ(table.nth(1500), table.end());
    }
    EXPECT_FALSE(RowTable<ItemData>(std::vector<Ptr<ItemData>>()).Find(5));
}

TEST(Tables, WordsAndSoundsFollowTheirLanguages) {
    using enum LanguageType;
    EXPECT_EQ(FileDataManager::RecordName("Word", kr), "Word__krRecord");
    EXPECT_EQ(FileDataManager::RecordName("Sound", cn), "SoundRecord");
    DataManager store;
    FileDataManager::InitDataManager("Word__krRecord", R"([{"id": 80000001, "cn": "예"}])", store);
    EXPECT_EQ(store.TryGet<WordData>(80000001)->cn, "예");
}

TEST(Tables, AFolderIsLoadedAsFarAsItGoes) {
    LogCapture log;
    const std::string folder = SCRATCH_DIR "/tables";
    engine::CreateFolder(folder);
    engine::WriteFile(folder + "/ItemRecord.json", R"([{"id": 7}])");
    engine::WriteFile(folder + "/Word__enRecord.json", R"([{"id": 80000001, "cn": "Yes"}])");
    engine::WriteFile(folder + "/WordRecord.json", "[{]");
    DataManager store;
    EXPECT_FALSE(FileDataManager::LoadFolder(folder, LanguageType::en, store));
    EXPECT_TRUE(store.IsLoaded);
    EXPECT_TRUE(store.TryGet<ItemData>(7));
    EXPECT_EQ(store.TryGet<WordData>(80000001)->cn, "Yes");
    EXPECT_TRUE(log.Contains("has no table ActorRecord"));
    EXPECT_FALSE(log.Contains("ItemRecord"));
    FileDataManager::LoadFolder(folder, LanguageType::cn, store);
    EXPECT_FALSE(store.TryGetAll<WordData>());
    EXPECT_TRUE(log.Contains("Word, line 1: this is not a list of rows"));
}
