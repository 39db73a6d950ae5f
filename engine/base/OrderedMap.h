// Maps and sets that are iterated in the order of insertion.
//
// Overwriting a value keeps its place; what is removed and added again goes to the end. Look-up takes constant time.
// Text keys are found by any text without making a std::string. References to keys and values stay valid until their
// own entry is removed, whatever else is added or removed. Entries may be added and removed during a walk: a removed
// entry is no longer visited, a new one may or may not be. To be sure to visit every entry, walk a copy.
//
// `ReusingMap` orders differently: a new entry takes the place that was freed last, or goes to the end if none is free.
#pragma once
#include "engine/base/Hash.h"
#include <initializer_list>
#include <iterator>
#include <memory>
#include <stdexcept>
#include <tuple>
#include <utility>
#include <vector>

namespace engine {

// The part that doesn't depend on the types of key and value: a hash table of entries it doesn't own, in order.
class OrderedIndex {
public:
    struct Node {
        uint32_t position = 0, hash = 0;
    };

    explicit OrderedIndex(bool reusePlaces = false) {
        if (reusePlaces) freed_ = std::make_unique<std::vector<uint32_t>>();
    }
    OrderedIndex(const OrderedIndex&) = delete;
    ~OrderedIndex();

    template <class Same> Node* Find(uint32_t hash, const Same& same) const {
        for (size_t i = hash >> shift_;; i = (i + 1) & mask_) {
            const Slot& slot = slots_[i];
            if (!slot.node) return nullptr;
            if (slot.hash == hash && same(slot.node)) return slot.node;
        }
    }
    // The entry at this position, or the next one after it; moves the position past that entry.
    Node* Next(size_t& position) const {
        if (position < dense_) [[likely]] {
            Node* node = order_[position++];
            __builtin_assume(node != nullptr); // saves loops a comparison with the end
            return node;
        }
        while (position < end_)
            if (Node* node = order_[position++]) return node;
        return nullptr;
    }
    Node* Nth(size_t n) const;
    Node* First(size_t& position) const {
        position = first_;
        return Next(position);
    }
    size_t Count() const { return count_; }
    bool ReusesPlaces() const { return freed_ != nullptr; }

    void Reserve(size_t count);
    void Add(Node* node, uint32_t hash); // `node` must not be in it yet
    void Remove(Node* node);
    void Swap(OrderedIndex& other) noexcept;

private:
    struct Slot {
        Node* node = nullptr;
        uint32_t hash = 0;
    };
    static const Slot none_[2];

    void Rebuild(size_t slots);
    void Enter(Node* node);
    void FindGaps();

