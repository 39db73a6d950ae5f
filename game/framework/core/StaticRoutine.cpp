#include "game/framework/core/StaticRoutine.h"

CLASS(StaticRoutine, Base<Component>);

RoutineHandle StaticRoutine::DoRoutine(Routine routine, Action<> onComplete) {
    HOOK_RETURN(routine, onComplete);
    Ref<StaticRoutine> host = Instance();
    return host->StartRoutine(host->Perform(std::move(routine), std::move(onComplete)));
}

void StaticRoutine::DoStopRoutine(RoutineHandle handle) {
    HOOK(handle);
    if (Ref<StaticRoutine> host = Instance()) host->_DoStopRoutine(handle);
}

void StaticRoutine::_DoStopRoutine(RoutineHandle handle) {
    HOOK(this, handle);
    handle.Stop();
}

Routine StaticRoutine::_DoRoutine(Routine routine, Action<> onComplete) {
    HOOK_ROUTINE(this, routine, onComplete);
    co_await StartRoutine(Perform(std::move(routine), std::move(onComplete)));
}

Routine StaticRoutine::Perform(Routine routine, Action<> onComplete) {
    HOOK_ROUTINE(this, routine, onComplete);
    co_await StartRoutine(std::move(routine));
    onComplete();
}
