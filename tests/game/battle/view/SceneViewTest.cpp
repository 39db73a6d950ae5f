// Cameras, effects and cells.
#include "engine/picture/Display.h"
#include "engine/picture/SpriteRenderer.h"
#include "game/battle/Battle.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/hud/BattleHitNum.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/EffManager.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/NotifyConst.h"
#include "tests/game/battle/view/OnTheBoard.h"

namespace {

struct SceneView : OnTheBoard {
    static EffInfo* Play(EffInfo* effect) { return Tol::inst().effManager->PlayEff(effect), effect; }
    void UntilShown(EffInfo* effect) {
        ASSERT_TRUE(skirmish.Until([=] { return bool(effect->m_inst); }));
    }
};

TEST_F(SceneView, ACloseUpLooksAheadOfTheUnitAndComesBack) {
    struct {
        RoleNews* unit;
        int kind;
        float ahead, up, wider;
    } cases[] = {{hero, 2, 1.8f, 0, -0.6f}, {foe, 6, -3.5f, 1, 0.6f}, {foe, 20, -1.8f, 0.5f, -0.6f}};
    engine::Camera& camera = *Center().mainCamera;
    const float usual = camera.size;
    for (auto [unit, kind, ahead, up, wider] : cases) {
        Center().SkillCamera(unit, kind);
        Center().CamShakeEffect(); // which does nothing while the camera glides, or ends where it began
        game.Run(0.6f);
        const Vector3 offset = camera.GetTransform().Position() - unit->m_roleMono->GetTransform().Position();
        EXPECT_NEAR(offset.x, ahead, 1e-4) << kind;
        EXPECT_NEAR(offset.y, up, 1e-4) << kind;
        EXPECT_FLOAT_EQ(camera.size, usual + wider);
        EXPECT_FALSE(Center().list_map.at(0)->Active());

        Center().NomalCamera();
        game.Run(0.6f);
        EXPECT_EQ(camera.GetTransform().LocalPosition(), Vector3(0, 0, -20));
        EXPECT_TRUE(camera.size == usual && Center().list_map.at(0)->Active() && !Center().isShowCamera);
    }
}

TEST_F(SceneView, WhereTheCameraStaysTheGlowGoesToTheUnitAndBack) {
    const Transform &camera = Center().mainCamera->GetTransform(), &glow = Center().zeroParent->GetTransform();
    const Vector3 usual = glow.Position();
    for (RoleNews* unit : {hero, foe}) {
        Center().SkillCamera(unit, 9);
        game.Run(0.6f);
        EXPECT_EQ(camera.LocalPosition(), Vector3(0, 0, -20));
        EXPECT_NEAR(glow.Position().x, unit->m_roleMono->GetTransform().Position().x, 1e-4);
        Center().NomalCamera();
        game.Run(0.6f);
        EXPECT_EQ(glow.Position(), usual);
    }
}

TEST_F(SceneView, ACloseUpAndTheWayBackFollowTheWindow) {
    constexpr float usual = 3.75f, narrow = 5.0025f;
    const engine::Camera& camera = *Center().mainCamera;
    for (float later : {0.2f, 0.0f, -0.2f}) { // the window changes on the camera's way, in the same frame, or before
        SCOPED_TRACE(later);
        auto moveAndResize = [&](auto move, int width) {
            if (later >= 0) move();
            if (later > 0) game.Run(later);
            engine::Display::SetSize(width, 750);
            if (later < 0) move();
            game.Run(0.6f);
        };
        for (int kind : {2, 20}) { // one glides, the other jumps
            moveAndResize([&] { Center().SkillCamera(hero, kind); }, 1000);
            EXPECT_NEAR(camera.size, narrow - 0.6f, 1e-4f);
            moveAndResize([&] { Center().NomalCamera(); }, 1334);
            EXPECT_NEAR(camera.size, usual, 1e-4f);
        }
    }
}

TEST_F(SceneView, ANumberStaysOverItsUnitWhileTheCameraMoves) {
    auto number = BattleCache::Inst().GetBattleHitNum();
    number->Init(VALUETYPE::CRIT, hero, EFFECT::MAGICDAMAGE);
    number->ShowHitNum(-120);
    auto isOverTheHero = [&] {
        const Vector3 above = view->GetTransform().Position() + Vector3(0, 1, 0);
        return (number->GetTransform().Position() - Center().WorldToUIPosition(above)).Length() < 1e-3f;
    };
    EXPECT_TRUE(isOverTheHero());
    Center().SkillCamera(foe, 2);
    for (float seconds : {0.2f, 0.5f}) {
        game.Run(seconds);
        EXPECT_TRUE(isOverTheHero()) << seconds;
    }
}

TEST_F(SceneView, ANumberIsHiddenWithItsUnitDuringAShow) {
    auto number = BattleCache::Inst().GetBattleHitNum();
    number->Init(VALUETYPE::CRIT, hero, EFFECT::MAGICDAMAGE);
    number->ShowHitNum(-120);
    auto isSeen = [&] { return game.Run(0.1f), number->Owner().Child(0).Active(); };
    EXPECT_TRUE(isSeen());
    Center().ShowTimeSkill();
    skirmish.Director().ShowTime(nullptr, foe, true, true); // only the foe is seen
    EXPECT_FALSE(isSeen());
    skirmish.Director().NormalLayer();
    Center().ShowAllNormal();
    EXPECT_TRUE(isSeen());
}

TEST_F(SceneView, ARefusedBuffIsToldBelowTheNumberOfItsBlow) {
    auto blow = BattleCache::Inst().GetBattleHitNum(), refusal = BattleCache::Inst().GetBattleHitNum();
    blow->Init(VALUETYPE::CRIT, foe, EFFECT::MAGICDAMAGE);
    refusal->Init(VALUETYPE::SKILLINVALID, foe, EFFECT::NONE);
    EXPECT_GT((blow->GetTransform().Position() - refusal->GetTransform().Position()).y, 0.1f);
}

TEST_F(SceneView, AimingAgainKeepsTheMaskThatWasFading) {
    Center().ShowBlackTime();
    game.Run(0.5f);
    Center().CloseBlackTime();
    game.Run(1);
    Center().ShowBlackTime();
    game.Run(2);
    EXPECT_TRUE(Center().mapMask->Active());
    Center().CloseBlackTime();
    game.Run(1.6f);
    EXPECT_FALSE(Center().mapMask->Active());
}

TEST_F(SceneView, AShotFliesFromTheRaiderToItsTarget) {
    constexpr int Arrow = 33000070;
    bool ended = false;
    EffInfo* arrow = Play(battle.New<EffInfo>(Arrow, view->effControl, hero, foe, nullptr, [&] { ended = true; }));
    UntilShown(arrow);
    auto x = [](auto& thing) { return thing->GetTransform().Position().x; };
    EXPECT_GT(x(arrow->m_inst), x(foe->m_roleMono) - 1);
    game.Run(0.1f);
    EXPECT_NEAR(x(arrow->m_inst), (x(foe->m_roleMono) + x(view)) / 2, 1);
    game.Run(0.2f);
    EXPECT_TRUE(ended);
}

TEST_F(SceneView, AnEffectLivesForItsRounds) {
    auto* burning = battle.New<EffInfo>(33000101, view->effControl, hero, hero);
    burning->durationRound = 2;
    UntilShown(Play(burning));
    game.Run(0.1f);
    for (float passed : {1.5f, 2.0f}) {
        BattleCache::Inst().m_halfRound = 1 + passed;
        Tol::inst().Notify(NotifyConst::ROUND_START, {0});
        game.Run(0.1f);
        EXPECT_EQ(bool(burning->m_inst), passed < 2);
    }
}

TEST_F(SceneView, AStillPoseBlowsUpFromWhereItStandsAndLetsTheCasterGo) {
    view->SpineTimeScale(0);
    Tol::inst().Notify(NotifyConst::SKILL_POSE_SHOW, {hero, hero->fashion});
    UIRect& still = *Center().uiRoot->FindInTree("spr_poseAll")->Rect();
    auto middle = [&] {
        return still.Parent()->ToLocal(still.ToWorld({still.Area().Center().x, still.Area().Center().y, 0}));
    };
    for (float seconds : {0.5f, 0.25f}) { // after it has slid in, and while it grows
        game.Run(seconds);
        EXPECT_NEAR(middle().x, 0, 0.5);
        EXPECT_NEAR(middle().y, 0, 0.5);
    }
    EXPECT_GT(still.LocalScale().x, 1);
    game.Run(0.25f);
    EXPECT_FALSE(still.Owner().ActiveInHierarchy());
    EXPECT_EQ(view->AnimationState()->speed, 1);
}

TEST_F(SceneView, APreloadThatOutlastsItsSceneIsDropped) {
    skirmish.Leave();
    game.Run(3); // its assets are released
    skirmish.Begin({.mission = 21000250, .team = Skirmish::FirstHeroes(5)});
    ASSERT_TRUE(skirmish.Until([] { return bool(Tol::inst().battleCenter); }));
    ASSERT_FALSE(Tol::inst().nodeManager);
    Destroy(&Center().Owner());
    game.Run(3);
    EXPECT_FALSE(Tol::inst().nodeManager || Tol::inst().battleManager);
}

TEST_F(SceneView, EachCellDrawsItsPieceOfAPath) {
    const std::vector<Vector2> path{{2, 0}, {3, 0}, {4, 0}, {4, 1}, {4, 2}, {3, 2}, {3, 1}};
    const std::pair<const char*, int> pieces[] = {{"moveTips1", 90}, {"moveTips4", 90},  {"moveTips3", 90},
                                                  {"moveTips4", 0},  {"moveTips3", 180}, {"moveTips3", 270},
                                                  {"moveTips2", 0}};
    skirmish.Director().ShowPathPoint(path, true);
    game.Run(0.2f);
    for (size_t i = 0; i < path.size(); ++i) {
        SceneObject& piece = *Cell(path[i]).pointShow;
        EXPECT_EQ(piece.Get<engine::SpriteRenderer>()->sprite->name, pieces[i].first) << i;
        EXPECT_NEAR(std::remainder(piece.GetTransform().LocalEuler().z - float(pieces[i].second), 360), 0, 0.1) << i;
    }
    EXPECT_FALSE(Cell({2, 1}).pointShow->Active());
}

TEST_F(SceneView, ACellCountsThoseWhoAnnounceIt) {
    TerrainMono& cell = Cell({3, 3});
    cell.ForeShowRange(), cell.ForeShowRange();
    cell.HideForeShowRange(false);
    EXPECT_TRUE(cell.bossShowTip->Active());
    cell.HideForeShowRange(false);
    EXPECT_FALSE(cell.bossShowTip->Active());
}

TEST_F(SceneView, ATerrainThatIsReplacedWhileItLoadsNeverShows) {
    constexpr int Canal = 23000002, Crates = 23000003;
    TerrainMono& cell = Cell({3, 3});
    const int before = cell.Owner().ChildCount();
    for (int terrain : {Canal, Crates, Crates}) cell.news()->FirstTerrain(terrain);
    game.Run(1);
    EXPECT_EQ(cell.Owner().ChildCount(), before + 1);
    EXPECT_EQ(cell.terrainInst->Name(), std::to_string(Tol::inst().GetExcelData<TerrainData>(Crates)->terrainEffId));
}

} // namespace
