// Helpers for sequences, arrays of fixed length, collections, queues, ordered values and callbacks. Functions that
// return several elements return a new list.
#pragma once
#include "game/shelf/extensions/ListExtensions.h"

#include <deque>
#include <ranges>

namespace TolvanEngine::Extensions {

template <class S>
concept Sequence = std::ranges::input_range<const S>;
template <class S> using ElementOf = std::remove_cvref_t<std::ranges::range_value_t<const S>>;

// ---- sequences
template <Sequence S> bool IsNullOrEmptyEnumerable(const S& sequence) { return sequence.begin() == sequence.end(); }
template <Sequence S, class F> void ForEach(const S& sequence, F action) { // the action may take the position, too
    int position = 0;
    for (auto& item : sequence)
        if constexpr (std::invocable<F&, decltype(item), int>)
            action(item, position++);
        else
            action(item);
}
template <Sequence S, class P, class F> void ForEachIf(const S& sequence, P predicate, F action) {
    for (auto& item : sequence)
        if (predicate(item)) action(item);
}
template <Sequence S, class P> int FindIndex(const S& sequence, P test) { // -1 if there is none
    int position = 0;
    for (auto& item : sequence) {
        if (test(item)) return position;
        ++position;
    }
    return -1;
}

// The last of several equals; throws for an empty sequence.
template <Sequence S, class F> ElementOf<S> MaxBy(const S& sequence, F score) {
    const ElementOf<S>* best = nullptr;
    for (auto& item : sequence)
        if (!best || !(score(item) < score(*best))) best = &item;
    if (!best) RaiseEmpty();
    return *best;
}
template <Sequence S, class F> ElementOf<S> MinBy(const S& sequence, F score) {
    const ElementOf<S>* best = nullptr;
    for (auto& item : sequence)
        if (!best || !(score(*best) < score(item))) best = &item;
    if (!best) RaiseEmpty();
    return *best;
}
// Despite its name, the element that the comparer (negative, 0, positive) puts first; the last of several equals.
template <Sequence S, class F> ElementOf<S> MaxOrDefault(const S& sequence, F comparer) {
    const ElementOf<S>* first = nullptr;
    for (auto& item : sequence)
        if (!first || comparer(*first, item) >= 0) first = &item;
    return first ? *first : ElementOf<S>();
}
template <Sequence S> ElementOf<S> RandomAt(const S& sequence) {
    return GetRandom(std::vector<ElementOf<S>>(sequence.begin(), sequence.end()));
}

template <class F, Sequence S> std::vector<F*> FilterByType(const S& sequence) { // the objects that are an F
    std::vector<F*> found;
    for (auto& item : sequence)
        if (item)
            if (auto* fits = dynamic_cast<F*>(&*item)) found.push_back(fits);
    return found;
}
template <Sequence S> std::vector<ElementOf<S>> ButFirst(const S& sequence) {
    std::vector<ElementOf<S>> list(sequence.begin(), sequence.end());
    if (!list.empty()) list.erase(list.begin());
    return list;
}
template <Sequence S> std::vector<ElementOf<S>> ButLast(const S& sequence) {
    std::vector<ElementOf<S>> list(sequence.begin(), sequence.end());
    if (!list.empty()) list.pop_back();
    return list;
}
template <Sequence S> std::vector<ElementOf<S>> RotateLeft(const S& sequence) { // moves the first to the end
    std::vector<ElementOf<S>> list(sequence.begin(), sequence.end());
    if (!list.empty()) std::ranges::rotate(list, list.begin() + 1);
    return list;
}
template <Sequence S> std::vector<ElementOf<S>> RotateRight(const S& sequence) { // moves the last to the start
    std::vector<ElementOf<S>> list(sequence.begin(), sequence.end());
    if (list.empty()) RaiseEmpty();
    std::ranges::rotate(list, list.end() - 1);
    return list;
}
template <Sequence S, class F> std::vector<ElementOf<S>> Sorted(const S& sequence, F comparison) { // negative: before
    std::vector<ElementOf<S>> list(sequence.begin(), sequence.end());
    std::ranges::stable_sort(list, [&](auto& a, auto& b) { return comparison(a, b) < 0; });
    return list;
}
template <Sequence S> std::vector<ElementOf<S>> NotNull(const S& sequence) {
    std::vector<ElementOf<S>> list(sequence.begin(), sequence.end());
    std::erase_if(list, [](auto& item) { return !item; });
    return list;
}
template <Sequence S> std::vector<ElementOf<S>> Except(const S& sequence, const Item<ElementOf<S>>& item) { // all equal
    std::vector<ElementOf<S>> list(sequence.begin(), sequence.end());
    std::erase(list, item);
    return list;
}
template <Sequence S> OrderedSet<ElementOf<S>> ToHashSet(const S& sequence) {
    OrderedSet<ElementOf<S>> set;
    for (auto& item : sequence) set.insert(item);
    return set;
}
template <Sequence S> std::string Dumped(const S& sequence) { return Listed(TextsOf(sequence), "", ", ", ""); }
template <Sequence S> std::string ListToString(const S& sequence) { return Listed(TextsOf(sequence), "[", ", ", "]"); }
template <Sequence S> std::string ToStringFull(const S& list) { return ListToString(list); } // for all but plain lists
std::string Format(const std::vector<uint8_t>& bytes);                                       // "{1,2,255,}"

// ---- arrays: their length is fixed, so `Add` and `Remove` return a new one. Given the address of an array, they
// replace it with the new one.
namespace ArrayExtensions {

using Extensions::All, Extensions::CheckBounds, Extensions::Count, Extensions::FirstOrDefault;
using Extensions::GetShuffledCopy, Extensions::Shuffle, Extensions::ToStringFull;

template <class T> T GetRandom(const std::vector<T>& array) { // throws if it is empty
    if (array.empty()) throw std::invalid_argument("array: Array is empty");
    return Extensions::GetRandom(array);
}
template <class T, std::predicate<const T&> P> int FindIf(const std::vector<T>& array, P predicate) {
    return FindIndex(array, predicate);
}
template <class T> int Find(const std::vector<T>& array, const Item<T>& item) { // -1 if there is none
    return FindIndex(array, [&](const T& one) { return one == item; });
}
template <class T> int IndexOf(const std::vector<T>& array, const Item<T>& item) { return Find(array, item); }

template <class T> std::vector<T> Add(std::vector<T> array, Item<T> value) {
    array.push_back(std::move(value));
    return array;
}
template <class T> void Add(std::vector<T>* array, Item<T> value) { array->push_back(std::move(value)); }
template <class T> std::vector<T> Remove(std::vector<T> array, int index) {
    if (!CheckBounds(array, index)) RaiseEmpty();
    array.erase(array.begin() + index);
    return array;
}
template <class T>
    requires(!std::same_as<T, int>) // a number is an index
std::vector<T> Remove(const std::vector<T>& array, const Item<T>& value) {
    int index = Find(array, value);
    return index < 0 ? array : Remove(array, index);
}
template <class T, class What> void Remove(std::vector<T>* array, const What& what) { *array = Remove(*array, what); }

template <class T> bool CanMoveBack(const std::vector<T>& array, const Item<T>& value) {
    return Find(array, value) > 0;
}
template <class T> bool CanMoveForw(const std::vector<T>& array, const Item<T>& value) {
    int index = Find(array, value);
    return index >= 0 && index < int(array.size()) - 1;
}
template <class T> void MoveBack(std::vector<T>& array, const Item<T>& value) { // one place toward the start
    if (int i = Find(array, value); i > 0) std::swap(array[size_t(i)], array[size_t(i - 1)]);
}
template <class T> void MoveForw(std::vector<T>& array, const Item<T>& value) {
    if (CanMoveForw(array, value)) {
        size_t i = size_t(Find(array, value));
        std::swap(array[i], array[i + 1]);
    }
}
template <class T> void Clear(std::vector<T>& array) { std::ranges::fill(array, T()); }

} // namespace ArrayExtensions

// ---- collections, queues and ordered values
template <class C> bool IsEmpty(const C& collection) { return collection.empty(); }
template <class C> bool IsNullOrEmptyCollection(const C& collection) { return collection.empty(); }
template <class C, Sequence S> void AddRange(C& collection, const S& others) {
    for (auto& item : others)
        if constexpr (requires { collection.push_back(item); })
            collection.push_back(item);
        else
            collection.insert(item);
}
template <class T, class P> void Filter(std::deque<T>& queue, P test) { std::erase_if(queue, test); } // drops matches
template <class T> bool Any(const std::deque<T>& queue) { return !queue.empty(); }
template <class T> bool Between(const T& value, const Item<T>& lower, const Item<T>& upper) {
    return !(value < lower) && !(upper < value);
}
template <class T> bool StrictlyBetween(const T& value, const Item<T>& lower, const Item<T>& upper) {
    return lower < value && value < upper;
}

// ---- iterations in progress

// The rest of an iteration, as T. Walking this advances `at`, so a second loop continues where the first one stopped.
template <class T, std::input_iterator I> auto AsEnumerable(I& at, I end) {
    struct Step {
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        I *at, end;
        T operator*() const { return T(**at); }
        Step& operator++() {
            ++*at;
            return *this;
        }
        void operator++(int) { ++*at; }
        bool operator==(std::default_sentinel_t) const { return *at == end; }
    };
    return std::ranges::subrange(Step{&at, end}, std::default_sentinel);
}
template <std::forward_iterator I> I Clone(const I& at) { return at; } // advances independently

// ---- callbacks: an empty one is ignored
template <class... A> void SafeInvoke(const Action<A...>& callback, Item<A>... arguments) { callback(arguments...); }

} // namespace TolvanEngine::Extensions
