// Runs the routines of all components, in order of start. The frame loop drives it; others use it through Component.
#pragma once
#include "engine/object/Routine.h"

#include <string>
#include <vector>

namespace engine {

class Scheduler {
public:
    static Scheduler& Inst();
    ~Scheduler();

    RoutineHandle Start(Component& host, Routine routine);
    void StopAll(Component& host); // not those started meanwhile

    void RunRoutines();
    void RunEndOfFrame();
    void BreakOffOrphans(); // ends routines that have lost an object, before its memory is freed

    static int64_t FrameEnds() { return frameEnds_; } // how many end-of-frame passes have begun

    // When the next one is due, in game seconds from now: 0 if a routine needs every frame, below 0 if none waits.
    double NextDue() const;
    std::vector<std::string> Waiting() const; // one line each

private:
    friend class RoutineHandle;
    void BreakOffOrphan(RoutineState* state);
    bool Survives(RoutineState* state);
    void Resume(RoutineState* state);
    void Finish(RoutineState* state, int status);
    void Stop(RoutineState* state);
    void RunWoken();
    void Pass(bool endOfFrame);
    void Compact();

    std::vector<RoutineState*> routines_; // in order of start; null where one has ended
    std::vector<double> due_;             // the game time before which the routine at the same index needs no check
    std::vector<RoutineHandle> woken_;    // what they waited for ended in this pass
    size_t ended_ = 0;
    uint64_t deaths_ = 0; // how many objects had died when orphans were last looked for
    bool inPass_ = false;
    static int64_t frameEnds_;
};

} // namespace engine
