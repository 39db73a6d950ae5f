#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Vector.h"
#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/script/HookKept.h"
#include "engine/script/Interpreter.h"
#include "tests/ManualScript.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

ENUMERATION(Mood, int, Calm = 0, Angry = 3);

struct Piece {
    std::string Id;
    int Count = 0;
    struct Members;
};
struct Piece::Members : MEMBERS(Piece, Id, Count) {};

struct Bag {
    Ptr<Piece> First;
    std::vector<Piece> Pieces;
    OrderedMap<int, Piece> ById;
    std::vector<int> Numbers;
    std::array<int, 2> Pockets{};
    std::optional<std::string> Label;
    std::optional<Piece> Spare;
    OrderedSet<int> Marks;
    std::pair<int, int> Size;
    struct Members;
};
struct Bag::Members : MEMBERS(Bag, First, Pieces, ById, Numbers, Pockets, Label, Spare, Marks, Size) {};
RECORDS(Bag);

struct Gift { // known only through `Hero::gift`
    int worth = 0;
    using Members = MEMBERS(Gift, worth);
};

struct Hero : Component {
    int level = 1, settings = 0;
    Mood mood = Mood::Calm;
    Vector3 place{1, 2, 3};
    Ref<Hero> rival;
    Bag bag;
    OrderedMap<int, Bag> bags;
    std::array<Piece, 2> hands;
    std::vector<std::string> steps;
    Action<int> onHit;
    Signal<int> onCall;
    int calls = 0;
    Ptr<Gift> gift;
    std::vector<Hero*> friends;

    void OnSettings() override { ++settings; }
    virtual int Power(int base) {
        HOOK_RETURN(this, base);
        return base * level;
    }
    std::string Power(const std::string& word) {
        HOOK_RETURN(this, word);
        return word;
    }
    void LevelUp(int by) {
        HOOK(this, by);
        level += by;
    }
    bool Price(int id, int& price) {
        HOOK_RETURN(this, id, hook::Out(price));
        price = id * 2;
        return true;
    }
    Hero& Strongest(Hero& other, const Bag& lent) {
        HOOK_RETURN(this, other, lent);
        return *this;
    }
    void Take(Ptr<Gift> given) {
        HOOK(this, given);
        gift = given;
    }
    std::vector<Piece> Sorted(const std::vector<Piece>& pieces) {
        HOOK_RETURN(this, pieces);
        return {};
    }
    OrderedSet<Vector2> Range(const Piece& piece) {
        HOOK_RETURN(this, piece);
        return {};
    }
    const OrderedSet<int>& Floors() {
        HOOK_RETURN_KEPT(OrderedSet<int>, this);
        return bag.Marks;
    }
    OrderedMap<int, float> Prices() {
        HOOK_RETURN(this);
        return {};
    }
    std::pair<int, int> Best() {
        HOOK_RETURN(this);
        return {};
    }
    std::array<int, 3> Plan() {
        HOOK_RETURN(this);
        return {};
    }
    int Hidden(int n) { // not registered
        HOOK_RETURN(this, n);
        return n + 1;
    }
    Routine Walk(std::string cell) {
        HOOK_ROUTINE(this, cell);
        steps.push_back("from " + cell);
        co_await Seconds(1);
        steps.push_back("at " + cell);
    }
    static Routine Idle(float seconds) {
        HOOK_ROUTINE(seconds);
        co_await Seconds(seconds);
    }
    void OnHit(Action<int> action) { onHit = action; }
    bool IsOnHit(Action<int> action) { return onHit == action; }
    static std::string Log(const std::string& text, int level) {
        HOOK_RETURN(text, level);
        return "";
    }
};
CLASS(Hero, Base<Component>, Member<&Hero::level>, Member<&Hero::mood>, Member<&Hero::place>, Member<&Hero::rival>,
      Member<&Hero::bag>, Member<&Hero::steps>, KEEPS(Hero, onCall, calls), KEEPS(Hero, gift, friends, bags, hands),
      Call<static_cast<int (Hero::*)(int)>(&Hero::Power)>, Call<&Hero::LevelUp>, Call<&Hero::Price>, Call<&Hero::Walk>,
      Call<&Hero::OnHit>, Call<&Hero::IsOnHit>, Call<&Hero::Log>, Call<&Hero::Idle>);

