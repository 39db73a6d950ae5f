// How values look in scripts. Numbers, texts and functions are Lua's own; a list that a method answers is a table.
// Objects, vectors, and everything that has members of its own are handles.
#include "engine/base/Color.h"
#include "engine/base/Format.h"
#include "engine/base/Quaternion.h"
#include "engine/base/Rect.h"
#include "engine/base/Vector.h"
#include "engine/script/State.h"

#include <new>

namespace engine::script {

namespace {
constexpr const char *ObjectKind = "object", *VectorKind = "vector", *ThingKind = "thing";
constexpr int Deepest = 32;     // tables within tables
constexpr size_t PerValue = 30; // instructions that handing over one value counts as

// ---- things: records, lists and maps in place, actions, routines
struct Step { // from a whole to its part
    const Type* of = nullptr;
    const Setting* setting = nullptr; // of an object
    const Type::Member* member = nullptr;
    size_t item = 0;
    Value key;
};
struct Thing {
    std::shared_ptr<Root> root;
    std::vector<Step> path;
    const Type* type = nullptr; // none for what has no members
};

// Where it lies now. Found anew for each use, because lists move what they hold.
void* Find(const Thing& thing) {
    void* at = nullptr;
    if (auto* shared = thing.root->value.AsShared()) at = shared->what.get();
    for (auto& step : thing.path) {
        if (step.setting)
            at = step.setting->at(*Checked(thing.root->value.To<Object*>()));
        else if (!at)
            break;
        else if (step.member)
            at = step.member->at(at);
        else if (step.of->kind == Type::Map)
            at = step.of->find(at, step.key, false);
        else
            at = step.item < step.of->count(at) ? step.of->item(at, step.item) : nullptr;
    }
    if (!at) throw Missing("this is gone");
    return at;
}

Thing& ThingAt(lua_State* L, int index) { return *static_cast<Thing*>(luaL_checkudata(L, index, ThingKind)); }

void PushThing(lua_State* L, Thing thing) {
    auto* place = lua_newuserdatauv(L, sizeof(Thing), 0);
    new (place) Thing(std::move(thing));
    luaL_setmetatable(L, ThingKind);
}

// What lies at `at`: a part that has parts of its own stays in place, anything else is its value.
void PushPart(lua_State* L, const Thing& whole, Step step, const Type& type, void* at) {
    if (type.kind == Type::Record || type.kind == Type::List || type.kind == Type::Map) {
        Thing part{whole.root, whole.path, &type};
        part.path.push_back(std::move(step));
        return PushThing(L, std::move(part));
    }
    if (type.pointee) type.pointee(); // makes it known
    Push(L, type.get(at));
}

const Type::Member* MemberOf(const Type& type, std::string_view name) {
    for (auto& member : type.members)
        if (member.name == name) return &member;
    return nullptr;
}
std::string_view TextAt(lua_State* L, int index) {
    size_t size = 0;
    const char* text = lua_type(L, index) == LUA_TSTRING ? lua_tolstring(L, index, &size) : "";
    return {text, size};
}

// Writes the value at `index` of the stack to `at`. Tables fill lists, records and maps.
void Assign(lua_State* L, int index, const Type& type, void* at, int depth = 0) {
    index = lua_absindex(L, index);
    const bool container = type.kind == Type::Record || type.kind == Type::List || type.kind == Type::Map;
    if (lua_istable(L, index) && container) {
        if (depth > Deepest) throw ScriptError("too many tables within each other");
        luaL_checkstack(L, 4, nullptr);
        if (type.kind == Type::List) {
            const size_t count = lua_rawlen(L, index);
            State::Of(L).Spend(std::min<size_t>(count, INT32_MAX) * PerValue);
            type.resize(at, count);
            for (size_t i = 0; i < count; ++i) {
                lua_rawgeti(L, index, lua_Integer(i + 1));
                Assign(L, -1, *type.element, type.item(at, i), depth + 1);
                lua_pop(L, 1);
            }
            return;
        }
        if (type.kind == Type::Map)
            for (auto& key : type.keys(at).AsList()) type.erase(at, key);
        for (lua_pushnil(L); lua_next(L, index); lua_pop(L, 1)) {
            if (type.kind == Type::Map) {
                Assign(L, -1, *type.element, type.find(at, Read(L, -2), true), depth + 1);
            } else {
                auto* member = MemberOf(type, TextAt(L, -2));
                if (!member) throw ScriptError("there is no member \"" + std::string(TextAt(L, -2)) + "\"");
                Assign(L, -1, *member->type, member->at(at), depth + 1);
            }
        }
        return;
    }
    Value value = Read(L, index);
    if (type.kind == Type::Enumeration && type.named && value.GetKind() == Value::Text) {
        bool known = false;
        const int64_t number = type.named(value.To<std::string_view>(), known);
        if (!known) throw ScriptError(value.Describe() + " is no " + PlainName(*type.type));
        value = number;
    }
    type.set(at, value);
}

// ---- what scripts do with a thing
int EndRoutine(State&, lua_State* L) {
    if (auto* root = ReadRoot(L, 1)) root->To<RoutineHandle>().Stop();
    return 0;
}
int RoutineDone(State&, lua_State* L) {
    auto* root = ReadRoot(L, 1);
    lua_pushboolean(L, !root || root->To<RoutineHandle>().Done());
    return 1;
}

int ThingIndex(State&, lua_State* L) {
    Thing& thing = ThingAt(L, 1);
    if (!thing.type) {
        auto* shared = thing.root->value.AsShared();
        if (!shared) throw Missing("this is gone");
        if (*shared->type == typeid(RoutineHandle) && TextAt(L, 2) == "Stop")
            return lua_pushcfunction(L, Safe<EndRoutine>), 1;
        if (*shared->type == typeid(RoutineHandle) && TextAt(L, 2) == "Done")
            return lua_pushcfunction(L, Safe<RoutineDone>), 1;
        throw ScriptError(PlainName(*shared->type) + " shows scripts no members");
    }
    const Type& type = *thing.type;
    void* at = Find(thing);
    if (type.kind == Type::Record) {
        auto* member = MemberOf(type, TextAt(L, 2));
        if (!member) throw ScriptError(PlainName(*type.type) + " has no member \"" + std::string(TextAt(L, 2)) + "\"");
        PushPart(L, thing, {.of = &type, .member = member}, *member->type, member->at(at));
    } else if (type.kind == Type::Map) {
        Value key = Read(L, 2);
        void* found = type.find(at, key, false);
        if (!found) return lua_pushnil(L), 1;
        PushPart(L, thing, {.of = &type, .key = std::move(key)}, *type.element, found);
    } else {
        const auto item = size_t(luaL_checkinteger(L, 2) - 1);
        if (item >= type.count(at)) return lua_pushnil(L), 1;
        PushPart(L, thing, {.of = &type, .item = item}, *type.element, type.item(at, item));
    }
    return 1;
}

int ThingNewIndex(State&, lua_State* L) {
    Thing& thing = ThingAt(L, 1);
    if (!thing.type) throw ScriptError("this has no members");
    const Type& type = *thing.type;
    void* at = Find(thing);
    if (type.kind == Type::Record) {
        auto* member = MemberOf(type, TextAt(L, 2));
        if (!member) throw ScriptError(PlainName(*type.type) + " has no member \"" + std::string(TextAt(L, 2)) + "\"");
        Assign(L, 3, *member->type, member->at(at));
    } else if (type.kind == Type::Map) {
        Value key = Read(L, 2);
        if (lua_isnil(L, 3))
            type.erase(at, key);
        else
            Assign(L, 3, *type.element, type.find(at, key, true));
    } else { // a list grows by one at its end and shrinks by none there
        const auto item = size_t(luaL_checkinteger(L, 2) - 1);
        const size_t count = type.count(at);
        if (lua_isnil(L, 3) && item + 1 == count) {
            type.resize(at, item);
        } else {
            if (item > count) throw ScriptError("a list has no gaps");
            if (item == count) type.resize(at, count + 1);
            Assign(L, 3, *type.element, type.item(at, item));
        }
    }
    if (!thing.path.empty() && thing.path[0].setting)
        if (auto* component = dynamic_cast<Component*>(thing.root->value.To<Object*>())) component->OnSettings();
    return 0;
}

int ThingLength(State&, lua_State* L) {
    Thing& thing = ThingAt(L, 1);
    if (!thing.type || !thing.type->count) throw ScriptError("this has no length");
    lua_pushinteger(L, lua_Integer(thing.type->count(Find(thing))));
    return 1;
}

int NextPair(State&, lua_State* L) { // the keys as they were when the walk began
    const lua_Integer next = lua_tointeger(L, lua_upvalueindex(2)) + 1;
    lua_pushinteger(L, next);
    lua_replace(L, lua_upvalueindex(2));
    if (lua_rawgeti(L, lua_upvalueindex(1), next) == LUA_TNIL) return 1;
    lua_pushvalue(L, -1);
    lua_gettable(L, 1);
    return 2;
}
int ThingPairs(State&, lua_State* L) {
    Thing& thing = ThingAt(L, 1);
    if (!thing.type) throw ScriptError("this has no members");
    void* at = Find(thing);
    Value::List keys;
    if (thing.type->kind == Type::Map)
        keys = thing.type->keys(at).AsList();
    else if (thing.type->kind == Type::Record)
        for (auto& member : thing.type->members) keys.emplace_back(member.name);
    else
        for (size_t i = 0; i < thing.type->count(at); ++i) keys.emplace_back(i + 1);
    Push(L, std::move(keys));
    lua_pushinteger(L, 0);
    lua_pushcclosure(L, Safe<NextPair>, 2);
    lua_pushvalue(L, 1);
    return 2;
}

int ThingEqual(State&, lua_State* L) {
    auto *a = static_cast<Thing*>(luaL_testudata(L, 1, ThingKind)),
         *b = static_cast<Thing*>(luaL_testudata(L, 2, ThingKind));
    bool equal = a && b && a->type == b->type;
    if (equal && a->type)
        equal = Find(*a) == Find(*b);
    else if (equal)
        equal = a->root->value == b->root->value;
    lua_pushboolean(L, equal);
    return 1;
}

int ThingCall(State&, lua_State* L) {
    Value what = ThingAt(L, 1).root->value;
    return PushResults(L, what(ReadFrom(L, 2)), false);
}

int ThingText(State&, lua_State* L) {
    Thing& thing = ThingAt(L, 1);
    auto* shared = thing.root->value.AsShared();
    lua_pushstring(L, thing.type ? PlainName(*thing.type->type).c_str()
                      : shared   ? PlainName(*shared->type).c_str()
                                 : "gone");
    return 1;
}

int ThingEnd(lua_State* L) {
    static_cast<Thing*>(lua_touserdata(L, 1))->~Thing();
    return 0;
}

// ---- objects
using Handle = Ref<Object>;

int ObjectIndex(State& state, lua_State* L) {
    auto& handle = *static_cast<Handle*>(luaL_checkudata(L, 1, ObjectKind));
    Object* object = handle.get();
    if (!object) throw Missing("the object is gone");
    const ClassInfo* info = ClassOfObject(*object);
    if (const Setting* setting = info ? info->FindSetting(TextAt(L, 2)) : nullptr) {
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
    const Setting* setting = info ? info->FindSetting(TextAt(L, 2)) : nullptr;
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

void PushObject(lua_State* L, Object* object) { // one handle for each object, so that they can be keys of tables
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

// ---- vectors: values that don't change
void PushVector(lua_State* L, const Value::Numbers& numbers) {
    new (lua_newuserdatauv(L, sizeof(numbers), 0)) Value::Numbers(numbers);
    luaL_setmetatable(L, VectorKind);
}
Value::Numbers& VectorAt(lua_State* L, int index) {
    return *static_cast<Value::Numbers*>(luaL_checkudata(L, index, VectorKind));
}

int VectorIndex(State&, lua_State* L) {
    auto& vector = VectorAt(L, 1);
    std::string_view name = TextAt(L, 2);
    static constexpr std::string_view names[] = {"xyzw", "rgba", "xywh"};
    std::string_view parts = names[*vector.type == typeid(Color) ? 1 : *vector.type == typeid(engine::Rect) ? 2 : 0];
    if (name == "width") name = "w";
    if (name == "height") name = "h";
    const size_t part = name.size() == 1 ? parts.find(name[0]) : parts.npos;
    if (part >= size_t(vector.count)) throw ScriptError("a vector has no \"" + std::string(name) + "\"");
    lua_pushnumber(L, double(vector.v[part]));
    return 1;
}
int VectorNewIndex(State&, lua_State*) { throw ScriptError("a vector doesn't change; make a new one"); }
int VectorEqual(State&, lua_State* L) {
    auto *a = static_cast<Value::Numbers*>(luaL_testudata(L, 1, VectorKind)),
         *b = static_cast<Value::Numbers*>(luaL_testudata(L, 2, VectorKind));
    lua_pushboolean(L, a && b && *a == *b);
    return 1;
}
int VectorText(State&, lua_State* L) {
    std::string text = "(";
    auto& vector = VectorAt(L, 1);
    for (int i = 0; i < vector.count; ++i) text += (i ? ", " : "") + ToText(vector.v[i]);
    lua_pushstring(L, (text + ")").c_str());
    return 1;
}
template <int Sign> int VectorAdd(State&, lua_State* L) {
    Value::Numbers sum = VectorAt(L, 1);
    auto& other = VectorAt(L, 2);
    if (sum.count != other.count) throw ScriptError("vectors of different length");
    for (int i = 0; i < sum.count; ++i) sum.v[i] += float(Sign) * other.v[i];
    return PushVector(L, sum), 1;
}
int VectorScale(State&, lua_State* L) {
    const int vector = lua_isnumber(L, 1) ? 2 : 1;
    const auto by = float(luaL_checknumber(L, 3 - vector));
    Value::Numbers scaled = VectorAt(L, vector);
    for (int i = 0; i < scaled.count; ++i) scaled.v[i] *= by;
    return PushVector(L, scaled), 1;
}
template <class T> int MakeVector(State&, lua_State* L) {
    T vector{};
    float parts[4] = {};
    constexpr int count = sizeof(T) / sizeof(float);
    for (int i = 0; i < count; ++i) // a colour is opaque unless it says otherwise
        parts[i] = float(luaL_optnumber(L, i + 1, std::is_same_v<T, Color> && i == 3 ? 1 : 0));
    std::memcpy(static_cast<void*>(&vector), parts, sizeof(T));
    return PushVector(L, *Value(vector).AsVector()), 1;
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

Value ReadFunction(lua_State* L, int index) { // the same function is the same value, so it can be taken off again
    auto& known = State::Of(L).functions[lua_topointer(L, index)];
    auto function = known.lock();
    if (!function) {
        function = std::make_shared<Value::Function>(Function{Keep(L, index)});
        State::Of(L).functions[lua_topointer(L, index)] = function;
    }
    return function;
}
} // namespace

// ---- from and to the stack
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
    case Value::FunctionKind:
        if (auto* own = value.AsFunction()->target<Function>())
            if (own->function->state.lock().get() == &State::Of(L)) return own->function->Push(L);
        break;
    default: break;
    }
    auto root = std::make_shared<Root>(value);
    const Type* type = nullptr;
    if (auto* shared = value.AsShared()) {
        if (shared->what.use_count() == 0) State::Of(L).lent.push_back(root); // owned by nobody here
        type = FindType(*shared->type);
        if (type && type->actual) type = type->actual(shared->what.get());
        if (type && type->kind != Type::Record && type->kind != Type::List && type->kind != Type::Map) type = nullptr;
    }
    PushThing(L, {std::move(root), {}, type});
}

int PushResults(lua_State* L, const Value& result, bool several) {
    if (!several) return Push(L, result), 1;
    for (auto& one : result.AsList()) Push(L, one);
    return int(result.AsList().size());
}

Value Read(lua_State* L, int index, int depth) {
    State::Of(L).Spend(PerValue); // a small table can be long, or hold another a thousand times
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
        const size_t count = lua_rawlen(L, index);
        if (!count) {
            lua_pushnil(L);
            if (lua_next(L, index)) throw ScriptError("a table with names has no form outside scripts");
        }
        for (size_t i = 1; i <= count; ++i) {
            lua_rawgeti(L, index, lua_Integer(i));
            list.push_back(Read(L, -1, depth + 1));
            lua_pop(L, 1);
        }
        return list;
    }
    case LUA_TUSERDATA:
        if (auto* object = static_cast<Handle*>(luaL_testudata(L, index, ObjectKind))) return *object;
        if (auto* vector = static_cast<Value::Numbers*>(luaL_testudata(L, index, VectorKind))) return *vector;
        if (auto* thing = static_cast<Thing*>(luaL_testudata(L, index, ThingKind))) {
            if (thing->path.empty()) return thing->root->value;
            return thing->type->get(Find(*thing)); // a part passes as a copy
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
    auto kind = [L](const char* name, std::initializer_list<luaL_Reg> functions) {
        luaL_newmetatable(L, name);
        for (auto& function : functions) {
            lua_pushcfunction(L, function.func);
            lua_setfield(L, -2, function.name);
        }
        lua_pushboolean(L, 0);
        lua_setfield(L, -2, "__metatable"); // out of reach of scripts
        lua_pop(L, 1);
    };
    kind(ObjectKind,
         {{"__index", Safe<ObjectIndex>}, {"__newindex", Safe<ObjectNewIndex>}, {"__tostring", Safe<ObjectText>}});
    kind(VectorKind, {{"__index", Safe<VectorIndex>},
                      {"__newindex", Safe<VectorNewIndex>},
                      {"__eq", Safe<VectorEqual>},
                      {"__add", Safe<VectorAdd<1>>},
                      {"__sub", Safe<VectorAdd<-1>>},
                      {"__mul", Safe<VectorScale>},
                      {"__tostring", Safe<VectorText>}});
    kind(ThingKind, {{"__index", Safe<ThingIndex>},
                     {"__newindex", Safe<ThingNewIndex>},
                     {"__len", Safe<ThingLength>},
                     {"__pairs", Safe<ThingPairs>},
                     {"__eq", Safe<ThingEqual>},
                     {"__call", Safe<ThingCall>},
                     {"__tostring", Safe<ThingText>},
                     {"__gc", ThingEnd}});
    lua_register(L, "Vector2", Safe<MakeVector<Vector2>>);
    lua_register(L, "Vector3", Safe<MakeVector<Vector3>>);
    lua_register(L, "Vector4", Safe<MakeVector<Vector4>>);
    lua_register(L, "Quaternion", Safe<MakeVector<Quaternion>>);
    lua_register(L, "Color", Safe<MakeVector<Color>>);
    lua_register(L, "Rect", Safe<MakeVector<engine::Rect>>);

    lua_newtable(L);
    lua_newtable(L);
    lua_pushliteral(L, "v");
    lua_setfield(L, -2, "__mode");
    lua_setmetatable(L, -2);
    State::Of(L).objects = luaL_ref(L, LUA_REGISTRYINDEX);
}

} // namespace engine::script
