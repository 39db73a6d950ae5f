// A stack that forgets its oldest entry when it is full.
#pragma once
#include <algorithm>
#include <deque>
#include <stdexcept>
#include <utility>

namespace TolvanEngine::DataStructures {

template <class T> class MaxStack {
public:
    explicit MaxStack(int maxSize) : _limit(size_t(std::max(maxSize, 1))) {}

    void Push(T value) {
        if (_list.size() == _limit) _list.pop_back();
        _list.push_front(std::move(value));
    }
    T Pop() {
        T top = Peek();
        _list.pop_front();
        return top;
    }
    const T& Peek() const {
        if (_list.empty()) throw std::logic_error("The Stack is empty");
        return _list.front();
    }
    void Clear() { _list.clear(); }
    int Count() const { return int(_list.size()); }
    bool IsTop(const T& value) const { return !_list.empty() && _list.front() == value; }
    bool Contains(const T& value) const { return std::ranges::find(_list, value) != _list.end(); }

    auto begin() const { return _list.begin(); } // the newest
    auto end() const { return _list.end(); }

private:
    size_t _limit;
    std::deque<T> _list; // newest first
};

} // namespace TolvanEngine::DataStructures
