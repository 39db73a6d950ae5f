// A player who presses, drags and releases anything at any moment, without waiting for anything.
#include "engine/base/Random.h"
#include "engine/input/Hand.h"
#include "engine/input/Input.h"
#include "engine/object/Layers.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/hud/BattleMainMono.h"
#include "game/battle/hud/BattlePanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "tests/game/battle/view/OnTheBoard.h"

#include <cstdlib>

using engine::Input;

namespace {

struct RestlessHand : Battles {
    static BattleCache& State() { return BattleCache::Inst(); }
    static BattleCenter& Center() { return *Tol::inst().battleCenter; }

    void Pass(int frames) {
        skirmish.Until([&] { return frames-- <= 0; });
    }
    Vector2 On(Vector2 cell) {
        return Center().mainCamera->WorldToScreen(State().GetTerrain(cell)->GetTransform().Position()).XY();
    }
    Vector2 AnyCell() { return On({float(dice.Int(0, 8)), float(dice.Int(0, 4))}); }
    Vector2 AnyHero() {
        const auto team = Director().GetGroupRoleNews(RoleNews::PlayerSide);
        return team.empty() ? AnyCell() : On(team[size_t(dice.Int(0, int(team.size())))]->m_place);
    }
    void Stroke(std::initializer_list<Vector2> points, int finger = 0) {
        Input::FingerDown(finger, *points.begin());
        for (Vector2 point : points) Input::FingerMove(finger, point), Pass(dice.Int(1, 4));
        Input::FingerUp(finger);
        Pass(1);
    }
    void TapButton(const char* name, int finger = 0) {
        if (player.Visible(name)) Stroke({player.Place(name)}, finger);
    }
    void TapAnyButton(int finger = 0) {
        constexpr std::array buttons{"btn_skill_ready", "btn_skill_ready", "btn_fire",   "btn_fire", "btn_skill_ing",
                                     "btn_turnTo",      "btn_speed",       "btn_action", "btn_auto"};
        const bool takesOver = Tol::inst().isAIEnable(RoleNews::PlayerSide) && dice.Int(0, 2);
        TapButton(takesOver ? "btn_auto" : buttons[size_t(dice.Int(0, int(buttons.size())))], finger);
    }

    // The battle goes on behind it.
    void LookIntoAPanel() {
        constexpr std::array buttons{"btn_menu", "btn_battle_challenge", "btn_MyHeroInfo", "btn_EnemyHeroInfo",
                                     "btn_ai_setting"};
        TapButton(buttons[size_t(dice.Int(0, int(buttons.size())))]);
        Pass(dice.Int(10, 200));
        for (auto* panel : {"BattleMenuPanel", "BattleChallengePanel", "HeroInfoPanel", "AISettingPanel"})
            if (auto open = GUIScreenManager::GetScreenFromName(panel)) GUIScreenManager::CloseScreen(open.get());
    }

    void DoAnything() {
        if (dice.Int(0, 30) == 0) return LookIntoAPanel();
        if (dice.Int(0, 2000) == 0) return Director().GiveUp();
        if (dice.Int(0, 50) == 0) return Input::FingerDown(0, AnyCell()), Pass(40), Input::FingerUp(0), Pass(1);
        switch (dice.Int(0, 8)) {
        case 0: return Stroke({AnyCell()});
        case 1: return Stroke({AnyHero()});
        case 2: return Stroke({AnyHero(), AnyCell(), AnyCell()});
        case 3: // a second finger while the first is on the board
            Input::FingerDown(0, AnyHero()), Pass(1), Input::FingerMove(0, AnyCell()), Pass(1);
            TapAnyButton(1);
            return Input::FingerUp(0), Pass(1);
        case 4: // and the other way round
            if (!player.Visible("btn_action")) return;
            Input::FingerDown(1, player.Place(dice.Int(0, 2) ? "btn_action" : "btn_auto")), Pass(1);
            Input::FingerDown(0, AnyHero()), Pass(1), Input::FingerMove(0, AnyCell()), Pass(1);
            Input::FingerUp(1), Pass(dice.Int(1, 60));
            return Input::FingerUp(0), Pass(1);
        case 5: return Pass(dice.Int(1, 30));
        default: return TapAnyButton();
        }
    }

    // What must hold once the hand keeps still in the player's turn.
    void ExpectAllAtRest() {
        if (Tol::inst().isAIEnable(RoleNews::PlayerSide))
            Center().m_battlePanelMono->battleMainMono->AutoExecute(false);
        if (!skirmish.UntilTurn()) return;
        game.Run(2);
        if (State().IsBattleEnd || State().isActing()) return; // a tap that was still under way
        Tol::inst().Notify("click_terrain_tips_hide");
        if (player.Tap("TipsTextPanel/btn_cancel")) game.Run(1); // a tap at a cell may have hit a panel's "Give up"
        EXPECT_FALSE(State().m_terrainClick);
        EXPECT_EQ(Center().mapMask->Active(), State().IsReadyUniqueSkill);
        EXPECT_TRUE(player.Reachable(State().IsReadyUniqueSkill ? "btn_skill_ing" : "btn_action")) << player.Why();
        int aiming = 0;
        for (RoleNews* unit : Director().AllRoles()) {
            if (!unit->m_roleMono) continue;
            aiming += unit->isReadyForUseSkill;
            EXPECT_EQ(unit->m_place, unit->m_realPlace());
            const Vector3 off =
                unit->m_roleMono->GetTransform().Position() - unit->terrain()->GetTransform().Position();
            EXPECT_LT(off.Length(), 0.01f) << unit->modelName;
            EXPECT_EQ(unit->m_roleMono->AnimationState()->speed, 1) << unit->modelName;
            EXPECT_NE(unit->m_roleMono->Owner().Layer(), engine::LayerOf("hide")) << unit->modelName;
        }
        EXPECT_EQ(aiming, int(State().IsReadyUniqueSkill));
    }

    engine::Hand player;
    engine::Random dice{1};
};

TEST_F(RestlessHand, BreaksNoBattle) {
    const char* asked = std::getenv("SEEDS");
    for (int seed = 1; seed <= (asked ? engine::ToInt(asked) : 2) && !HasFailure(); ++seed) {
        const int mission = 21000000 + seed % 3 * 100 + (seed % 5 + 1) * 10;
        SCOPED_TRACE(Format("mission {0}, seed {1}", mission, seed));
        dice = engine::Random(uint64_t(seed));
        auto team = Skirmish::FirstHeroes(RowOf<MissionData>(mission).monsterLevel + 2);
        for (auto& hero : team) hero.id += 4 * dice.Int(0, 3);
        skirmish.Begin({.mission = mission,
                        .team = team,
                        .seed = uint64_t(seed),
                        .players = {Skirmish::Hand, Skirmish::Computer},
                        .frame = 1 / 30.0f});
        ASSERT_TRUE(skirmish.UntilTurn());
        for (int deed = 1; !skirmish.IsOver() && !HasFailure(); ++deed) {
            deed % 100 ? DoAnything() : ExpectAllAtRest();
            ASSERT_EQ(Faults(), "");
            ASSERT_FALSE(State().IsReadyUniqueSkill && State().actGroup() != RoleNews::PlayerSide);
        }
        Input::FingerUp(0), Input::FingerUp(1);
        skirmish.Leave();
        EXPECT_EQ(Faults(), "");
    }
    Tol::inst().m_battleConfigExtra().ResetSpeedIndex();
}

} // namespace
