// The last boss, on auto play at the highest speed.
#include "engine/input/Hand.h"
#include "engine/object/Game.h"
#include "engine/object/Layers.h"
#include "engine/object/Time.h"
#include "engine/picture/Camera.h"
#include "engine/skeleton/FigureRenderer.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/hud/BattlePanelMono.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/RoleMono.h"
#include "game/battle/view/TerrainMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCenter.h"
#include "game/devtools/battles/Skirmish.h"
#include "game/facade/NotifyConst.h"
#include "tests/game/battle/Battles.h"

namespace {

constexpr int ThirteenOClock = 21000250, OldBelfry = 11900001;

struct BelfryRoad : Battles {
    BelfryRoad() {
        plan.speedIndex = int(Tol::inst().m_battleConfigExtra().p_speeds.size()) - 1;
        Tol::inst().AddNotifyListener(NotifyConst::TURN_ROUND, [this](const Value::List&) { AtEveryTurn(); });
    }

    static BattleCenter& Center() { return *Tol::inst().battleCenter; }
    static RoleNews* Belfry() {
        if (auto& director = Tol::inst().battleManager)
            for (RoleNews* unit : director->AllRoles())
                if (unit->actor->id == OldBelfry && unit->m_roleMono) return unit;
        return nullptr;
    }
    static bool Plays(const char* animation) {
        auto* tracks = Belfry() ? Belfry()->m_roleMono->AnimationState() : nullptr;
        return tracks && tracks->Present(0) && tracks->Present(0)->name == animation;
    }
    static std::string Wears(const char* slot) {
        auto& figure = *Belfry()->m_roleMono->skeletonAnimation;
        return figure.GetPose().Attached(figure.skeleton->FindSlot(slot))->part;
    }

    // However the tables are balanced, the team and the boss last until everything has been seen.
    void AtEveryTurn() {
        ExpectAtRest();
        for (RoleNews* unit : skirmish.Director().AllRoles())
            if (unit->group() == 0 || (unit == Belfry() && bossHoldsOut)) unit->HPChange(unit->HpMax(), false);
    }

    void ExpectAtRest() {
        engine::Camera& camera = *Center().mainCamera;
        const Vector3 place = camera.GetTransform().LocalPosition();
        EXPECT_TRUE(place.x == 0 && place.y == 0) << place.x << " " << place.y;
        EXPECT_EQ(camera.size, Center().m_cameraOrthoSize);
        EXPECT_TRUE(camera.Sees(engine::LayerOf("Terrain")) && Center().uiCamera()->Sees(engine::LayerUI));
        EXPECT_FALSE(Center().isShowTime || Center().isShowCamera);
        EXPECT_FALSE(Center().m_breakMask->Active() || Center().mapMask->Active());
        EXPECT_FALSE(Center().m_battlePanelMono->BreakMask->Active());
        EXPECT_EQ(Center().zeroParent->ChildCount(), 0);
        for (auto& plane : Center().list_map) EXPECT_TRUE(plane->Active()) << plane->Name();
        for (RoleNews* unit : skirmish.Director().AllRoles()) {
            RoleMono& view = *unit->m_roleMono;
            EXPECT_NE(view.body->Layer(), engine::LayerOf("hide")) << unit->modelName;
            EXPECT_EQ(view.AnimationState()->speed, 1) << unit->modelName;
            EXPECT_EQ(view.Owner().Parent(), BattleCache::Inst().GetTerrain(unit->m_place)) << unit->modelName;
        }
    }

    Skirmish::Plan plan{.mission = ThirteenOClock, .team = Skirmish::FirstHeroes(15)};
    bool bossHoldsOut = true;
};

TEST_F(BelfryRoad, ItEntersAnnouncesBreaksTwiceAndFalls) {
    for (auto& [_, wave] : *Tol::inst().GetExcelDic<TollgateData>()) wave->round = 60;
    skirmish.Begin(plan);
    ASSERT_TRUE(skirmish.Until([] { return Plays("show"); }));
    EXPECT_TRUE(Center().m_battlePanelMono->bossName->Active());
    EXPECT_TRUE(Center().isShowCamera && Center().m_breakMask->Active());
    EXPECT_FALSE(Center().mainCamera->Sees(engine::LayerOf("Terrain"))) << "neither the grid nor a bar is seen";

    bool announced = false, bell = false, face = false;
    ASSERT_TRUE(skirmish.Until([&] {
        if (!Belfry()) return true;
        for (Vector2 cell : Belfry()->list_foreshow)
            announced |= BattleCache::Inst().GetTerrainMono(cell)->bossShowTip->Active();
        if (Plays("break1") || Plays("break2")) {
            EXPECT_TRUE(Center().m_breakMask->Active() && !Center().uiCamera()->Sees(engine::LayerUI));
            bell |= Plays("break1") && Wears("bell") == "bell_cracked";
            face |= Plays("break2") && Wears("dial") == "dial_stopped";
        }
        return announced && bell && face;
    }));
    EXPECT_TRUE(announced && bell && face);
    EXPECT_EQ(engine::Time::Scale(), Tol::inst().m_battleConfigExtra().p_speeds.back());

    bossHoldsOut = false;
    skirmish.Until([] { return false; });
    ExpectAtRest();
    const auto outcome = skirmish.Finish();
    EXPECT_TRUE(outcome.won);
    EXPECT_EQ(outcome.faults, std::vector<std::string>{});
    EXPECT_EQ(engine::Time::Scale(), 1);
}

TEST_F(BelfryRoad, TheFirstBrokenPartIsExplained) {
    constexpr int Lesson = 58000091;
    for (auto& [_, wave] : *Tol::inst().GetExcelDic<TollgateData>()) wave->round = 60;
    skirmish.Begin(plan);
    auto& done = DataCenter::Instance()->GuideNoviceCache;
    done.erase(Lesson);
    engine::Hand player;
    ASSERT_TRUE(skirmish.Until([&] { return player.Reachable("btn_nextguide"); }));
    EXPECT_TRUE(done.contains(Lesson));
    const float turn = BattleCache::Inst().m_halfRound;
    game.Run(20);
    EXPECT_EQ(BattleCache::Inst().m_halfRound, turn) << "the battle waits";
    ASSERT_TRUE(player.Tap("btn_nextguide") && player.Tap("TutorialPanel/btn_close")) << player.Why();
    EXPECT_TRUE(skirmish.Until([&] { return BattleCache::Inst().m_halfRound > turn; }));
}

TEST_F(BelfryRoad, GivingUpInAShowLeavesNothingBehind) {
    const auto first = skirmish.Play(plan);
    for (float into : {0.1f, 0.9f, 2.0f}) { // seconds: the camera glides, the pose is seen, the blow lands
        skirmish.Begin(plan);
        ASSERT_TRUE(skirmish.Until([] { return Tol::inst().battleManager && Tol::inst().battleManager->speedLine; }));
        const Ref<engine::Camera> screens = Center().uiCamera();
        game.Run(into / engine::Time::Scale());
        skirmish.Director().GiveUp();
        const auto outcome = skirmish.Finish();
        EXPECT_TRUE(outcome.ended && !outcome.won);
        EXPECT_EQ(outcome.faults, std::vector<std::string>{});
        EXPECT_TRUE(screens->Sees(engine::LayerUI));
        EXPECT_FALSE(engine::Hand().Visible("wait_mask"));
        EXPECT_EQ(engine::Time::Scale(), 1);
    }
    EXPECT_EQ(skirmish.Play(plan).log, first.log);
}

} // namespace
