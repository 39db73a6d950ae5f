// What a routine does at each co_await: it records what it waits for. The scheduler resumes it.
#include "engine/object/RoutineState.h"

#include "engine/object/Scheduler.h"
#include "engine/object/Time.h"
#include "engine/object/Timers.h"

#include <algorithm>

namespace engine {

// ---- handles
RoutineHandle::RoutineHandle(RoutineState* state) : state_(state) {
    if (state_) ++state_->references;
}
RoutineHandle::RoutineHandle(const RoutineHandle& other) : RoutineHandle(other.state_) {}
RoutineHandle::~RoutineHandle() {
    if (state_ && --state_->references == 0) delete state_;
}
bool RoutineHandle::Done() const { return !state_ || state_->status != RoutineState::Running; }
bool RoutineHandle::Completed() const { return state_ && state_->status == RoutineState::Completed; }
void RoutineHandle::Stop() {
    if (!Done()) Scheduler::Inst().Stop(RoutineHandle(*this).state_);
}

// ---- waits
static void BeginWait(RoutineState* state, RoutineState::Wait wait, std::coroutine_handle<> leaf) {
    state->wait = wait;
    state->leaf = Routine::Handle::from_address(leaf.address());
    state->since = wait == RoutineState::ForFrameEnd ? Scheduler::FrameEnds() : Time::Frame();
}

void detail::PauseAwaiter::await_suspend(std::coroutine_handle<> leaf) {
    switch (pause.kind) {
    case Pause::Frame: return BeginWait(state, RoutineState::ForFrame, leaf);
    case Pause::FrameEnd: return BeginWait(state, RoutineState::ForFrameEnd, leaf);
    case Pause::GameTime:
        state->due = Time::Now() + pause.seconds - Timers::Slack;
        return BeginWait(state, RoutineState::ForGameTime, leaf);
    case Pause::RealTime:
        state->due = Time::RealNow() + pause.seconds - Timers::Slack;
        return BeginWait(state, RoutineState::ForRealTime, leaf);
    }
}

void detail::ConditionAwaiter::await_suspend(std::coroutine_handle<> leaf) {
    state->condition = this;
    BeginWait(state, RoutineState::ForCondition, leaf);
}
void detail::ConditionAwaiter::await_resume() const {
    if (error) std::rethrow_exception(error);
}

void detail::JoinAwaiter::await_suspend(std::coroutine_handle<> leaf) {
    other.State()->waiters.emplace_back(state);
    state->joined = other.State();
    BeginWait(state, RoutineState::ForRoutine, leaf);
}
void detail::JoinAwaiter::await_resume() const {
    if (!other.Completed()) throw BrokenOff("the awaited routine was broken off");
}

bool Routine::promise_type::Orphaned() const {
    return std::any_of(objects, objects + objectCount, [](auto& object) { return !object; });
}

bool detail::InnerAwaiter::await_ready() {
    if (inner.Get().promise().Orphaned()) inner = Routine(nullptr);
    return !inner.Get();
}
std::coroutine_handle<> detail::InnerAwaiter::await_suspend(Routine::Handle outer) {
    auto& promise = inner.Get().promise();
    promise.state = state;
    promise.outer = outer;
    promise.awaiter = this;
    return inner.Get();
}
void detail::InnerAwaiter::await_resume() const {
    if (!inner.Get()) throw BrokenOff("an object of the awaited routine is gone");
    if (inner.Get().promise().error) std::rethrow_exception(inner.Get().promise().error);
}

std::coroutine_handle<> detail::FinalAwaiter::await_suspend(Routine::Handle ended) const noexcept {
    const Routine::Handle outer = ended.promise().outer;
    if (!outer) return std::noop_coroutine();
    RoutineState* state = ended.promise().state;
    if (state->deaths == detail::deaths) return outer; // no object has died since this routine was last checked
    // The part that has ended may have destroyed an object that an outer part needs. Then the scheduler ends that part.
    for (Routine::Handle part = outer; part; part = part.promise().outer)
        if (part.promise().Orphaned()) {
            BeginWait(state, RoutineState::ForFrame, outer);
            return std::noop_coroutine();
        }
    state->deaths = detail::deaths; // all their objects are alive
    return outer;
}

} // namespace engine
