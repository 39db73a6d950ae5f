// A queue that is still a list: entries can be removed from the middle.
#pragma once
#include <utility>
#include <vector>

namespace TolvanEngine::DataStructures {

template <class T> class BetterQueue : public std::vector<T> {
public:
    using std::vector<T>::vector;
    void Enqueue(T item) { this->push_back(std::move(item)); }
    T Dequeue() { // throws if it is empty, like Peek
        T first = std::move(this->at(0));
        this->erase(this->begin());
        return first;
    }
    T& Peek() { return this->at(0); }
};

} // namespace TolvanEngine::DataStructures
