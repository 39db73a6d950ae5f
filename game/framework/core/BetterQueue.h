// A queue that is still a list: an entry can be taken out of its middle.
#pragma once
#include <utility>
#include <vector>

namespace TolvanEngine::DataStructures {

template <class T> class BetterQueue : public std::vector<T> {
public:
    using std::vector<T>::vector;
    void Enqueue(T item) { this->push_back(std::move(item)); }
    T Dequeue() { // an error when it is empty, as Peek
        T first = std::move(this->at(0));
        this->erase(this->begin());
        return first;
    }
    T& Peek() { return this->at(0); }
};

} // namespace TolvanEngine::DataStructures
