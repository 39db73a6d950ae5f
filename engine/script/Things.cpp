#include "engine/script/Values.h"

#include "engine/base/Format.h"
#include "engine/base/Hash.h"
#include "engine/tween/Tween.h"

#include <algorithm>
#include <new>

namespace engine::script {

namespace {
Thing& ThingAt(lua_State* L, int index) { return *static_cast<Thing*>(luaL_checkudata(L, index, ThingKind)); }

const Type::Member* MemberOf(const Type& type, std::string_view name) {
    for (auto& member : type.members)
        if (member.name == name) return &member;
    return nullptr;
}

// Follows a step from `at`; null if nothing is there any more.
void* Follow(const Root& root, const Step& step, void* at) {
    if (step.setting) return step.setting->at(*Checked(root.value.To<Object*>()));
    if (!at) return nullptr;
    if (step.member) return step.member->at(at);
    if (step.of->kind == Type::Map) return step.of->find(at, step.key, false);
    return step.item < step.of->count(at) ? step.of->item(at, step.item) : nullptr;
}
void* Begin(const Root& root) {
    auto* shared = root.value.AsShared();
    return shared ? shared->what.get() : nullptr;
}

// The key in `State::items` for things that lead through this item.
size_t PlaceOf(const Step& step) {
    if (step.of->kind != Type::Map) return step.item;
    const Value::Kind kind = step.key.GetKind();
    if (kind == Value::Text) return HashKey(step.key.To<std::string_view>());
    return kind == Value::Int || kind == Value::Real ? HashKey(step.key.To<double>()) : 0;
}
template <class F> void ForEachPlace(Thing* thing, F found) {
    for (auto& step : thing->path)
        if (step.of && step.of->element) found(std::pair(PlaceOf(step), thing));
}
void Note(State& state, Thing* thing) {
    ForEachPlace(thing, [&](auto place) { state.items.insert(place); });
}
void Forget(State& state, Thing* thing) {
    ForEachPlace(thing, [&](auto place) { state.items.erase(place); });
}
} // namespace

// Its current address. Looked up on each use, because lists move their items.
void* Find(const Thing& thing) {
    void* at = Begin(*thing.root);
    for (auto& step : thing.path) at = Follow(*thing.root, step, at);
    if (!at) throw Missing("this is gone");
    return at;
}

void PushThing(lua_State* L, Thing thing) {
    auto* place = new (lua_newuserdatauv(L, sizeof(Thing), 0)) Thing(std::move(thing));
    luaL_setmetatable(L, ThingKind);
    Note(State::Of(L), place);
}

void PushPart(lua_State* L, const Thing& whole, Step step, const Type& type, void* at) {
    const bool optional = type.kind == Type::Optional;
    if (optional && !type.count(at)) return lua_pushnil(L);
    if (optional || HasParts(type)) {
        Thing part{whole.root, whole.path, &type};
        part.path.push_back(std::move(step));
        if (optional) return PushPart(L, part, {.of = &type}, *type.element, type.item(at, 0));
        return PushThing(L, std::move(part));
    }
    Push(L, type.get(at));
}

namespace {
// A table may hold parts of the very list that it replaces: they become copies before that list changes.
void CopyParts(lua_State* L, int table, int depth) {
    if (depth > Deepest) throw ScriptError("too many tables within each other");
    luaL_checkstack(L, 4, nullptr);
    for (lua_pushnil(L); lua_next(L, table); lua_pop(L, 1)) {
        State::Of(L).Spend(1);
        if (lua_istable(L, -1)) {
            CopyParts(L, lua_gettop(L), depth + 1);
        } else if (auto* thing = static_cast<Thing*>(luaL_testudata(L, -1, ThingKind)); thing && !thing->path.empty()) {
            lua_pushvalue(L, -2);
            Push(L, Read(L, -2));
            lua_rawset(L, table);
        }
    }
}

// A method may have lent something at this address, which is about to move or go: scripts get a copy.
void CopyLoansAt(lua_State* L, const void* from, size_t size) {
    for (auto& root : State::Of(L).lent) {
        auto* lent = root->value.AsShared();
        if (!lent || size_t(static_cast<const char*>(lent->what.get()) - static_cast<const char*>(from)) >= size)
            continue;
        const Type* its = FindType(*lent->type);
        root->value = its && its->get ? its->get(lent->what.get()) : Value();
    }
}
void CopyLoans(lua_State* L, const Type& type, void* at);
void CopyLoansWithin(lua_State* L, const Type& type, void* at) {
    if (State::Of(L).lent.empty()) return;
    if (type.kind == Type::Record)
        for (auto& member : type.members) CopyLoansWithin(L, *member.type, member.at(at));
    else if (type.kind == Type::Map)
        for (auto& key : type.keys(at).AsList()) CopyLoans(L, *type.element, type.find(at, key, false));
    else if (type.kind == Type::List || type.kind == Type::Optional)
        for (size_t i = 0; i < type.count(at); ++i) CopyLoans(L, *type.element, type.item(at, i));
    else if (type.kind == Type::Handle) // others may share the record, so it is kept alive, not copied
        State::Of(L).released.push_back(type.get(at));
}
void CopyLoans(lua_State* L, const Type& type, void* at) {
    CopyLoansAt(L, at, type.size);
    CopyLoansWithin(L, type, at);
}

// Called before the value at stack index 3 replaces an item of a list or map. Scripts that hold the item keep a copy,
// so that they can sort a list, swap two items, or take one out and use it.
void CopyItem(lua_State* L, const Step& place, void* item) {
    const Type& type = *place.of->element;
    if (type.kind != Type::Record && type.kind != Type::Map) return;
    auto* next = static_cast<Thing*>(luaL_testudata(L, 3, ThingKind));
    if (next && next->type == &type && Find(*next) == item) return; // assigned to itself
    State& state = State::Of(L);
    std::vector<Thing*> held;
    for (auto at = state.items.lower_bound({PlaceOf(place), nullptr});
         at != state.items.end() && at->first == PlaceOf(place); ++at)
        held.push_back(at->second);
    state.Spend(held.size());
    std::shared_ptr<Root> copy;
    for (Thing* thing : held) {
        if (thing->root->value.IsNone()) continue;
        void* at = Begin(*thing->root);
        for (auto step = thing->path.begin(); step != thing->path.end(); ++step) {
            at = Follow(*thing->root, *step, at);
            if (at != item || !step->of || step->of->element != &type) continue;
            if (!copy) copy = std::make_shared<Root>(type.get(item));
            Forget(state, thing);
            thing->root = copy;
            thing->path.erase(thing->path.begin(), step + 1);
            Note(state, thing);
            break;
        }
    }
}

void Fill(lua_State* L, int table, const Type& type, void* at, int depth) {
    if (depth > Deepest) throw ScriptError("too many tables within each other");
    luaL_checkstack(L, 4, nullptr);
    if (type.kind == Type::Optional) {
        if (!type.count(at)) type.resize(at, 1);
        return Assign(L, table, *type.element, type.item(at, 0), depth + 1);
    }
    if (type.kind == Type::List) {
        const lua_Integer size = ListSize(L, table);
        if (size < 0) throw ScriptError("a table with names is not a list");
        const auto count = size_t(size);
        State::Of(L).Spend(std::min<size_t>(count, INT32_MAX) * PerValue);
        type.resize(at, count);
        for (size_t i = 0; i < count; ++i) {
            lua_rawgeti(L, table, lua_Integer(i + 1));
            Assign(L, -1, *type.element, type.item(at, i), depth + 1);
            lua_pop(L, 1);
        }
        return;
    }
    if (type.kind == Type::Map)
        for (auto& key : type.keys(at).AsList()) type.erase(at, key);
    for (lua_pushnil(L); lua_next(L, table); lua_pop(L, 1)) {
        if (type.kind == Type::Map) {
            Assign(L, -1, *type.element, type.find(at, Read(L, -2), true), depth + 1);
        } else {
            auto* member = MemberOf(type, TextAt(L, -2));
            if (!member) throw ScriptError("there is no member \"" + std::string(TextAt(L, -2)) + "\"");
            Assign(L, -1, *member->type, member->at(at), depth + 1);
        }
    }
}

// Undoes a change if the value doesn't fit. Otherwise the game would find half a table, or an empty place in a list.
template <class F> struct Undo {
    F undo;
    bool isNeeded = true; // until everything has succeeded
    ~Undo() {
        if (isNeeded) undo();
    }
};
} // namespace

void Assign(lua_State* L, int index, const Type& type, void* at, int depth) {
    index = lua_absindex(L, index);
    if (!depth) CopyLoansWithin(L, type, at);
    const bool isSet = type.element == &detail::TypeInSet();
    if (lua_istable(L, index) && !isSet && (type.kind == Type::Optional || HasParts(type))) {
        if (depth) return Fill(L, index, type, at, depth);
        CopyParts(L, index, 0);
        const Value before = type.get(at);
        Undo change{[&] { type.set(at, before); }};
        Fill(L, index, type, at, 0);
        change.isNeeded = false;
        return;
    }
    Value value = Read(L, index);
    if (type.kind == Type::Enumeration && type.named && value.GetKind() == Value::Text) {
        bool known = false;
        const int64_t number = type.named(value.To<std::string_view>(), known);
        if (!known) throw ScriptError(value.Describe() + " is not a value of " + PlainName(*type.type));
        value = number;
    }
    if (type.kind == Type::Int32 || type.kind == Type::Enumeration) { // narrower than a script's numbers
        const Value before = type.get(at);
        type.set(at, value);
        if (type.get(at).To<int64_t>() == value.To<int64_t>()) return;
        type.set(at, before);
        throw ScriptError(value.Describe() + " is out of range");
    }
    type.set(at, value);
}

// ---- what scripts do with a thing
namespace {
// ---- a running routine or tween
bool Is(const Value& value, const std::type_info& type) { return value.AsShared() && *value.AsShared()->type == type; }

int Stop(State&, lua_State* L) {
    if (auto* root = ReadRoot(L, 1)) {
        if (Is(*root, typeid(Tween)))
            root->To<Tween>().Kill();
        else
            root->To<RoutineHandle>().Stop();
    }
    return 0;
}
int Done(State&, lua_State* L) {
    auto* root = ReadRoot(L, 1);
    lua_pushboolean(
        L, !root || (Is(*root, typeid(Tween)) ? !root->To<Tween>().Playing() : root->To<RoutineHandle>().Done()));
    return 1;
}

int ThingIndex(State&, lua_State* L) {
    Thing& thing = ThingAt(L, 1);
    if (!thing.type) {
        auto* shared = thing.root->value.AsShared();
        if (!shared) throw Missing("this is gone");
        if (Is(thing.root->value, typeid(RoutineHandle)) || Is(thing.root->value, typeid(Tween))) {
            if (TextAt(L, 2) == "Stop") {
                lua_pushcfunction(L, Safe<Stop>);
                return 1;
            }
            if (TextAt(L, 2) == "Done") {
                lua_pushcfunction(L, Safe<Done>);
                return 1;
            }
        }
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
        if (!found) {
            lua_pushnil(L);
            return 1;
        }
        PushPart(L, thing, {.of = &type, .key = std::move(key)}, *type.element, found);
    } else {
        const auto item = size_t(luaL_checkinteger(L, 2) - 1);
        if (item >= type.count(at)) {
            lua_pushnil(L);
            return 1;
        }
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
        void* const before = type.find(at, key, false);
        if (before) CopyItem(L, {.of = &type, .key = key}, before);
        if (lua_isnil(L, 3)) {
            if (before) CopyLoans(L, *type.element, before);
            type.erase(at, key);
        } else {
            Undo newPlace{[&] { type.erase(at, key); }, !before};
            Assign(L, 3, *type.element, type.find(at, key, true));
            newPlace.isNeeded = false;
        }
    } else { // a list grows by setting the item after the last, shrinks by setting the last to nil
        const auto item = size_t(luaL_checkinteger(L, 2) - 1);
        const size_t count = type.count(at);
        if (item < count) CopyItem(L, {.of = &type, .item = item}, type.item(at, item));
        if (lua_isnil(L, 3) && count && item == count - 1) {
            CopyLoans(L, *type.element, type.item(at, item));
            type.resize(at, item);
        } else {
            const bool ofPlainPointers = type.element->kind == Type::Handle && type.element->plain;
            if (item > count || (ofPlainPointers && lua_isnil(L, 3))) throw ScriptError("a list has no gaps");
            // A growing list moves its items, but not the memory that they own.
            if (item == count && count) CopyLoansAt(L, type.item(at, 0), count * type.element->size);
            Undo newPlace{[&] { type.resize(at, count); }, item == count};
            if (newPlace.isNeeded) type.resize(at, count + 1);
            Assign(L, 3, *type.element, type.item(at, item));
            newPlace.isNeeded = false;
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

int NextPair(State&, lua_State* L) { // walks the keys as they were at the start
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
    auto* thing = static_cast<Thing*>(lua_touserdata(L, 1));
    Forget(State::Of(L), thing);
    thing->~Thing();
    return 0;
}
} // namespace

void OpenThings(lua_State* L) {
    AddKind(L, ThingKind,
            {{"__index", Safe<ThingIndex>},
             {"__newindex", Safe<ThingNewIndex>},
             {"__len", Safe<ThingLength>},
             {"__pairs", Safe<ThingPairs>},
             {"__eq", Safe<ThingEqual>},
             {"__call", Safe<ThingCall>},
             {"__tostring", Safe<ThingText>},
             {"__gc", ThingEnd}});
}

} // namespace engine::script
