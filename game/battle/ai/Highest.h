// All entries of a list that have the highest score, in their order. Scores are compared exactly.
#pragma once
#include <optional>
#include <vector>

template <class T, class Score> std::vector<T> Highest(const std::vector<T>& list, Score score) {
    std::vector<T> best;
    std::optional<decltype(score(list[0]))> highest;
    for (const T& entry : list) {
        const auto value = score(entry);
        if (!highest || value > *highest) {
            highest = value;
            best.clear();
        }
        if (value == *highest) best.push_back(entry);
    }
    return best;
}
