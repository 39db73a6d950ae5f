// A designer changes the board of a mission, on a copy of the content folder.
#include "tests/road/Journey.h"

#include "engine/base/Strings.h"
#include "engine/input/Input.h"
#include "engine/io/Files.h"
#include "game/battle/board/NodeManager.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/devtools/ContentCheck.h"
#include "game/devtools/Tools.h"
#include "game/devtools/battles/Skirmish.h"
#include "game/devtools/editor/BattleEditorUIMono.h"
#include "game/devtools/editor/RowInFile.h"

#include <filesystem>

namespace {
namespace fs = std::filesystem;

struct EditorRoad : Journey {
    static constexpr int Mission = 21000020;
    std::string content = fs::absolute(SCRATCH_DIR "/edited").string(), table = content + "/tables/TollgateRecord.json";

    EditorRoad() {
        fs::remove_all(content);
        fs::create_directories(content);
        fs::copy(SOURCE_DIR "/content", content, fs::copy_options::recursive);
        client.options.content = content;
    }
    static BattleEditorStartMono& Board() { return *BattleEditorStartMono::Instance(); }
    static std::string Cell(Vector2 place) { return Format("Terrain/{0}{1}", place.x, place.y); }
    static std::multiset<std::string> Entries(const std::string& column) {
        const auto entries = engine::Split(column, "|", true);
        return {entries.begin(), entries.end()};
    }
    std::vector<std::string> Lines() const {
        std::string text;
        engine::ReadFile(table, text);
        return engine::Split(text, "\n");
    }
    void Add(int id) {
        if (!player.Visible("ElementList_Select")) Tap("ElementList/Button_AddElement");
        Type("ElementList_Select/InputField_SearchName", std::to_string(id));
        Wait(0.1f);
        Tap("Button_Select");
    }
};

TEST_F(EditorRoad, AChangedWaveIsSavedAndFought) {
    const auto before = Lines();
    StartTool("BattleEditorSelector");
    Tap({player.WithText("EditorMission", Tol::inst().GetExcelData<MissionData>(Mission)->NameByWord()), "btn_open"});
    Until([] { return BattleEditorStartMono::Instance() && Board().IsWhole(); });
    const auto enemy = Board().m_roleList.at(0)->m_bElement->Clone();
    const int prop = Tol::inst().GetExcelDic<PropData>()->begin()->first;
    int terrain = 0;
    for (auto& [id, row] : *Tol::inst().GetExcelDic<TerrainData>())
        if (!terrain && row->terrainEffId) terrain = id;

    Tap("Toggle_Terrain"); // so that the ground stays where it is
    Drag(Cell(enemy->m_place), Cell({4, 3}));
    Tap("Toggle_Terrain");
    Tap(Cell({3, 0}));
    Add(terrain);
    engine::Input::KeyDown(engine::Key::Control);
    Drag(Cell({3, 0}), Cell({3, 1}));
    engine::Input::KeyUp(engine::Key::Control);
    Tap("Terrain/-1-1");
    Add(prop);
    Type("InputField_Param", "3");
    Tap("Button_NextWave");
    EXPECT_EQ(Board().CurrentWave(), 1); // not before it is saved
    Shot("edited");
    ASSERT_TRUE(player.Tap("Button_Save")) << player.Why();
    Until([&] { return player.Visible("lbl_fbtex") && player.Text("lbl_fbtex") == Word(80270011); });
    Shot("saved");
    Rest();
    Tap("Button_NextWave");
    EXPECT_EQ(Board().CurrentWave(), 2);
    Tap("Button_LastWave");
    Until([] { return Board().IsWhole(); });
    EXPECT_TRUE(Entries(Board().PropToString()).contains(Format("{0}*3*-1*-1", prop)));

    const auto after = Lines();
    ASSERT_EQ(after.size(), before.size());
    for (size_t i = 0; i < after.size(); ++i)
        EXPECT_EQ(after[i] != before[i],
                  before[i].find(Format("\"id\": {0}", Board().tollgate->id)) != std::string::npos);
    Tap("Button_Close");
    EXPECT_TRUE(player.Visible("EditorMission"));

    client.CloseGame();
    ASSERT_EQ(client.OpenGame(), "");
    {
        Skirmish skirmish([this](float dt) { client.Step(dt); });
        skirmish.Begin(
            {.mission = Mission, .team = Skirmish::FirstHeroes(5), .players = {Skirmish::Hand, Skirmish::Hand}});
        ASSERT_TRUE(skirmish.UntilTurn());
        auto& cells = Tol::inst().nodeManager->dic_terrainNews;
        EXPECT_EQ(cells.at({4, 3})->m_roleNews->actor->id, enemy->m_id);
        EXPECT_EQ(cells.at({3, 1})->m_terrainData()->id, terrain);
    }
    client.CloseGame();
    ASSERT_EQ(client.OpenGame(), "");
    EXPECT_EQ(ContentCheck().Findings(), std::vector<std::string>());
}

TEST_F(EditorRoad, WhatCannotBeSavedSaysWhyAndIsNotLost) {
    const auto before = Lines();
    StartTool("BattleEditor", {std::to_string(Mission)});
    auto save = [this](const char* why) {
        Tap("Button_Save");
        EXPECT_NE(Message().find(why), std::string::npos) << Message();
        Tap("TipsTextPanel/btn_ok");
        EXPECT_TRUE(BattleEditorUIMono::Instance()->isEditDirty);
    };
    ExpectError("777");
    Tap(Cell({0, 0}));
    const std::string ground = player.Text("InputField_ID");
    Type("InputField_ID", "777");
    save("has no row");
    EXPECT_TRUE(player.Visible("00/eff_dxError"));
    Board().AddElement(ELEMENTTYPE::ENEMY, 777, {1, 0}, 0);
    Board().AddElement(ELEMENTTYPE::PROP, 777, {2, 0}, 0);
    EXPECT_FALSE(Board().IsWhole()); // they are still loading
    Rest();
    EXPECT_TRUE(player.Visible("10/eff_gwError") && player.Visible("20/eff_djError"));
    Shot("markers");
    for (const float x : {1.0f, 2.0f}) Board().DelElement(Board().GetPlaceAllInfo({x, 0}).back());
    Tap("Button_Del");

    fs::rename(content + "/tables", content + "/away"); // which stops even root from writing there
    save("can't be");
    fs::rename(content + "/away", content + "/tables");
    EXPECT_EQ(Lines(), before);
    Tap("Button_Save");
    EXPECT_TRUE(Board().tollgate->terrianIDs.starts_with("0|"));
    EXPECT_NE(Lines(), before);
}

TEST_F(EditorRoad, EveryTollgateIsWrittenAsItWasRead) {
    StartTool("BattleEditorSelector");
    for (auto& [id, mission] : *Tol::inst().GetExcelDic<MissionData>()) {
        if (!Tools::Open("BattleEditor", {std::to_string(id)}).empty()) continue;
        Wait(0.05f);
        for (size_t wave = 0; wave < Board().tollgateIDs.size(); ++wave) {
            if (wave > 0)
                Board().NextWave(), Board().LastWave(), Board().NextWave(); // the loads of two boards are dropped
            Until([] { return Board().IsWhole(); });
            const TollgateData& row = *Board().tollgate;
            if (!row.terrianIDs.empty()) // a row without ids has the default terrain everywhere
                EXPECT_EQ(Board().TerrainToString(), row.terrianIDs) << row.id;
            EXPECT_EQ(Entries(Board().EnemyToString()), Entries(row.monsterPosition)) << row.id;
            EXPECT_EQ(Entries(Board().PropToString()), Entries(row.terrianProp)) << row.id;
        }
    }
}

TEST(RowInFile, ChangesNothingButItsColumns) {
    const std::string file = SCRATCH_DIR "/rows.json";
    engine::CreateFolder(SCRATCH_DIR);
    engine::WriteFile(
        file, "[ // {\"id\": 2}\n {\"id\": 12, \"a\": \"}\"},\n {\"a\" : \"x\\\"\",\n  \"id\": 2 /* two */ },\n]");
    EXPECT_EQ(WriteColumns(file, 2, {{"a", "1|2"}, {"b", ""}, {"c", "3"}}), "");
    std::string text;
    engine::ReadFile(file, text);
    EXPECT_EQ(text, "[ // {\"id\": 2}\n {\"id\": 12, \"a\": \"}\"},\n {\"a\" : \"1|2\",\n  \"id\": 2, \"c\": \"3\" /* "
                    "two */ },\n]");
    EXPECT_NE(WriteColumns(file, 1, {{"a", ""}}), "");
}

} // namespace
