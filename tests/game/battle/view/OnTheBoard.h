// A battle of one wave at the player's first turn, for tests of what is seen and touched.
#pragma once
#include "engine/picture/Camera.h"
#include "engine/skeleton/FigureRenderer.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/RoleMono.h"
#include "game/battle/view/TerrainMono.h"
#include "tests/game/battle/Battles.h"

struct OnTheBoard : Battles {
    void SetUp() override {
        LayWaves({Wave({{Ink, 6, 1}})});
        skirmish.Begin(
            {.mission = OwnMission, .team = Skirmish::FirstHeroes(5), .players = {Skirmish::Hand, Skirmish::Computer}});
        ASSERT_TRUE(skirmish.UntilTurn());
        game.Run(2);
        hero = skirmish.Director().RoleNewsList().at(0);
        foe = skirmish.Director().GetGroupRoleNews(1).at(0);
        view = hero->m_roleMono;
    }

    static BattleCenter& Center() { return *Tol::inst().battleCenter; }
    static TerrainMono& Cell(Vector2 place) { return *BattleCache::Inst().GetTerrainMono(place); }
    std::string Playing() const { return view->AnimationState()->Present(0)->name; }

    RoleNews *hero = nullptr, *foe = nullptr;
    Ref<RoleMono> view; // the hero's
};
