#include "game/framework/utils/Easing.h"

#include "engine/base/Maths.h"
#include "engine/object/Time.h"

#include <numbers>

namespace TolvanEngine::Easing {

namespace {

constexpr float pi = std::numbers::pi_v<float>;

float BounceOut(float t) {
    for (auto [end, top, least] : {Vector3(1, 0, 0), Vector3(2, 1.5f, 0.75f), Vector3(2.5f, 2.25f, 0.9375f)})
        if (t < end / 2.75f) return 7.5625f * (t - top / 2.75f) * (t - top / 2.75f) + least;
    return 7.5625f * (t - 2.625f / 2.75f) * (t - 2.625f / 2.75f) + 0.984375f;
}

// The "in" part of each curve. "Out" is the same in reverse, and "in and out" has half of each.
float In(EasingTypes type, float t, bool halved) {
    switch (type) {
    case EasingTypes::QuadraticIn: return t * t;
    case EasingTypes::CubicIn: return t * t * t;
    case EasingTypes::QuarticIn: return t * t * t * t;
    case EasingTypes::QuinticIn: return t * t * t * t * t;
    case EasingTypes::SinusoidalIn: return 1 - std::cos(t * pi / 2);
    case EasingTypes::ExponentialIn: return t > 0 ? std::exp2(10 * (t - 1)) : 0;
    case EasingTypes::CircularIn: return 1 - std::sqrt(1 - t * t);
    case EasingTypes::ElasticIn:
        return t > 0 && t < 1 ? -std::exp2(10 * (t - 1)) * std::sin((t - 1.1f) * 2 * pi / 0.4f) : t;
    case EasingTypes::BounceIn: return 1 - BounceOut(1 - t);
    default: {
        const float overshoot = halved ? 1.70158f * 1.525f : 1.70158f;
        return t * t * ((overshoot + 1) * t - overshoot);
    }
    }
}

} // namespace

float Eased(EasingTypes type, float from, float to, float t) {
    t = engine::Clamp01(t);
    if (std::abs(1 - t) < 1e-6f) return to;
    if (type == EasingTypes::Linear) return engine::Lerp(from, to, t);
    const int place = (int(type) - 1) % 3; // in, out, in and out
    const auto in = EasingTypes(int(type) - place);
    float part = 0;
    if (place == 0)
        part = In(in, t, false);
    else if (place == 1)
        part = 1 - In(in, 1 - t, false);
    else
        part = t < 0.5f ? In(in, 2 * t, true) / 2 : 1 - In(in, 2 - 2 * t, true) / 2;
    return from + (to - from) * part;
}

float EasingFunctions::CustomCurve(float from, float to, float t, const engine::Curve& curve) {
    return from + curve.At(engine::Clamp01(t)) * Difference(from, to);
}

std::function<float(float, float, float)> EasingFunctions::Function(EasingTypes type) {
    if (!engine::IsListed<EasingTypes>(int(type))) throw std::out_of_range("There is no such easing");
    return [type](float from, float to, float t) { return Eased(type, from, to, t); };
}
std::function<float(float, float, float)> EasingFunctions::AnimationCurveFunction(engine::Curve curve) {
    return [curve](float from, float to, float t) { return CustomCurve(from, to, t, curve); };
}

} // namespace TolvanEngine::Easing

// ---- in real time

bool Interpolator::IsMoving() const { return engine::Time::RealNow() < m_TargetTime; }

void Interpolator::SetValue(float value) {
    m_StartValue = m_TargetValue = value;
    m_StartTime = m_TargetTime = 0;
}
void Interpolator::MoveTo(float target, float time) {
    m_StartValue = GetValue();
    m_TargetValue = target;
    m_StartTime = engine::Time::RealNow();
    m_TargetTime = m_StartTime + double(time);
}

float Interpolator::GetValue() const {
    if (!IsMoving()) return m_TargetValue;
    const auto a = float((engine::Time::RealNow() - m_StartTime) / (m_TargetTime - m_StartTime)), left = 1 - a;
    float part = a;
    if (m_Type == CurveType::SmoothDeparture) part = a * a * a * a;
    if (m_Type == CurveType::SmoothArrival) part = 1 - left * left * left * left;
    if (m_Type == CurveType::SmoothStep) part = a * a * (3 - 2 * a);
    return m_StartValue + (m_TargetValue - m_StartValue) * part;
}
