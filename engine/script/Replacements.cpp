// Methods replaced by scripts, and script functions that can wait.
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/object/Class.h"
#include "engine/script/State.h"

namespace engine::script {

// A script function that can wait: it runs on its own Lua thread.
struct Thread {
    std::weak_ptr<State> state;
    std::shared_ptr<Kept> kept;
    lua_State* L = nullptr;
    int arguments = 0; // passed to the first step
    std::shared_ptr<hook::Call> call;
    std::vector<std::shared_ptr<Root>> lent; // values lent to the function until it ends
    Value wait;                              // seconds, a routine, or none for a frame

    ~Thread() {
        for (auto& root : lent) root->value = {};
    }
    bool Resume(); // false when it has ended
};

namespace {
char ownBody; // its address means "run the method's own body"

bool IsOwnBody(lua_State* L, int index) { return lua_touserdata(L, index) == &ownBody; }

template <class T> T* AsA(const Value* value) {
    auto* shared = value ? value->AsShared() : nullptr;
    return shared && *shared->type == typeid(T) ? static_cast<T*>(shared->what.get()) : nullptr;
}
bool IsRoutine(const Value* value) { return AsA<Made>(value) || AsA<RoutineHandle>(value); }

// Starts a routine that a script waits for. It runs to its first wait inside this call, so a routine that always starts
// itself again would overflow the stack. `StartThread` ends that with an error.
int nestedStarts = 0;
RoutineHandle StartNested(Component& host, Routine routine) {
    struct Nested {
        Nested() { ++nestedStarts; }
        ~Nested() { --nestedStarts; }
    } nested;
    return host.StartRoutine(std::move(routine));
}

// Waits for what a script asked for: seconds, a routine, or none for a frame.
Routine WaitFor(Value wait) {
    if (auto* handle = AsA<RoutineHandle>(&wait)) {
        co_await RoutineHandle(*handle);
    } else if (auto* made = AsA<Made>(&wait)) {
        Object* owner = made->owner.WasSet() ? &*made->owner : nullptr;
        if (auto* component = dynamic_cast<Component*>(owner))
            co_await StartNested(*component, std::move(made->routine));
        else
            co_await std::move(made->routine);
    } else if (wait) {
        co_await Seconds(wait.To<float>());
    } else {
        co_await NextFrame();
    }
}

struct Asked { // whether `original()` was called in this step of a script
    State& state;
    bool outer = std::exchange(state.ownBodyAsked, false);
    ~Asked() { state.ownBodyAsked = outer; }
    void MustBeReturned() const {
        if (state.ownBodyAsked)
            throw ScriptError("write `return original()`: it has no result and nothing comes after it");
    }
};

Routine RunThread(std::shared_ptr<Thread> thread) {
    while (thread->Resume()) co_await WaitFor(std::exchange(thread->wait, {}));
    if (thread->wait) co_await WaitFor(std::exchange(thread->wait, {})); // a routine that the script returned
}

std::string PlaceOf(const Kept& function, lua_State* L) {
    lua_Debug at;
    function.Push(L);
    lua_getinfo(L, ">S", &at);
    return Format("{0}:{1}", at.short_src, at.linedefined);
}

// A thread for the function on the stack at `index`; its arguments are pushed to `thread->L` by the caller.
std::shared_ptr<Thread> NewThread(lua_State* L, int index) {
    auto thread = std::make_shared<Thread>();
    thread->state = State::Of(L).weak_from_this();
    index = lua_absindex(L, index);
    thread->L = lua_newthread(L);
    thread->kept = Keep(L, -1);
    lua_pop(L, 1);
    lua_pushvalue(L, index);
    lua_xmove(L, thread->L, 1);
    return thread;
}

Value StartThread(State& state, lua_State* L, const std::shared_ptr<hook::Call>& call, const Kept& function,
                  const Kept& original) {
    if (nestedStarts > 200) throw ScriptError(PlaceOf(function, L) + ": this routine always starts itself again");
    const size_t lent = state.lent.size();
    function.Push(L);
    auto thread = NewThread(L, -1);
    thread->call = call;
    luaL_checkstack(L, int(call->args.size()) + 4, nullptr);
    if (!lua_checkstack(thread->L, int(call->args.size()) + 4)) throw ScriptError("too many arguments");
    original.Push(L);
    for (auto& arg : call->args) Push(L, arg);
    thread->arguments = int(call->args.size()) + 1;
    lua_xmove(L, thread->L, thread->arguments);
    thread->lent.assign(state.lent.begin() + long(lent), state.lent.end());
    state.lent.resize(lent);
    return Value::Of(RunThread(std::move(thread)));
}

Value RunReplacement(State& state, const std::shared_ptr<hook::Call>& call, const Kept& function,
                     const Kept& original) {
    Value result;
    state.Do([&](lua_State* L) {
        if (call->routine) {
            result = StartThread(state, L, call, function, original);
            return;
        }
        State::Loans loans{state};
        Asked asked{state};
        luaL_checkstack(L, int(call->args.size()) + 4, nullptr);
        function.Push(L);
        original.Push(L);
        for (auto& arg : call->args) Push(L, arg);
        lua_call(L, int(call->args.size()) + 1, LUA_MULTRET);
        if (lua_gettop(L) && IsOwnBody(L, 1)) {
            call->ownBody = true;
            return;
        }
        asked.MustBeReturned();
        if (call->answers && !lua_gettop(L)) { // the game gets no value, an error if it needs an object
            const std::string place = PlaceOf(function, L);
            if (state.silent.insert(place).second)
                LogWarning("{0}: the method has a result, but this function returns nothing", place);
        }
        int next = 1;
        if (call->answers) result = Read(L, next++);
        call->outs = ReadFrom(L, next);
    });
    return result;
}

// ---- what scripts call
int Original(State& state, lua_State* L) {
    const std::string name = lua_tostring(L, lua_upvalueindex(1));
    const size_t colon = name.find("::");
    const ClassInfo* info = FindClass(std::string_view(name).substr(0, colon));
    const Method* method = info && colon != name.npos ? info->FindMethod(name.substr(colon + 2)) : nullptr;
    if (!lua_gettop(L) && !(method && method->callStatic && !method->arguments)) {
        state.ownBodyAsked = true;
        lua_pushlightuserdata(L, &ownBody);
        return 1;
    }
    if (!method)
        throw ScriptError(name + " isn't registered with its class, so its own body can only go on as it was called: "
                                 "return original()");
    Value result;
    try {
        hook::CallOriginal(name, [&] {
            if (method->callStatic) {
                result = MadeBy(nullptr, method->callStatic(ReadFrom(L, 1)));
                return;
            }
            Object* object = ReadObject(L, 1);
            const ClassInfo* its = object ? ClassOfObject(*object) : nullptr;
            if (!its || !its->Is(*info)) throw ScriptError("original needs the object first");
            result = MadeBy(object, method->call(*object, ReadFrom(L, 2)));
        });
    } catch (const hook::Overridden& error) {
        throw ScriptError(name + " is " + error.what() + ": write `return original()`");
    }
    if (auto* made = AsA<Made>(&result)) made->routine = hook::OriginalRoutine(name, std::move(made->routine));
    return PushResults(L, result, method->several);
}

// "Unit.LevelUp", "ns.Unit.LevelUp" and "Unit::LevelUp" mean the same.
std::string MethodName(std::string name) {
    for (size_t at; (at = name.find("::")) != name.npos;) name.replace(at, 2, ".");
    const size_t last = name.rfind('.');
    if (last == name.npos || !last || last + 1 == name.size())
        throw ScriptError("\"" + name + "\" names no method; write \"Class.Method\"");
    const size_t before = name.rfind('.', last - 1);
    const size_t from = before == name.npos ? 0 : before + 1;
    return name.substr(from, last - from) + "::" + name.substr(last + 1);
}

int ReplaceMethod(State& state, lua_State* L) {
    const std::string name = MethodName(luaL_checkstring(L, 1));
    luaL_checktype(L, 2, LUA_TFUNCTION);
    if (!hook::Exists(name)) throw ScriptError("there is no method " + name + " that a script can replace");
    auto function = Keep(L, 2);
    lua_pushstring(L, name.c_str());
    lua_pushcclosure(L, Safe<Original>, 1);
    auto original = Keep(L, -1);
    hook::Replace(name, [owner = state.weak_from_this(), function, original](const std::shared_ptr<hook::Call>& call) {
        auto alive = owner.lock();
        if (alive && !alive->closed) return RunReplacement(*alive, call, *function, *original);
        call->ownBody = true;
        return Value();
    });
    state.replaced.insert(name);
    return 0;
}
int RestoreMethod(State& state, lua_State* L) {
    const std::string name = MethodName(luaL_checkstring(L, 1));
    if (state.replaced.erase(name)) hook::Restore(name);
    return 0;
}

void MustBeNew(const Value* routine) {
    if (auto* made = AsA<Made>(routine); made && !made->routine.Get()) throw ScriptError("this routine was started");
}

int Wait(State& state, lua_State* L) {
    if (!state.routine || state.routine->L != L) throw ScriptError("only a routine can wait");
    const Value* what = ReadRoot(L, 1);
    MustBeNew(what);
    if (IsRoutine(what))
        state.routine->wait = *what;
    else if (!lua_isnoneornil(L, 1))
        state.routine->wait = luaL_checknumber(L, 1);
    return lua_yield(L, 0);
}

int StartRoutine(State&, lua_State* L) { // start(component, function, arguments...)
    auto* host = dynamic_cast<Component*>(ReadObject(L, 1));
    if (!host) throw ScriptError("a routine starts on a component");
    if (auto* routine = ReadRoot(L, 2); IsRoutine(routine)) {
        MustBeNew(routine);
        Push(L, Value::Of(host->StartRoutine(WaitFor(*routine))));
        return 1;
    }
    luaL_checktype(L, 2, LUA_TFUNCTION);
    auto thread = NewThread(L, 2);
    thread->arguments = lua_gettop(L) - 2;
    if (!lua_checkstack(thread->L, thread->arguments + 4)) throw ScriptError("too many arguments");
    lua_xmove(L, thread->L, thread->arguments);
    Push(L, Value::Of(host->StartRoutine(RunThread(std::move(thread)))));
    return 1;
}
} // namespace

Value MadeBy(Object* owner, Value result) {
    auto* routine = AsA<Routine>(&result);
    return routine ? Value::Of(Made{std::move(*routine), owner}) : result;
}

bool Thread::Resume() {
    auto alive = state.lock();
    if (!alive || alive->closed) return false;
    State::Entered entered(*alive);
    Asked asked{*alive};
    struct Running {
        State& state;
        lua_State* outer;
        Thread* outerRoutine;
        ~Running() {
            state.current = outer;
            state.routine = outerRoutine;
        }
    } running{*alive, std::exchange(alive->current, L), std::exchange(alive->routine, this)};

    int results = 0;
    const int status = lua_resume(L, running.outer, std::exchange(arguments, 0), &results);
    if (status == LUA_YIELD) {
        lua_pop(L, results);
        asked.MustBeReturned();
        return true;
    }
    if (status != LUA_OK)
        throw ScriptError(lua_type(L, -1) == LUA_TSTRING ? lua_tostring(L, -1) : "an error without a text");
    if (results && call && IsOwnBody(L, -results))
        call->ownBody = true;
    else if (const Value* last = results ? ReadRoot(L, -results) : nullptr; IsRoutine(last))
        if (auto* made = AsA<Made>(last); !made || made->routine.Get()) wait = *last;
    if (!call || !call->ownBody) asked.MustBeReturned();
    return false;
}

void OpenReplacements(lua_State* L) {
    lua_register(L, "replace", Safe<ReplaceMethod>);
    lua_register(L, "restore", Safe<RestoreMethod>);
    lua_register(L, "wait", Safe<Wait>);
    lua_register(L, "start", Safe<StartRoutine>);
}

} // namespace engine::script
