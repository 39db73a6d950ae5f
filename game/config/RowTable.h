// The rows of one table, in order and by id. It is filled once; a look-up costs one multiplication and mostly one
// memory access.
#pragma once
#include "engine/base/Ptr.h"

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

class RowIndex { // finds entries that begin with their id
public:
    explicit RowIndex(size_t count);
    const int* FindEntry(int id) const { // null when there is none
        for (uint32_t i = First(id);; i = (i + 1) & mask_)
            if (const int* entry = slots_[i]; !entry || *entry == id) return entry;
    }
    void Remove(int id);

protected:
    void Add(const int* entry);
    void Finish(); // once all are in

private:
    uint32_t First(int id) const { return uint32_t(id) * factor_ >> shift_; }
    std::unique_ptr<const int*[]> slots_;
    uint32_t mask_, shift_ = 31, factor_ = 0x9E3779B9u;
    size_t displaced_ = 0; // the sum of the distances between all entries and their first slots
};

template <class T> class RowTable : public RowIndex {
public:
    using value_type = std::pair<int, engine::Ptr<T>>;
    using const_iterator = const value_type*;

    // If ids repeat, the last row counts, in the place of the first.
    template <class Rows> explicit RowTable(const Rows& rows) : RowIndex(rows.size()) {
        rows_.reserve(rows.size());
        for (auto& row : rows) {
            auto shared = std::static_pointer_cast<T>(row);
            if (auto* known = Entry(row->id))
                const_cast<value_type*>(known)->second = std::move(shared);
            else
                Add(&rows_.emplace_back(row->id, std::move(shared)).first);
        }
        Finish();
    }
    RowTable(const RowTable&) = delete; // the index points into the list

    const engine::Ptr<T>* Find(int id) const { // null when there is none
        auto* entry = Entry(id);
        return entry ? &entry->second : nullptr;
    }
    bool contains(int id) const { return FindEntry(id); }

    // Iterates in the order of the table: for (auto& [id, row] : table)
    const_iterator begin() const { return rows_.data(); }
    const_iterator end() const { return rows_.data() + rows_.size(); }
    const_iterator nth(size_t n) const { return n < size() ? begin() + n : end(); }
    size_t size() const { return rows_.size(); }
    bool empty() const { return rows_.empty(); }

private:
    static_assert(std::is_standard_layout_v<value_type>); // so an entry's address is that of its id
    const value_type* Entry(int id) const { return reinterpret_cast<const value_type*>(FindEntry(id)); }
    std::vector<value_type> rows_;
};
