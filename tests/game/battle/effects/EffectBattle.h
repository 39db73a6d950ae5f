// A battle that waits in the player's first turn, on a bare board, for tests that bring their own rows and units. One
// hero at (0, 3) and one harmless foe at (7, 3) keep it from ending. Rows are written as the columns of the tables.
#pragma once
#include "game/battle/board/TerrainNews.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/config/DataEnum.h"
#include "tests/game/battle/Battles.h"

class EffectBattle : public Battles {
protected:
    static constexpr int Mine = 0, Theirs = 1, Neutral = 3;
    EffectBattle();
    void SetUp() override;
    void TearDown() override;

    // ---- new rows; each answers its id
    int Row(DataEnum table, const std::string& columns);
    int Effect(const std::string& columns); // by default a sure attack with buffs, on a foe in the cell ahead
    int Damage(int points, const std::string& columns = ""); // an effect that does exactly so much
    int OnSelf(const std::string& columns);
    int Buff(int type, const std::string& columns = "");
    int Skill(int type, const std::vector<int>& effects);
    int Actor(const std::string& columns = ""); // 1000 health, 100 attack, and no skill at all
    int Show(const std::string& events);
    static std::string With(const char* column, int value) { return Format("\"{0}\": {1}", column, value); }
    static std::string With(const char* column, const std::string& text) {
        return Format("\"{0}\": \"{1}\"", column, text);
    }
    static std::string Id(int id) { return std::to_string(id); }
    void SetDice(float value); // what every draw of the table's numbers gives; 0.5 at first

    RoleNews& Put(int side, Vector2 place, const std::string& columns = "");
    void Remove(RoleNews& unit);
    void Give(RoleNews& unit, int buff, int stacks = 1, RoleNews* giver = nullptr);

    BaseSkillEff& Make(int effect, engine::Object* raider);
    void Play(engine::Object* raider, const std::vector<int>& effects); // and all that it sets off
    void Cast(RoleNews& unit, int skill);
    void EndTurns(int halfRounds);
    bool Complains(std::string_view error); // and forgives it

    static TerrainNews& Cell(float x, float y) { return *BattleCache::Inst().GetTerrainNews({x, y}); }

    int plainShow = 0;

private:
    int nextId_ = 39000001, bareHands_ = 0;
    std::vector<std::string> forgiven_;
};

namespace engine {
inline void PrintTo(const Vector2& cell, std::ostream* to) { *to << "(" << cell.x << ", " << cell.y << ")"; }
} // namespace engine
