// Scripts put together from pieces that each use the binding in a different way. In any order, they may cause nothing
// but script errors.
#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"
#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/script/Hook.h"
#include "engine/script/Interpreter.h"

using namespace engine;

namespace {

struct Thing {
    std::string Id;
    int Count = 0;
    std::vector<Thing> Inner;
    struct Members;
};
struct Thing::Members : MEMBERS(Thing, Id, Count) {};
struct Chest {
    Ptr<Thing> First;
    std::vector<Thing> Things;
    OrderedMap<int, Thing> ById;
    struct Members;
};
struct Chest::Members : MEMBERS(Chest, First, Things, ById) {};
RECORDS(Chest);

struct Player : Component {
    int level = 1;
    Ref<Player> friend_;
    Chest chest;
    std::vector<Ref<Player>> team;
    Signal<int> heard;
    int Power(int base) {
        HOOK_RETURN(this, base);
        return base + level;
    }
    Player& Best(Player& other, const Chest& lent) {
        HOOK_RETURN(this, other, lent);
        return other;
    }
    void Show(Player& other) { Best(other, chest); }
    Routine Walk(int steps) {
        HOOK_ROUTINE(this, steps);
        for (; steps > 0; --steps) co_await NextFrame();
    }
    void Hear(Action<int> action) { heard.Add(action); }
    void Forget(Action<int> action) { heard.Remove(action); }
    void Say(int n) {
        HOOK(this, n);
        heard(n);
    }
};
CLASS(Player, Base<Component>, Member<&Player::level>, Member<&Player::friend_>, Member<&Player::chest>,
      Member<&Player::team>, Call<&Player::Power>, Call<&Player::Show>, Call<&Player::Walk>, Call<&Player::Hear>,
      Call<&Player::Forget>, Call<&Player::Say>);

constexpr const char* pieces[] = {
    "x = a",
    "x = b",
    "x = x.friend",
    "x = x.chest",
    "x = x.Things",
    "x = x.ById",
    "x = x[1]",
    "x = x.First",
    "x = y",
    "y = x",
    "x, y = y, x",
    "x = nil",
    "x = {x, y}",
    "x = table.pack(nil, x, y, nil)",
    "x = {Id = 'i', Count = 2}",
    "x = Vector3(1, 2, 3) * 2",
    "a.chest.Things = {{Id = 'q'}, {Id = 'r'}}",
    "a.chest.Things[#a.chest.Things + 1] = x",
    "a.chest.Things = {}",
    "a.chest.Things = x",
    "table.remove(a.chest.Things, 1)",
    "a.chest.ById[2] = x",
    "a.chest.ById[2] = nil",
    "a.chest = b.chest",
    "x.Count = 3",
    "x.Id = x.Id .. 'z'",
    "a.friend = b",
    "a.friend = x",
    "a.team = {a, b, x}",
    "x = a.team",
    "for k, v in pairs(x) do y = v a.chest.ById = {} end",
    "for i, v in ipairs(x) do y = v end",
    "print(x, #x, x == y)",
    "x = a:Walk(2)",
    "x = start(a, x)",
    "x = start(a, function() wait(x) y = a:Walk(1) wait(y) end)",
    "x:Stop()",
    "wait(x)",
    "wait(0.1)",
    "wait()",
    "coroutine.yield(x)",
    "x = coroutine.wrap(function() wait() a:Say(1) end)",
    "x()",
    "x(y)",
    "a:Hear(x)",
    "a:Forget(x)",
    "a:Say(1)",
    "x = function(n) y = n a:Say(n) end",
    "a:Show(b)",
    "a:Power(3)",
    "a:Owner():Destroy()",
    "x = a:Owner():Copy():Get('Player')",
    "a:Owner():SetActive(false)",
    "a:StopRoutines()",
    "replace('Player.Power', function(o, s, n) y = o return o(s, n) + 1 end)",
    "replace('Player.Power', function(o, s, n) return o() end)",
    "replace('Player.Power', x)",
    "replace('Player.Best', function(o, s, other, lent) x = lent y = lent.Things return other end)",
    "replace('Player.Walk', function(o, s, n) x = o wait() return o() end)",
    "replace('Player.Walk', function(o, s, n) wait(o(s, n)) return x end)",
    "replace('Player.Say', function(o, s, n) restore('Player.Say') o(s, n) end)",
    "restore('Player.Power')",
    "restore('Player.Walk')",
    "x = y()",
    "y(a, 1)",
    "dispose()",
    "destroy()",
    "error(x)",
    "setmetatable(_G, x)",
    "x = setmetatable({}, {__index = x, __tostring = y, __close = x})",
    "local c <close> = x",
    "x = tostring(x)",
    "x = string.rep(x, 1000)"};
constexpr const char *opens[] = {"pcall(function() ", "start(b, function() ", "do ", "for i = 1, 3 do "},
                     *closes[] = {" end)", " end)", " end", " end"};

std::string Write(const uint8_t* data, size_t size) {
    std::string text;
    std::vector<int> open;
    for (size_t i = 0; i < size; ++i) {
        if (data[i] < 240) {
            text += std::string("pcall(function() ") + pieces[data[i] % std::size(pieces)] + " end)\n";
            if (data[i] >= 160) text += std::string(pieces[data[i] % std::size(pieces)]) + "\n";
        } else if (data[i] < 248 && open.size() < 20) {
            open.push_back(data[i] % 4);
            text += opens[open.back()];
        } else if (!open.empty()) {
            text += std::string(closes[open.back()]) + "\n";
            open.pop_back();
        }
    }
    for (; !open.empty(); open.pop_back()) text += closes[open.back()];
    return text;
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    SetLogEnabled(false);
    const std::string text = Write(data, std::min<size_t>(size, 200));
    Game game;
    Ref<Player> a = &SceneObject::Make("a").Add<Player>(), b = &SceneObject::Make("b").Add<Player>();
    auto interpreter = std::make_unique<Interpreter>(Interpreter::Limits{.memory = 4 << 20, .instructions = 200'000});
    ScriptTable globals = interpreter->Globals();
    globals.Set("a", a);
    globals.Set("b", b);
    globals.Set("dispose", Value::Function([&](auto) {
                    interpreter.reset();
                    return Value();
                }));
    globals.Set("destroy", Value::Function([&](auto) {
                    DestroyNow(a.get());
                    return Value();
                }));
    try {
        interpreter->Run(text, "fuzz");
    } catch (const ScriptError&) {}
    for (int i = 0; i < 4; ++i) {
        game.Step(0.1f);
        if (interpreter) interpreter->Tick();
        try {
            if (a) a->Power(1);
            if (b && a) a->Best(*b, b->chest);
            if (b) b->StartRoutine(b->Walk(1));
        } catch (const std::exception&) {}
    }
    return 0;
}
