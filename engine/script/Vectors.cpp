// Vectors, quaternions, colours and rectangles in scripts: immutable values.
#include "engine/script/Values.h"

#include "engine/base/Color.h"
#include "engine/base/Format.h"
#include "engine/base/Quaternion.h"
#include "engine/base/Rect.h"
#include "engine/base/Vector.h"

#include <cstring>
#include <new>

namespace engine::script {

void PushVector(lua_State* L, const Value::Numbers& numbers) {
    new (lua_newuserdatauv(L, sizeof(numbers), 0)) Value::Numbers(numbers);
    luaL_setmetatable(L, VectorKind);
}

namespace {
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
    PushVector(L, sum);
    return 1;
}
int VectorScale(State&, lua_State* L) {
    const int vector = lua_isnumber(L, 1) ? 2 : 1;
    const auto by = float(luaL_checknumber(L, 3 - vector));
    Value::Numbers scaled = VectorAt(L, vector);
    for (int i = 0; i < scaled.count; ++i) scaled.v[i] *= by;
    PushVector(L, scaled);
    return 1;
}
template <class T> int MakeVector(State&, lua_State* L) {
    T vector{};
    float parts[4] = {};
    constexpr int count = sizeof(T) / sizeof(float);
    for (int i = 0; i < count; ++i) // a colour is opaque by default
        parts[i] = float(luaL_optnumber(L, i + 1, std::is_same_v<T, Color> && i == 3 ? 1 : 0));
    std::memcpy(static_cast<void*>(&vector), parts, sizeof(T));
    PushVector(L, *Value(vector).AsVector());
    return 1;
}
} // namespace

void OpenVectors(lua_State* L) {
    AddKind(L, VectorKind,
            {{"__index", Safe<VectorIndex>},
             {"__newindex", Safe<VectorNewIndex>},
             {"__eq", Safe<VectorEqual>},
             {"__add", Safe<VectorAdd<1>>},
             {"__sub", Safe<VectorAdd<-1>>},
             {"__mul", Safe<VectorScale>},
             {"__tostring", Safe<VectorText>}});
    lua_register(L, "Vector2", Safe<MakeVector<Vector2>>);
    lua_register(L, "Vector3", Safe<MakeVector<Vector3>>);
    lua_register(L, "Vector4", Safe<MakeVector<Vector4>>);
    lua_register(L, "Quaternion", Safe<MakeVector<Quaternion>>);
    lua_register(L, "Color", Safe<MakeVector<Color>>);
    lua_register(L, "Rect", Safe<MakeVector<engine::Rect>>);
}

} // namespace engine::script
