#include "engine/object/Scheduler.h"

#include "engine/base/Log.h"
#include "engine/object/ClassInfo.h"
#include "engine/object/PerGame.h"
#include "engine/object/RoutineState.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/object/Timers.h"

#include <limits>

namespace engine {

static constexpr double Always = -std::numeric_limits<double>::infinity(), Never = -Always;

int64_t Scheduler::frameEnds_ = 0;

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
    ++state->references; // the scheduler's own reference, until the routine has ended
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

// Ends the outermost part that has lost an object, with the parts within it. The part around it, if there is one, is
// made ready to get the error.
void Scheduler::BreakOffOrphan(RoutineState* state) {
    if (std::exchange(state->deaths, detail::deaths) == detail::deaths) return;
    Routine::Handle orphan;
    for (Routine::Handle part = state->leaf; part; part = part.promise().outer)
        if (part.promise().Orphaned()) orphan = part;
    if (!orphan) return;
    if (orphan == state->root) return Finish(state, RoutineState::Stopped);
    state->leaf = orphan.promise().outer;
    state->wait = RoutineState::ForRoutine;
    state->joined = nullptr;
    state->ready = true;
    due_[state->index] = Always;
    const Routine ended = std::move(orphan.promise().awaiter->inner); // releases the guards in its scope
}

void Scheduler::BreakOffOrphans() {
    if (std::exchange(deaths_, detail::deaths) == detail::deaths) return;
    for (size_t i = 0; i < routines_.size(); ++i)
        if (routines_[i] && !routines_[i]->onStack) BreakOffOrphan(RoutineHandle(routines_[i]).State());
}

// Ends parts that have lost an object. False if that has ended the routine.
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
    } else if (state->wait == RoutineState::ForGameTime) {
        due_[state->index] = state->due;
    } else {
        const bool waits = state->wait == RoutineState::ForRoutine && !state->ready;
        due_[state->index] = waits ? Never : Always;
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

static bool StillWaits(RoutineState& state) { // checks the condition that it waits for
    state.onStack = true;
    bool waits = false;
    try {
        waits = state.condition->condition.keepWaiting();
    } catch (...) { state.condition->error = std::current_exception(); } // rethrown at the co_await
    state.onStack = false;
    return waits;
}

// Whether it can go on now. This calls its condition, if it has one, which may stop the routine.
static bool IsDue(RoutineState& state, bool endOfFrame) {
    if (state.ready) return true;
    if (endOfFrame) return state.wait == RoutineState::ForFrameEnd && state.since < Scheduler::FrameEnds();
    if (state.since >= Time::Frame()) return false;
    switch (state.wait) {
    case RoutineState::ForFrame: return true;
    case RoutineState::ForGameTime: return Time::Now() >= state.due;
    case RoutineState::ForRealTime: return Time::RealNow() >= state.due;
    case RoutineState::ForCondition: return !StillWaits(state);
    default: return false;
    }
}

void Scheduler::Pass(bool endOfFrame) {
    if (routines_.empty()) return;
    inPass_ = true;
    const double now = Time::Now();
    const size_t count = routines_.size(); // those started during the pass wait for the next one
    for (size_t i = 0; i < count; ++i) {
        if (due_[i] > now) continue;
        RoutineState* state = routines_[i];
        if (!state || state->onStack || !Survives(state)) continue;
        const bool due = IsDue(*state, endOfFrame);
        if (state->stopAsked) {
            Finish(state, RoutineState::Stopped);
            continue;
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
    ++frameEnds_;
    Pass(true);
}

// ---- for Game::Leap and tests
double Scheduler::NextDue() const {
    double next = -1;
    auto soonest = [&](double due) { next = next < 0 ? std::max(due, 0.0) : std::min(next, std::max(due, 0.0)); };
    for (RoutineState* state : routines_) {
        if (!state) continue;
        switch (state->wait) {
        case RoutineState::ForGameTime:
            if (Time::Scale() > 0) soonest(state->due + Timers::Slack - Time::Now());
            break;
        case RoutineState::ForRealTime: soonest((state->due + Timers::Slack - Time::RealNow()) * Time::Scale()); break;
        case RoutineState::ForRoutine:
            if (state->ready) return 0;
            break;
        default: return 0;
        }
    }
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
    return lines;
}

} // namespace engine
