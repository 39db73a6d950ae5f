// Sorts by a key; equal keys keep their order. For several keys return a tuple; a minus sign reverses a number's order:
//   SortBy(heroes, [](auto& hero) { return std::tuple(-hero->Level, hero->Id); });
#pragma once
#include <algorithm>

namespace engine {

template <class List, class Key> void SortBy(List& list, Key key) {
    std::stable_sort(list.begin(), list.end(), [&](const auto& a, const auto& b) { return key(a) < key(b); });
}

} // namespace engine