struct Giant : Hero {
    int Power(int base) override {
        HOOK_RETURN(this, base);
        return Hero::Power(base) + 1000;
    }
};
CLASS(Giant, Base<Hero>);

struct Script : testing::Test {
    Game game;
    std::unique_ptr<Interpreter> interpreter = std::make_unique<Interpreter>();
    ScriptTable globals = interpreter->Globals();
    Hero& ann = SceneObject::Make("Ann").Add<Hero>();
    Script() { globals.Set("ann", &ann); }

    void Run(std::string_view text) { interpreter->Run(text, "test"); }
    std::string ErrorOf(std::string_view text) {
        try {
            Run(text);
        } catch (const ScriptError& error) { return error.what(); }
        return "no error";
    }
};

TEST_F(Script, AReplacementAnswersForAllOverloadsUntilTheInterpreterIsGone) {
    EXPECT_FALSE(hook::loaded);
    Run("replace('Hero.Power', function(original, self, base) return type(base) == 'string' and base .. '!' or base + "
        "self.level end)");
    EXPECT_EQ(ann.Power(10), 11);
    EXPECT_EQ(ann.Power("hey"), "hey!");
    EXPECT_EQ(ann.Hidden(1), 2);
    interpreter.reset();
    EXPECT_FALSE(hook::loaded);
    EXPECT_EQ(ann.Power(10), 10);
}

TEST_F(Script, TheOriginalRunsWithOtherArgumentsOrGoesOnAsItWasCalled) {
    ann.level = 3;
    Run("replace('Hero.Power', function(original, self, base) return original(self, base + 1) * 2 end)");
    EXPECT_EQ(ann.Power(1), 12);
    Run("replace('Hero.Hidden', function(original, self, n) if n > 5 then return 0 end return original() end)");
    EXPECT_EQ(ann.Hidden(5), 6);
    EXPECT_EQ(ann.Hidden(6), 0);
    // Each wrong use is an error of that method, not a wrong result.
    Run("replace('Hero.Hidden', function(original, self, n) return original(self, n) end)");
    EXPECT_THROW(ann.Hidden(1), ScriptError);
    Run("replace('Hero.LevelUp', function(original, self, by) original() end)");
    EXPECT_THROW(ann.LevelUp(1), ScriptError);
    EXPECT_EQ(ann.level, 3);
}

TEST_F(Script, TheOriginalOfAnOverriddenMethodNeverRunsTheDerivedOneAgain) {
    auto& giant = SceneObject::Make("Giant").Add<Giant>();
    Run("replace('Hero.Power', function(original, self, base) return original() end)");
    EXPECT_EQ(giant.Power(1), 1001);
    Run("replace('Hero.Power', function(original, self, base) return original(self, base) end)");
    EXPECT_THROW(giant.Power(1), ScriptError);
    EXPECT_EQ(ann.Power(1), 1);
}

TEST_F(Script, StaticMethodsAndOutArgumentsAreReplacedAndCalled) {
    Run("replace('Hero.Log', function(original, text, level) return text .. level end)");
    EXPECT_EQ(Hero::Log("a", 2), "a2");
    Run("assert(Hero.Log('b', 3) == 'b3')");
    Run("local ok, price = ann:Price(4, 0); assert(ok == true and price == 8)");
    Run("replace('Hero.Price', function(original, self, id, price) return false, price + id end)");
    int price = 100;
    EXPECT_FALSE(ann.Price(1, price));
    EXPECT_EQ(price, 101);
}

