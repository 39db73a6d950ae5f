// The base of what the engine owns and others refer to: scene objects, components, assets, a battle's units. `Ref`
// points at one and becomes null once it is gone; using a null one throws `Missing`, which the engine catches.
#pragma once
#include "engine/base/Missing.h"

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>

namespace engine {

namespace detail {
extern uint32_t* generations; // one per slot; changes when the object in the slot dies
extern uint64_t deaths;       // how many objects have died so far
} // namespace detail

class Object {
public:
    Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    int InstanceId() const { return id_; } // never 0, never reused
    uint32_t Slot() const { return slot_; }
    bool Alive() const { return detail::generations[slot_] == generation_; }

protected:
    void Die(); // from now on every reference is null, although the memory stays for a while

private:
    friend class Copier;
    uint32_t slot_, generation_;
    int id_;
    Object* copy_ = nullptr; // its twin while a tree is being copied
};

template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    template <std::derived_from<T> U> Ref(U* o) : object_(o) {
        if (o) {
            slot_ = o->Slot();
            generation_ = detail::generations[slot_];
            object_ = o->Alive() ? object_ : nullptr;
        }
    }
    template <std::derived_from<T> U> Ref(const Ref<U>& o) : Ref(o.get()) {}

    T* get() const { return object_ && detail::generations[slot_] == generation_ ? object_ : nullptr; }
    explicit operator bool() const { return get(); }
    T* operator->() const { return Checked(get()); }
    T& operator*() const { return *Checked(get()); }

    // Two references to objects that are gone are equal: both are null.
    bool operator==(const Ref& other) const { return get() == other.get(); }
    bool operator==(const T* other) const { return get() == other; }

    bool WasSet() const { return object_; } // true even if the object is gone by now
    uint64_t Identity() const { return uint64_t(generation_) << 32 | slot_; }

private:
    T* object_ = nullptr;
    uint32_t slot_ = 0, generation_ = 0;
};

} // namespace engine

template <class T> struct std::hash<engine::Ref<T>> {
    size_t operator()(const engine::Ref<T>& ref) const { return size_t(ref.Identity()); }
};