    Slot* slots_ = const_cast<Slot*>(none_); // none_ itself is never written
    Node** order_ = nullptr;                 // in the same block of memory; removed entries leave gaps
    uint32_t shift_ = 31, mask_ = 1;
    uint32_t end_ = 0, capacity_ = 0, count_ = 0;
    uint32_t dense_ = 0;                           // like end_, but 0 when there are gaps
    size_t first_ = 0;                             // the place of the first entry in order_
    std::unique_ptr<std::vector<uint32_t>> freed_; // null unless freed places are reused
};

[[noreturn]] void ThrowNoKey(std::string_view key);
[[noreturn]] void ThrowNoKey(int64_t key);

// What map and set have in common. Entry is the pair or the key.
template <class K, class Entry> class OrderedEntries {
    struct Node : OrderedIndex::Node {
        template <class... A> explicit Node(A&&... a) : entry(std::forward<A>(a)...) {}
        Entry entry;
    };

    template <class E> class Iterator {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = std::remove_const_t<E>;
        using difference_type = std::ptrdiff_t;
        using pointer = E*;
        using reference = E&;

        Iterator() = default;
        operator Iterator<const E>() const
            requires(!std::is_const_v<E>)
        {
            return {index_, node_, position_};
        }
        E& operator*() const { return node_->entry; }
        E* operator->() const { return &node_->entry; }
        Iterator& operator++() {
            node_ = static_cast<Node*>(index_->Next(position_));
            return *this;
        }
        Iterator operator++(int) {
            Iterator old = *this;
            ++*this;
            return old;
        }
        friend bool operator==(const Iterator& a, const Iterator& b) { return a.node_ == b.node_; }

    private:
        friend class OrderedEntries;
        template <class> friend class Iterator;
        Iterator(const OrderedIndex* index, OrderedIndex::Node* node)
            : Iterator(index, node, node ? size_t(node->position) + 1 : 0) {}
        Iterator(const OrderedIndex* index, OrderedIndex::Node* node, size_t position)
            : index_(index), node_(static_cast<Node*>(node)), position_(position) {}
        const OrderedIndex* index_ = nullptr;
        Node* node_ = nullptr;
        size_t position_ = 0; // just after the node, which may be gone by the next step
    };

public:
    using key_type = K;
    using value_type = Entry;
    using size_type = size_t;
    using const_iterator = Iterator<const Entry>;
    using iterator = std::conditional_t<std::is_same_v<K, Entry>, const_iterator, Iterator<Entry>>;
    // What look-ups take: any text, if the keys are texts.
    using Key = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, const K&>;

    iterator begin() { return First(); }
    iterator end() { return {}; }
    const_iterator begin() const { return First(); }
    const_iterator end() const { return {}; }
    size_t size() const { return index_.Count(); }
    bool empty() const { return index_.Count() == 0; }

    iterator find(Key key) { return {&index_, Find(key, HashKey(key))}; }
    const_iterator find(Key key) const { return {&index_, Find(key, HashKey(key))}; }
    bool contains(Key key) const { return Find(key, HashKey(key)); }
    size_t count(Key key) const { return contains(key); }
    // The entry at this place of the order, from 0; end() when there are fewer. Fast as long as none was removed.
    iterator nth(size_t n) { return {&index_, index_.Nth(n)}; }
    const_iterator nth(size_t n) const { return {&index_, index_.Nth(n)}; }

    size_t erase(Key key) {
        Node* node = Find(key, HashKey(key));
        if (node) Delete(node);
        return node != nullptr;
    }
    iterator erase(const_iterator at) { // returns the next one
        size_t position = at.node_->position;
        Delete(at.node_);
        return At(position);
    }
    iterator erase(iterator at)
        requires(!std::is_same_v<iterator, const_iterator>)
    {
        return erase(const_iterator(at));
    }
    void clear() {
        OrderedIndex gone(index_.ReusesPlaces()); // the map is empty before the first destructor runs
        gone.Swap(index_);
        for (size_t i = 0; auto node = gone.Next(i);) delete static_cast<Node*>(node);
    }
    void reserve(size_t count) { index_.Reserve(count); }

protected:
    explicit OrderedEntries(bool reusePlaces) : index_(reusePlaces) {}
    ~OrderedEntries() { clear(); }

    Node* Find(Key key, uint32_t hash) const {
        return static_cast<Node*>(index_.Find(hash, [&](const OrderedIndex::Node* node) {
            return SameKey(KeyOf(static_cast<const Node*>(node)->entry), key);
        }));
    }
    template <class... A> std::pair<iterator, bool> Add(uint32_t hash, A&&... entry) {
        auto node = std::make_unique<Node>(std::forward<A>(entry)...);
        index_.Add(node.get(), hash);
        return {{&index_, node.release()}, true};
    }
    iterator Found(Node* node) { return {&index_, node}; }
    void Copy(const OrderedEntries& other) {
        index_.Reserve(other.size());
        for (auto it = other.begin(); it != other.end(); ++it) Add(it.node_->hash, *it);
    }
    void Swap(OrderedEntries& other) noexcept { index_.Swap(other.index_); }

private:
    static const K& KeyOf(const Entry& entry) {
        if constexpr (std::is_same_v<K, Entry>)
            return entry;
        else
            return entry.first;
    }
    iterator First() const {
        size_t position;
        auto node = index_.First(position);
        return {&index_, node, position};
    }
    iterator At(size_t position) const {
        auto node = index_.Next(position);
        return {&index_, node, position};
    }
    void Delete(Node* node) {
        index_.Remove(node);
        delete node;
    }
    OrderedIndex index_;
};

template <class K, class V> class OrderedMap : public OrderedEntries<K, std::pair<const K, V>> {
    using Base = OrderedEntries<K, std::pair<const K, V>>;

public:
    using mapped_type = V;
    using typename Base::Key, typename Base::iterator, typename Base::value_type;

    OrderedMap() : OrderedMap(false) {}
    OrderedMap(std::initializer_list<value_type> entries) : OrderedMap() {
        for (auto& entry : entries) insert(entry);
    }
    OrderedMap(const OrderedMap& other) : OrderedMap() { Base::Copy(other); }
    OrderedMap(OrderedMap&& other) noexcept : OrderedMap() { Base::Swap(other); }
    OrderedMap& operator=(OrderedMap other) noexcept {
        Base::Swap(other);
        return *this;
    }

    V& operator[](Key key) { return try_emplace(key).first->second; }
    V& at(Key key) { return const_cast<V&>(std::as_const(*this).at(key)); }
    const V& at(Key key) const { // throws when there is none
        if (auto* node = Base::Find(key, HashKey(key))) return node->entry.second;
        if constexpr (std::is_convertible_v<Key, std::string_view>)
            ThrowNoKey(std::string_view(key));
        else if constexpr (std::is_integral_v<K> || std::is_enum_v<K>)
            ThrowNoKey(int64_t(key));
        else
            ThrowNoKey(std::string_view());
    }

    // Makes the value only when the key is new.
    template <class... A> std::pair<iterator, bool> try_emplace(Key key, A&&... value) {
        uint32_t hash = HashKey(key);
        if (auto* node = Base::Find(key, hash)) return {Base::Found(node), false};
        return Base::Add(hash, std::piecewise_construct, std::forward_as_tuple(key),
                         std::forward_as_tuple(std::forward<A>(value)...));
    }
    template <class... A> std::pair<iterator, bool> emplace(Key key, A&&... value) {
        return try_emplace(key, std::forward<A>(value)...);
    }
    template <class A> std::pair<iterator, bool> insert_or_assign(Key key, A&& value) {
        auto result = try_emplace(key, std::forward<A>(value)); // leaves the value alone when the key is there
        if (!result.second) result.first->second = std::forward<A>(value);
        return result;
    }
    std::pair<iterator, bool> insert(const value_type& entry) { return try_emplace(entry.first, entry.second); }
    std::pair<iterator, bool> insert(value_type&& entry) { return try_emplace(entry.first, std::move(entry.second)); }

    // The same entries in the same order.
    friend bool operator==(const OrderedMap& a, const OrderedMap& b) {
        if (a.size() != b.size()) return false;
        for (auto i = a.begin(), j = b.begin(); i != a.end(); ++i, ++j)
            if (!SameKey(i->first, j->first) || !(i->second == j->second)) return false;
        return true;
    }

protected:
    explicit OrderedMap(bool reusePlaces) : Base(reusePlaces) {}
};

template <class K, class V> class ReusingMap : public OrderedMap<K, V> {
public:
    ReusingMap() : OrderedMap<K, V>(true) {}
    ReusingMap(const ReusingMap& other) : ReusingMap() { this->Copy(other); }
    ReusingMap(ReusingMap&& other) noexcept : ReusingMap() { this->Swap(other); }
    ReusingMap& operator=(ReusingMap other) noexcept {
        this->Swap(other);
        return *this;
    }
};

template <class K> class OrderedSet : public OrderedEntries<K, K> {
    using Base = OrderedEntries<K, K>;

public:
    using typename Base::Key, typename Base::iterator;

    OrderedSet() : Base(false) {}
    OrderedSet(std::initializer_list<K> keys) : OrderedSet() {
        for (auto& key : keys) insert(key);
    }
    OrderedSet(const OrderedSet& other) : OrderedSet() { Base::Copy(other); }
    OrderedSet(OrderedSet&& other) noexcept : OrderedSet() { Base::Swap(other); }
    OrderedSet& operator=(OrderedSet other) noexcept {
        Base::Swap(other);
        return *this;
    }

    std::pair<iterator, bool> insert(Key key) { // ignores a key that is there
        uint32_t hash = HashKey(key);
        if (auto* node = Base::Find(key, hash)) return {Base::Found(node), false};
        return Base::Add(hash, key);
    }
    std::pair<iterator, bool> emplace(Key key) { return insert(key); }

    friend bool operator==(const OrderedSet& a, const OrderedSet& b) { // the same keys in the same order
        if (a.size() != b.size()) return false;
        for (auto i = a.begin(), j = b.begin(); i != a.end(); ++i, ++j)
            if (!SameKey(*i, *j)) return false;
        return true;
    }
};

} // namespace engine
