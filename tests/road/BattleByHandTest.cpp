// A battle played with real presses and drags.
#include "engine/input/Input.h"
#include "game/battle/board/NodeManager.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/hud/BattleMainMono.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "tests/road/BattleJourney.h"

#include <algorithm>
#include <cmath>
#include <optional>

using engine::Input;

struct BattleByHand : BattleJourney {
    void SetUp() override {
        AtHome();
        Enter(KettleMission);
        ASSERT_TRUE(UntilTurn());
    }

    void ExpectBarsAgree() {
        for (auto& side : {Team(), Foes()})
            for (RoleNews* unit : side) EXPECT_NEAR(unit->m_roleMono->hpPercent, unit->HPPercent(), 1e-4f);
        for (auto [unit, card] : {std::pair(Hud().currentSelf(), "my"), std::pair(Hud().currentEnemy(), "enemy")}) {
            if (!unit || !unit->isLive()) continue;
            EXPECT_EQ(player.Text(Format("lbl_hpNum_{0}", card)), Format("{0}/{1}", unit->Hp(), unit->HpMax()));
            EXPECT_NEAR(player.Fill(Format("spr_hp_{0}", card)), unit->HPPercent(), 1e-4f);
        }
        EXPECT_EQ(player.Text("lbl_round"), Format("{0}/{1}", State().Round(), Director().m_tollgate->round));
    }

    static std::vector<Vector2> Reach(RoleNews& unit) {
        unit.CalMovableIndexs();
        return unit.m_MovablesAndSelf;
    }

    static Vector2 FreeCellFor(RoleNews& unit) {
        return *std::ranges::find_if(unit.m_Movables,
                                     [](Vector2 cell) { return !State().GetTerrainNews(cell)->m_roleNews; });
    }

    struct Stand {
        Vector2 cell;
        bool toRight;
    };
    static std::optional<Stand> WhereItHits(RoleNews& unit, const SkillData& skill) {
        const auto holdsFoe = [](Vector2 cell) {
            const RoleNews* there = State().GetTerrainNews(cell)->m_roleNews;
            return there && there->group() == RoleNews::EnemySide;
        };
        for (Vector2 cell : Reach(unit))
            for (bool toRight : {true, false})
                if (std::ranges::any_of(unit.CheckSkillTargets(cell, skill, toRight), holdsFoe))
                    return Stand{cell, toRight};
        return {};
    }

    void Take(RoleNews& unit, Stand stand) {
        stand.cell == unit.m_place ? TapCell(stand.cell) : DragUnit(unit, stand.cell);
        ASSERT_EQ(unit.m_realPlace(), stand.cell);
        if (unit.currentToRight() != stand.toRight) Tap("btn_turnTo");
        ASSERT_EQ(unit.currentToRight(), stand.toRight);
        ExpectBarsAgree();
    }

    // Moves the unit to where it can hit a foe, or else towards one.
    void Advance(RoleNews& unit) {
        if (auto stand = WhereItHits(unit, *unit.normalSkill)) return Take(unit, *stand);
        const Vector2 foe = Foes().front()->m_place;
        const auto way = [foe](Vector2 cell) { return std::abs(cell.x - foe.x) + std::abs(cell.y - foe.y); };
        Take(unit, {std::ranges::min(Reach(unit), {}, way), foe.x >= unit.m_place.x});
    }

    // Aims, changes its mind, aims again and fires. While the show runs it taps on everything.
    void FireRune(RoleNews& unit, Stand stand) {
        unit.SetcdTime(unit.uniqueSkill->CD);
        Take(unit, stand);
        Shot("ready");
        Tap("btn_skill_ready");
        EXPECT_TRUE(State().IsReadyUniqueSkill);
        EXPECT_FALSE(player.Visible("btn_action"));
        Tap("btn_skill_ing");
        EXPECT_FALSE(State().IsReadyUniqueSkill);
        Tap("btn_skill_ready");
        Wait(1.5f);
        Shot("aiming");

        const auto health = [](const std::vector<RoleNews*>& units) {
            int sum = 0;
            for (RoleNews* one : units) sum += one->Hp();
            return sum;
        };
        const auto foes = Foes();
        const int before = health(foes);
        const float halfRound = State().m_halfRound;
        const Vector2 endTurn = player.Place("btn_fire");
        RoleNews& other = *(Team()[0] == &unit ? Team()[1] : Team()[0]);
        const Vector2 stood = other.m_realPlace(), free = FreeCellFor(other);
        ASSERT_TRUE(player.Tap("btn_fire")) << player.Why();
        ASSERT_TRUE(State().IsSkillTime);
        player.TapAt(endTurn);
        player.DragAlong({OnScreen(stood), OnScreen(free)});
        player.TapAt(OnScreen(stood));
        ASSERT_TRUE(State().IsSkillTime) << "the taps came too late to show anything";
        EXPECT_EQ(other.m_realPlace(), stood);
        EXPECT_EQ(State().m_halfRound, halfRound);
        Until([&] { return health(foes) < before; });
        Wait(0.2f);
        Shot("hit");
    }
};

