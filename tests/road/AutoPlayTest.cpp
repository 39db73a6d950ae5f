// Auto play and the heroes' plans, by real presses and against the server.
#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/object/Time.h"
#include "engine/text/Text.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/battle/ai/AIManager.h"
#include "game/battle/ai/AIPTWDebug.h"
#include "game/config/Settings.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCache.h"
#include "game/framework/core/LogManager.h"
#include "tests/road/BattleJourney.h"
#include "tests/road/Refusal.h"

using namespace Tolvan::W5::Common;

namespace {
struct AutoPlayRoad : BattleJourney {
    void Begin() {
        Enter(KettleMission);
        ASSERT_TRUE(UntilTurn());
    }
    void OpenPlans() {
        TapCell(Team()[0]->m_place);
        Tap("btn_ai_setting");
        Sees("AISettingPanel");
    }
    std::string Chosen() {
        std::string marks;
        for (const char* plan : {"01", "02", "03", "11", "12", "13", "21", "22"})
            if (player.Visible(Format("btn_active_{0}", plan))) marks += marks.empty() ? plan : Format(" {0}", plan);
        return marks;
    }
    static std::array<int, 3> Plans(const RoleNews& unit) {
        return {unit.AI_Initiative_Factor_index, unit.AI_Safe_Factor_index, unit.AI_uniqueSkill_index};
    }
};

struct AutoPlaySwitched : AutoPlayRoad, testing::WithParamInterface<int> {};
} // namespace

TEST_F(AutoPlayRoad, PlansCountFromTheNextDecisionAndAreKept) {
    AtHome();
    Begin();
    RoleNews& hero = *Team()[0];
    OpenPlans();
    EXPECT_EQ(Chosen(), "01 12 21");
    for (const char* button : {"btn_click_02", "btn_click_01", "AISettingPanel/btn_close"}) Tap(button);
    EXPECT_FALSE(IsOpen("AISettingPanel"));
    EXPECT_TRUE(OnServer().state.AIStrategy.empty()); // nothing had changed

    OpenPlans();
    for (const char* button : {"btn_click_03", "btn_click_13", "btn_click_22"}) Tap(button);
    {
        const Refusal refusal(OperationCode::HeroSaveAIStrategy);
        Tap("AISettingPanel/btn_close");
        EXPECT_NE(Message(), "");
        Tap("TipsTextPanel/btn_ok");
    }
    EXPECT_EQ(Chosen(), "03 13 22");
    EXPECT_EQ(Plans(hero), (std::array{1, 2, 1}));

    Tap("AISettingPanel/btn_close");
    EXPECT_FALSE(IsOpen("AISettingPanel"));
    EXPECT_EQ(Plans(hero), (std::array{3, 3, 2}));

    // On auto play it now keeps its charged skill, even with a foe right in front of it.
    hero.SetcdTime(9);
    Foes()[0]->MoveTo(hero.m_place + Vector2::Right);
    Tap("btn_auto");
    Until([] { return State().actGroup() == RoleNews::EnemySide; });
    EXPECT_EQ(hero.cdTime(), 10);
    Tap("btn_auto");

    RestartClient();
    Begin();
    EXPECT_EQ(Plans(*Team()[0]), (std::array{3, 3, 2}));
}

TEST_F(AutoPlayRoad, PlansThatAreOpenWhenTheBattleEndsAreKeptToo) {
    AtHome();
    Begin();
    OpenPlans();
    Tap("btn_click_03");
    Director().AIManager().SetAIEnable(RoleNews::PlayerSide, true);
    Until([] { return IsOpen("BattleEndWinPanel"); }, 600);
    Rest();
    EXPECT_EQ(OnServer().state.AIStrategy.size(), 1u);
}

