// Helpers for lists and for maps that keep their order. If the element asked for doesn't exist, they return an empty
// one: null, 0 or "". Random choices are for effects only: no rule may depend on them.
//
// A list is also a stack; its last element is the top.
#pragma once
#include "engine/base/Random.h"
#include "game/shelf/extensions/StringExtensions.h"

#include <algorithm>

namespace TolvanEngine::Extensions {

int RandomIndex(int count);                             // 0 to count - 1
[[noreturn]] void RaiseEmpty();                         // the list has no element to return
[[noreturn]] void RaiseSameKey(const std::string& key); // two maps disagree about it
std::string Listed(const std::vector<std::string>& texts, std::string_view open, std::string_view separator,
                   std::string_view close); // "[]" for an empty list
template <class List> std::vector<std::string> TextsOf(const List& list) {
    std::vector<std::string> texts;
    for (auto& item : list) texts.push_back(TextOf(item));
    return texts;
}

template <class T> using Item = std::type_identity_t<T>; // lets an argument convert to the list's T

// ---- the list as a stack
template <class T> void Push(std::vector<T>& list, Item<T> item) { list.push_back(std::move(item)); }
template <class T> const T& Peek(const std::vector<T>& list) {
    if (list.empty()) RaiseEmpty();
    return list.back();
}
template <class T> T Pop(std::vector<T>& list) {
    T top = Peek(list);
    list.pop_back();
    return top;
}

// ---- finding
template <class T, std::predicate<const T&> P> T FirstOrDefault(const std::vector<T>& list, P predicate) {
    auto found = std::ranges::find_if(list, predicate);
    return found == list.end() ? T() : *found;
}
template <class T> T FirstOrDefault(const std::vector<T>& list) { return list.empty() ? T() : list.front(); }
template <class T> T Last(const std::vector<T>& list) { return list.empty() ? T() : list.back(); }
template <class T, std::predicate<const T&> P> T Find(const std::vector<T>& list, P predicate) {
    return FirstOrDefault(list, predicate);
}
template <class T> T FindByName(const std::vector<T>& list, std::string_view name) {
    return FirstOrDefault(list, [name](const T& item) { return item && item->Name() == name; });
}
template <class T> T FindByType(const std::vector<T>& list, const engine::ClassInfo& type) { // exactly that class
    return FirstOrDefault(list, [&](const T& item) { return item && &item->Class() == &type; });
}
template <class T> T GetRandom(const std::vector<T>& list) {
    return list.empty() ? T() : list[size_t(RandomIndex(int(list.size())))];
}

// ---- queries
template <class T> bool Contains(const std::vector<T>& list, const Item<T>& item) {
    return std::ranges::find(list, item) != list.end();
}
template <class T> bool ContainsAll(const std::vector<T>& list, const std::vector<T>& others) {
    return std::ranges::all_of(others, [&](const T& item) { return Contains(list, item); });
}
template <class T> bool Matches(const std::vector<T>& list, const std::vector<T>& other) { return list == other; }
template <class T> bool MatchesAnyOrder(const std::vector<T>& list, const std::vector<T>& other) { // counts may differ
    return list.size() == other.size() && ContainsAll(list, other) && ContainsAll(other, list);
}
template <class T, std::predicate<const T&> P> int Count(const std::vector<T>& list, P predicate) {
    return int(std::ranges::count_if(list, predicate));
}
template <class T, std::predicate<const T&> P> bool All(const std::vector<T>& list, P predicate) {
    return std::ranges::all_of(list, predicate);
}
template <class T, std::predicate<const T&> P> bool Any(const std::vector<T>& list, P predicate) {
    return std::ranges::any_of(list, predicate);
}
template <class T> bool Any(const std::vector<T>& list) { return !list.empty(); }
template <class T> bool IsNullOrEmpty(const std::vector<T>& list) { return list.empty(); }
template <class T> bool CheckBounds(const std::vector<T>& list, int index) {
    return index >= 0 && index < int(list.size());
}

// ---- changing
template <class T> void AddUnique(std::vector<T>& list, Item<T> item) {
    if (!Contains(list, item)) list.push_back(std::move(item));
}
template <class T> void AddRangeUnique(std::vector<T>& list, const std::vector<T>& others) {
    for (auto& item : others) AddUnique(list, item);
}
template <class T, std::predicate<const T&> P> void RemoveAllBut(std::vector<T>& list, P match) {
    std::erase_if(list, std::not_fn(match));
}
template <class T, std::predicate<const T&> P> void RemoveAllNoAlloc(std::vector<T>& list, P predicate) {
    std::erase_if(list, predicate);
}
// Removes one match for each of the others.
template <class T> std::vector<T> Except(std::vector<T> list, const std::vector<T>& others) {
    for (auto& item : others)
        if (auto found = std::ranges::find(list, item); found != list.end()) list.erase(found);
    return list;
}
template <class T> void Resize(std::vector<T>& list, int size, const Item<T>& element) {
    list.resize(size_t(size), element);
}
template <class T> void Enlarge(std::vector<T>& list, int minimum) {
    if (int(list.size()) < minimum) list.resize(size_t(minimum));
}
template <class T> T NewElement() { // a new object, not a null pointer
    if constexpr (requires { typename T::element_type; })
        return std::make_shared<typename T::element_type>();
    else
        return T();
}
template <class T> void EnlargeNew(std::vector<T>& list, int minimum) {
    while (int(list.size()) < minimum) list.push_back(NewElement<T>());
}
template <class T> T& GetSafe(std::vector<T>& list, int index) {
    Enlarge(list, index + 1);
    return list.at(size_t(index));
}
template <class T> T& GetSafeNew(std::vector<T>& list, int index) {
    T& item = GetSafe(list, index);
    if (item == T()) item = NewElement<T>();
    return item;
}
template <class T> void SetSafe(std::vector<T>& list, int index, Item<T> item) {
    GetSafe(list, index) = std::move(item);
}
template <class T, std::invocable<T&> F> void Clear(std::vector<T>& list, F finalizer) {
    for (auto& item : list) finalizer(item);
    list.clear();
}
template <class T, std::invocable<const T&> F> void ForEach(std::vector<T>& list, F action) { // including any it adds
    for (size_t i = 0; i < list.size(); ++i) action(T(list[i])); // a copy, since the list may reallocate
}
template <class T> void Shuffle(std::vector<T>& list) { engine::effectRandom.Shuffle(list); }
template <class T> std::vector<T> GetShuffledCopy(std::vector<T> list) {
    Shuffle(list);
    return list;
}
template <class T> std::string ToStringFull(const std::vector<T>& list) { // "[ 1, 2 ]"
    return Listed(TextsOf(list), "[ ", ", ", " ]");
}

// ---- maps. Predicates take a pair of key and value.
template <class K, class V> const OrderedMap<K, V>& Each(const OrderedMap<K, V>& map) { return map; }
template <class K, class V, class P> int Count(const OrderedMap<K, V>& map, P predicate) {
    return int(std::count_if(map.begin(), map.end(), predicate));
}
template <class K, class V, class P> bool All(const OrderedMap<K, V>& map, P predicate) {
    return std::all_of(map.begin(), map.end(), predicate);
}
template <class K, class V, class P> bool Any(const OrderedMap<K, V>& map, P predicate) {
    return std::any_of(map.begin(), map.end(), predicate);
}
template <class K, class V, class P> std::pair<K, V> FirstOrDefault(const OrderedMap<K, V>& map, P predicate) {
    auto found = std::find_if(map.begin(), map.end(), predicate);
    return found == map.end() ? std::pair<K, V>() : std::pair<K, V>(*found);
}
template <class K, class V> std::pair<K, V> FirstOrDefault(const OrderedMap<K, V>& map) {
    return map.empty() ? std::pair<K, V>() : std::pair<K, V>(*map.begin());
}
template <class K, class V> void AddOrReplace(OrderedMap<K, V>& map, const Item<K>& key, Item<V> value) {
    map.insert_or_assign(key, std::move(value));
}
template <class K, class V> void TryAdd(OrderedMap<K, V>& map, const Item<K>& key, Item<V> value) {
    map.try_emplace(key, std::move(value));
}
template <class K, class V>
V GetValueOrDefault(const OrderedMap<K, V>& map, const Item<K>& key, Item<V> defaultValue = {}) {
    auto found = map.find(key);
    return found == map.end() ? defaultValue : found->second;
}
template <class K, class V> std::vector<std::string> PairsOf(const OrderedMap<K, V>& map) {
    std::vector<std::string> texts;
    for (auto& [key, value] : map) texts.push_back(TextOf(key) + "=" + TextOf(value));
    return texts;
}
template <class K, class V> std::string ToStringFull(const OrderedMap<K, V>& map) { // "{ 1=2, 3=4 }"
    return Listed(PairsOf(map), "{ ", ", ", " }");
}
template <class K, class V> std::string ToFormattatedString(const OrderedMap<K, V>& map) { // "1=2;3=4"
    return Listed(PairsOf(map), "", ";", "");
}
// The first map plus the entries of the others. Throws if a key has two different values.
template <class K, class V> OrderedMap<K, V> Merge(OrderedMap<K, V> map, const std::vector<OrderedMap<K, V>>& others) {
    for (auto& other : others)
        for (auto& [key, value] : other)
            if (auto [entry, isNew] = map.try_emplace(key, value); !isNew && !(entry->second == value))
                RaiseSameKey(TextOf(key));
    return map;
}

} // namespace TolvanEngine::Extensions
