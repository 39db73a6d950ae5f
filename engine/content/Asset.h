// Something loaded from content: a template, a sprite, a font, a sound. `Held` shares one and keeps it alive; it
// becomes null if the asset is unloaded explicitly.
#pragma once
#include "engine/object/Object.h"

#include <memory>
#include <string>

namespace engine {

class Asset : public Object, public std::enable_shared_from_this<Asset> {
public:
    std::string name; // its name in the content: "icon_hero_1"
    std::string path; // where it came from; empty for one created at run time

    void Unload() { Die(); } // every reference is null from now on
};

template <class T> class Held {
public:
    using AssetType = T;
    Held() = default;
    Held(std::nullptr_t) {}
    Held(T* asset) : asset_(asset ? std::static_pointer_cast<T>(asset->shared_from_this()) : nullptr) {}
    template <std::derived_from<T> U> Held(std::shared_ptr<U> asset) : asset_(std::move(asset)) {}
    template <std::derived_from<T> U> Held(const Held<U>& other) : asset_(other.Share()) {}

    T* get() const { return asset_ && asset_->Alive() ? asset_.get() : nullptr; }
    explicit operator bool() const { return get(); }
    T* operator->() const { return Checked(get()); }
    T& operator*() const { return *Checked(get()); }
    const std::shared_ptr<T>& Share() const { return asset_; }
    bool operator==(const Held& other) const { return get() == other.get(); }
    bool operator==(const T* other) const { return get() == other; }

private:
    std::shared_ptr<T> asset_;
};

template <class T, class... A> Held<T> MakeAsset(std::string name, A&&... a) {
    auto asset = std::make_shared<T>(std::forward<A>(a)...);
    asset->name = std::move(name);
    return asset;
}

} // namespace engine
