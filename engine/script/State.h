// The state of an interpreter. Only engine/script uses it.
//
// This uses the Lua library that is built as C++: its errors are exceptions, so destructors run. Its functions may have
// C++ linkage, so <lua.hpp>, which declares them as C, wouldn't link.
#pragma once
#include "engine/object/Routine.h"
#include "engine/object/Type.h"
#include "engine/script/Hook.h"
#include "engine/script/Interpreter.h"

#include <lauxlib.h>
#include <lualib.h>
#include <set>
#include <unordered_map>

namespace engine::script {

struct Thread;
struct Thing;

// What a script's handle holds if it isn't an object: a record, an action, a routine. Emptied when a loan ends.
struct Root {
    Value value;
};

struct State : std::enable_shared_from_this<State> {
    explicit State(Interpreter::Limits limits);
    ~State();
    static State& Of(lua_State* L) { return **static_cast<State**>(lua_getextraspace(L)); }

    Interpreter::Limits limits;
    lua_State* main = nullptr;
    lua_State* current = nullptr; // the Lua thread that is running
    Thread* routine = nullptr;    // the script's routine that is running
    int depth = 0;                // how many calls into scripts are running
    int64_t work = 0;             // instructions since the outermost call began
    size_t memory = 0;
    bool closed = false;
    bool ownBodyAsked = false; // set by `original()`, whose result has to be returned
    std::vector<int> dropped;  // registry places to free
    std::vector<std::shared_ptr<Root>> lent;
    std::vector<Value> released;               // may still hold lent values, so it stays until the outermost call ends
    std::set<std::pair<size_t, Thing*>> items; // script handles of items in lists and maps, by their place there
    std::set<std::string> replaced;
    std::set<std::string> silent; // places of functions that were reported for returning nothing
    std::unordered_map<const void*, std::weak_ptr<Value::Function>> functions;
    int objects = 0, methods = 0; // registry tables: live handles by identity, methods by class

    // Runs `body(L)`, and turns its errors into a ScriptError.
    template <class F> void Do(F&& body) {
        DoCall([](lua_State* L, void* what) { (*static_cast<std::remove_reference_t<F>*>(what))(L); }, &body);
    }
    void DoCall(void (*body)(lua_State*, void*), void* what);
    void FreeDropped(lua_State* L);
    void Spend(size_t instructions); // counts work done outside Lua; throws at the limit

    struct Entered { // a call into scripts; the outermost starts the count of instructions
        State& state;
        std::shared_ptr<State> keep;
        explicit Entered(State& state);
        ~Entered() {
            if (!--state.depth) std::vector<Value>().swap(state.released);
        }
    };
    struct Loans { // everything lent to scripts during its lifetime is taken back at the end
        State& state;
        size_t from = state.lent.size();
        ~Loans();
    };
};

// Something that stays in the interpreter's registry as long as C++ code holds it.
struct Kept {
    std::weak_ptr<State> state;
    int place;
    ~Kept();
    void Push(lua_State* L) const { lua_rawgeti(L, LUA_REGISTRYINDEX, place); }
};
std::shared_ptr<Kept> Keep(lua_State* L, int index);

// A function for scripts: errors of C++ become errors of the script.
template <int (*F)(State&, lua_State*)> int Safe(lua_State* L) {
    State& state = State::Of(L);
    struct Back {
        State& state;
        lua_State* outer;
        ~Back() { state.current = outer; }
    } back{state, std::exchange(state.current, L)};
    try {
        return F(state, L);
    } catch (const std::exception& error) {
        luaL_where(L, 1);
        lua_pushstring(L, error.what());
        lua_concat(L, 2);
    }
    return lua_error(L);
}

// ---- values (Values.cpp)
void Push(lua_State* L, const Value& value);
int PushResults(lua_State* L, const Value& result, bool several);
Value Read(lua_State* L, int index, int depth = 0);
std::vector<Value> ReadFrom(lua_State* L, int first); // to the top of the stack
Object* ReadObject(lua_State* L, int index);          // null if that isn't an object, or it is gone
const Value* ReadRoot(lua_State* L, int index);       // for a record, an action, a routine; allocates nothing in Lua
void OpenValues(lua_State* L);

// The result of a method that is a routine, not started yet. It will run on the method's component and end with it.
struct Made {
    Routine routine;
    Ref<Object> owner; // null for a static method
};
Value MadeBy(Object* owner, Value result); // any other result is returned as it is

// ---- classes (Classes.cpp)
int PushMember(State& state, lua_State* L, Object& object, std::string_view name); // a method; 0 if there is none
const ClassInfo* ClassOfObject(const Object& object);
void OpenClasses(lua_State* L);

// ---- replaced methods and routines (Replacements.cpp)
void OpenReplacements(lua_State* L);

} // namespace engine::script