TEST_F(BattleByHand, WinsTwoWaves) {
    RoleNews& first = *Team().front();
    TapCell(first.m_place);
    EXPECT_EQ(player.Text("lbl_heroName"), first.actor->NameByWord());
    TapCell(Foes().front()->m_place);
    EXPECT_EQ(player.Text("lbl_enemyName"), Foes().front()->actor->NameByWord());
    EXPECT_EQ(player.Text("lbl_wave"), "1/2");

    const auto hold = [&] { TapCell({3, 0}, Tol::inst().m_longClickTime() + 0.2f); };
    hold();
    EXPECT_EQ(player.Text("lbl_terrainName"), State().GetTerrainNews({3, 0})->m_terrainData()->NameByWord());
    Take(first, {FreeCellFor(first), false});
    EXPECT_FALSE(player.Visible("terrainTips")) << "a drag puts the tips away";
    hold();
    EXPECT_TRUE(player.Visible("terrainTips"));
    Tap("btn_action");
    EXPECT_FALSE(player.Visible("terrainTips")) << "so does the end of the turn";

    bool fired = false;
    std::string wave;
    while (UntilTurn() && !HasFatalFailure()) {
        ExpectBarsAgree();
        wave = player.Text("lbl_wave");
        for (int i = 0; i < 4; ++i) // no figure is left over from the run to this wave
            EXPECT_EQ(Director().currentMap->FindInTree(Format("charwig{0}", i))->ChildCount(), 0);
        EXPECT_FALSE(Tol::inst().nodeManager->m_tempTerrain);
        RoleNews& caster = *Team().front();
        if (auto stand = fired ? std::nullopt : WhereItHits(caster, *caster.uniqueSkill)) {
            FireRune(caster, *stand);
            fired = true;
            continue;
        }
        for (RoleNews* unit : Team())
            if (unit->m_isCanDrag() && (fired || unit == &caster)) Advance(*unit);
        Tap("btn_action");
    }
    EXPECT_TRUE(fired);
    EXPECT_EQ(wave, "2/2");
    EXPECT_EQ(State().m_checkBattleEndWinGroup, RoleNews::PlayerSide);
}

TEST_F(BattleByHand, ASecondFingerChangesNothing) {
    RoleNews &unit = *Team()[0], &other = *Team()[3];
    TapCell(unit.m_place);
    const Vector2 goal = FreeCellFor(unit), stood = other.m_place;
    const auto then = [&] { Wait(0.05f); };
    Input::FingerDown(1, OnScreen(unit.m_place)), then();
    Input::FingerMove(1, OnScreen(goal)), then();
    Input::FingerMove(1, OnScreen(goal) + Vector2(2, 0)), Wait(0.5f);
    Shot("dragging");

    Input::FingerDown(2, OnScreen(stood)), then();
    Input::FingerMove(2, OnScreen(stood + Vector2(1, 0))), then();
    Input::FingerUp(2), then();
    Input::FingerDown(2, player.Place("btn_action")), then();
    Input::FingerUp(2), then();
    Input::FingerUp(1), Wait(0.5f);

    EXPECT_EQ(unit.m_realPlace(), goal);
    EXPECT_EQ(other.m_realPlace(), stood);
    EXPECT_TRUE(player.Reachable("btn_action")) << "it is still the player's turn";
    Take(other, {FreeCellFor(other), true});
}

TEST_F(BattleByHand, AReleaseOffTheBoardLeavesTheUnitOnItsLastCell) {
    RoleNews& unit = *Team().front();
    TapCell(unit.m_place);
    const Vector2 stood = unit.m_place;
    player.DragAlong({OnScreen(stood), OnScreen({0, stood.y}), OnScreen({-1.3f, stood.y})});
    Wait(0.5f);
    EXPECT_EQ(unit.m_realPlace(), Vector2(0, stood.y));
    EXPECT_EQ(unit.m_roleMono->GetTransform().LocalPosition(), Vector3(0, 0, 0));
    Take(unit, {stood, true});
}
