// The properties of heroes and battle units, and a value for each of them.
#pragma once
#include "engine/base/Enumeration.h"

#include <array>
#include <bit>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <utility>

// The network records have an enumeration with the same name and numbers. 3 to 6 are computed from others when read.
ENUMERATION(PROPERTY, int, HPCURRENT = 1, HPSHOW = 3, ATKSHOW = 4, DEFSHOW = 5, MAGICDEFSHOW = 6, HP = 3000,
            HPPCT = 3002, ATK = 3003, ATKPCT = 3005, DEF = 3006, DEFPCT = 3008, MAGICDEF = 3009, MAGICDEFPCT = 3011,
            CRITCHANCE = 3012, CRITCOEFFICIENT = 3013, CRITDEF = 3014, CD = 3015, HURTMIN = 3017, HURTPLUS = 3018,
            HURTDEF = 3019, PHURTPLUS = 3020, PHURTDEF = 3021, MHURTPLUS = 3022, MHURTDEF = 3023, HUMANPLUS = 3027,
            BIOCHEMISTRYPLUS = 3028, MACHINEPLUS = 3029, HUMANDEF = 3033, BIOCHEMISTRYDEF = 3034, MACHINEDEF = 3035,
            HELPPLUS = 3036, BEARHELPPLUS = 3037, SKILLPLUS = 3038, NORMALSKILLPLUS = 3039, ZXCPLUS1 = 3040,
            NORMALSKILLDEF = 3042, ZXCDEF1 = 3043, SHIELD = 3045);

// A set of properties.
class PropertySet {
public:
    void insert(PROPERTY id) { bits_ |= BitOf(id); }
    bool contains(PROPERTY id) const { return bits_ & BitOf(id); }
    void merge(PropertySet other) { bits_ |= other.bits_; }

protected:
    static constexpr int Low = 7, High = 3000, Count = Low + 46;
    static constexpr int PlaceOf(PROPERTY id) { // -1 if it isn't a property
        const int n = int(id);
        return n >= 0 && n < Low ? n : n >= High && n < High + Count - Low ? n - High + Low : -1;
    }
    static constexpr uint64_t BitOf(PROPERTY id) { return PlaceOf(id) < 0 ? 0 : uint64_t(1) << PlaceOf(id); }

    uint64_t bits_ = 0;
};

// A map from property to value in one block: copying, reading and filling it never allocates. It is iterated in the
// order of the properties.
class PropertyDic : PropertySet {
    struct Entry {
        PROPERTY first;
        float second;
    };

    template <class D, class E> class Iterator {
    public:
        Iterator() = default;
        Iterator(D* dic, uint64_t left) : dic_(dic), left_(left) {}
        E& operator*() const { return dic_->entries_[size_t(std::countr_zero(left_))]; }
        E* operator->() const { return &**this; }
        Iterator& operator++() {
            left_ &= left_ - 1;
            return *this;
        }
        friend bool operator==(const Iterator& a, const Iterator& b) { return a.left_ == b.left_; }

    private:
        D* dic_ = nullptr;
        uint64_t left_ = 0;
    };

public:
    using key_type = PROPERTY;
    using mapped_type = float;
    using value_type = Entry;
    using iterator = Iterator<PropertyDic, Entry>;
    using const_iterator = Iterator<const PropertyDic, const Entry>;

    float& operator[](PROPERTY id) { // adds it with 0
        const int place = PlaceOf(id);
        if (place < 0) [[unlikely]]
            Refuse(id);
        Entry& entry = entries_[size_t(place)];
        if (!(bits_ >> place & 1)) {
            entry = {id, 0};
            bits_ |= uint64_t(1) << place;
        }
        return entry.second;
    }
    float Get(PROPERTY id) const { return contains(id) ? entries_[size_t(PlaceOf(id))].second : 0; } // 0 without one
    using PropertySet::contains;
    const PropertySet& Keys() const { return *this; }
    size_t size() const { return size_t(std::popcount(bits_)); }
    bool empty() const { return !bits_; }
    size_t erase(PROPERTY id) {
        const bool held = contains(id);
        bits_ &= ~BitOf(id);
        return held;
    }
    void clear() { bits_ = 0; }

    iterator find(PROPERTY id) { return {this, From(id)}; }
    const_iterator find(PROPERTY id) const { return {this, From(id)}; }
    iterator begin() { return {this, bits_}; }
    iterator end() { return {}; }
    const_iterator begin() const { return {this, bits_}; }
    const_iterator end() const { return {}; }

private:
    [[noreturn, gnu::cold, gnu::noinline]] static void Refuse(PROPERTY id) {
        throw std::out_of_range("no property: " + std::to_string(int(id)));
    }
    uint64_t From(PROPERTY id) const { return contains(id) ? bits_ >> PlaceOf(id) << PlaceOf(id) : 0; }

    std::array<Entry, Count> entries_{};
};
