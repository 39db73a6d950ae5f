#include "game/shelf/RoutineHelpers.h"

CLASS(RoutineRunner, Base<Component>);
CLASS(Delay, Base<Component>, Member<&Delay::delayTime>);
CLASS(Scheduler, Base<Component>);

// ---- starters

static Routine Wait(Routine sequence, float delay) {
    co_await Seconds(delay);
    co_await std::move(sequence);
}

static Routine Wait(Action<> action, float delay) {
    co_await Seconds(delay);
    action();
}

RoutineHandle RoutineExtensions::StartRoutine(Component& instance, Routine sequence) {
    return instance.StartRoutine(std::move(sequence));
}

RoutineHandle RoutineExtensions::StartRoutine(Component& instance, Routine sequence, float delay) {
    return instance.StartRoutine(Wait(std::move(sequence), delay));
}

RoutineHandle RoutineExtensions::StartRoutine(Component& instance, Action<> action, float delay) {
    return instance.StartRoutine(Wait(std::move(action), delay));
}

// ---- timers

static void SetTreeActive(SceneObject& object, bool active) {
    for (SceneObject* one : object.Tree()) one->SetActive(active);
}

void Delay::Start() {
    HOOK(this);
    SetTreeActive(Owner(), false);
    CallAfter(delayTime, Action<>::Of<&Delay::DelayFunc>(this), "DelayFunc");
}

void Delay::DelayFunc() {
    HOOK(this);
    SetTreeActive(Owner(), true);
}

RoutineHandle Scheduler::DoForeach(int count, Action<int> task, float interval, Action<> onFinished,
                                   engine::Curve stagger) {
    if (stagger.keys.empty()) return StartRoutine(ForEachTask(count, std::move(task), interval, std::move(onFinished)));
    return StartRoutine(
        ForEachTaskNonLinear(count, std::move(task), std::move(stagger), interval, std::move(onFinished)));
}

Routine Scheduler::ForEachTask(int count, Action<int> task, float interval, Action<> onFinished) {
    return ForEachTaskNonLinear(count, std::move(task), engine::Curve::Linear(0, 1, 1, 1), interval,
                                std::move(onFinished));
}

Routine Scheduler::ForEachTaskNonLinear(int count, Action<int> task, engine::Curve stagger, float averageInterval,
                                        Action<> onFinished) {
    for (int i = 0; i < count; ++i) {
        task(i);
        if (i + 1 < count) co_await Seconds(stagger.At(float(i) / float(count)) * averageInterval);
    }
    onFinished();
}
