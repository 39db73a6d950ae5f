// Sorts by a key; what has equal keys keeps its order. Several keys make a tuple, a minus sign turns a number's order:
//   SortBy(heroes, [](auto& hero) { return std::tuple(-hero->Level, hero->Id); });
#pragma once
#include <algorithm>

namespace engine {

template <class List, class Key> void SortBy(List& list, Key key) {
    std::stable_sort(list.begin(), list.end(), [&](const auto& a, const auto& b) { return key(a) < key(b); });
}

} // namespace engine
