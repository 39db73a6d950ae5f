// The two popups about a hero that other screens open: all about a role, and a new level.
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataTool.h"
#include "game/data/HeroInfo.h"
#include "game/screens/hero/HeroInfoPanelMono.h"
#include "game/screens/hero/HeroRules.h"
#include "game/screens/hero/RoleLvUpPanelMono.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "server/World.h"
#include "tests/road/BattleJourney.h"

namespace {
constexpr int Wren = 10000001, Odo = 10000002, LastHero = 10000012, BelfryMission = 21000250;

struct RoleInfoRoad : BattleJourney {
    size_t Count(const char* row) { return player.FindAll(std::string("HeroInfoPanel/") + row).size(); }
    void Show(RoleNews* unit, Ptr<HeroInfo> hero, int actor) {
        HeroInfoPanelMono::Open(unit, hero, actor);
        Sees("HeroInfoPanel");
        Rest();
    }
};

TEST_F(RoleInfoRoad, AnIconTellsOfItsHeroAndEveryDrawingOnlyOfItsOwn) {
    AtHome();
    const auto wren = BaseMono::GetHeroInfo(Wren);
    Tap(BaseMono::EquipItemShow(player.Find("HomePanel"), Wren, 0, true, false, wren)->Owner());
    Sees("HeroInfoPanel");
    EXPECT_EQ(player.Text("HeroInfoPanel/lbl_name"), wren->Prototype->NameByWord());
    EXPECT_EQ(player.Text("HeroInfoPanel/lbl_lv"), Word(80006000, wren->Level));
    EXPECT_EQ(player.Text("lbl_propertyValue_1"), DataTool::ToInt32String((*wren)[PROPERTY::ATKSHOW]));
    EXPECT_EQ(Count("SkillItem"), 3u);
    const auto rune = Tol::inst().GetExcelData<SkillData>(engine::ToInt(wren->Prototype->skillId1));
    EXPECT_TRUE(player.WithText("SkillItem/spr_cd", std::to_string(rune->CD)));
    EXPECT_FALSE(player.Visible("Buff"));
    const size_t weapons = Count("UnlockWeaponItem");

    Show(nullptr, nullptr, Odo);
    EXPECT_EQ(player.Text("HeroInfoPanel/lbl_lv"), Word(80006000, 1));
    EXPECT_EQ(Count("SkillItem"), 3u);
    for (int id = Odo + 1; id <= LastHero; ++id) {
        Show(nullptr, nullptr, id);
        Shot(std::to_string(id));
    }
    Show(nullptr, wren, Wren);
    EXPECT_EQ(Count("UnlockWeaponItem"), weapons);
    const float top = player.Place("unlockWeaponGrid").y;
    player.DragBy("AllScroll", {0, 300}); // it begins on a skill's text
    Wait(1);
    EXPECT_GT(player.Place("unlockWeaponGrid").y, top + 100);
    Shot("end");
    Tap("HeroInfoPanel/btn_close");
    EXPECT_FALSE(IsOpen("HeroInfoPanel"));
}

TEST_F(RoleInfoRoad, ABossShowsItsPartsAndBuffsAndNoSkills) {
    AtHome(Who::Seasoned, [](auto&, server::Player& own) { own.state.DictI32[BelfryMission] = 0; });
    std::string& waves = Tol::inst().GetExcelData<MissionData>(BelfryMission)->tollgateId;
    waves.erase(0, waves.rfind('|') + 1); // only the boss's own
    Enter(BelfryMission);
    ASSERT_TRUE(UntilTurn());
    const auto foes = Foes();
    const auto boss = std::ranges::find_if(foes, &RoleNews::HaveBreakPart);
    ASSERT_NE(boss, foes.end());

    // Three stacks of a buff whose description names a percentage.
    const auto rows = heroes::Rows<SkillbuffData>([](auto& row) {
        return row.stackedSystem == 0 && row.parameterH >= 3 && row.DescribeByWord().find("{1}%") != std::string::npos;
    });
    ASSERT_FALSE(rows.empty());
    (*boss)->AcceptBuff(rows[0]->id, 3, nullptr);
    for (int drawing = 0; drawing < 2; ++drawing) Show(*boss, nullptr, (*boss)->actor->id);
    EXPECT_EQ(Count("InfoBuffItem"), (*boss)->GetShowBuff().size());
    EXPECT_TRUE(player.WithText("InfoBuffItem", "3"));
    const std::string percent = Format("{0:0.#}%", std::abs(std::stof(rows[0]->parameterA)) * 300);
    EXPECT_NE(HeroInfoPanelMono::GetBuffDesc(*(*boss)->GetBaseBuff(rows[0]->id)).find(percent), std::string::npos);
    EXPECT_EQ(player.Sprite("spr_head_frame"), "head_frame_enemy");
    EXPECT_EQ(player.Text("lbl_propertyValue_2"), std::to_string((*boss)->Hp()));
    EXPECT_EQ(player.Fill("spr_breakValue_dic_0"), 1);
    EXPECT_EQ(Count("SkillItem"), 0u);
}

TEST_F(RoleInfoRoad, ANewLevelIsShownOnceAndItsOpenerHearsOfTheEnd) {
    AtHome();
    const auto wren = BaseMono::GetHeroInfo(Wren);
    wren->LastLevel = 10, wren->Level = 70;
    int closed = 0;
    auto celebrate = [&] {
        GUIScreenManager::ShowScreen("RoleLvUpPanel", [&](Ref<GUIScreen> screen) {
            dynamic_cast<RoleLvUpPanelMono&>(*screen).Init(Wren, [&] { ++closed; });
        });
        Sees("RoleLvUpPanel");
        Wait(1.2f);
    };
    celebrate();
    EXPECT_EQ(player.Text("lbl_lv1"), "10");
    EXPECT_EQ(player.Text("lbl_lv2"), "70");
    EXPECT_GT(std::stoi(player.Text("lbl_atk2")), std::stoi(player.Text("lbl_atk1")));
    EXPECT_EQ(player.Text("RoleLvUpPanel/lbl_tips"), Word(80410021));
    Shot("highest");
    Tap("RoleLvUpPanel/btn_mask");

    wren->Level = wren->LastLevel = 15;
    celebrate();
    EXPECT_FALSE(player.Visible("RoleLvUpPanel/lbl_tips"));
    Back();
    EXPECT_EQ(closed, 2);
}
} // namespace
