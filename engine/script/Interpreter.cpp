#include "engine/script/Interpreter.h"

#include "engine/base/Log.h"
#include "engine/script/State.h"

namespace engine {

namespace script {

// ---- limits
static constexpr int CountEvery = 1000;
static constexpr size_t LargeBlock = 64 << 10;
static constexpr size_t LongestLine = 10'000; // in the log

static void Count(lua_State* L, lua_Debug*) {
    State& state = State::Of(L);
    state.work += CountEvery;
    if (state.work <= state.limits.instructions) {
        if (lua_gethookcount(L) != CountEvery) lua_sethook(L, Count, LUA_MASKCOUNT, CountEvery);
        return;
    }
    // From now on every instruction fails, even if the script catches errors.
    lua_sethook(L, Count, LUA_MASKCOUNT, 1);
    luaL_error(L, "the script runs too long");
}

static void* Allocate(void* data, void* block, size_t old, size_t size) {
    State& state = *static_cast<State*>(data);
    if (!block) old = 0; // `old` is a type then, not a size
    if (!size) {
        std::free(block);
        state.memory -= old;
        return nullptr;
    }
    if (size > old) {
        if (size - old > state.limits.memory - std::min(state.memory, state.limits.memory)) return nullptr;
        state.work += int64_t((size - old) / 16);
        if (size > LargeBlock && state.work > state.limits.instructions) return nullptr; // Count would come too late
    }
    void* moved = std::realloc(block, size);
    if (moved) state.memory += size - old;
    return moved;
}

State::Entered::Entered(State& state) : state(state), keep(state.shared_from_this()) {
    if (state.depth++ == 0) state.work = 0;
    if (!lua_gethook(state.current)) lua_sethook(state.current, Count, LUA_MASKCOUNT, CountEvery);
}

State::Loans::~Loans() {
    for (; state.lent.size() > from; state.lent.pop_back()) state.lent.back()->value = {};
}

// ---- the parts of Lua's own library that scripts may use
static int SetMetatable(State&, lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    luaL_argexpected(L, lua_isnoneornil(L, 2) || lua_istable(L, 2), 2, "nil or table");
    if (luaL_getmetafield(L, 1, "__metatable")) return luaL_error(L, "cannot change a protected metatable");
    lua_settop(L, 2);
    if (lua_istable(L, 2)) { // finalizers would run without limits
        lua_pushliteral(L, "__gc");
        if (lua_rawget(L, 2) != LUA_TNIL) return luaL_error(L, "finalizers are not available");
        lua_pop(L, 1);
    }
    lua_setmetatable(L, 1);
    return 1;
}

static int Print(State&, lua_State* L) {
    std::string line;
    for (int i = 1, count = lua_gettop(L); i <= count; ++i) {
        size_t size;
        const char* text = luaL_tolstring(L, i, &size);
        line.append(i > 1 ? " " : "").append(text, std::min(size, LongestLine - std::min(line.size(), LongestLine)));
        lua_pop(L, 1);
    }
    WriteLog({LogLevel::Information, std::move(line), "script"});
    return 0;
}

static void OpenLibraries(lua_State* L) {
    const luaL_Reg libraries[] = {{LUA_GNAME, luaopen_base},       {LUA_STRLIBNAME, luaopen_string},
                                  {LUA_TABLIBNAME, luaopen_table}, {LUA_MATHLIBNAME, luaopen_math},
                                  {LUA_UTF8LIBNAME, luaopen_utf8}, {LUA_COLIBNAME, luaopen_coroutine}};
    for (auto& library : libraries) {
        luaL_requiref(L, library.name, library.func, 1);
        lua_pop(L, 1);
    }
    for (const char* name : {"load", "loadfile", "dofile", "collectgarbage", "warn"}) {
        lua_pushnil(L);
        lua_setglobal(L, name);
    }
    lua_getglobal(L, LUA_STRLIBNAME);
    lua_pushnil(L);
    lua_setfield(L, -2, "dump");
    lua_pop(L, 1);
    lua_register(L, "setmetatable", Safe<SetMetatable>);
    lua_register(L, "print", Safe<Print>);
    // Errors and yields take as long as hundreds of instructions. Besides, Lua's own xpcall calls the handler inside
    // the failing call, where instructions aren't counted.
    lua_register(L, "charge", [](lua_State* L) {
        State::Of(L).work += 500;
        return 0;
    });
    static constexpr std::string_view guarded = R"(
        local charge, pcall_, wrap_, resume_, yield_ = charge, pcall, coroutine.wrap, coroutine.resume, coroutine.yield
        _G.charge = nil
        function pcall(...) charge() return pcall_(...) end
        function coroutine.resume(...) charge() return resume_(...) end
        function coroutine.yield(...) charge() return yield_(...) end
        function coroutine.wrap(call)
            local run = wrap_(call)
            return function(...) charge() return run(...) end
        end
        function xpcall(call, handler, ...)
            local function result(ok, ...)
                if ok then return ok, ... end
                local _, message = pcall(handler, ...)
                return false, message
            end
            return result(pcall(call, ...))
        end)";
    if (luaL_loadbufferx(L, guarded.data(), guarded.size(), "=guarded", "t") != LUA_OK) lua_error(L);
    lua_call(L, 0, 0);
    // Hides what `require` would find and what it has loaded.
    lua_pushnil(L);
    lua_setfield(L, LUA_REGISTRYINDEX, LUA_LOADED_TABLE);
}

// ---- state
State::State(Interpreter::Limits limits) : limits(limits) {
    main = current = lua_newstate(Allocate, this);
    if (!main) throw std::bad_alloc();
    *static_cast<State**>(lua_getextraspace(main)) = this;
}

State::~State() {
    closed = true;
    current = main;
    if (main) lua_close(main);
}

void State::DoCall(void (*body)(lua_State*, void*), void* what) {
    Entered entered(*this);
    lua_State* L = current;
    if (!lua_checkstack(L, 4)) throw ScriptError("too many calls within each other");
    struct Call {
        void (*body)(lua_State*, void*);
        void* what;
    } call{body, what};
    static constexpr auto run = [](State& state, lua_State* L) {
        if (!state.dropped.empty()) state.FreeDropped(L);
        Call call = *static_cast<Call*>(lua_touserdata(L, 1));
        lua_settop(L, 0);
        call.body(L, call.what);
        return 0;
    };
    const int top = lua_gettop(L);
    lua_pushcfunction(L, Safe<run>);
    lua_pushlightuserdata(L, &call);
    if (lua_pcall(L, 1, 0, 0) == LUA_OK) return;
    std::string error = lua_type(L, -1) == LUA_TSTRING ? lua_tostring(L, -1) : "an error without a text";
    lua_settop(L, top);
    throw ScriptError(error);
}

void State::Spend(size_t instructions) {
    work += int64_t(instructions);
    if (work > limits.instructions) throw ScriptError("the script runs too long");
}

void State::FreeDropped(lua_State* L) {
    for (int place : std::exchange(dropped, {})) luaL_unref(L, LUA_REGISTRYINDEX, place);
}

Kept::~Kept() {
    if (auto alive = state.lock()) alive->dropped.push_back(place);
}
std::shared_ptr<Kept> Keep(lua_State* L, int index) {
    State& state = State::Of(L);
    state.FreeDropped(L);
    lua_pushvalue(L, index);
    auto kept = std::make_shared<Kept>(state.weak_from_this(), LUA_NOREF);
    kept->place = luaL_ref(L, LUA_REGISTRYINDEX);
    return kept;
}

static std::shared_ptr<State> Alive(const std::shared_ptr<Kept>& table) {
    auto state = table ? table->state.lock() : nullptr;
    return state && !state->closed ? state : nullptr;
}

} // namespace script

