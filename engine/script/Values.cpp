#include "engine/script/Values.h"

#include "engine/base/Format.h"
#include "engine/object/Secrets.h"

#include <algorithm>
#include <new>

namespace engine::script {

std::string_view TextAt(lua_State* L, int index) {
    size_t size = 0;
    const char* text = lua_type(L, index) == LUA_TSTRING ? lua_tolstring(L, index, &size) : "";
    return {text, size};
}

void AddKind(lua_State* L, const char* name, std::initializer_list<luaL_Reg> functions) {
    luaL_newmetatable(L, name);
    for (auto& function : functions) {
        lua_pushcfunction(L, function.func);
        lua_setfield(L, -2, function.name);
    }
    lua_pushboolean(L, 0);
    lua_setfield(L, -2, "__metatable"); // out of reach of scripts
    lua_pop(L, 1);
}

namespace {
// ---- objects
using Handle = Ref<Object>;

const Setting* MemberOf(const Object& object, const ClassInfo* info, std::string_view name) {
    const Setting* member = info ? info->FindMember(name) : nullptr;
    auto* secret = member ? FindMemberMark<Secret>(*info, name) : nullptr;
    if (secret && secret->now(object)) throw ScriptError("\"" + std::string(name) + "\" is secret here");
    return member;
}

int ObjectIndex(State& state, lua_State* L) {
    auto& handle = *static_cast<Handle*>(luaL_checkudata(L, 1, ObjectKind));
    Object* object = handle.get();
    if (!object) throw Missing("the object is gone");
    const ClassInfo* info = ClassOfObject(*object);
    if (const Setting* setting = MemberOf(*object, info, TextAt(L, 2))) {
        PushPart(L, {std::make_shared<Root>(object), {}}, {.setting = setting}, *setting->type, setting->at(*object));
        return 1;
    }
    if (PushMember(state, L, *object, TextAt(L, 2))) return 1;
    throw ScriptError((info ? info->name : "this object") + " has no member \"" + std::string(TextAt(L, 2)) + "\"");
}

int ObjectNewIndex(State&, lua_State* L) {
    auto& handle = *static_cast<Handle*>(luaL_checkudata(L, 1, ObjectKind));
    Object* object = handle.get();
    if (!object) throw Missing("the object is gone");
    const ClassInfo* info = ClassOfObject(*object);
    const Setting* setting = MemberOf(*object, info, TextAt(L, 2));
    if (!setting)
        throw ScriptError((info ? info->name : "this object") + " has no setting \"" + std::string(TextAt(L, 2)) +
                          "\"");
    Assign(L, 3, *setting->type, setting->at(*object));
    if (auto* component = dynamic_cast<Component*>(object)) component->OnSettings();
    return 0;
}

int ObjectText(State&, lua_State* L) {
    Object* object = ReadObject(L, 1);
    const ClassInfo* info = object ? ClassOfObject(*object) : nullptr;
    auto* component = dynamic_cast<Component*>(object);
    std::string text = !object ? "none" : info ? info->name : PlainName(typeid(*object));
    if (component) text += " \"" + component->Name() + "\"";
    lua_pushstring(L, text.c_str());
    return 1;
}

void PushObject(lua_State* L, Object* object) { // one handle per object, so that they can be table keys
    const Handle handle(object);
    lua_rawgeti(L, LUA_REGISTRYINDEX, State::Of(L).objects);
    if (lua_rawgeti(L, -1, lua_Integer(handle.Identity())) == LUA_TNIL) {
        lua_pop(L, 1);
        new (lua_newuserdatauv(L, sizeof(Handle), 0)) Handle(handle);
        luaL_setmetatable(L, ObjectKind);
        lua_pushvalue(L, -1);
        lua_rawseti(L, -3, lua_Integer(handle.Identity()));
    }
    lua_remove(L, -2);
}

// ---- functions of scripts
struct Function {
    std::shared_ptr<Kept> function;
    Value operator()(std::span<const Value> args) const {
        Value result;
        auto state = function->state.lock();
        if (!state || state->closed) return result; // the scripts are gone
        state->Do([&](lua_State* L) {
            State::Loans loans{*state};
            luaL_checkstack(L, int(args.size()) + 4, nullptr);
            function->Push(L);
            for (auto& arg : args) Push(L, arg);
            lua_call(L, int(args.size()), 1);
            result = Read(L, -1);
        });
        return result;
    }
};

Value ReadFunction(lua_State* L, int index) { // the same function gives the same value, so it can be removed again
    auto& known = State::Of(L).functions[lua_topointer(L, index)];
    auto function = known.lock();
    if (!function) {
        function = std::make_shared<Value::Function>(Function{Keep(L, index)});
        State::Of(L).functions[lua_topointer(L, index)] = function;
    }
    return function;
}

// Whether it can be passed on as it is. Lists are passed as lists, and what is lent for a call must not outlast it.
bool IsShared(const Thing& thing) {
    if (!thing.type || !thing.type->get) return true; // an action, a routine
    auto* shared = thing.root->value.AsShared();
    return thing.path.empty() && shared && shared->what.use_count() && thing.type->kind != Type::List;
}
} // namespace

// ---- to and from the stack
void Push(lua_State* L, const Value& value) {
    luaL_checkstack(L, 6, nullptr);
    if (value.IsNone()) return lua_pushnil(L);
    switch (value.GetKind()) {
    case Value::Bool: return lua_pushboolean(L, value.To<bool>());
    case Value::Int: return lua_pushinteger(L, value.To<int64_t>());
    case Value::Real: return lua_pushnumber(L, value.To<double>());
    case Value::Text: {
        auto text = value.To<std::string_view>();
        lua_pushlstring(L, text.data(), text.size());
        return;
    }
    case Value::Vector: return PushVector(L, *value.AsVector());
    case Value::Object: return PushObject(L, value.To<Object*>());
    case Value::ListKind: {
        auto& list = value.AsList();
        lua_createtable(L, int(std::min<size_t>(list.size(), 1 << 20)), 0);
        for (size_t i = 0; i < list.size(); ++i) {
            Push(L, list[i]);
            lua_rawseti(L, -2, lua_Integer(i + 1));
        }
        return;
    }
    case Value::TableKind:
        lua_newtable(L);
        for (auto& [name, one] : value.AsEntries()) {
            Push(L, name);
            Push(L, one);
            lua_rawset(L, -3);
        }
        return;
    case Value::FunctionKind:
        if (auto* own = value.AsFunction()->target<Function>())
            if (own->function->state.lock().get() == &State::Of(L)) return own->function->Push(L);
        break;
    default: break;
    }
    auto root = std::make_shared<Root>(value);
    const Type* type = nullptr;
    if (auto* shared = value.AsShared()) {
        if (shared->what.use_count() == 0) State::Of(L).lent.push_back(root); // it has no owner, so it is lent
        type = FindType(*shared->type);
        if (type && type->actual) type = type->actual(shared->what.get());
        if (type && !HasParts(*type)) type = nullptr;
    }
    PushThing(L, {std::move(root), {}, type});
}

int PushResults(lua_State* L, const Value& result, bool several) {
    if (!several) {
        Push(L, result);
        return 1;
    }
    for (auto& one : result.AsList()) Push(L, one);
    return int(result.AsList().size());
}

lua_Integer ListSize(lua_State* L, int table) {
    lua_pushliteral(L, "n");
    const bool isPacked = lua_rawget(L, table) == LUA_TNUMBER && lua_isinteger(L, -1);
    const lua_Integer most = std::max(lua_Integer(lua_rawlen(L, table)), isPacked ? lua_tointeger(L, -1) : 0);
    lua_pop(L, 1);
    lua_Integer size = 0;
    for (lua_pushnil(L); lua_next(L, table); lua_pop(L, 1)) {
        const lua_Integer place = lua_isinteger(L, -2) ? lua_tointeger(L, -2) : 0;
        if (place >= 1 && place <= most) {
            size = std::max(size, place);
        } else if (!isPacked || TextAt(L, -2) != "n") {
            lua_pop(L, 2);
            return -1;
        }
    }
    return size;
}

Value Read(lua_State* L, int index, int depth) {
    State::Of(L).Spend(PerValue); // a small table can be read as a long list, or hold another a thousand times
    index = lua_absindex(L, index);
    switch (lua_type(L, index)) {
    case LUA_TBOOLEAN: return lua_toboolean(L, index) != 0;
    case LUA_TNUMBER:
        if (lua_isinteger(L, index)) return int64_t(lua_tointeger(L, index));
        return lua_tonumber(L, index);
    case LUA_TSTRING: State::Of(L).Spend(lua_rawlen(L, index)); return TextAt(L, index);
    case LUA_TFUNCTION: return ReadFunction(L, index);
    case LUA_TTABLE: {
        if (depth > Deepest) throw ScriptError("too many tables within each other");
        luaL_checkstack(L, 4, nullptr);
        Value::List list;
        const lua_Integer size = ListSize(L, index);
        for (lua_Integer i = 1; i <= size; ++i) {
            lua_rawgeti(L, index, i);
            list.push_back(Read(L, -1, depth + 1));
            lua_pop(L, 1);
        }
        if (size > 0) return list;
        Value::Entries table; // a lone "n" may also be an ordinary key
        for (lua_pushnil(L); lua_next(L, index); lua_pop(L, 1))
            table.emplace_back(Read(L, -2, depth + 1), Read(L, -1, depth + 1));
        return table.empty() ? list : Value::Table(std::move(table));
    }
    case LUA_TUSERDATA:
        if (auto* object = static_cast<Handle*>(luaL_testudata(L, index, ObjectKind))) return *object;
        if (auto* vector = static_cast<Value::Numbers*>(luaL_testudata(L, index, VectorKind))) return *vector;
        if (auto* thing = static_cast<Thing*>(luaL_testudata(L, index, ThingKind))) {
            return IsShared(*thing) ? thing->root->value : thing->type->get(Find(*thing)); // a part is passed as a copy
        }
        return {};
    default: return {};
    }
}

std::vector<Value> ReadFrom(lua_State* L, int first) {
    std::vector<Value> values;
    for (int i = first, count = lua_gettop(L); i <= count; ++i) values.push_back(Read(L, i));
    return values;
}

Object* ReadObject(lua_State* L, int index) {
    auto* object = static_cast<Handle*>(luaL_testudata(L, index, ObjectKind));
    return object ? object->get() : nullptr;
}
const Value* ReadRoot(lua_State* L, int index) {
    auto* thing = static_cast<Thing*>(luaL_testudata(L, index, ThingKind));
    return thing && thing->path.empty() ? &thing->root->value : nullptr;
}

void OpenValues(lua_State* L) {
    AddKind(L, ObjectKind,
            {{"__index", Safe<ObjectIndex>}, {"__newindex", Safe<ObjectNewIndex>}, {"__tostring", Safe<ObjectText>}});
    OpenThings(L);
    OpenVectors(L);

    lua_newtable(L);
    lua_newtable(L);
    lua_pushliteral(L, "v");
    lua_setfield(L, -2, "__mode");
    lua_setmetatable(L, -2);
    State::Of(L).objects = luaL_ref(L, LUA_REGISTRYINDEX);
}

} // namespace engine::script
