#include "engine/object/FixedStep.h"

#include "engine/object/PerGame.h"
#include "engine/object/Time.h"

namespace engine {

namespace {
int64_t StepsSoFar() { return int64_t(Time::Now() / FixedStep::Length + 1e-4); }

struct State { // created on first use
    Signal<> each;
    int64_t done = StepsSoFar();
};
PerGame<State> state;
} // namespace

Signal<>& FixedStep::Each() { return state->each; }
double FixedStep::Now() { return double(state->done) * Length; }

void FixedStep::RunDue() {
    while (state.Exists() && state->done < StepsSoFar()) {
        ++state->done;
        state->each.Guarded("a fixed step");
    }
}

} // namespace engine
