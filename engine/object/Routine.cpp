#include "engine/object/Scheduler.h"

#include "engine/base/Log.h"
#include "engine/object/ClassInfo.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"

#include <limits>

namespace engine {

// Waiting times are compared with a little slack, so that ten frames of a tenth are a second.
static constexpr double Slack = 1e-6;

// One started routine. `leaf` is the innermost part that waits; its outer parts wait for it.
struct RoutineState {
    enum Status : uint8_t { Running, Completed, Failed, Stopped };
    enum Wait : uint8_t { NoWait, ForFrame, ForGameTime, ForRealTime, ForFrameEnd, ForCondition, ForRoutine };

    Routine::Handle root;
    Routine::Handle leaf;
    uint64_t deaths = ~uint64_t(0); // of objects, when its own were last seen alive
    RoutineState* joined = nullptr; // the routine that it waits for
    double due = 0;
    int64_t since = 0; // the frame, or the end-of-frame pass, in which the wait began
    Wait wait = NoWait;
    Status status = Running;
    bool onStack = false, stopAsked = false, ready = false;
    int references = 0;
    Component* host = nullptr;
    RoutineState *next = nullptr, *previous = nullptr; // of the same host
    detail::ConditionAwaiter* condition = nullptr;     // lives in the waiting frame
    size_t index = 0;                                  // its place among all
    std::vector<RoutineHandle> waiters;
};

static constexpr double Always = -std::numeric_limits<double>::infinity(), Never = -Always;

static int64_t frameEnds = 0; // how many end-of-frame passes have begun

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
    state->since = wait == RoutineState::ForFrameEnd ? frameEnds : Time::Frame();
}

