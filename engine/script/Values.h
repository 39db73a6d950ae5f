// How values appear in scripts. Numbers, texts and functions are Lua's own; a list that a method returns is a table.
// Objects, vectors, and everything with members are handles. Only the sources below include this:
//
//   Values.cpp   conversion to and from the stack, objects, functions of scripts
//   Things.cpp   everything with members or items: records, lists and maps
//   Vectors.cpp  vectors and colours
#pragma once
#include "engine/script/State.h"

namespace engine::script {

constexpr const char *ObjectKind = "object", *VectorKind = "vector", *ThingKind = "thing";
constexpr int Deepest = 32;     // tables within tables
constexpr size_t PerValue = 30; // how many instructions passing one value counts as

std::string_view TextAt(lua_State* L, int index); // "" for anything else
// How many items a table has as a list: its keys are 1, 2 and so on, and perhaps the count "n" that `table.pack` adds.
// -1 if it has any other keys.
lua_Integer ListSize(lua_State* L, int table);
// Adds a kind of handle, with the functions that scripts use on it.
void AddKind(lua_State* L, const char* name, std::initializer_list<luaL_Reg> functions);

// ---- things
// What a script gets from `hero.Skills[2]` isn't a copy of that skill but a "thing": writing to it changes the hero. It
// holds the hero as its `Root`, and two steps from there: to the member `Skills`, and to its second item.
struct Step {
    const Type* of = nullptr;             // the type that this step starts from
    const Setting* setting = nullptr;     // for an object
    const Type::Member* member = nullptr; // for a record
    size_t item = 0;                      // for a list
    Value key;                            // for a map
};
struct Thing {
    std::shared_ptr<Root> root;
    std::vector<Step> path;
    const Type* type = nullptr; // null for what has no members: an action, a routine
};
inline bool HasParts(const Type& type) {
    return type.kind == Type::Record || type.kind == Type::List || type.kind == Type::Map;
}
void* Find(const Thing& thing); // throws once it is gone
void PushThing(lua_State* L, Thing thing);
// Pushes what is at `at`: as a thing if it has parts of its own, otherwise as a value.
void PushPart(lua_State* L, const Thing& whole, Step step, const Type& type, void* at);
// Writes the value at `index` of the stack to `at`. Tables fill lists, records and maps.
void Assign(lua_State* L, int index, const Type& type, void* at, int depth = 0);
void OpenThings(lua_State* L);

// ---- vectors
void PushVector(lua_State* L, const Value::Numbers& numbers);
void OpenVectors(lua_State* L);

} // namespace engine::script