TEST_F(Script, WhatWasLentForACallIsTakenBackAndDeadObjectsAreNone) {
    auto& bob = SceneObject::Make("Bob").Add<Hero>();
    Run("replace('Hero.Strongest', function(original, self, other, bag) kept, part, who = bag, bag.Pieces, other; "
        "assert(#bag.Numbers == 2); return other end)");
    {
        Bag bag;
        bag.Numbers = {1, 2};
        EXPECT_EQ(&ann.Strongest(bob, bag), &bob);
    }
    EXPECT_NE(ErrorOf("print(kept.Numbers)").find("gone"), std::string::npos);
    EXPECT_NE(ErrorOf("print(#part)").find("gone"), std::string::npos);
    Run("assert(alive(who)); ann.rival = who");
    DestroyNow(&bob.Owner());
    Run("assert(not alive(who) and ann.rival == nil); ann.rival = who");
    EXPECT_NE(ErrorOf("who.level = 1"), "no error");
    EXPECT_NE(ErrorOf("who:LevelUp(1)"), "no error");
}

TEST_F(Script, SettingsRecordsListsAndMapsAreReachedInPlace) {
    ann.bag.First = New<Piece>(Piece{"gem", 1});
    Run(R"(
        ann.level = 7
        ann.mood = "Angry"
        assert(ann.mood == Mood.Angry and Mood[3] == "Angry")
        ann.place = ann.place * 2 + Vector3(0, 0, 1)
        assert(ann.place == Vector3(2, 4, 7) and ann.place.z == 7)
        local bag = ann.bag
        bag.First.Count = bag.First.Count + 1
        bag.Pieces = {{Id = "a", Count = 1}, {Id = "b"}}
        bag.Pieces[2].Count = 5
        bag.Pieces[3] = {Id = "c"}
        table.remove(bag.Pieces, 1)
        bag.ById[30] = {Id = "thirty"}
        bag.ById[10] = bag.Pieces[1]
        bag.ById[30].Count = 3
        local order = ""
        for id, piece in pairs(bag.ById) do order = order .. id .. piece.Id .. " " end
        assert(order == "30thirty 10b ", order)
        for name, value in pairs(bag.ById[10]) do order = order .. name .. value .. " " end
        assert(order == "30thirty 10b Idb Count5 ", order)
        for i, n in ipairs({4, 5, 6}) do table.insert(bag.Numbers, n) end
        bag.Numbers[#bag.Numbers] = nil
        assert(bag.ById[99] == nil and bag.Numbers[9] == nil)
        bag.Pockets = {3, 4}
        bag.Pockets[2] = #bag.Pockets + bag.Pockets[1]
        assert(bag.Label == nil and bag.Spare == nil)
        bag.Label = "mine"
        bag.Spare = {Id = "d"}
        bag.Spare.Count = #bag.Label
        for mark = 1, 3 do bag.Marks[mark] = true end
        bag.Marks[2] = nil
        assert(bag.Marks[3] and not bag.Marks[2])
        bag.Marks = {1, 3}
        bag.Size.second = #bag.Marks
    )");
    EXPECT_EQ(ann.level, 7);
    EXPECT_GT(ann.settings, 0);
    EXPECT_EQ(ann.bag.First->Count, 2);
    ASSERT_EQ(ann.bag.Pieces.size(), 2u);
    EXPECT_EQ(ann.bag.Pieces[0].Id, "b");
    EXPECT_EQ(ann.bag.Pieces[0].Count, 5);
    EXPECT_EQ(ann.bag.ById.at(30).Count, 3);
    EXPECT_EQ(ann.bag.ById.at(10).Count, 5);
    EXPECT_EQ(ann.bag.Numbers, (std::vector{4, 5}));
    EXPECT_EQ(ann.bag.Pockets, (std::array{3, 5}));
    EXPECT_EQ(ann.bag.Label, "mine");
    EXPECT_EQ(ann.bag.Spare->Count, 4);
    EXPECT_EQ(ann.bag.Marks, (OrderedSet{1, 3}));
    EXPECT_EQ(ann.bag.Size, std::pair(0, 2));
    ann.friends = {&ann, &ann};
    // Using a part that is gone by now is an error, whatever is in its place.
    Run("part = ann.bag.Pieces[2]; ann.bag.Pieces = {}");
    for (const char* wrong : {"part.Count = 1", "ann.levl = 1", "ann.place.x = 1", "ann:Fly()", "Mood.Sad()",
                              "Hero.LevelUp(ann:Owner(), 1)", "ann.LevelUp(1)"})
        EXPECT_NE(ErrorOf(wrong), "no error") << wrong;
    for (const char* value :
         {"mood = 'Sad'", "mood = 1e10", "level = {}", "level = 1 << 31", "bag.Numbers[9] = 1", "bag.Pockets[3] = 1",
          "bag.Marks[4] = false", "bag.ById[4] = 'x'", "bag.ById = {[4] = {Id = 'd'}, [5] = 'x'}",
          "bag.Numbers[3] = 'x'", "bag.Numbers = {a = 1}", "bag.Spare = {Count = 'x'}",
          "bag = {Numbers = {}, Nothing = 1}", "friends[1] = nil"})
        EXPECT_NE(ErrorOf(std::string("ann.") + value), "no error") << value;
    // What didn't fit has changed nothing.
    EXPECT_EQ(ann.bag.Marks, (OrderedSet{1, 3}));
    EXPECT_EQ(ann.bag.ById.size(), 2u);
    EXPECT_EQ(ann.bag.Numbers.size(), 2u);
    EXPECT_EQ(ann.bag.Spare->Count, 4);
    EXPECT_EQ(ann.level, 7);
}

TEST_F(Script, AListIsReplacedByPartsOfItself) {
    ann.bag.Pieces = {{"a", 1}, {"b", 2}, {"c", 3}};
    ann.bag.ById[1] = {"one", 1};
    Run("local p, byId = ann.bag.Pieces, ann.bag.ById "
        "ann.bag.Pieces = {p[3], p[2]} "
        "ann.bag.ById = {[2] = byId[1]} "
        "ann.bag.Pieces = {ann.bag.Pieces[2], ann.bag.ById[2], {Id = 'd'}}");
    std::string all;
    for (auto& piece : ann.bag.Pieces) all += piece.Id + " ";
    EXPECT_EQ(all, "b one d ");
    EXPECT_EQ(ann.bag.ById.at(2).Count, 1);
}

TEST_F(Script, RecordsInAListOrMapAreSortedSwappedAndTakenOut) {
    const std::pair<const char*, const char*> cases[] = {
        {"table.sort(p, function(a, b) return a.Count > b.Count end)", "dcba"},
        {"p[1], p[3] = p[3], p[1]", "cbad"},
        {"byId[1], byId[2] = byId[2], byId[1]; p[1], p[2] = byId[1], byId[2]", "yxcd"},
        {"local h = ann.hands; h[1], h[2] = h[2], h[1]; p[1], p[2] = h[1], h[2]", "yxcd"},
        {"table.insert(p, table.remove(p, 1))", "bcda"},
        {"table.insert(p, 1, table.remove(p))", "dabc"},
        {"local first = p[1]; table.insert(p, 1, {Id = 'e'}); p[3] = first", "eaacd"},
        {"local first = p[1]; p[1] = first; first.Id = 'f'", "fbcd"},
    };
    for (auto& [change, result] : cases) {
        ann.bag.Pieces = {{"a", 1}, {"b", 2}, {"c", 3}, {"d", 4}};
        ann.bag.ById = {{1, {"x", 1}}, {2, {"y", 2}}};
        ann.hands = {{{"x", 1}, {"y", 2}}};
        Run(Format("local p, byId = ann.bag.Pieces, ann.bag.ById; {0}", change));
        std::string all;
        for (auto& piece : ann.bag.Pieces) all += piece.Id;
        EXPECT_EQ(all, result) << change;
    }
}

TEST_F(Script, AListOfRecordsIsKeptAndAnsweredAsItCame) {
    Run("replace('Hero.Sorted', function(original, self, pieces) self.bag.Pieces = pieces return pieces end)");
    EXPECT_EQ(ann.Sorted({{"a", 1}, {"b", 2}}).size(), 2u);
    EXPECT_EQ(ann.bag.Pieces.size(), 2u);
}

TEST_F(Script, AMethodIsAnsweredByAMapASetAPairOrAnArray) {
    Run(R"(
        replace("Hero.Range", function(original, self, piece) return {Vector2(piece.Count, 0), Vector2(1, 1)} end)
        replace("Hero.Floors", function(original, self) return {[7] = true} end)
        replace("Hero.Prices", function(original, self) return {[1] = 0.5, [30] = 2} end)
        replace("Hero.Best", function(original, self) return {first = 3, second = self.level} end)
        replace("Hero.Plan", function(original, self) return {4, 5} end)
    )");
    EXPECT_EQ(ann.Range({"a", 6}), (OrderedSet<Vector2>{{6, 0}, {1, 1}}));
    EXPECT_EQ(ann.Floors(), (OrderedSet{7}));
    EXPECT_EQ(ann.Prices().size(), 2u);
    EXPECT_EQ(ann.Prices().at(30), 2);
    EXPECT_EQ(ann.Best(), std::pair(3, 1));
    EXPECT_EQ(ann.Plan(), (std::array{4, 5, 0}));
    Run("replace('Hero.Floors', function(original, self) return self.bag.Marks end)"
        "replace('Hero.Plan', function(original, self) return {1, 2, 3, 4} end)");
    ann.bag.Marks = {2, 9};
    EXPECT_EQ(ann.Floors(), (OrderedSet{2, 9}));
    EXPECT_ANY_THROW(ann.Plan());
}

// What `table.pack` returns is read as a list, although it also has a count "n".
TEST_F(Script, WhatIsPackedIsAList) {
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"table.pack('a', 'b')", {"a", "b"}},
        {"table.pack(nil, 'b', nil)", {"", "b"}},
        {"table.pack()", {}},
        {"(function(t) table.insert(t, 'c') return t end)(table.pack('a'))", {"a", "c"}},
        {"(function(t) table.remove(t) return t end)(table.pack('a', 'b'))", {"a"}}};
    for (auto& [list, result] : cases) {
        Run(Format("ann.steps = {0}; packed = {0}", list));
        EXPECT_EQ(ann.steps, result) << list;
        EXPECT_EQ(globals.Get("packed").To<std::vector<std::string>>(), result) << list;
    }
    for (const char* table : {"{'a', n = 'b'}", "{'a', n = 1, m = 2}"})
        EXPECT_NE(ErrorOf(Format("ann.steps = {0}", table)), "no error") << table;
    Run("ledger = {n = 3}");
    EXPECT_EQ((globals.Get("ledger").To<OrderedMap<std::string, int>>().at("n")), 3);
}

