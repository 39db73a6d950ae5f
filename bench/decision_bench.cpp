// One unit's decision on a crowded board, with every skill charged, compared with drawing one frame of that battle.
#include "bench/Ratio.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/picture/Display.h"
#include "engine/picture/Graphics.h"
#include "game/battle/ai/AIUnit.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/RoleMono.h"
#include "game/devtools/battles/Skirmish.h"

namespace {
enum { Duel = 21600010, FirstFoe = 11000001 };

void Measure(benchmark::State& state, Skirmish& skirmish) {
    const auto team = Skirmish::FirstHeroes(10);
    skirmish.Begin({.mission = Duel,
                    .team = team,
                    .enemies = team,
                    .players = {Skirmish::Hand, Skirmish::Hand},
                    .watched = false});
    if (!skirmish.UntilTurn()) return state.SkipWithError("the battle doesn't begin");
    BattleManager& director = skirmish.Director();
    for (int i = 0; i < 8; ++i) { // makes sixteen units in all
        RoleNews* foe = RoleNews::Create(FirstFoe + i, RoleNews::EnemySide, nullptr, 10);
        foe->PlaceTo({float(4 + i / 4), float(i % 4)});
        director.AddNewRole(foe);
    }
    skirmish.Until([&] { return director.m_newRoleNewsIDs.empty(); });
    for (RoleNews* unit : director.AllRoles()) {
        unit->SetcdTime(9);
        unit->RoundStart();
    }
    AIUnit& agent = *director.RoleNewsList()[0]->m_roleMono->Owner().GetInChildren<AIUnit>();
    if (!engine::Display::Open(engine::Display::Mode::Offscreen)) return state.SkipWithError("no graphics");
    const auto draw = [] {
        engine::Graphics::Spoil();
        engine::Graphics::DrawFrame();
    };
    Compare(state, 1, draw, [&] { // all that the unit's behaviour tree computes
        agent.ReadyForSkillATK();
        agent.ReadyForNormalATK();
        agent.SelectTargetPos_Default();
        agent.CalNewAIATKInfo();
    });
    state.counters["reasons"] = double(agent.m_Final_ptm.Pts.size());
    engine::Display::Close();
}

void DecideOnACrowdedBoard(benchmark::State& state) {
    engine::SetLogEnabled(false);
    engine::SetFolders({.builtIn = "content"});
    {
        engine::Game game;
        Skirmish skirmish([&](float dt) { game.Step(dt); });
        Measure(state, skirmish);
        skirmish.Leave();
    }
    engine::SetFolders({});
    engine::SetLogEnabled(true);
}
BENCHMARK(DecideOnACrowdedBoard)->UseManualTime()->Iterations(50)->Unit(benchmark::kMicrosecond);

} // namespace
