// A snapshot of a hero's values in a battle, as the daily report sends it, and a way for developers to check one
// against the tables.
#pragma once
#include "game/Common.h"

class RoleNews;

class BattleValueTools {
public:
    using Snapshot = OrderedMap<std::string, std::string>;
    using Properties = OrderedMap<int, float>;

    // The keys: "b0" to "b3" the mission's factors, "id", "lv", "r." shown and "e." extra values, "0" to "5" marks, and
    // the rows of its buffs, weapons and equipment with their stacks or levels.
    static Snapshot Add(RoleNews& hero);
    // Computes the shown values anew and writes to the error log how far off they are. Returns 1.
    static int CheckRoleDic(const Snapshot& snapshot);

    static float StrToFloatProperty(const std::string& text, int level);        // "base|growth"
    static void AddProperty(Properties& properties, int property, float value); // of the four shown values only
};
