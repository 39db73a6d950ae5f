// All running tweens. Only engine/tween uses it.
#pragma once
#include "engine/base/Curve.h"
#include "engine/tween/Tween.h"

#include <deque>
#include <memory>
#include <vector>

namespace engine {

// A property that tweens can animate: up to four numbers.
struct TweenProperty {
    int count;
    void (*read)(Object& target, float* v); // null: the start is given
    void (*write)(Object& target, const float* v);
    enum Kind : uint8_t { Plain, Turn, Swing, Typing } kind = Plain;

    void AddTo(float* v, const float* more) const; // turns v by `more`, or adds it
};

class Tweens {
public:
    struct Calls { // allocated only for tweens that need it
        Action<> start, step, complete;
        Action<float> number;
        Action<int> count;
        int first = 0, last = 0;
        Curve curve;
    };
    struct State {
        Ref<Object> target;
        const TweenProperty* property = nullptr;
        float from[4] = {}, to[4] = {};
        double elapsed = 0; // below 0 during the delay
        float duration = 0;
        int times = 1;
        uint32_t slot = 0, serial = 1; // the serial changes when it ends
        Ease ease = Ease::OutQuad;
        bool ofComponent = false, begun = false, finishing = false, paused = false;
        bool reversing = false, snapping = false, by = false, fromGiven = false, curved = false;
        std::unique_ptr<Calls> calls;

        Calls& MakeCalls() {
            if (!calls) calls = std::make_unique<Calls>();
            return *calls;
        }
    };

    static Tweens& Inst();
    Tweens();

    Tween Add(Object& target, const TweenProperty& property, std::initializer_list<float> to, float seconds);
    State* Find(Tween tween); // null once it has ended
    void End(State& state);
    void Finish(State& state);
    void Run();

    template <class F> void Each(F call) { // those running now
        for (size_t i = 0, count = order_.size(); i < count; ++i)
            if (State* state = Find(order_[i]); state && state->target) call(*state);
    }

private:
    void Step(State& state, float delta);
    // These run callbacks, and return false if that ended the tween or its target.
    bool Begin(State& state);
    bool Write(State& state, float part);
    template <class F> bool Call(State& state, F call);

    std::deque<State> states_; // never move in memory
    std::vector<uint32_t> free_;
    std::vector<Tween> order_; // in order of start; some have ended
    size_t ended_ = 0;
};

} // namespace engine
