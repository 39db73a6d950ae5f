// Runs routines that must not be stopped, and outlives every screen and scene. Give it static methods and
// values, not a method of a screen, which may be destroyed before the routine ends.
//
//   RoutineHandle check = StaticRoutine::DoRoutine(CheckLoadRoutine(), Action<>::Of<&LoadPanel::OnReady>(this));
#pragma once
#include "game/framework/core/SingletonBehaviour.h"

class StaticRoutine : public SingletonBehaviour<StaticRoutine> {
public:
    // Stopping the handle keeps `onComplete` from being called; the routine itself goes on.
    static RoutineHandle DoRoutine(Routine routine, Action<> onComplete = {});
    static void DoStopRoutine(RoutineHandle handle);

private:
    Routine Perform(Routine routine, Action<> onComplete);
    Routine _DoRoutine(Routine routine, Action<> onComplete); // DoRoutine, but awaitable
    void _DoStopRoutine(RoutineHandle handle);
};
