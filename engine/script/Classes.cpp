// What scripts can access by name: the methods of objects, classes with their static methods, enumerations.
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/script/State.h"

namespace engine::script {

const ClassInfo* ClassOfObject(const Object& object) {
    if (auto* component = dynamic_cast<const Component*>(&object)) return &component->Class();
    return FindClass(typeid(object));
}

namespace {
// ---- methods that every object in a scene has. They aren't in the classes' own lists, since messages search those.
template <class T> T& As(Object& object) { return dynamic_cast<T&>(object); }
template <class... F> ClassInfo Methods(std::vector<Method> own, F... tell) {
    ClassInfo info;
    info.methods = std::move(own);
    (tell(info), ...);
    return info;
}
template <class T, auto... M> void Tell(ClassInfo& info) { (engine::Call<M>::template Tell<T>(info), ...); }

const Value& At(std::span<const Value> args, size_t index) { return index < args.size() ? args[index] : detail::none; }

const ClassInfo& SceneObjectMethods() {
    static const ClassInfo info =
        Methods({{"Get", 1,
                  [](Object& o, std::span<const Value> a) -> Value {
                      return As<SceneObject>(o).Get(At(a, 0).To<std::string_view>());
                  }},
                 {"Add", 1,
                  [](Object& o, std::span<const Value> a) -> Value {
                      return As<SceneObject>(o).Add(At(a, 0).To<std::string_view>());
                  }},
                 {"Send", 2,
                  [](Object& o, std::span<const Value> a) -> Value {
                      auto& object = As<SceneObject>(o);
                      const auto message = At(a, 0).To<std::string_view>();
                      return a.size() > 1 ? object.Send(message, a[1]) : object.Send(message);
                  }},
                 {"Destroy", 0,
                  [](Object& o, std::span<const Value>) -> Value {
                      Destroy(&As<SceneObject>(o));
                      return Value();
                  }}},
                Tell<SceneObject, &SceneObject::Name, &SceneObject::SetName, &SceneObject::Layer,
                     &SceneObject::SetLayer, &SceneObject::Active, &SceneObject::ActiveInHierarchy,
                     &SceneObject::SetActive, &SceneObject::Parent, &SceneObject::ChildCount, &SceneObject::Child,
                     &SceneObject::Find, &SceneObject::FindInTree, &SceneObject::Copy, &SceneObject::GetTransform>);
    return info;
}
const ClassInfo& ComponentMethods() {
    static const ClassInfo info =
        Methods({{"Destroy", 0,
                  [](Object& o, std::span<const Value>) -> Value {
                      Destroy(&As<Component>(o));
                      return Value();
                  }}},
                Tell<Component, &Component::Name, &Component::Owner, &Component::Enabled, &Component::SetEnabled,
                     &Component::ActiveAndEnabled, &Component::GetTransform, &Component::StopRoutines>);
    return info;
}
const ClassInfo& TransformMethods() {
    static const ClassInfo info = Methods(
        {}, Tell<Transform, &Transform::LocalPosition, &Transform::SetLocalPosition, &Transform::Position,
                 &Transform::SetPosition, &Transform::LocalEuler, &Transform::SetLocalEuler, &Transform::LocalScale,
                 &Transform::SetLocalScale, &Transform::SiblingIndex, &Transform::SetSiblingIndex>);
    return info;
}
const ClassInfo& RectMethods() {
    static const ClassInfo info = Methods({}, Tell<UIRect, &UIRect::AnchoredPosition, &UIRect::SetAnchoredPosition,
                                                   &UIRect::Size, &UIRect::SetSize, &UIRect::Pivot, &UIRect::SetPivot>);
    return info;
}

// Finds the method and the class that has it, from the object's own class upwards.
std::pair<const Method*, const ClassInfo*> FindOwner(const ClassInfo* info, std::string_view name) {
    for (; info; info = info->base)
        for (auto& method : info->methods)
            if (method.name == name) return {&method, info};
    return {};
}
std::pair<const Method*, const ClassInfo*> FindMember(Object& object, std::string_view name) {
    auto found = FindOwner(ClassOfObject(object), name);
    if (!found.first && dynamic_cast<SceneObject*>(&object)) found = FindOwner(&SceneObjectMethods(), name);
    if (!found.first && dynamic_cast<UIRect*>(&object)) found = FindOwner(&RectMethods(), name);
    if (!found.first && dynamic_cast<Transform*>(&object)) found = FindOwner(&TransformMethods(), name);
    if (!found.first && dynamic_cast<Component*>(&object)) found = FindOwner(&ComponentMethods(), name);
    return found;
}

int CallMethod(State&, lua_State* L) {
    auto* method = static_cast<const Method*>(lua_touserdata(L, lua_upvalueindex(1)));
    if (method->callStatic) return PushResults(L, MadeBy(nullptr, method->callStatic(ReadFrom(L, 1))), method->several);
    Object* object = ReadObject(L, 1);
    const std::string name(method->name);
    if (!object) throw Missing("there is no object to call " + name + " of; is it called with a colon?");
    if (FindMember(*object, name).second != lua_touserdata(L, lua_upvalueindex(2)))
        throw ScriptError(name + " belongs to another class than the object");
    return PushResults(L, MadeBy(object, method->call(*object, ReadFrom(L, 2))), method->several);
}

void PushMethod(lua_State* L, const Method& method, const ClassInfo& owner) {
    lua_pushlightuserdata(L, const_cast<Method*>(&method));
    lua_pushlightuserdata(L, const_cast<ClassInfo*>(&owner));
    lua_pushcclosure(L, Safe<CallMethod>, 2);
}

// ---- globals
int EnumerationIndex(State&, lua_State* L) {
    auto& type = *static_cast<const Type*>(lua_touserdata(L, lua_upvalueindex(1)));
    bool known = false;
    if (lua_isinteger(L, 2)) {
        std::string_view name = type.nameOf ? type.nameOf(lua_tointeger(L, 2)) : "";
        lua_pushlstring(L, name.data(), name.size());
        known = !name.empty();
    } else {
        const char* name = luaL_checkstring(L, 2);
        lua_pushinteger(L, type.named(name, known));
    }
    if (!known) throw ScriptError(PlainName(*type.type) + " has no " + luaL_tolstring(L, 2, nullptr));
    return 1;
}

// Pushes a table with all methods of a class, mainly for calls of static ones.
void PushClass(lua_State* L, const ClassInfo& info) {
    lua_newtable(L);
    for (const ClassInfo* at = &info; at; at = at->base)
        for (auto& method : at->methods) {
            lua_pushlstring(L, method.name.data(), method.name.size());
            lua_pushvalue(L, -1);
            if (lua_rawget(L, -3) == LUA_TNIL) {
                lua_pop(L, 1);
                PushMethod(L, method, *at);
                lua_rawset(L, -3);
            } else {
                lua_pop(L, 2);
            }
        }
}

// A global that no script has set: a class or an enumeration of the game.
int FindGlobal(State&, lua_State* L) {
    if (lua_type(L, 2) != LUA_TSTRING) return 0;
    const std::string name = lua_tostring(L, 2);
    if (const ClassInfo* info = FindClass(name)) {
        PushClass(L, *info);
    } else if (const Type* type = FindEnumeration(name)) {
        lua_newtable(L);
        lua_newtable(L);
        lua_pushlightuserdata(L, const_cast<Type*>(type));
        lua_pushcclosure(L, Safe<EnumerationIndex>, 1);
        lua_setfield(L, -2, "__index");
        lua_setmetatable(L, -2);
    } else {
        return 0;
    }
    lua_pushvalue(L, 2); // cached for the next time
    lua_pushvalue(L, -2);
    lua_rawset(L, 1);
    return 1;
}

int FindActiveOf(State&, lua_State* L) {
    const ClassInfo* info = FindClass(luaL_checkstring(L, 1));
    if (!info) throw ScriptError("there is no class \"" + std::string(lua_tostring(L, 1)) + "\"");
    for (Component* component : ActiveComponents())
        if (component->Class().Is(*info)) {
            Push(L, component);
            return 1;
        }
    return 0;
}

int IsAlive(State&, lua_State* L) {
    lua_pushboolean(L, ReadObject(L, 1) != nullptr);
    return 1;
}
} // namespace

int PushMember(State& state, lua_State* L, Object& object, std::string_view name) {
    // Functions are created once per class and name.
    const void* key = ClassOfObject(object);
    if (!key) key = &typeid(object);
    lua_rawgeti(L, LUA_REGISTRYINDEX, state.methods);
    if (lua_rawgetp(L, -1, key) == LUA_TNIL) {
        lua_pop(L, 1);
        lua_newtable(L);
        lua_pushvalue(L, -1);
        lua_rawsetp(L, -3, key);
    }
    lua_pushlstring(L, name.data(), name.size());
    if (lua_rawget(L, -2) != LUA_TNIL) return 1;
    auto [method, owner] = FindMember(object, name);
    if (!method) return 0;
    PushMethod(L, *method, *owner);
    lua_pushlstring(L, name.data(), name.size());
    lua_pushvalue(L, -2);
    lua_rawset(L, -5);
    return 1;
}

void OpenClasses(lua_State* L) {
    lua_newtable(L);
    State::Of(L).methods = luaL_ref(L, LUA_REGISTRYINDEX);
    lua_register(L, "findActive", Safe<FindActiveOf>);
    lua_register(L, "alive", Safe<IsAlive>);
    lua_pushglobaltable(L);
    lua_newtable(L);
    lua_pushcfunction(L, Safe<FindGlobal>);
    lua_setfield(L, -2, "__index");
    lua_pushboolean(L, 0);
    lua_setfield(L, -2, "__metatable");
    lua_setmetatable(L, -2);
    lua_pop(L, 1);
}

} // namespace engine::script