using script::Alive, script::Keep;

// ---- tables
Value ScriptTable::Get(std::string_view key) const {
    Value value;
    if (auto state = Alive(table_))
        state->Do([&](lua_State* L) {
            table_->Push(L);
            lua_pushlstring(L, key.data(), key.size());
            lua_gettable(L, -2);
            value = script::Read(L, -1);
        });
    return value;
}
void ScriptTable::Set(std::string_view key, const Value& value) {
    if (auto state = Alive(table_))
        state->Do([&](lua_State* L) {
            table_->Push(L);
            lua_pushlstring(L, key.data(), key.size());
            script::Push(L, value);
            lua_settable(L, -3);
        });
}
void ScriptTable::Set(std::string_view key, const ScriptTable& value) {
    if (auto state = Alive(table_); state && Alive(value.table_) == state)
        state->Do([&](lua_State* L) {
            table_->Push(L);
            lua_pushlstring(L, key.data(), key.size());
            value.table_->Push(L);
            lua_settable(L, -3);
        });
}
void ScriptTable::SetMetatable(const ScriptTable& metatable) {
    if (auto state = Alive(table_); state && Alive(metatable.table_) == state)
        state->Do([&](lua_State* L) {
            table_->Push(L);
            metatable.table_->Push(L);
            lua_setmetatable(L, -2);
        });
}

// ---- interpreter
Interpreter::Interpreter() : Interpreter(Limits()) {}
Interpreter::Interpreter(Limits limits) : state_(std::make_shared<script::State>(limits)) {
    state_->Do([](lua_State* L) {
        script::OpenLibraries(L);
        script::OpenValues(L);
        script::OpenClasses(L);
        script::OpenReplacements(L);
    });
}

Interpreter::~Interpreter() {
    state_->closed = true;
    for (auto& method : state_->replaced) hook::Restore(method);
}

ScriptTable Interpreter::Globals() const {
    std::shared_ptr<script::Kept> table;
    state_->Do([&](lua_State* L) {
        lua_pushglobaltable(L);
        table = Keep(L, -1);
    });
    return ScriptTable(std::move(table));
}
ScriptTable Interpreter::NewTable() {
    std::shared_ptr<script::Kept> table;
    state_->Do([&](lua_State* L) {
        lua_newtable(L);
        table = Keep(L, -1);
    });
    return ScriptTable(std::move(table));
}

static void Load(lua_State* L, std::string_view text, std::string_view name) {
    const std::string chunk = "=" + std::string(name);
    if (luaL_loadbufferx(L, text.data(), text.size(), chunk.c_str(), "t") != LUA_OK) lua_error(L);
}

void Interpreter::Check(std::string_view text, std::string_view name) {
    state_->Do([&](lua_State* L) { Load(L, text, name); });
}

void Interpreter::Run(std::string_view text, std::string_view name, const ScriptTable& environment) {
    state_->Do([&](lua_State* L) {
        Load(L, text, name);
        if (environment) {
            environment.table_->Push(L);
            lua_setupvalue(L, -2, 1); // its globals
        }
        lua_call(L, 0, 0);
    });
}

void Interpreter::Tick() {
    state_->Do([this](lua_State* L) {
        state_->FreeDropped(L);
        std::erase_if(state_->functions, [](auto& function) { return function.second.expired(); });
        lua_gc(L, LUA_GCSTEP, 0);
    });
}
size_t Interpreter::Memory() const { return state_->memory; }

} // namespace engine
