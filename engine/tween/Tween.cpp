#include "engine/tween/Tween.h"

#include "engine/base/Format.h"
#include "engine/base/Maths.h"
#include "engine/base/Quaternion.h"
#include "engine/base/Random.h"
#include "engine/object/Game.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/tween/Tweens.h"

#include <algorithm>
#include <cmath>

namespace engine {

float Eased(Ease ease, float t) {
    constexpr float back = 1.70158f; // overshoots by a tenth
    if (t <= 0 || t >= 1) return t <= 0 ? 0.0f : 1.0f;
    const float rest = 1 - t;
    switch (ease) {
    case Ease::Linear: return t;
    case Ease::OutQuad: return 1 - rest * rest;
    case Ease::InOutQuad: return t < 0.5f ? 2 * t * t : 1 - 2 * rest * rest;
    case Ease::InOutExpo: return t < 0.5f ? std::exp2(20 * t - 10) / 2 : 1 - std::exp2(20 * rest - 10) / 2;
    case Ease::InBack: return t * t * ((back + 1) * t - back);
    case Ease::OutBack: return 1 - rest * rest * ((back + 1) * rest - back);
    }
    return t;
}

namespace {

constexpr double slack = 1e-6; // added-up frame times may fall short by this much
PerGame<Tweens> all;

// The shorter way round. If both are equal, always the positive one, so that successive half turns keep turning.
Quaternion Turned(Quaternion from, Quaternion to, float part) {
    Quaternion way = to * from.Inverse();
    if (way.w < -1e-4f) way = {-way.x, -way.y, -way.z, -way.w};
    Vector3 axis{way.x, way.y, way.z};
    if (std::fabs(way.w) <= 1e-4f && axis.x + axis.y + axis.z < 0) axis = -axis;
    const float angle = 2 * std::atan2(axis.Length(), std::max(way.w, 0.0f)) * RadiansToDegrees;
    return Quaternion::AxisAngle(axis, angle * part) * from;
}

// The offset of a shaken object: between the ends of two swings, each nearer to its place than the last.
Vector2 Shaken(const float* how, uint32_t seed, float seconds, float t) {
    const float swings = std::max(2.0f, std::floor(how[2] * seconds)), at = t * swings;
    auto endOf = [&](float swing) -> Vector2 {
        if (swing <= 0 || swing >= swings) return {};
        const float spread = Random(seed + uint32_t(swing)).Float(-how[3], how[3]);
        const float angle = (float(seed % 360) + 180 * swing + spread) * DegreesToRadians, left = 1 - swing / swings;
        return {std::cos(angle) * how[0] * left, std::sin(angle) * how[1] * left};
    };
    const float swing = std::floor(at), part = at - swing;
    return endOf(swing) * (1 - part) + endOf(swing + 1) * part;
}

} // namespace

void TweenProperty::AddTo(float* v, const float* more) const {
    if (kind == Turn) {
        const Quaternion sum = Quaternion{v[0], v[1], v[2], v[3]} * Quaternion{more[0], more[1], more[2], more[3]};
        v[0] = sum.x;
        v[1] = sum.y;
        v[2] = sum.z;
        v[3] = sum.w;
    } else {
        for (int i = 0; i < count; ++i) v[i] += more[i];
    }
}

// ---- all tweens
Tweens& Tweens::Inst() { return *all; }

Tweens::Tweens() {
    Game::SetPhase(Phase::Tweens, [] {
        if (all.Exists()) all->Run();
    });
    Game::AddWaiting([](std::vector<std::string>& lines) {
        if (!all.Exists()) return;
        size_t count = 0; // nothing waits for an endless one that only moves its target
        all->Each([&](State& s) { count += !s.paused && (s.times >= 0 || s.calls); });
        if (count) lines.push_back(Format("{0} tweens", count));
    });
}

Tween Tweens::Add(Object& target, const TweenProperty& property, std::initializer_list<float> to, float seconds) {
    if (free_.empty()) {
        free_.push_back(uint32_t(states_.size()));
        states_.emplace_back().slot = free_.back();
    }
    State& state = states_[free_.back()];
    free_.pop_back();
    state.target = &target;
    state.ofComponent = dynamic_cast<Component*>(&target);
    state.property = &property;
    state.duration = std::max(seconds, 0.0f);
    std::ranges::copy(to, state.to);
    Tween name;
    name.slot_ = state.slot;
    name.serial_ = state.serial;
    order_.push_back(name);
    return name;
}

Tweens::State* Tweens::Find(Tween tween) {
    if (!tween.serial_ || tween.slot_ >= states_.size()) return nullptr;
    State& state = states_[tween.slot_];
    return state.serial == tween.serial_ ? &state : nullptr;
}

void Tweens::End(State& state) {
    const State was = std::exchange(state, {.slot = state.slot, .serial = std::max(state.serial + 1, 1u)});
    free_.push_back(state.slot);
    ++ended_;
    if (Object* target = was.target.get(); target && was.property->kind == TweenProperty::Typing) {
        const float all = -1;
        was.property->write(*target, &all);
    }
}

void Tweens::Run() {
    const float delta = Time::Delta();
    for (size_t i = 0, count = order_.size(); i < count; ++i) // those created meanwhile wait for the next frame
        if (State* state = Find(order_[i])) Step(*state, delta);
    if (std::exchange(ended_, 0)) std::erase_if(order_, [this](Tween tween) { return !Find(tween); });
}

// ---- a single tween
void Tweens::Step(State& state, float delta) {
    if (!state.target) return End(state);
    if (state.paused) return;
    state.elapsed += delta;
    if (state.elapsed < -slack || !Begin(state)) return;
    if (state.times >= 0 && state.elapsed + slack >= double(state.duration) * state.times) return Finish(state);
    const double rounds = state.duration > 0 ? std::max(state.elapsed, 0.0) / state.duration : 0;
    const float part = float(rounds - std::floor(rounds));
    if (Write(state, state.reversing && std::fmod(rounds, 2) >= 1 ? 1 - part : part) && state.calls)
        Call(state, state.calls->step);
}

void Tweens::Finish(State& state) {
    if (std::exchange(state.finishing, true)) return; // called by its own last step
    if (!Begin(state) || !Write(state, state.reversing && state.times % 2 == 0 ? 0 : 1)) return;
    if (state.calls && !Call(state, state.calls->step)) return;
    const Action<> complete = state.calls ? state.calls->complete : nullptr;
    End(state);
    try {
        complete();
    } catch (...) { LogException("the completion of a tween"); }
}

template <class F> bool Tweens::Call(State& state, F call) {
    const uint32_t serial = state.serial;
    try {
        call();
    } catch (...) { LogException("a tween"); }
    if (state.serial != serial) return false;
    if (!state.target) End(state);
    return state.serial == serial;
}

bool Tweens::Begin(State& state) {
    if (std::exchange(state.begun, true)) return true;
    auto* read = state.property->read;
    float before[4] = {}, now[4] = {};
    if (read) read(*state.target, before);
    if (state.calls && !Call(state, state.calls->start)) return false;
    if (read) read(*state.target, now);
    if (state.fromGiven) {
        if (!std::ranges::equal(before, now)) std::ranges::copy(now, state.to);
        return true;
    }
    if (read) std::ranges::copy(now, state.from);
    if (state.by) state.property->AddTo(state.to, state.from);
    return true;
}

bool Tweens::Write(State& state, float part) {
    const float eased = state.curved ? state.calls->curve.At(part) : Eased(state.ease, part);
    const TweenProperty& property = *state.property;
    const float *from = state.from, *to = state.to;
    if (state.calls && state.calls->count) {
        const int first = state.calls->first, last = state.calls->last;
        const int value = ToNearestInt(first + std::round((double(last) - first) * eased));
        return Call(state, [&, count = state.calls->count] { count(value); });
    }
    float v[4];
    if (property.kind == TweenProperty::Turn) {
        const Quaternion q = eased == 1
                                 ? Quaternion{to[0], to[1], to[2], to[3]}
                                 : Turned({from[0], from[1], from[2], from[3]}, {to[0], to[1], to[2], to[3]}, eased);
        v[0] = q.x;
        v[1] = q.y;
        v[2] = q.z;
        v[3] = q.w;
    } else if (property.kind == TweenProperty::Swing) {
        const Vector2 away = Shaken(to, state.serial * 7919 + state.slot, state.duration, part);
        v[0] = from[0] + away.x;
        v[1] = from[1] + away.y;
        v[2] = from[2];
    } else {
        for (int i = 0; i < property.count; ++i) { // ends exactly at the given value
            v[i] = eased == 1 ? to[i] : from[i] + (to[i] - from[i]) * eased;
            if (state.snapping) v[i] = std::nearbyint(v[i]);
        }
    }
    if (state.calls && state.calls->number) return Call(state, [&, number = state.calls->number] { number(v[0]); });
    return Call(state, [&] { property.write(*state.target, v); });
}

// ---- settings
template <class F> static Tween Change(Tween tween, F change) {
    if (auto* state = Tweens::Inst().Find(tween)) change(*state);
    return tween;
}
using State = Tweens::State;

Tween Tween::Delay(float seconds) const {
    return Change(*this, [&](State& s) { s.elapsed -= std::max(seconds, 0.0f); });
}
Tween Tween::Ease(engine::Ease ease) const {
    return Change(*this, [&](State& s) {
        s.ease = ease;
        s.curved = false;
    });
}
Tween Tween::Ease(const Curve& curve) const {
    return Change(*this, [&](State& s) {
        s.MakeCalls().curve = curve;
        s.curved = true;
    });
}
Tween Tween::Loop(int times) const {
    return Change(*this, [&](State& s) {
        s.times = times;
        s.reversing = false;
    });
}
Tween Tween::BackAndForth(int times) const {
    return Change(*this, [&](State& s) {
        s.times = times;
        s.reversing = true;
    });
}
Tween Tween::Snapping() const {
    return Change(*this, [](State& s) { s.snapping = true; });
}
Tween Tween::By() const {
    return Change(*this, [](State& s) {
        s.by = true;
        if (!s.fromGiven) return;
        s.property->AddTo(s.from, s.to);
        s.property->write(*s.target, s.from);
    });
}
Tween Tween::From() const {
    return Change(*this, [](State& s) {
        if (s.fromGiven || !s.property->read) return;
        s.fromGiven = true;
        std::ranges::copy(s.to, s.from);
        s.property->read(*s.target, s.to);
        if (s.by) s.property->AddTo(s.from, s.to);
        s.property->write(*s.target, s.from);
    });
}
Tween Tween::OnStart(Action<> action) const {
    return Change(*this, [&](State& s) { s.MakeCalls().start = std::move(action); });
}
Tween Tween::OnStep(Action<> action) const {
    return Change(*this, [&](State& s) { s.MakeCalls().step = std::move(action); });
}
Tween Tween::OnComplete(Action<> action) const {
    return Change(*this, [&](State& s) { s.MakeCalls().complete = std::move(action); });
}

// ---- running ones
bool Tween::KeepWaiting() const {
    State* state = Tweens::Inst().Find(*this);
    return state && state->target;
}
bool Tween::Playing() const { return KeepWaiting() && !Tweens::Inst().Find(*this)->paused; }
void Tween::Kill() const {
    Change(*this, [](State& s) { Tweens::Inst().End(s); });
}
void Tween::Complete() const {
    Change(*this, [](State& s) {
        if (s.times >= 0 && s.target) Tweens::Inst().Finish(s);
    });
}
void Tween::Pause() const {
    Change(*this, [](State& s) { s.paused = true; });
}
void Tween::Restart() const {
    Change(*this, [](State& s) {
        s.paused = false;
        s.elapsed = 0;
    });
}

template <class F> static void EachOf(const Object& target, F call) {
    Tweens::Inst().Each([&](State& s) {
        const Object* one = s.target.get();
        if (one == &target || (s.ofComponent && &static_cast<const Component*>(one)->Owner() == &target)) call(s);
    });
}
void Tween::Kill(const Object& target) {
    EachOf(target, [](State& s) { Tweens::Inst().End(s); });
}
void Tween::Complete(const Object& target) {
    EachOf(target, [](State& s) {
        if (s.times >= 0) Tweens::Inst().Finish(s);
    });
}
bool Tween::Playing(const Object& target) {
    bool playing = false;
    EachOf(target, [&](State& s) { playing |= !s.paused; });
    return playing;
}
void Tween::CompleteAll() {
    Tweens::Inst().Each([](State& s) {
        if (s.times >= 0 && !s.paused) Tweens::Inst().Finish(s);
    });
}

} // namespace engine
