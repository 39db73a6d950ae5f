// A callback that can be compared, and so removed again. `Of` binds a method to its owner; once the owner is gone,
// calls do nothing. A lambda can be bound to an owner in the same way.
//
//   button.onClick = Action<>::Of<&Shop::Buy>(this);
//   list.Add({this, [this](int row) { Choose(row); }});
#pragma once
#include "engine/base/Fields.h"
#include "engine/object/Object.h"

#include <memory>
#include <vector>

namespace engine {

template <class... A> class Action {
public:
    Action() = default;
    Action(std::nullptr_t) {}
    template <std::invocable<A...> F>
        requires(!std::same_as<std::remove_cvref_t<F>, Action>)
    Action(F f) // equal only to its own copies
        : target_(std::make_shared<F>(std::move(f))), call_([](void* t, A... a) { (*static_cast<F*>(t))(a...); }) {}
    template <std::invocable<A...> F> Action(const Object* owner, F f) : Action(std::move(f)) { owner_ = owner; }

    // Calls `call` with the shared target. Equal for the same `target` and `call`.
    Action(std::shared_ptr<void> target, void (*call)(void*, A...)) : target_(std::move(target)), call_(call) {}

    template <auto Method, std::derived_from<Object> T>
    static Action Of(T* owner) { // equal for the same owner and method
        Action action;
        action.owner_ = owner;
        action.target_ = std::shared_ptr<void>(std::shared_ptr<void>(), owner);
        action.call_ = [](void* t, A... a) { (static_cast<T*>(t)->*Method)(a...); };
        return action;
    }

    void operator()(A... a) const {
        if (!*this) return;
        Action self = *this; // the call may replace this action
        self.call_(self.target_.get(), a...);
    }
    explicit operator bool() const { return call_ && (!owner_.WasSet() || owner_); }
    const Object* Owner() const { return owner_.get(); }
    Action BoundTo(const Object* owner) const { // a copy, with this owner if it had none
        Action bound = *this;
        if (!owner_.WasSet()) bound.owner_ = owner;
        return bound;
    }

    bool operator==(const Action& other) const {
        return target_ == other.target_ && call_ == other.call_ && owner_.Identity() == other.owner_.Identity();
    }

private:
    Ref<const Object> owner_;
    std::shared_ptr<void> target_;
    void (*call_)(void*, A...) = nullptr;
};

// A list of callbacks, called in the order added. One that was added twice is called twice; Remove takes out the last
// equal one. A call runs the list as it was when the call began.
template <class... A> class Signal {
public:
    void Add(Action<A...> action) { actions_.push_back(std::move(action)); }
    void Remove(const Action<A...>& action) {
        for (size_t i = actions_.size(); i-- > 0;)
            if (actions_[i] == action) {
                actions_.erase(actions_.begin() + long(i));
                return;
            }
    }
    void RemoveOwner(const Object* owner) {
        std::erase_if(actions_, [owner](auto& a) { return a.Owner() == owner; });
    }
    void Clear() { actions_.clear(); }
    size_t Count() const { return actions_.size(); }
    explicit operator bool() const { return !actions_.empty(); }

    // An exception skips the remaining callbacks and reaches the caller.
    void operator()(A... a) const {
        if (actions_.empty()) return;
        for (auto& action : std::vector(actions_)) action(a...);
    }

    // An exception in one callback is logged with `place`; the others are still called.
    void Guarded(const char* place, A... a) const;

private:
    std::vector<Action<A...>> actions_;

public:
    using Members = Named<&Signal::actions_>; // lets scripts add callbacks
};

void LogException(std::string_view place); // logs the exception that is being handled

template <class... A> void Signal<A...>::Guarded(const char* place, A... a) const {
    if (actions_.empty()) return;
    for (auto& action : std::vector(actions_)) {
        try {
            action(a...);
        } catch (...) { LogException(place); }
    }
}

} // namespace engine
