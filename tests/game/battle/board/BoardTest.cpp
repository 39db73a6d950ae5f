// The board: its cells and their terrain, the paths across it, and the outline of a unit's moves.
#include "engine/picture/Sprite.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/skeleton/FigureRenderer.h"
#include "game/battle/board/NodeManager.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/view/RoleMono.h"
#include "game/battle/view/TerrainMono.h"
#include "game/facade/NotifyConst.h"
#include "tests/game/battle/Battles.h"

namespace {
using Rows = std::array<std::string, 4>;

struct Board : Battles {
    Rows Moves(char letter) { // x where it can go
        Unit(letter).CheckRoundMoveRange();
        Rows rows;
        rows.fill("........");
        for (Vector2 cell : Unit(letter).m_Movables) rows[size_t(3 - cell.y)][size_t(cell.x)] = 'x';
        return rows;
    }
    NodeManager& Builder() { return *Tol::inst().nodeManager; }
};
} // namespace

TEST_F(Board, UnitsAreNeverInTheWayButTerrainIs) {
    Lay({"........", "...#....", "._HaI...", "..~....."}, Skirmish::Hand);
    EXPECT_EQ(Moves('H'), (Rows{"..x.....", ".xx.....", ".x......", "...x...."}));
    Unit('H').AcceptBuff(Buff(int(EFFECT::TITANSTEP)), 1, nullptr);
    Actor('I').repel = 1;
    EXPECT_EQ(Moves('H'), (Rows{"..x.....", ".xx.....", ".x.x....", "...x...."}));
    Unit('H').AcceptBuff(Buff(int(EFFECT::FLY)), 1, nullptr);
    EXPECT_EQ(Moves('H'), (Rows{"..x.....", ".xxx....", "xx.x....", ".xxx...."}));
}

TEST_F(Board, TheSlowdownWithTheSmallestPriorityHoldsUntilItEnds) {
    const int mild = Buff(int(EFFECT::SLOWDOWN), R"("parameterA": "1*0|2*0", "priority": 5)");
    const int strict = Buff(int(EFFECT::SLOWDOWN), R"("parameterA": "0*1", "priority": 3)");
    Lay({"........", "........", "..H....a", "........"}, Skirmish::Hand);
    RoleNews& hero = Unit('H');
    for (int buff : {mild, strict}) hero.AcceptBuff(buff, 1, nullptr);
    EXPECT_EQ(hero.m_Movables, (std::vector<Vector2>{{2, 2}}));
    hero.RemoveEffect(RowOf<SkillbuffData>(strict));
    EXPECT_EQ(hero.m_Movables, (std::vector<Vector2>{{3, 1}, {4, 1}}));
}

TEST_F(Board, APathIsAShortestOneAndItsWalkerArrivesAtItsEnd) {
    Actor('H').moveRange = "0";
    Lay({"......#a", "..#...##", ".H#.....", "..#....."}, Skirmish::Hand);
    RoleNews& hero = Unit('H');
    std::vector<Vector2> way;
    for (const Point& point : hero.path().FindPath({1, 1}, {3, 2})) way.push_back(point.place);
    EXPECT_EQ(way, (std::vector<Vector2>{{1, 2}, {1, 3}, {2, 3}, {3, 3}, {3, 2}}));
    for (Vector2 nowhere : {Vector2(1, 1), Vector2(7, 3), Vector2(8, 1)})
        EXPECT_FALSE(hero.path().IsCanPathTo({1, 1}, nowhere));

    hero.MoveRun({3, 2});
    EXPECT_EQ(hero.m_realPlace(), Vector2(1, 1));
    ASSERT_TRUE(skirmish.UntilTurn());
    EXPECT_EQ(CellsOf('H'), (std::vector<Vector2>{{3, 2}}));
}

