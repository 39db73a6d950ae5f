#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "engine/base/Vector.h"
#include "engine/object/Object.h"

#include <gtest/gtest.h>
#include <list>
#include <random>

using namespace engine;

namespace {

template <class Map> std::string Walk(const Map& map) {
    std::string keys;
    for (auto& [key, value] : map) keys += std::to_string(key) + " ";
    return keys;
}

TEST(OrderedMap, OverwritingKeepsThePlaceAndAddingAgainGoesToTheEnd) {
    OrderedMap<int, int> map{{1, 10}, {2, 20}, {3, 30}};
    map[1] = 11;
    map.erase(2);
    map[2] = 21;
    EXPECT_EQ(Walk(map), "1 3 2 ");
    EXPECT_EQ(map.at(1), 11);
    EXPECT_EQ(map.nth(2)->first, 2);
    EXPECT_THROW(map.at(4), std::out_of_range);
}

TEST(OrderedMap, ReusingMapGivesAwayThePlaceThatWasFreedLast) {
    ReusingMap<char, int> map;
    for (char c : std::string("abc")) map[c] = 1;
    map.erase('a');
    map.erase('b');
    map['d'] = 1;
    map['e'] = 1;
    auto copy = map;
    std::string keys, copied;
    for (auto& entry : map) keys += entry.first;
    for (auto& entry : copy) copied += entry.first;
    EXPECT_EQ(keys, "edc");
    EXPECT_EQ(copied, keys);

    map.erase('e'); // the first place is free while the table grows
    map.reserve(100);
    EXPECT_EQ(map.begin()->first, 'd');
    map['f'] = 1;
    EXPECT_EQ(map.begin()->first, 'f');

    for (char c : std::string("fdc")) map.erase(c); // all places are free while the table grows
    map.reserve(1000);
    map['g'] = 1;
    ASSERT_NE(map.begin(), map.end());
    EXPECT_EQ(map.begin()->first, 'g');
}

// Compared with a list that keeps order the slow way, with many removals, growth and clearing.
TEST(OrderedMap, AgreesWithASlowListOverRandomChanges) {
    std::mt19937 random(7);
    OrderedMap<std::string, int> map;
    std::list<std::pair<std::string, int>> list;
    for (int step = 0; step < 60000; ++step) {
        int range = step / 10000 % 2 ? 20 : 600;
        std::string key = "key" + std::to_string(random() % unsigned(range));
        auto found = std::find_if(list.begin(), list.end(), [&](auto& entry) { return entry.first == key; });
        ASSERT_EQ(map.contains(key), found != list.end());
        if (random() % 5 < 3) {
            map[key] = step;
            if (found != list.end())
                found->second = step;
            else
                list.emplace_back(key, step);
        } else {
            ASSERT_EQ(map.erase(key), found != list.end());
            if (found != list.end()) list.erase(found);
        }
        if (random() % 20000 == 0) map.clear(), list.clear();
        if (step % 97) continue;
        ASSERT_EQ(map.size(), list.size());
        ASSERT_TRUE(std::equal(map.begin(), map.end(), list.begin(), list.end(),
                               [](auto& a, auto& b) { return a.first == b.first && a.second == b.second; }));
        if (!list.empty()) ASSERT_EQ(map.nth(list.size() - 1)->first, list.back().first);
    }
}

TEST(OrderedMap, ReferencesAndWalksSurviveChanges) {
    OrderedMap<int, std::string> map{{0, "zero"}};
    std::string& zero = map[0];
    for (int i = 1; i < 1000; ++i) map[i] = zero;
    EXPECT_EQ(&zero, &map[0]);

    for (auto it = map.begin(); it != map.end();) it = it->first % 3 ? map.erase(it) : std::next(it);
    EXPECT_EQ(map.size(), 334u);
    int met = 0;
    for (auto& [key, value] : map) {
        int next = key + 3;
        ++met;
        map.erase(next);
        if (key < 30) map[key + 10000] = "new";
    }
    EXPECT_GE(met, 167);
    for (auto& entry : map) {
        (void)entry;
        map.clear();
    }
    EXPECT_TRUE(map.empty());
}

TEST(OrderedSet, IgnoresRepeatsAndTellsCloseVectorsApart) {
    OrderedSet<std::string> names{"b", "a", "b"};
    EXPECT_TRUE(names.contains(std::string_view("abc").substr(0, 1)));
    EXPECT_EQ(names, (OrderedSet<std::string>{"b", "a"}));

    Vector2 cell{3, 0}, close{3, 0.000001f};
    EXPECT_TRUE(cell == close);
    OrderedSet<Vector2> cells{cell, close, {3, -0.0f}};
    EXPECT_EQ(cells.size(), 2u);
}

TEST(OrderedMap, KeepsKeysWhoseObjectIsGoneApart) {
    OrderedMap<Ref<Object>, int> map;
    Object stays;
    {
        Object a, b;
        map[&a] = 1;
        map[&b] = 2;
        map[&stays] = 3;
    }
    EXPECT_EQ(map.size(), 3u);
    EXPECT_EQ(map.at(&stays), 3);
    auto it = map.begin();
    EXPECT_FALSE(it->first);
    EXPECT_EQ(map.erase(it)->second, 2);

    auto row = New<int>(5);
    OrderedSet<Ptr<int>> rows{row, New<int>(5), row};
    EXPECT_EQ(rows.size(), 2u);
}

} // namespace
