// A battle on a board that a test draws, with units of its own rows, so that no tuning of the content changes it.
//
//   Actor('a').moveRange = "0";
//   Lay({"........",
//        ".H..#.a.",     H to K are heroes, small letters foes, N is neutral;
//        "....~...",     # a crate, ~ water, * embers, _ a cell that ends a walk
//        "........"});
//   PlayRound();
#pragma once
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/devtools/battles/Skirmish.h"

#include <gtest/gtest.h>

namespace engine {
inline void PrintTo(Vector2 cell, std::ostream* out) { *out << ToText(cell); }
} // namespace engine

class SmallBoard : public testing::Test {
protected:
    SmallBoard();
    void TearDown() override; // fails if the battle has logged an error

    // ---- rows, made on first use. A unit has 1000 health, takes two steps and strikes the cell before it, weakly.
    ActorData& Actor(char letter);
    SkillData& NormalAttack(char letter);
    SkillData& GiveSkill(char letter, const std::string& range, int charge = 0); // a unique one that strikes this range
    SkilleffData& Effect(const SkillData& skill);
    SkillData& Strike(const std::string& range, int type);
    BosspartData& GivePart(char letter, const std::string& cells, const std::string& hitAt);
    SkillbuffData& Buff(int type, const std::string& value = "", float rounds = 0);
    template <class T> T& Add(T row = {}) {
        row.id = nextId_++;
        std::vector<Ptr<T>> rows;
        for (auto& [id, old] : *Tol::inst().GetExcelDic<T>()) rows.push_back(old);
        rows.push_back(engine::New(std::move(row)));
        Tol::inst().dataManager.AddList(rows);
        return *rows.back();
    }

    // ---- the battle. The top row comes first. It runs until a side that is played by hand has its turn.
    void Lay(std::array<std::string, 4> rows, Skirmish::Player foes = Skirmish::Computer);
    void PlayRound();          // ends this turn and waits for the next that is played by hand
    void PlayTurnByComputer(); // the player's, by auto play, and the enemy's
    RoleNews& Unit(char letter);
    TerrainNews& Cell(float x, float y) { return *Director().GetTerrain({x, y}); }
    std::vector<Vector2> CellsOf(char letter);
    BattleManager& Director() { return skirmish->Director(); }

    engine::Game game;
    std::unique_ptr<Skirmish> skirmish;
    OrderedMap<char, int> terrains;
    std::vector<std::string> expectedErrors; // parts of their texts

private:
    OrderedMap<char, ActorData*> actors_;
    int nextId_ = 70000001, blow_ = 0;
};
