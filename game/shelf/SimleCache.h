// Remembers what a function returned for each key.
#pragma once
#include "engine/base/OrderedMap.h"

#include <functional>

namespace TolvanEngine::DataStructures {

template <class K, class V> class SimleCache {
public:
    explicit SimleCache(std::function<V(const K&)> getter) : _getter(std::move(getter)) {}

    const V& operator[](const K& key) {
        auto found = _cachedValues.find(key);
        return found != _cachedValues.end() ? found->second
                                            : _cachedValues.try_emplace(key, _getter(key)).first->second;
    }
    void Clear() { _cachedValues.clear(); }
    void Remove(const K& key) { _cachedValues.erase(key); }

private:
    engine::OrderedMap<K, V> _cachedValues;
    std::function<V(const K&)> _getter;
};

} // namespace TolvanEngine::DataStructures