TEST_F(AutoPlayRoad, ADeveloperSeesTheWeightsAndAsksForTheirReasons) {
    AtHome();
    AIPTWDebug::SetshowAIWeight(true);
    Begin();
    RoleNews& hero = *Team()[0];
    Foes()[0]->MoveTo(hero.m_place + Vector2(2, 0));
    TapCell(hero.m_place);
    const auto overlay = AIPTWDebug::Instance();
    overlay->ShowPTW(&hero);
    const Vector2 cell = hero.m_place + Vector2::Right;
    EXPECT_GT(overlay->m_MapDic.at(cell)->PreferredWidth(), 0);
    Wait(0.1f);
    Shot("weights");

    LogManager::Instance().SetEnabled(GameLogType::Default, true);
    engine::LogCapture log;
    engine::Input::Press(OnScreen(cell), engine::PointerButton::Secondary);
    Wait(0.1f);
    engine::Input::Release(engine::PointerButton::Secondary);
    EXPECT_TRUE(log.Contains("我方eff")) << log.All();
}

TEST_F(AutoPlayRoad, WhatTheServerClosesIsOffUntilItOpensAgain) {
    AtHome();
    Begin();
    Tap("btn_speed");
    Tap("btn_auto");
    enum { Open = 0, Locked = -1, Hidden = -2, HighLevel = 99 };
    for (const int condition : {Locked, Hidden, HighLevel, Open}) {
        SCOPED_TRACE(condition);
        RestartClient();
        Tol::inst().dataCache->functionSwitcher = {{settings::AutoPlaySwitch, condition},
                                                   {settings::BattleSpeedSwitch, condition}};
        Enter(KettleMission);
        Until([&] { return player.Reachable("btn_menu"); });
        EXPECT_EQ(Tol::inst().isAIEnable(RoleNews::PlayerSide), condition == Open);
        EXPECT_EQ(engine::Time::Scale(), condition == Open ? 1.5f : 1);
        Tol::inst().m_battleConfigExtra().Active(); // as at the end of a slow motion
        EXPECT_EQ(engine::Time::Scale(), condition == Open ? 1.5f : 1);
    }
}

// The switch is pressed every few moments: while units walk and cast, and while the player moves a hero or aims.
TEST_P(AutoPlaySwitched, TheBattleReachesItsEnd) {
    for (auto* screen : {"BattleEndWinPanel", "BattleEndFailPanel"}) ExpectError(screen);
    AtHome();
    Begin();
    engine::Random dice{uint64_t(GetParam())};
    auto isOn = [] { return Tol::inst().isAIEnable(RoleNews::PlayerSide); };
    auto over = [] { return !Tol::inst().battleManager || Director().m_result; };
    int whileWalking = 0, whileCasting = 0, whileAiming = 0;
    for (int press = 0; press < 400 && !over(); ++press) {
        const bool commands =
            !isOn() && State().actGroup() == RoleNews::PlayerSide && !State().isActing() && !State().IsSkillTime;
        if (commands && !Team().empty() && !State().m_checkBattleEndResult && (press == 0 || dice.Int(0, 2) == 0)) {
            RoleNews& hero = *Team()[size_t(dice.Int(0, int(Team().size())))];
            hero.SetcdTime(std::max(hero.cdTime(), hero.uniqueSkill->CD));
            player.TapAt(OnScreen(hero.m_place));
            player.Tap("btn_skill_ready");
            if (press > 0 && dice.Int(0, 2) == 0) player.Tap("btn_fire");
        }
        const bool mine = State().actGroup() == RoleNews::PlayerSide, aiming = State().IsReadyUniqueSkill;
        const bool casting = mine && State().IsSkillTime,
                   walking = mine && State().isActing() && Director().m_readyRoles.empty();
        if (const bool before = isOn(); player.Tap("btn_auto") && isOn() != before)
            whileWalking += walking, whileCasting += casting, whileAiming += aiming;
        // Now and then it is left on, and must then play the turn to its end.
        if (const float turn = State().m_halfRound; isOn() && dice.Int(0, 4) == 0)
            Until([&] { return over() || State().m_checkBattleEndResult || State().m_halfRound != turn; }, 60);
        Wait(dice.Float(0, 0.5f));
    }
    if (!over() && !isOn()) Until([this] { return player.Tap("btn_auto"); });
    Until(over, 600);
    EXPECT_GT(whileWalking, 0);
    EXPECT_GT(whileCasting, 0);
    EXPECT_GT(whileAiming, 0);
}
INSTANTIATE_TEST_SUITE_P(Seeds, AutoPlaySwitched, testing::Values(1, 2, 3));
