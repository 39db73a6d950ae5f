#include "game/shelf/Ranges.h"

#include "engine/base/DateTime.h"
#include "engine/base/Maths.h"
#include "engine/base/Random.h"

#include <algorithm>
#include <numeric>

using engine::effectRandom;

template <class T> static T Limited(T value, T min, T max) { return std::min(std::max(value, min), max); }
static float PartOf(float value, float min, float max) { return engine::Clamp01((value - min) / (max - min)); }

int IntRange::GetRandomValue() const {
    HOOK_RETURN(this);
    return effectRandom.Int(min, max + 1);
}
int IntRange::Clamp(int value) const {
    HOOK_RETURN(this, value);
    return Limited(value, min, max);
}
bool IntRange::IsInRange(int value) const {
    HOOK_RETURN(this, value);
    return min <= value && value <= max;
}
float IntRange::GetNormalisedValue(int value) const {
    HOOK_RETURN(this, value);
    return PartOf(float(value), float(min), float(max));
}

float FloatRange::GetValue(float t) const {
    HOOK_RETURN(this, t);
    return engine::Lerp(min, max, t);
}
float FloatRange::GetRandomValue() const {
    HOOK_RETURN(this);
    return effectRandom.Float(min, max);
}
float FloatRange::Clamp(float value) const {
    HOOK_RETURN(this, value);
    return Limited(value, min, max);
}
bool FloatRange::IsInRange(float value) const {
    HOOK_RETURN(this, value);
    return min <= value && value <= max;
}
float FloatRange::GetNormalisedValue(float value) const {
    HOOK_RETURN(this, value);
    return PartOf(value, min, max);
}

Vector2 Vector2Range::GetValue(float t) const {
    HOOK_RETURN(this, t);
    return Lerp(min, max, t);
}
Vector2 Vector2Range::GetRandomValue() const {
    HOOK_RETURN(this);
    const float x = effectRandom.Float(min.x, max.x);
    return {x, effectRandom.Float(min.y, max.y)};
}
Vector2 Vector2Range::Clamp(Vector2 value) const {
    HOOK_RETURN(this, value);
    return {Limited(value.x, min.x, max.x), Limited(value.y, min.y, max.y)};
}

Vector3 Vector3Range::GetValue(float t) const {
    HOOK_RETURN(this, t);
    return Lerp(min, max, t);
}
Vector3 Vector3Range::GetRandomValue() const {
    HOOK_RETURN(this);
    Vector3 value;
    GetRandomValue(value);
    return value;
}
void Vector3Range::GetRandomValue(Vector3& val) const {
    HOOK(this, engine::hook::Out(val));
    val.x = effectRandom.Float(min.x, max.x);
    val.y = effectRandom.Float(min.y, max.y);
    val.z = effectRandom.Float(min.z, max.z);
}

namespace chance {

int Below(int count) { return effectRandom.Int(0, count); }

int Weighted(const std::vector<int>& weights) { // the first if all are zero
    int rest = Below(std::accumulate(weights.begin(), weights.end(), 0));
    for (size_t i = 0; i < weights.size(); ++i) {
        if (rest < weights[i]) return int(i);
        rest -= weights[i];
    }
    return rest;
}

void Reseed() { effectRandom.Seed(uint64_t(engine::DateTime::UtcNow().ticks)); }

} // namespace chance
