#include "engine/object/Layers.h"
#include "engine/picture/SpriteRenderer.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/EffLiveMono.h"
#include "game/config/rows/SkillRows.h"
#include "tests/game/battle/view/OnTheBoard.h"

namespace {

struct UnitView : OnTheBoard {
    void Become(const std::string& model) {
        hero->modelName = model;
        view->CreateBody();
    }
    int Effects(int id) const {
        return int(std::ranges::count(view->effControl->GetAllInChildren<EffLiveMono>(true), id,
                                      [](EffLiveMono* effect) { return effect->m_effInfo->m_effData->id; }));
    }
    static std::string Shown(const Ref<engine::SpriteRenderer>& digit) {
        return digit->Owner().Active() ? digit->sprite->name : "";
    }
};

TEST_F(UnitView, OfQuickChangesTheLastBodyStays) {
    const std::string own = hero->modelName;
    for (auto [first, last] : {std::pair<std::string, std::string>{"moss_1_0", own}, {"kettle_1_0", "stove_1_0"}}) {
        Become(first);
        Become(last);
        game.Run(1);
        EXPECT_EQ(view->skeletonAnimation->skeleton->name, last);
        EXPECT_EQ(view->roleInstParent->ChildCount(), 1);
        EXPECT_TRUE(skirmish.Director().m_newRoleNewsIDs.empty());
    }
}

TEST_F(UnitView, AUnitWithoutAFigureFightsUnseen) {
    expectedErrors = {"nobody"};
    Become("nobody");
    game.Run(1);
    EXPECT_FALSE(view->isBodyNull());
    EXPECT_TRUE(skirmish.Finish().ended);
}

TEST_F(UnitView, WhatArrivesWhileItIsHiddenIsSeenAfterwards) {
    view->HideOrShowBody(false);
    Become("moss_1_0");
    game.Run(1);
    EXPECT_EQ(view->body->Layer(), engine::LayerOf("hide"));
    view->HideOrShowBody(true);
    for (SceneObject* object : view->Owner().Tree())
        EXPECT_NE(object->Layer(), engine::LayerOf("hide")) << object->Name();
    EXPECT_EQ(view->hp->Layer(), engine::LayerOf("Terrain"));
}

TEST_F(UnitView, TheDigitsCountDownToTheSkill) {
    constexpr int SkillIsReady = 33060033;
    struct {
        int missing;
        const char *tens, *units;
    } cases[] = {{12, "cd1", "cd2"}, {10, "cd1", "cd0"}, {0, "", "cd0"}, {-1, "", "cd0"}, {9, "", "cd9"}};
    hero->uniqueSkill->CD = 20;
    for (auto [missing, tens, units] : cases) {
        hero->SetcdTime(20 - missing);
        game.Run(0.3f);
        EXPECT_EQ(Shown(view->spr_cd_2), tens) << missing;
        EXPECT_EQ(Shown(view->spr_cd_1), units) << missing;
        EXPECT_EQ(Effects(SkillIsReady), missing <= 0) << missing;
    }
}

TEST_F(UnitView, TheTrailFollowsALossSlowly) {
    auto width = [](auto& bar) { return bar->GetTransform().LocalScale().x; };
    hero->HPChange(hero->HpMax() * 2 / 5, false);
    view->PlayHpBar(true);
    game.Run(0.35f);
    EXPECT_FLOAT_EQ(width(view->spr_hp), hero->HPPercent());
    EXPECT_GT(width(view->spr_hp_down), 0.5f);
    game.Run(0.75f);
    EXPECT_FLOAT_EQ(width(view->spr_hp_down), hero->HPPercent());
}

TEST_F(UnitView, AnAuraThatEndsWhileItLoadsNeverShows) {
    constexpr int Aiming = 33010028;
    Tol::inst().GetExcelData<EffData>(Aiming)->effModel = "effect"; // which no battle has loaded
    Tol::inst().GetExcelData<EffData>(Aiming)->effAni = "loop";
    view->PowerOpen();
    ASSERT_FALSE(view->powerEffInfo->m_inst);
    view->PowerClose();
    view->PowerOpen();
    view->PowerOpen();
    game.Run(1);
    EXPECT_EQ(Effects(Aiming), 1);
    view->PowerClose();
    EXPECT_EQ(Effects(Aiming), 0);
}

TEST_F(UnitView, AWalkTakesItsCellAtTheEnd) {
    const Vector2 home = hero->m_place, up = home + Vector2{1, 1};
    view->MoveToRunAni({home + Vector2{1, 0}, home + Vector2{2, 0}, home + Vector2{2, 1}, up}, home);
    game.Run(0.7f);
    EXPECT_EQ(hero->m_realPlace(), home);
    EXPECT_TRUE(BattleCache::Inst().isActing());
    EXPECT_EQ(Playing(), "run1");
    game.Run(0.25f);
    EXPECT_EQ(hero->m_realPlace(), up);
    EXPECT_FALSE(BattleCache::Inst().isActing() || hero->currentToRight());
    EXPECT_EQ(view->NowOrder(), Tol::PlaceOrder(up.x, up.y) + 50);
    game.Run(1);
    EXPECT_EQ(Playing(), "idle2");
}

TEST_F(UnitView, EventsTintLeaveClonesAndAddEffects) {
    auto raise = [&](const char* event) { view->HandleEvent(view->AnimationState()->Present(0), event); };
    auto color = [&] { return view->skeletonAnimation->GetPose().GetColor(); };
    raise("targetcolor_0_0_0"); // it has no targets, and isn't one
    raise("color_255_51_0");
    EXPECT_EQ(color(), Color(1, 0.2f, 0, 1));
    view->ColorDarker(true), view->ColorDarker(true), view->ColorDarker(false);
    EXPECT_EQ(color(), Color(1, 0.2f, 0, 1));

    raise("add_ghost_0.5");
    raise("soundplay_x");
    EXPECT_FALSE(view->roleControl->Child(0).Active());
    raise("play_atk1_0.5");
    EXPECT_TRUE(view->roleControl->Child(0).Active());
    game.Run(1);
    EXPECT_EQ(view->roleControl->ChildCount(), 0);

    view->RoleAni(0, "idle1", true, AniType::NONE);
    view->AnimationState()->Present(0)->name = "part1";
    raise("addeff_33000120_head"), raise("addeff_33000120_head"), raise("addeff_33000120_hip");
    game.Run(0.5f);
    EXPECT_EQ(Effects(33000120), 2);
    view->DestroyLoopEff();
    EXPECT_EQ(Effects(33000120), 0);
}

TEST_F(UnitView, AnAfterImageNeedsItsPassiveAndGoesByItself) {
    constexpr int AfterImage = 33800004;
    view->GhostAndPlay("atk1", "#ff000080");
    EXPECT_EQ(Effects(AfterImage), 0);
    view->m_ghostPassive.insert(1);
    view->GhostAndPlay("atk1", "#ff000080");
    game.Run(0.5f);
    EXPECT_EQ(Effects(AfterImage), 1);
    game.Run(0.5f);
    EXPECT_EQ(Effects(AfterImage), 0);
}

} // namespace