TEST_F(Script, WhatAMethodLendsGoesIntoItsOwnList) {
    ann.bag.Pieces = {{"a long name that has memory of its own", 1}};
    Run("replace('Hero.Range', function(original, self, piece) table.insert(self.bag.Pieces, 1, piece) return {} end)");
    ann.Range(ann.bag.Pieces[0]);
    ASSERT_EQ(ann.bag.Pieces.size(), 2u);
    EXPECT_EQ(ann.bag.Pieces[0].Id, ann.bag.Pieces[1].Id);
}

TEST_F(Script, WhatAMethodLendsOutlastsItsPlace) {
    const Piece piece{"a long name that has memory of its own", 1};
    ann.rival = &SceneObject::Make("Bob").Add<Hero>();
    ann.bag = {.First = New(piece), .Pieces = {piece}, .ById = {{1, piece}, {2, piece}}, .Spare = piece};
    ann.bags[1].Pieces = {piece};
    const std::pair<const char*, const Piece*> cases[] = {
        {"ann.bag.ById[2] = nil", &ann.bag.ById.at(2)},   {"ann.bag.ById = {}", &ann.bag.ById.at(1)},
        {"ann.bags[1] = nil", &ann.bags.at(1).Pieces[0]}, {"ann.bag.First = nil", &*ann.bag.First},
        {"ann.bag.Spare = nil", &*ann.bag.Spare},         {"ann.bag = ann.rival.bag", &ann.bag.Pieces[0]}};
    for (auto& [change, lent] : cases) {
        Run(Format(
            "replace('Hero.Range', function(original, self, piece) {0}; assert(piece.Id == '{1}') return {{}} end)",
            change, piece.Id));
        EXPECT_NO_THROW(ann.Range(*lent)) << change;
    }
}

