#include "engine/base/OrderedMap.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <new>

namespace engine {

// The table is at most half full, so a search is short and always ends at an empty slot. Slots and order are one block.
static_assert(sizeof(void*) == 8);
constinit const OrderedIndex::Slot OrderedIndex::none_[2];

OrderedIndex::~OrderedIndex() {
    if (capacity_) std::free(slots_);
}

OrderedIndex::Node* OrderedIndex::Nth(size_t n) const {
    if (n >= count_) return nullptr;
    size_t i = first_;
    if (end_ - first_ == count_) return order_[i + n]; // no gaps
    for (;;)
        if (Node* node = Next(i); n-- == 0) return node;
}

void OrderedIndex::Reserve(size_t count) {
    if (count <= capacity_) return;
    if (count > 0x40000000) throw std::length_error("map too large");
    Rebuild(std::bit_ceil(std::max(count, size_t(4))) * 2);
}

void OrderedIndex::Add(Node* node, uint32_t hash) {
    node->hash = hash;
    if (freed_ && !freed_->empty()) {
        node->position = freed_->back();
        freed_->pop_back();
        first_ = std::min(first_, size_t(node->position));
    } else {
        // Full, or more gaps than entries: close the gaps, and grow if there are only a few.
        if (end_ == capacity_ || (!freed_ && end_ - count_ > count_ + 8)) {
            if (count_ * 2 >= capacity_)
                Reserve(size_t(capacity_) + 1);
            else
                Rebuild(size_t(mask_) + 1);
        }
        node->position = end_++;
    }
    order_[node->position] = node;
    ++count_;
    dense_ = count_ == end_ ? end_ : 0;
    Enter(node);
}

void OrderedIndex::Remove(Node* node) {
    size_t hole = node->hash >> shift_;
    while (slots_[hole].node != node) hole = (hole + 1) & mask_;
    // Move back the entries that a search could no longer reach past the hole.
    for (size_t i = (hole + 1) & mask_; slots_[i].node; i = (i + 1) & mask_) {
        size_t home = slots_[i].hash >> shift_;
        if (((i - home) & mask_) < ((i - hole) & mask_)) continue;
        slots_[hole] = slots_[i];
        hole = i;
    }
    slots_[hole] = {};

    order_[node->position] = nullptr;
    --count_;
    if (freed_)
        freed_->push_back(node->position);
    else if (count_ == 0)
        end_ = 0;
    FindGaps();
}

void OrderedIndex::FindGaps() {
    dense_ = count_ == end_ ? end_ : 0;
    if (count_ == 0)
        first_ = end_;
    else
        while (!order_[first_]) ++first_;
}

void OrderedIndex::Enter(Node* node) {
    size_t i = node->hash >> shift_;
    while (slots_[i].node) i = (i + 1) & mask_;
    slots_[i] = {node, node->hash};
}

void OrderedIndex::Rebuild(size_t slots) {
    size_t capacity = slots / 2;
    void* block = std::calloc(1, slots * sizeof(Slot) + capacity * sizeof(Node*)); // all slots empty
    if (!block) throw std::bad_alloc();
    Slot* oldSlots = std::exchange(slots_, static_cast<Slot*>(block));
    Node** oldOrder = std::exchange(order_, reinterpret_cast<Node**>(slots_ + slots));
    uint32_t oldEnd = std::exchange(end_, 0), oldCapacity = std::exchange(capacity_, uint32_t(capacity));
    shift_ = uint32_t(32 - std::countr_zero(slots));
    mask_ = uint32_t(slots - 1);
    first_ = 0;
    for (uint32_t i = 0; i < oldEnd; ++i) {
        Node* node = oldOrder[i];
        if (!node && !freed_) continue; // reused places keep their numbers
        if (node) {
            node->position = end_;
            Enter(node);
        }
        order_[end_++] = node;
    }
    FindGaps();
    if (oldCapacity) std::free(oldSlots);
}

void OrderedIndex::Swap(OrderedIndex& other) noexcept {
    std::swap(slots_, other.slots_);
    std::swap(order_, other.order_);
    std::swap(shift_, other.shift_);
    std::swap(mask_, other.mask_);
    std::swap(first_, other.first_);
    std::swap(end_, other.end_);
    std::swap(capacity_, other.capacity_);
    std::swap(count_, other.count_);
    std::swap(dense_, other.dense_);
    std::swap(freed_, other.freed_);
}

void ThrowNoKey(std::string_view key) { throw std::out_of_range("no entry \"" + std::string(key) + "\" in the map"); }
void ThrowNoKey(int64_t key) { throw std::out_of_range("no entry " + std::to_string(key) + " in the map"); }

} // namespace engine