void detail::PauseAwaiter::await_suspend(std::coroutine_handle<> leaf) {
    switch (pause.kind) {
    case Pause::Frame: return BeginWait(state, RoutineState::ForFrame, leaf);
    case Pause::FrameEnd: return BeginWait(state, RoutineState::ForFrameEnd, leaf);
    case Pause::GameTime:
        state->due = Time::Now() + pause.seconds - Slack;
        return BeginWait(state, RoutineState::ForGameTime, leaf);
    case Pause::RealTime:
        state->due = Time::RealNow() + pause.seconds - Slack;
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
    // Its last step may have ended an object of the outer ones; the scheduler looks before they go on.
    for (Routine::Handle part = outer; part; part = part.promise().outer)
        if (part.promise().Orphaned()) {
            BeginWait(ended.promise().state, RoutineState::ForFrame, outer);
            return std::noop_coroutine();
        }
    return outer;
}

// ---- scheduler
struct Scheduler::Timer {
    Ref<Component> host;
    std::string name;
    Action<> action;
    double due;
    float period; // 0 for once
};

Scheduler& Scheduler::Inst() {
    static PerGame<Scheduler> one;
    return *one;
}

Scheduler::~Scheduler() {
    for (size_t i = 0; i < routines_.size(); ++i)
        if (routines_[i] && !routines_[i]->onStack) Finish(routines_[i], RoutineState::Stopped);
}

RoutineHandle Scheduler::Start(Component& host, Routine routine) {
    if (!host.Owner().ActiveInHierarchy() || host.destroyed_) {
        LogError("A routine cannot start on {0} of \"{1}\": {2}", host.Class().name, host.Name(),
                 host.destroyed_ ? "it has ended" : "the object is inactive");
        return {};
    }
    auto* state = new RoutineState;
    RoutineHandle handle(state);
    ++state->references; // the scheduler's own, until it has ended
    state->root = routine.Release();
    state->root.promise().state = state;
    state->leaf = state->root;
    state->host = &host;
    state->next = host.routines_;
    if (state->next) state->next->previous = state;
    host.routines_ = state;
    state->index = routines_.size();
    routines_.push_back(state);
    due_.push_back(Always);
    Resume(state);
    return handle;
}

// Ends the outermost part whose objects are not all there, with the parts within it. The part around it, if there is
// one, is ready to hear of it.
void Scheduler::BreakOffOrphan(RoutineState* state) {
    if (std::exchange(state->deaths, detail::deaths) == detail::deaths) return;
    Routine::Handle orphan;
    for (Routine::Handle part = state->leaf; part; part = part.promise().outer)
        if (part.promise().Orphaned()) orphan = part;
    if (!orphan) return;
    if (orphan == state->root) return Finish(state, RoutineState::Stopped);
    state->leaf = orphan.promise().outer;
    state->wait = RoutineState::ForRoutine, state->joined = nullptr, state->ready = true;
    due_[state->index] = Always;
    const Routine ended = std::move(orphan.promise().awaiter->inner); // releases the guards in its scope
}

void Scheduler::BreakOffOrphans() {
    if (std::exchange(deaths_, detail::deaths) == detail::deaths) return;
    for (size_t i = 0; i < routines_.size(); ++i)
        if (routines_[i] && !routines_[i]->onStack) BreakOffOrphan(RoutineHandle(routines_[i]).State());
}

// False if that has ended the routine.
bool Scheduler::Survives(RoutineState* state) {
    if (state->deaths == detail::deaths) [[likely]]
        return true;
    const RoutineHandle kept(state);
    BreakOffOrphan(state);
    return !kept.Done();
}

void Scheduler::Resume(RoutineState* state) {
    if (!Survives(state)) return;
    state->wait = RoutineState::NoWait;
    state->ready = false;
    state->onStack = true;
    state->leaf.resume();
    state->onStack = false;
    if (state->root.done()) {
        Finish(state, state->root.promise().error ? RoutineState::Failed : RoutineState::Completed);
    } else if (state->stopAsked) {
        Finish(state, RoutineState::Stopped);
    } else {
        due_[state->index] = state->wait == RoutineState::ForGameTime                   ? state->due
                             : state->wait == RoutineState::ForRoutine && !state->ready ? Never
                                                                                        : Always;
    }
}

void Scheduler::Finish(RoutineState* state, int status) {
    state->status = RoutineState::Status(status);
    if (status == RoutineState::Failed) {
        try {
            std::rethrow_exception(state->root.promise().error);
        } catch (...) {
            LogException(Format("a routine of {0} on \"{1}\"", state->host->Class().name, state->host->Name()));
        }
    }
    if (state->next) state->next->previous = state->previous;
    (state->previous ? state->previous->next : state->host->routines_) = state->next;
    state->host = nullptr;
    routines_[state->index] = nullptr;
    due_[state->index] = Never;
    ++ended_;
    for (auto& waiter : state->waiters) {
        if (waiter.Done() || waiter.State()->wait != RoutineState::ForRoutine || waiter.State()->joined != state)
            continue;
        waiter.State()->ready = true;
        due_[waiter.State()->index] = Always;
        if (inPass_) woken_.push_back(waiter);
    }
    state->waiters.clear();
    state->root.destroy(); // releases the guards in its scope
    if (--state->references == 0) delete state;
}

void Scheduler::Stop(RoutineState* state) {
    if (state->onStack)
        state->stopAsked = true;
    else
        Finish(state, RoutineState::Stopped);
}

void Scheduler::StopAll(Component& host) {
    std::vector<RoutineHandle> all;
    for (RoutineState* state = host.routines_; state; state = state->next) all.emplace_back(state);
    for (size_t i = all.size(); i-- > 0;) all[i].Stop(); // in order of start
}

void Scheduler::RunWoken() {
    for (size_t i = 0; i < woken_.size(); ++i) {
        RoutineHandle one = woken_[i];
        if (!one.Done() && one.State()->ready) Resume(one.State());
    }
    woken_.clear();
}

static bool StillWaits(RoutineState& state) { // asks the condition it waits for
    state.onStack = true;
    bool waits = false;
    try {
        waits = state.condition->condition.keepWaiting();
    } catch (...) { state.condition->error = std::current_exception(); } // raised at the await
    state.onStack = false;
    return waits;
}

void Scheduler::Pass(bool endOfFrame) {
    if (routines_.empty()) return;
    inPass_ = true;
    const int64_t frame = Time::Frame();
    const double now = Time::Now(), realNow = Time::RealNow();
    const size_t count = routines_.size(); // those started meanwhile wait for the next pass
    for (size_t i = 0; i < count; ++i) {
        if (due_[i] > now) continue;
        RoutineState* state = routines_[i];
        if (!state || state->onStack || !Survives(state)) continue;
        bool due = state->ready;
        if (due) {
        } else if (endOfFrame) {
            due = state->wait == RoutineState::ForFrameEnd && state->since < frameEnds;
        } else if (state->since < frame) {
            switch (state->wait) {
            case RoutineState::ForFrame: due = true; break;
            case RoutineState::ForGameTime: due = now >= state->due; break;
            case RoutineState::ForRealTime: due = realNow >= state->due; break;
            case RoutineState::ForCondition:
                due = !StillWaits(*state);
                if (state->stopAsked) { // the test has ended its own routine
                    Finish(state, RoutineState::Stopped);
                    continue;
                }
                break;
            default: break;
            }
        }
        if (!due) continue;
        Resume(state);
        if (!woken_.empty()) RunWoken();
    }
    RunWoken();
    inPass_ = false;
    if (ended_ * 2 > routines_.size()) Compact();
}

void Scheduler::Compact() {
    size_t count = 0;
    for (size_t i = 0; i < routines_.size(); ++i) {
        if (!routines_[i]) continue;
        routines_[i]->index = count;
        due_[count] = due_[i];
        routines_[count++] = routines_[i];
    }
    routines_.resize(count);
    due_.resize(count);
    ended_ = 0;
}

void Scheduler::RunRoutines() { Pass(false); }

void Scheduler::RunEndOfFrame() {
    ++frameEnds;
    Pass(true);
}

// ---- timers
void Scheduler::After(Component& host, std::string name, Action<> action, float seconds, float period) {
    timersDue_ = std::min(timersDue_, Time::Now() + seconds - Slack);
    timers_.push_back({&host, std::move(name), std::move(action), Time::Now() + seconds - Slack, period});
}

bool Scheduler::Pending(const Component& host, std::string_view name) const {
    return std::ranges::any_of(timers_, [&](auto& t) { return t.host == &host && (name.empty() || t.name == name); });
}

void Scheduler::Cancel(const Component& host, std::string_view name) {
    bool found = false;
    for (auto& timer : timers_)
        if (timer.host == &host && (name.empty() || timer.name == name)) timer.host = nullptr, found = true;
    if (found && !inTimers_) std::erase_if(timers_, [](auto& t) { return !t.host; });
}

void Scheduler::RunTimers() {
    const size_t count = timers_.size();
    if (!count || Time::Now() < timersDue_) return;
    inTimers_ = true;
    bool ended = false;
    for (size_t i = 0; i < count; ++i) {
        if (!timers_[i].host) {
            ended = true;
            continue;
        }
        if (Time::Now() < timers_[i].due) continue;
        Action<> action = timers_[i].action;
        Ref<Component> host = timers_[i].host;
        if (timers_[i].period > 0)
            timers_[i].due += timers_[i].period;
        else
            timers_[i].host = nullptr, ended = true;
        try {
            action();
        } catch (...) { LogException(Format("a timer of {0}", host ? host->Class().name : "")); }
    }
    inTimers_ = false;
    if (ended) std::erase_if(timers_, [](auto& t) { return !t.host; });
    timersDue_ = Never;
    for (auto& timer : timers_) timersDue_ = std::min(timersDue_, timer.due);
}

// ---- for leaps and tests
double Scheduler::NextDue() const {
    double next = -1;
    auto soonest = [&](double due) { next = next < 0 ? std::max(due, 0.0) : std::min(next, std::max(due, 0.0)); };
    for (RoutineState* state : routines_) {
        if (!state) continue;
        switch (state->wait) {
        case RoutineState::ForGameTime:
            if (Time::Scale() > 0) soonest(state->due + Slack - Time::Now());
            break;
        case RoutineState::ForRealTime: soonest((state->due + Slack - Time::RealNow()) * Time::Scale()); break;
        case RoutineState::ForRoutine:
            if (state->ready) return 0;
            break;
        default: return 0;
        }
    }
    for (auto& timer : timers_)
        if (timer.host) soonest(timer.due + Slack - Time::Now());
    return next;
}

std::vector<std::string> Scheduler::Waiting() const {
    static constexpr const char* waits[] = {"nothing",         "the next frame", "game time", "real time",
                                            "the frame's end", "a condition",    "a routine"};
    std::vector<std::string> lines;
    for (RoutineState* state : routines_)
        if (state)
            lines.push_back(Format("routine of {0} on \"{1}\" waits for {2}", state->host->Class().name,
                                   state->host->Name(), waits[state->wait]));
    for (auto& timer : timers_)
        if (timer.host)
            lines.push_back(Format("timer \"{0}\" of {1} on \"{2}\" in {3:0.##} s", timer.name,
                                   timer.host->Class().name, timer.host->Name(), timer.due - Time::Now()));
    return lines;
}

} // namespace engine
