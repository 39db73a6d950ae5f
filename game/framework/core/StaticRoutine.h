// Runs routines that nobody's end shall stop: it outlives every screen and scene. So must what they use: give it static
// methods and values, not a method of a screen that can go.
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
    Routine _DoRoutine(Routine routine, Action<> onComplete); // DoRoutine, as something to wait for
    void _DoStopRoutine(RoutineHandle handle);
};
