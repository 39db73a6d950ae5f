// Coroutines. Calling one only creates it; starting it on a component runs it up to its first wait. It ends when that
// component, its host, is destroyed or the host's object is deactivated. It also breaks off when its `this`, or an
// object that it takes by reference, is gone.
//
//   Routine Door::Open() {
//       co_await Seconds(0.5f);
//       co_await Creak();            // part of this one: its errors are thrown here
//       co_await sound->Playing();   // anything with KeepWaiting()
//   }
//   RoutineHandle opening = StartRoutine(Open());
#pragma once
#include "engine/object/Object.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <utility>

namespace engine {

class Component;
struct RoutineState;

// Thrown at the co_await of a routine that failed, was stopped, or lost its host or one of its objects.
struct BrokenOff : std::runtime_error {
    using runtime_error::runtime_error;
};

// Refers to a started routine. Copies refer to the same one.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(RoutineState* state);
    RoutineHandle(const RoutineHandle& other);
    RoutineHandle(RoutineHandle&& other) noexcept : state_(std::exchange(other.state_, nullptr)) {}
    RoutineHandle& operator=(RoutineHandle other) noexcept {
        std::swap(state_, other.state_);
        return *this;
    }
    ~RoutineHandle();

    explicit operator bool() const { return state_; } // false for one that could not start
    bool Done() const;                                // ended in whatever way, or empty
    bool Completed() const;                           // ran to its end
    void Stop(); // only this one, not those it started; called from within, it runs on to its next wait
    bool operator==(const RoutineHandle&) const = default;
    RoutineState* State() const { return state_; }

private:
    RoutineState* state_ = nullptr;
};

// ---- what a routine can wait for
struct Pause {
    enum Kind : uint8_t { Frame, GameTime, RealTime, FrameEnd } kind;
    double seconds = 0;
};
inline Pause NextFrame() { return {Pause::Frame}; }
inline Pause Seconds(float n) { return {Pause::GameTime, n}; } // at least a frame
inline Pause RealSeconds(float n) { return {Pause::RealTime, n}; }
// Waits until the frame has destroyed and drawn everything. If awaited at that point, waits until the next one has.
inline Pause EndOfFrame() { return {Pause::FrameEnd}; }

struct Condition {
    std::function<bool()> keepWaiting; // called at once, then once a frame
};
inline Condition While(std::function<bool()> test) { return {std::move(test)}; }
template <class F> Condition Until(F test) {
    return {[test = std::move(test)]() mutable { return !test(); }};
}

template <class T>
concept Waitable = requires(T& t) {
    { t.KeepWaiting() } -> std::convertible_to<bool>;
};

class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;
    explicit Routine(Handle handle) : handle_(handle) {}
    Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle_, other.handle_);
        return *this;
    }
    ~Routine() {
        if (handle_) handle_.destroy();
    }
    Handle Release() { return std::exchange(handle_, {}); }
    Handle Get() const { return handle_; }

private:
    Handle handle_;
};

namespace detail {
struct PauseAwaiter {
    RoutineState* state;
    Pause pause;
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<>);
    void await_resume() const {}
};
struct ConditionAwaiter {
    RoutineState* state;
    Condition condition;
    std::exception_ptr error = nullptr;
    bool await_ready() const { return !condition.keepWaiting(); }
    void await_suspend(std::coroutine_handle<>);
    void await_resume() const;
};
struct JoinAwaiter {
    RoutineState* state;
    RoutineHandle other;
    bool await_ready() const { return other.Done(); }
    void await_suspend(std::coroutine_handle<>);
    void await_resume() const; // throws BrokenOff
};
struct InnerAwaiter {
    RoutineState* state;
    Routine inner; // empty once it has been broken off
    bool await_ready();
    std::coroutine_handle<> await_suspend(Routine::Handle outer);
    void await_resume() const;
};
struct FinalAwaiter {
    bool await_ready() const noexcept { return false; }
    std::coroutine_handle<> await_suspend(Routine::Handle ended) const noexcept;
    void await_resume() const noexcept {}
};
} // namespace detail

struct Routine::promise_type {
    RoutineState* state = nullptr;
    Handle outer;                            // the routine that awaits this one
    detail::InnerAwaiter* awaiter = nullptr; // the outer one's wait for this one
    std::exception_ptr error;
    Ref<const Object> objects[4]; // `this`, and what it takes by reference
    int objectCount = 0;

    template <class... A> promise_type(const A&... arguments) {
        static_assert((std::derived_from<A, Object> + ... + 0) <= 4, "a routine holds four objects by reference");
        (Hold(arguments), ...);
    }
    template <class T> void Hold(const T& argument) {
        if constexpr (std::derived_from<T, Object>) objects[objectCount++] = static_cast<const Object*>(&argument);
    }
    bool Orphaned() const; // one of its objects is gone

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    detail::FinalAwaiter final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    detail::PauseAwaiter await_transform(Pause pause) { return {state, pause}; }
    detail::ConditionAwaiter await_transform(Condition condition) { return {state, std::move(condition)}; }
    detail::JoinAwaiter await_transform(RoutineHandle other) { return {state, std::move(other)}; }
    detail::InnerAwaiter await_transform(Routine inner) { return {state, std::move(inner)}; }
    template <Waitable T> detail::ConditionAwaiter await_transform(Ref<T> what) { // one that is gone counts as finished
        return {state, {[what] { return what && what->KeepWaiting(); }}};
    }
    template <Waitable T>
        requires std::derived_from<T, Object>
    auto await_transform(T* what) {
        return await_transform(Ref<T>(what));
    }
    template <Waitable T>
        requires(!std::derived_from<T, Object>)
    detail::ConditionAwaiter await_transform(T what) {
        return {state, {[what]() mutable { return what.KeepWaiting(); }}};
    }
};

// Arguments must outlive the routine's first wait, so it takes values. Only an Object, or a class that lives as long as
// the game and declares `using OutlivesRoutines = void`, may be `this` or a reference.
template <class T>
concept Keeps = !std::is_reference_v<T> || std::derived_from<std::remove_cvref_t<T>, Object> ||
                requires { typename std::remove_cvref_t<T>::OutlivesRoutines; };

} // namespace engine

template <class... A> struct std::coroutine_traits<engine::Routine, A...> {
    static_assert((engine::Keeps<A> && ...), "a routine takes values, and no lambda is a routine");
    using promise_type = engine::Routine::promise_type;
};