TEST_F(Script, WhatAMethodLendsIsSharedAsACopy) {
    Run("replace('Hero.Range', function(original, self, piece) self.bag.First = piece return {} end)");
    ann.Range({"a long name that has memory of its own", 7});
    EXPECT_EQ(ann.bag.First->Id, "a long name that has memory of its own");
}

TEST_F(Script, ASharedRecordIsKnownBeforeAScriptHasReadItAnywhere) {
    Run("replace('Hero.Take', function(original, self, given) given.worth = given.worth + 1 return original() end)");
    ann.Take(New<Gift>({4}));
    EXPECT_EQ(ann.gift->worth, 5);
}

TEST_F(Script, WhatAnObjectKeepsForItselfIsNotCopied) {
    Run("table.insert(ann.onCall.actions, function(by) ann.calls = ann.calls + by end)");
    ann.onCall(3);
    EXPECT_EQ(ann.calls, 3);
    const auto copy = ann.Owner().Copy().Get<Hero>();
    EXPECT_EQ(copy->calls, 0);
    EXPECT_FALSE(copy->onCall);
}

TEST_F(Script, AScriptFunctionIsAnActionThatCanBeTakenOffAgain) {
    Run("total = 0; function add(n) total = total + n end; ann:OnHit(add); assert(ann:IsOnHit(add)); "
        "assert(not ann:IsOnHit(function() end))");
    ann.onHit(2);
    auto add = globals.Get("add").To<Action<int>>();
    add(3);
    EXPECT_EQ(globals.Get("total").To<int>(), 5);
    EXPECT_FALSE(globals.Get("nothing").To<Action<>>());
    Action<int> kept = ann.onHit;
    interpreter.reset();
    kept(1); // silent
}

