// A static that belongs to the game: created on first use, destroyed with the game, so every test gets a new one.
//
//   DataCache& DataCache::Inst() { static PerGame<DataCache> one; return *one; }
#pragma once
#include <optional>

namespace engine {

void AtEndOfGame(void (*forget)(void*), void* what); // called in reverse order

template <class T> class PerGame {
public:
    T& operator*() {
        if (!value_) {
            value_.emplace();
            AtEndOfGame([](void* self) { static_cast<PerGame*>(self)->value_.reset(); }, this);
        }
        return *value_;
    }
    T* operator->() { return &**this; }
    bool Exists() const { return value_.has_value(); }

private:
    std::optional<T> value_;
};

} // namespace engine
