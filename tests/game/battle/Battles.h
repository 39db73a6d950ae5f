// Battles without the menus, with the sample content. A test draws a small board for units with rows of its own, so
// that balancing the content doesn't change it:
//
//   Actor('a').moveRange = "0";
//   Lay({"........",
//        ".H..#.a.",     H to K are heroes, small letters foes, N is neutral;
//        "....~...",     # a crate, ~ water, * embers, _ a cell that ends a walk
//        "........"});
//   EndTurns();
//
// Or it lays out waves of the content's units on plain ground:
//
//   LayWaves({Wave({{Ink, 7, 0}, {Ink, 7, 3}}), Wave({{Moss, 6, 1}})});
//   BeginByHand();
#pragma once
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/DataEnum.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/devtools/battles/Skirmish.h"

#include <gtest/gtest.h>

namespace engine {
inline void PrintTo(Vector2 cell, std::ostream* out) { *out << ToText(cell); }
} // namespace engine

struct Battles : testing::Test {
    enum { Wren = 10000001, Odo, Pell, Tamsin };
    enum { Ink = 11000001, Moss, Candle, Kettle, Lamp = 11000009, Barrel, Doodle, Draught = 11000013, Seedling };
    enum { OwnMission = 21999000, OwnWave = 22999000 };
    static constexpr int Mine = 0, Theirs = 1, Neutral = 3;

    Battles();
    void TearDown() override; // fails if the battle has logged an error that isn't expected

    // ---- rows. One without an id gets a new one; any other replaces the row with its id.
    template <class T> static T& RowOf(int id) { return *Tol::inst().GetExcelData<T>(id); } // a test may change it
    template <class T> T& Add(T row = {}) {
        const auto added = engine::New(std::move(row));
        AddRow(added, T::Kind);
        return *added;
    }
    int Row(DataEnum table, const std::string& columns); // written as in the tables; returns its id
    static std::string With(const char* column, int value) { return Format("\"{0}\": {1}", column, value); }
    static std::string With(const char* column, const std::string& text) {
        return Format("\"{0}\": \"{1}\"", column, text);
    }
    static std::string Id(int id) { return std::to_string(id); }

    // ---- units by their letters. Each has 1000 health, takes two steps and strikes the cell in front of it, weakly.
    ActorData& Actor(char letter);
    SkillData& NormalAttack(char letter);
    SkillData& GiveSkill(char letter, const std::string& range, int charge = 0); // a unique one that strikes this range
    BosspartData& GivePart(char letter, const std::string& cells, const std::string& hitAt);
    SkillData& Strike(const std::string& range, int type);
    static SkilleffData& EffectOf(const SkillData& skill);

    // ---- effects, buffs and skills, by their columns and their ids
    int Effect(const std::string& columns); // by default a sure attack with buffs, on a foe in the cell ahead
    int Damage(int points, const std::string& columns = ""); // an effect that does exactly this much damage
    int OnSelf(const std::string& columns);
    int Buff(int type, const std::string& columns = "");
    int Skill(int type, const std::vector<int>& effects);
    int Show(const std::string& events);

    // ---- laying out. The top row comes first, and the battle runs until a side that is played by hand has its turn.
    void Lay(std::array<std::string, 4> rows, Skirmish::Player foes = Skirmish::Computer);
    struct Place {
        int actor, x, y;
    };
    static std::string Places(const std::vector<Place>& units); // as written in a wave's row
    static TollgateData Wave(const std::vector<Place>& foes);   // the team begins in column 1
    MissionData& LayWaves(std::vector<TollgateData> waves);     // of `OwnMission`, with the ids from `OwnWave` on
    // Begins a battle and runs it up to the player's first turn. The test plays both sides.
    void BeginByHand(std::vector<Skirmish::Hero> team = Skirmish::FirstHeroes(5), int mission = OwnMission);

    // ---- the battle
    void EndTurns(int count = 1); // after each, runs up to the next turn that is played by hand
    void PlayTurnByComputer();    // plays the player's turn by auto play, and then the enemy's
    // Another unit, with 1000 health, 100 attack and no skill unless its columns say otherwise.
    RoleNews& Put(int side, Vector2 place, const std::string& columns = "");
    int BareActor(const std::string& columns = "");
    void Remove(RoleNews& unit);
    void Give(RoleNews& unit, int buff, int stacks = 1, RoleNews* giver = nullptr);
    BaseSkillEff& Make(int effect, engine::Object* raider);
    void Play(engine::Object* raider, const std::vector<int>& effects); // plays the effects and what they set off
    void Cast(RoleNews& unit, int skill = RoleNews::UniqueSkillId);

    BattleManager& Director() { return skirmish.Director(); }
    RoleNews& Unit(int newsID) { return *engine::Checked(Director().GetRoleNews(newsID)); } // the team's ids start at 1
    RoleNews& Unit(char letter);
    static TerrainNews& Cell(float x, float y) { return *BattleCache::Inst().GetTerrainNews({x, y}); }
    std::vector<Vector2> CellsOf(char letter);
    std::string Faults() { return engine::Join(skirmish.SoFar().faults, "\n"); }
    bool Complains(const std::string& error); // whether this was logged; it is then expected
    std::vector<std::string> Logged(std::string_view part);

    struct Content {
        Content() { engine::SetFolders({.builtIn = SOURCE_DIR "/content"}); }
        ~Content() { engine::SetFolders({}); }
    } content;
    engine::Game game;
    Skirmish skirmish{[this](float dt) { game.Step(dt); }};
    OrderedMap<char, int> terrains;          // by the letters of a drawn board
    std::vector<std::string> expectedErrors; // parts of their texts

private:
    void AddRow(const Ptr<BaseData>& row, DataEnum table);

    OrderedMap<char, ActorData*> actors_;
    int nextId_ = 70000001, plainShow_ = 0, blow_ = 0, bareHands_ = 0;
};