TEST_F(Script, AReplacedRoutineWaitsLikeOne) {
    Run(R"(
        replace("Hero.Walk", function(original, self, cell)
            table.insert(self.steps, "waits")
            wait(0.5)
            if cell == "b" then return original() end
            wait(original(self, cell .. "2"))
            table.insert(self.steps, "done")
        end)
    )");
    auto walk = [&](std::string cell) {
        ann.steps.clear();
        auto routine = ann.StartRoutine(ann.Walk(cell));
        std::string all;
        for (int i = 0; i < 20 && !routine.Done(); ++i) {
            game.Step(0.25f);
            for (auto& step : std::exchange(ann.steps, {})) all += step + "@" + std::to_string(i) + " ";
        }
        EXPECT_TRUE(routine.Completed());
        return all;
    };
    EXPECT_EQ(walk("a"), "waits@0 from a2@1 at a2@5 done@5 ");
    EXPECT_EQ(walk("b"), "waits@0 from b@1 at b@5 ");
}

// Hot fixes that return nothing keep working, as they always have.
TEST_F(Script, WhoeverForgetsToAnswerHasAnsweredNoneAndIsNamedOnce) {
    LogCapture log;
    Run("\nreplace('Hero.Log', function(original, text, level) end)");
    for (int i = 0; i < 2; ++i) EXPECT_EQ(Hero::Log("a", 1), "");
    EXPECT_EQ(log.Count(LogLevel::Warning), 1);
    EXPECT_TRUE(log.Contains("test:2: the method has a result"));
}

TEST_F(Script, ARoutineIsWaitedForOnce) {
    LogCapture log;
    Run("start(ann, function() local walk = ann:Walk('a'); wait(walk); again = pcall(wait, walk); return walk end)");
    Run("local walk = ann:Walk('b'); start(ann, walk); twice = pcall(start, ann, walk)");
    game.Run(2, 0.5f);
    EXPECT_EQ(ann.steps.size(), 4u);
    EXPECT_TRUE(globals.Get("again") == Value(false) && globals.Get("twice") == Value(false));
    EXPECT_EQ(log.Count(LogLevel::Exception), 0);
}

