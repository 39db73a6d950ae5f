// Small helpers that start and time routines.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"

#include "engine/base/Curve.h"

class RoutineExtensions {
public:
    static RoutineHandle StartRoutine(Component& instance, Routine sequence);
    static RoutineHandle StartRoutine(Component& instance, Routine sequence, float delay);
    static RoutineHandle StartRoutine(Component& instance, Action<> action, float delay);
};

class RoutineRunner : public Component {}; // a neutral owner of routines

// Hides its object and everything below it at the start, and shows them after a delay.
class Delay : public Component {
public:
    float delayTime = 1;
    void Start() override;
    void DelayFunc();
};

// Calls a task with 0, 1, 2 and so on, with pauses in between.
class Scheduler : public SingletonBehaviour<Scheduler> {
public:
    // With a stagger curve, the wait after number i is the curve's value at i / count times `interval`.
    RoutineHandle DoForeach(int count, Action<int> task, float interval, Action<> onFinished,
                            engine::Curve stagger = {});

private:
    Routine ForEachTask(int count, Action<int> task, float interval, Action<> onFinished);
    Routine ForEachTaskNonLinear(int count, Action<int> task, engine::Curve stagger, float averageInterval,
                                 Action<> onFinished);
};

class SchedulerExtensions {
public:
    template <class T>
    static RoutineHandle DelayedForEach(std::vector<T> list, Action<T> TaskToExecute, float interval,
                                        Action<> OnFinished = {}) {
        return DelayedForEach(std::move(list), std::move(TaskToExecute), {}, interval, std::move(OnFinished));
    }
    template <class T>
    static RoutineHandle DelayedForEach(std::vector<T> list, Action<T> TaskToExecute, engine::Curve customStagger,
                                        float averageInterval, Action<> OnFinished = {}) {
        int count = int(list.size());
        auto task = [list = std::move(list), TaskToExecute](int i) { TaskToExecute(list[size_t(i)]); };
        return Scheduler::Instance()->DoForeach(count, task, averageInterval, std::move(OnFinished),
                                                std::move(customStagger));
    }
};
