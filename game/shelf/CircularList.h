// A list of fixed capacity in which a new item overwrites the oldest one. Index 0 is the oldest.
#pragma once
#include <algorithm>
#include <utility>
#include <vector>

template <class T> class CircularList {
public:
    explicit CircularList(int capacity) : m_Elements(size_t(std::max(capacity, 1))) {}

    int Capacity() const { return int(m_Elements.size()); }
    int Count() const { return m_Count; }
    int HeadIndex() const { return m_First; }

    void Add(T item) {
        (*this)[m_Count] = std::move(item);
        if (m_Count == Capacity())
            m_First = (m_First + 1) % Capacity();
        else
            ++m_Count;
    }
    T& operator[](int i) { return m_Elements[size_t(i + m_First) % m_Elements.size()]; }
    const T& operator[](int i) const { return m_Elements[size_t(i + m_First) % m_Elements.size()]; }
    void Clear() { Reset(0, 0); } // the items stay in the array

    std::vector<T>& GetArray() { return m_Elements; } // in storage order
    void Reset(int headIndex, int count) {
        m_First = headIndex;
        m_Count = count;
    }

private:
    int m_First = 0, m_Count = 0;
    std::vector<T> m_Elements;
};
