// Iterates over a list without allocating.
#pragma once
#include <span>
#include <vector>

class GCFreeEnumeratorFix {
public:
    template <class T> static std::span<const T> Each(const std::vector<T>& collection) { return collection; }
};