TEST_F(Script, ScriptsStartRoutinesThatEndWithTheirHostAndLogTheirErrors) {
    LogCapture log;
    Run(R"(
        count = 0
        local function tick(step) while true do count = count + step; wait() end end
        first = start(ann, tick, 1)
        second = start(ann, tick, 100)
        start(ann, function() wait(first); after = true end)
        start(ann, function() wait(); error("oh no") end)
    )");
    game.Run(0.3f, 0.1f);
    EXPECT_EQ(globals.Get("count").To<int>(), 404);
    EXPECT_TRUE(log.Contains("oh no"));
    Run("second:Stop(); assert(second:Done() and not first:Done())");
    game.Step(0.1f);
    EXPECT_EQ(globals.Get("count").To<int>(), 405);
    ann.Owner().SetActive(false);
    game.Step(0.1f);
    EXPECT_EQ(globals.Get("count").To<int>(), 405);
    EXPECT_NE(ErrorOf("wait(1)").find("only a routine"), std::string::npos);
}

TEST_F(Script, AScriptsErrorIsAnErrorOfTheMethodAndNamesItsPlace) {
    Run("\nreplace('Hero.LevelUp', function(original, self, by) self.rival.level = by end)");
    try {
        ann.LevelUp(1);
        FAIL();
    } catch (const ScriptError& error) { EXPECT_NE(std::string(error.what()).find("test:2:"), std::string::npos); }
    Run("ok = pcall(ann.LevelUp, ann, 1); assert(not ok)");
    Run("replace('Hero.LevelUp', function(original, self, by) restore('Hero.LevelUp'); self:LevelUp(by) end)");
    ann.LevelUp(1);
    EXPECT_EQ(ann.level, 2);
}

TEST_F(Script, ATextCanBeCheckedWithoutRunning) {
    interpreter->Check("ann.level = 9", "test");
    EXPECT_EQ(ann.level, 1);
    EXPECT_THROW(interpreter->Check("ann.level = = 9", "test"), ScriptError);
}

TEST_F(Script, AnEnvironmentFallsBackToTheGlobals) {
    ScriptTable environment = interpreter->NewTable(), fallback = interpreter->NewTable();
    fallback.Set("__index", globals);
    environment.SetMetatable(fallback);
    environment.Set("self", &ann);
    interpreter->Run("function Clear() self.level = 50 end", "LuaFix", environment);
    interpreter->Run("local first = Clear; function Again() first(); assert(Hero and tostring) end", "LuaFix",
                     environment);
    EXPECT_TRUE(globals.Get("Clear").IsNone());
    environment.Get("Again").To<Action<>>()();
    EXPECT_EQ(ann.level, 50);
    interpreter.reset();
    EXPECT_TRUE(environment.Get("Clear").IsNone());
}

TEST_F(Script, TheInterpreterMayBeDisposedByItsOwnScript) {
    globals.Set("dispose", Value(Value::Function([this](auto) { return interpreter.reset(), Value(); })));
    Run("replace('Hero.LevelUp', function(original, self, by) dispose(); self.level = by end)");
    ann.LevelUp(9);
    EXPECT_EQ(ann.level, 9);
    EXPECT_FALSE(hook::loaded);
}

TEST_F(Script, NothingOutsideTheSandboxIsInReach) {
    for (const char* name : {"io", "os", "debug", "package", "require", "load", "loadstring", "loadfile", "dofile",
                             "collectgarbage", "string.dump"})
        Run("assert(" + std::string(name) + " == nil, '" + name + "')");
    EXPECT_THROW(Run("\x1bLua"), ScriptError); // a compiled chunk
    for (const char* wrong :
         {"setmetatable({}, {__gc = function() end})", "getmetatable(ann).__index = nil", "setmetatable(_G, {})"})
        EXPECT_NE(ErrorOf(wrong), "no error") << wrong;
}

