// Transitions from one value to another: thirty curves by name, and a value that moves in real time.
//
//   x = EasingFunctions::BackOut(left, right, t);      t goes from 0 to 1
#pragma once
#include "engine/base/Curve.h"
#include "game/Common.h"

namespace TolvanEngine::Easing {

ENUMERATION(EasingTypes, int, Linear, QuadraticIn, QuadraticOut, QuadraticInOut, QuarticIn, QuarticOut, QuarticInOut,
            QuinticIn, QuinticOut, QuinticInOut, CubicIn, CubicOut, CubicInOut, ExponentialIn, ExponentialOut,
            ExponentialInOut, CircularIn, CircularOut, CircularInOut, SinusoidalIn, SinusoidalOut, SinusoidalInOut,
            ElasticIn, ElasticOut, ElasticInOut, BounceIn, BounceOut, BounceInOut, BackIn, BackOut, BackInOut);

float Eased(EasingTypes type, float from, float to, float t);

class EasingFunctions {
    template <EasingTypes type> static float Of(float from, float to, float t) { return Eased(type, from, to, t); }
    using E = EasingTypes;

public:
    static constexpr auto Linear = Of<E::Linear>;
    static constexpr auto QuadraticIn = Of<E::QuadraticIn>, QuadraticOut = Of<E::QuadraticOut>,
                          QuadraticInOut = Of<E::QuadraticInOut>;
    static constexpr auto CubicIn = Of<E::CubicIn>, CubicOut = Of<E::CubicOut>, CubicInOut = Of<E::CubicInOut>;
    static constexpr auto QuarticIn = Of<E::QuarticIn>, QuarticOut = Of<E::QuarticOut>,
                          QuarticInOut = Of<E::QuarticInOut>;
    static constexpr auto QuinticIn = Of<E::QuinticIn>, QuinticOut = Of<E::QuinticOut>,
                          QuinticInOut = Of<E::QuinticInOut>;
    static constexpr auto SinusoidalIn = Of<E::SinusoidalIn>, SinusoidalOut = Of<E::SinusoidalOut>,
                          SinusoidalInOut = Of<E::SinusoidalInOut>;
    static constexpr auto ExponentialIn = Of<E::ExponentialIn>, ExponentialOut = Of<E::ExponentialOut>,
                          ExponentialInOut = Of<E::ExponentialInOut>;
    static constexpr auto CircularIn = Of<E::CircularIn>, CircularOut = Of<E::CircularOut>,
                          CircularInOut = Of<E::CircularInOut>;
    static constexpr auto ElasticIn = Of<E::ElasticIn>, ElasticOut = Of<E::ElasticOut>,
                          ElasticInOut = Of<E::ElasticInOut>;
    static constexpr auto BounceIn = Of<E::BounceIn>, BounceOut = Of<E::BounceOut>, BounceInOut = Of<E::BounceInOut>;
    static constexpr auto BackIn = Of<E::BackIn>, BackOut = Of<E::BackOut>, BackInOut = Of<E::BackInOut>;

    static float Difference(float a, float b) { return b - a; }
    static float CustomCurve(float from, float to, float t, const engine::Curve& curve); // the curve's part from 0 to 1

    // Returns the transition as a function object. Throws for an unknown type.
    static std::function<float(float from, float to, float t)> Function(EasingTypes type);
    static std::function<float(float from, float to, float t)> AnimationCurveFunction(engine::Curve curve);
};

} // namespace TolvanEngine::Easing

class Interpolator {
public:
    enum class CurveType { Linear, SmoothDeparture, SmoothArrival, SmoothStep };

    explicit Interpolator(float startValue, CurveType type = CurveType::Linear) : m_Type(type) { SetValue(startValue); }

    float GetValue() const;
    void SetValue(float value);            // at once
    void MoveTo(float target, float time); // from where it is now, in `time` seconds of real time
    void Stop() { SetValue(GetValue()); }
    bool IsMoving() const;
    int Direction() const { return m_TargetValue >= m_StartValue ? 1 : -1; }
    float targetValue() const { return m_TargetValue; }

private:
    CurveType m_Type;
    double m_StartTime = 0, m_TargetTime = 0;
    float m_StartValue = 0, m_TargetValue = 0;
};