TEST_F(Board, AnEntryTerrainGivesItsBuffWhileOneStandsOnIt) {
    SkilleffData& soak = EffectOf(Strike("0*0", 2));
    soak.targetType = "0|0|0", soak.source = "7|0", soak.parameterA = "",
    soak.parameterB = Format("{0}*1", Buff(int(EFFECT::SEAL)));
    auto& puddle = Add<TerrainData>();
    puddle.change = 1, puddle.skillEff = std::to_string(soak.id);
    terrains['o'] = puddle.id;
    Lay({"........", "........", ".Ho#...a", "........"}, Skirmish::Hand);
    RoleNews& hero = Unit('H');
    for (auto [x, soaked] : {std::pair(2.f, true), {1.f, false}, {2.f, true}}) {
        hero.MoveTo({x, 1});
        EXPECT_EQ(hero.IsHaveEffect(EFFECT::SEAL), soaked);
    }

    // For one round the puddle becomes a terrain that ends walks. A crate doesn't change.
    auto told = std::make_shared<Value::List>();
    Tol::inst().AddNotifyListener(NotifyConst::REFRESH_MOVE_STATE,
                                  [told](const Value::List& args) { told->push_back(args[0]); });
    for (float x : {2.f, 3.f})
        Cell(x, 1).Owner().Send("UpdateTerrain",
                                Value::Of(NetParam{.Int_1 = terrains['_'], .Float_1 = 1, .Float_2 = 1}));
    EXPECT_EQ(*told, Value::List{Vector2(2, 1)});
    EXPECT_EQ(Cell(3, 1).CurrentID(), terrains['#']);
    EXPECT_FALSE(hero.IsHaveEffect(EFFECT::SEAL));
    EndTurns();
    EXPECT_EQ(Cell(2, 1).RemainingTime(), 1);
    EndTurns();
    EXPECT_EQ(Cell(2, 1).CurrentID(), puddle.id);
    EXPECT_TRUE(hero.IsHaveEffect(EFFECT::SEAL));
}

TEST_F(Board, ATerrainPlaysByItsTrigger) {
    Actor('I').takeEffect = 1;
    Lay({"........", "........", "HIa.....", "........"}, Skirmish::Hand);
    TerrainData& embers = *Tol::inst().GetExcelData<TerrainData>(terrains['*']);
    // Under a hero, one who floats, a foe, and nobody; it is the heroes' turn.
    for (auto [trigger, plays] : {std::pair(0, "x..."), {1, "...x"}, {2, "xxxx"}}) {
        embers.trigger = trigger;
        std::string played;
        for (float x = 0; x < 4; ++x) {
            SkillEffPlay* play = nullptr;
            Cell(x, 1).FirstTerrain(embers.id);
            played += Cell(x, 1).HaveSkillEffPlay(play) ? 'x' : '.';
        }
        EXPECT_EQ(played, plays);
    }
}

TEST_F(Board, CellsHaveNamesAndAPropFindsAFreeOne) {
    Lay({"########", "#####.##", "#Ha#####", "########"}, Skirmish::Hand);
    EXPECT_EQ(Builder().GetTerrain(5, 3)->Name(), "terrain_53");
    EXPECT_EQ(Builder().GetTerrain(5, 3)->GetTransform().Position().XY(), Vector2(1.8f, 1.4f));
    for (Vector2 off : {Vector2(8, 0), Vector2(-1, 2), Vector2(3, 4)})
        EXPECT_FALSE(Builder().GetTerrainNews(off.x, off.y));
    for (const char* code : {"role_5", "role_5_33"})
        EXPECT_EQ(Builder().GetNewNetCode({.Type = NetInfo::Role, .Id = 5}), code);

    Vector2 place;
    EXPECT_TRUE(Builder().GetRandomPropPlace(place));
    EXPECT_EQ(place, Vector2(5, 2));
    Cell(5, 2).FirstTerrain(terrains['~']);
    EXPECT_FALSE(Builder().GetRandomPropPlace(place));
    EXPECT_EQ(place, Vector2(-1, -1));
}

TEST_F(Board, TheOutlineFollowsTheMovesAndFoesOutOfReachGoDark) {
    Lay({"........", "........", "..H..a.b", "........"}, Skirmish::Hand);
    Unit('H').ShowMoveRange();
    auto drawn = [](const Ref<engine::SpriteRenderer>& piece) {
        if (!piece->Owner().Active()) return std::string();
        return Format("{0} {1}", piece->sprite->name,
                      (int(std::lround(piece->GetTransform().LocalEuler().z)) + 360) % 360);
    };
    const std::tuple<Vector2, std::string, std::string> cells[] = {
        {{2, 1}, "movej0 0", ""},          {{0, 1}, "moveb3 90", ""},
        {{2, 3}, "moveb3 0", ""},          {{3, 2}, "moveb2 270", ""},
        {{1, 1}, "movej0 0", "movej2 90"}, {{2, 2}, "movej0 0", "movej2 0"},
        {{2, 0}, "moveb1 90", ""},         {{5, 0}, "", ""}};
    for (auto& [place, edge, corner] : cells) {
        const auto view = Builder().GetTerrainMono(place.x, place.y);
        EXPECT_EQ(std::pair(drawn(view->moveTipRenderer), drawn(view->movejTipRenderer)), std::pair(edge, corner))
            << ToText(place);
    }

    auto red = [&](char letter) { return Unit(letter).m_roleMono->skeletonAnimation->GetPose().GetColor().r; };
    Unit('H').ShowATKInfoRoleDarkerTip();
    EXPECT_LT(red('b'), red('a'));
}