// Without limits, each of these would freeze or crash the game.
TEST_F(Script, RunawayScriptsEndWithAnError) {
    interpreter = std::make_unique<Interpreter>(Interpreter::Limits{.instructions = 10'000'000});
    globals = interpreter->Globals();
    globals.Set("ann", &ann);
    for (const char* wrong : {
             "while true do end",
             "while true do pcall(function() while true do end end) end",
             "local function again() return pcall(again) end while true do again() end",
             "while true do coroutine.wrap(function() while true do end end)() end",
             "while true do pcall(coroutine.wrap(function() while true do pcall(error) end end)) end",
             "while true do xpcall(function() while true do end end, function() while true do end end) end",
             "local s = 'x' while true do s = s .. s end",
             "while true do local s = ('x'):rep(8000000) end",
             "('x'):rep(1 << 40)",
             "local t = {} for i = 1, 1e9 do t[i] = {} end",
             "local function deep() return 1 + deep() end deep()",
             "local t = {} t[1] = t ann:OnHit(t)",
             "local t = {} for i = 1, 1e5 do t = {t} end ann.steps = t",
             "local s = ('('):rep(100000) .. 'x' string.find(s, s)",
             "local t = {} for i = 1, 30 do t = {t, t} end ann:OnHit(t)",
             "local t = {} for i = 0, 40 do t[1 << i] = 1 end ann:OnHit(t)",
             "ann:OnHit({[1 << 40] = 1, n = 1 << 40})",
             "ann.steps = {[1 << 40] = 'a', n = 1 << 40}",
             "local s, t = ('x'):rep(1 << 20), {} for i = 1, 1000 do t[i] = s end ann.steps = t",
             "local next = coroutine.wrap(function() while true do coroutine.yield() end end) while true do next() end",
             "table.sort({3, 1, 2, 5, 4}, function() while true do end end)",
             "replace('Hero.LevelUp', function(original, self, by) self:LevelUp(by) end) ann:LevelUp(1)",
             "replace('Hero.Walk', function(original, self) wait(self:Walk('')) end) start(ann, ann:Walk('')) "
             "error('')",
             "replace('Hero.Idle', function() wait(Hero.Idle(1)) end) start(ann, Hero.Idle(1)) error('')",
             "setmetatable({}, {__index = function(t, k) return t[k] end}).x = nil; "
             "local t = setmetatable({}, {}) getmetatable(t).__index = function(t, k) return t[k] end; print(t.x)",
             "error(setmetatable({}, {__tostring = function() while true do end end}))",
             "local a <close> = setmetatable({}, {__close = function() while true do end end}) error('')",
         }) {
        EXPECT_NE(ErrorOf(wrong), "no error") << wrong;
        EXPECT_LT(interpreter->Memory(), 64u << 20);
        Run("restore('Hero.Walk') restore('Hero.Idle') restore('Hero.LevelUp')");
        Run("local sum = 0 for i = 1, 1000 do sum = sum + i end assert(sum == 500500)");
    }
}

// The example of the page itself, word for word.
TEST_F(Script, TheExampleOfTheManualWorks) {
    LogCapture log;
    ann.level = 2;
    Run(ManualScript("-- Example"));
    EXPECT_EQ(ann.Power(10), 10 * 2 + 5);
    ann.LevelUp(50);
    EXPECT_EQ(ann.level, 2);
    EXPECT_TRUE(log.Contains("Ann would gain 50 levels"));
    ann.LevelUp(1);
    EXPECT_EQ(ann.level, 3);
    ann.StartRoutine(ann.Walk("b4"));
    EXPECT_TRUE(ann.steps.empty());
    game.Run(0.5f, 0.1f);
    EXPECT_EQ(ann.steps, (std::vector<std::string>{"from b4"}));
    globals.Get("ClearHotFix").To<Action<>>()();
    EXPECT_TRUE(log.Contains("the scripts are gone"));
}

} // namespace
