// How values look in scripts. Numbers, texts and functions are Lua's own; a list that a method answers is a table.
// Objects, vectors, and everything that has members of its own are handles. Only the sources below include this:
//
//   Values.cpp   to the stack and back, objects, functions of scripts
//   Things.cpp   what has members or items: records, lists and maps
//   Vectors.cpp  vectors and colours
#pragma once
#include "engine/script/State.h"

namespace engine::script {

constexpr const char *ObjectKind = "object", *VectorKind = "vector", *ThingKind = "thing";
constexpr int Deepest = 32;     // tables within tables
constexpr size_t PerValue = 30; // instructions that handing over one value counts as

std::string_view TextAt(lua_State* L, int index); // "" for anything else
// How many items a table has as a list: its names are 1, 2 and so on, and then perhaps the count "n" that `table.pack`
// leaves. -1 with any other names.
lua_Integer ListSize(lua_State* L, int table);
// A kind of handle, and what scripts do with it.
void AddKind(lua_State* L, const char* name, std::initializer_list<luaL_Reg> functions);

// ---- things
// What a script reads by `hero.Skills[2]` is no copy of that skill but a thing: what it writes there is written in the
// hero. The thing holds the hero as its `Root`, and two steps from there: to the member `Skills`, and to its second
// item.
struct Step {
    const Type* of = nullptr;             // the whole that this step leads into
    const Setting* setting = nullptr;     // of an object
    const Type::Member* member = nullptr; // of a record
    size_t item = 0;                      // of a list
    Value key;                            // of a map
};
struct Thing {
    std::shared_ptr<Root> root;
    std::vector<Step> path;
    const Type* type = nullptr; // none for what has no members: an action, a routine
};
inline bool HasParts(const Type& type) {
    return type.kind == Type::Record || type.kind == Type::List || type.kind == Type::Map;
}
void* Find(const Thing& thing); // raises an error once it is gone
void PushThing(lua_State* L, Thing thing);
// What lies at `at`: a part that has parts of its own stays in place, anything else is its value.
void PushPart(lua_State* L, const Thing& whole, Step step, const Type& type, void* at);
// Writes the value at `index` of the stack to `at`. Tables fill lists, records and maps.
void Assign(lua_State* L, int index, const Type& type, void* at, int depth = 0);
void OpenThings(lua_State* L);

// ---- vectors
void PushVector(lua_State* L, const Value::Numbers& numbers);
void OpenVectors(lua_State* L);

} // namespace engine::script
