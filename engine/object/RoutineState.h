// The state of a started routine. Only Routine.cpp and Scheduler.cpp include this.
//
//    Component (its host)       Scheduler                 RoutineHandle, any number
//        | ends it                  | owns and wakes it         | ask how it went, stop it
//        v                          v                           v
//    +------------------------- RoutineState ------------------------+
//    |  root: the routine that was started                           |
//    |    awaits a part of its own, which awaits another ...         |
//    |      leaf: the innermost part, the only one that is resumed   |
//    +---------------------------------------------------------------+
//
// The parts live until the routine ends, in whatever way. The scheduler destroys them then, which releases the guards
// in their scopes; the state itself stays as long as a handle refers to it.
//
// The scheduler's pass in each frame wakes a routine once its time has come or its condition holds. One that waits for
// another routine is skipped: the other's end wakes it, within the same pass.
#pragma once
#include "engine/object/Routine.h"

#include <vector>

namespace engine {

struct RoutineState {
    enum Status : uint8_t { Running, Completed, Failed, Stopped };
    enum Wait : uint8_t { NoWait, ForFrame, ForGameTime, ForRealTime, ForFrameEnd, ForCondition, ForRoutine };

    Routine::Handle root;
    Routine::Handle leaf;
    uint64_t deaths = ~uint64_t(0); // how many objects had died when those it needs were last seen alive
    RoutineState* joined = nullptr; // the routine that it waits for
    double due = 0;
    int64_t since = 0; // the frame, or the end-of-frame pass, in which the wait began
    Wait wait = NoWait;
    Status status = Running;
    bool onStack = false, stopAsked = false, ready = false;
    int references = 0;
    Component* host = nullptr;
    RoutineState *next = nullptr, *previous = nullptr; // of the same host
    detail::ConditionAwaiter* condition = nullptr;     // lives in the waiting coroutine
    size_t index = 0;                                  // its place in the scheduler's list
    std::vector<RoutineHandle> waiters;
};

} // namespace engine
