// Runs the routines and timers of all components, in order of start. The frame loop calls it; components offer it.
#pragma once
#include "engine/base/Action.h"
#include "engine/object/Routine.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Scheduler {
public:
    static Scheduler& Inst();
    ~Scheduler();

    RoutineHandle Start(Component& host, Routine routine);
    void StopAll(Component& host); // a routine started afterwards lives

    void After(Component& host, std::string name, Action<> action, float seconds, float period);
    bool Pending(const Component& host, std::string_view name) const;
    void Cancel(const Component& host, std::string_view name); // an empty name cancels all of the host

    void RunTimers();
    void RunRoutines();
    void RunEndOfFrame();
    void BreakOffOrphans(); // routines that have lost an object; before its memory is freed

    // When the next waiting thing is due, in game seconds from now: 0 if something wants every frame, below 0 if
    // nothing waits.
    double NextDue() const;
    std::vector<std::string> Waiting() const; // one line a waiting routine or timer

private:
    friend class RoutineHandle;
    friend struct detail::JoinAwaiter;
    struct Timer;
    void BreakOffOrphan(RoutineState* state);
    bool Survives(RoutineState* state);
    void Resume(RoutineState* state);
    void Finish(RoutineState* state, int status);
    void Stop(RoutineState* state);
    void RunWoken();
    void Pass(bool endOfFrame);
    void Compact();

    std::vector<RoutineState*> routines_; // in order of start; none where one has ended
    std::vector<double> due_;             // the game time before which the routine of that place needs no look
    std::vector<RoutineHandle> woken_;    // what they waited for ended in this pass
    std::vector<Timer> timers_;
    double timersDue_ = 0; // no timer is due before
    bool inTimers_ = false;
    size_t ended_ = 0;
    uint64_t deaths_ = 0; // of objects, when orphans were last looked for
    bool inPass_ = false;
};

} // namespace engine
