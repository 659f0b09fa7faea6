#include "foundation/maths/CurveUtils.h"
#include <cmath>

namespace CurveUtils {

static constexpr float PI = 3.1415927f, HALF_PI = 1.5707964f;

float ApplyCurve(CurveType type, float t)
{
    switch (type) {
    case CurveType::kCubicIn: return CubicIn(t);
    case CurveType::kCubicOut: return CubicOut(t);
    case CurveType::kCubicInOut: return CubicInOut(t);
    case CurveType::kSineIn: return SineIn(t);
    case CurveType::kSineOut: return SineOut(t);
    case CurveType::kSineInOut: return SineInOut(t);
    case CurveType::kExpoIn: return ExpoIn(t);
    case CurveType::kExpoOut: return ExpoOut(t);
    case CurveType::kExpoInOut: return ExpoInOut(t);
    case CurveType::kBounceIn: return BounceIn(t);
    case CurveType::kBounceOut: return BounceOut(t);
    case CurveType::kBounceInOut: return BounceInOut(t);
    case CurveType::kSmoothstep: return Smoothstep(t);
    default: return t;
    }
}

float CubicIn(float t) { return t * t * t; }

float CubicOut(float t)
{
    const float u = t - 1;
    return u * (u * u) + 1;
}

float CubicInOut(float t)
{
    if (t < 0.5f) return t * 4 * t * t;
    const float u = 2 * t - 2;
    return u * (u * (u * 0.5f)) + 1;
}

float SineIn(float t) { return std::sin((t - 1) * HALF_PI) + 1; }
float SineOut(float t) { return std::sin(t * HALF_PI); }
float SineInOut(float t) { return (1 - std::cos(t * PI)) * 0.5f; }

float ExpoIn(float t) { return t == 0 ? t : std::exp2((t - 1) * 10); }
float ExpoOut(float t) { return t == 1 ? 1 : 1 - std::exp2(t * -10); }

float ExpoInOut(float t)
{
    if (t == 0 || t == 1) return t;
    return t < 0.5f ? std::exp2(t * 20 - 10) * 0.5f : std::exp2(t * -20 + 10) * -0.5f + 1;
}

float BounceIn(float t) { return 1 - BounceOut(1 - t); }

float BounceOut(float t)
{
    if (t < 0.36363637f) return t * 121 * t * 0.0625f;
    if (t < 0.72727275f) return t * 9.075f * t - 9.9f * t + 3.4f;
    if (t < 0.9f) return t * 12.066482f * t - 19.635458f * t + 8.898061f;
    return t * 10.8f * t - 20.52f * t + 10.72f;
}

float BounceInOut(float t) { return t < 0.5f ? (1 - BounceOut(1 - 2 * t)) * 0.5f : BounceOut(2 * t - 1) * 0.5f + 0.5f; }

float Smoothstep(float t) { return t * t * (3 - 2 * t); }

float Sinh(float t) { return (std::exp(t) - std::exp(-t)) * 0.5f; }
float Cosh(float t) { return (std::exp(t) + std::exp(-t)) * 0.5f; }
template <class T> static T TanhOf(T t) { return (std::exp(t) - std::exp(-t)) / (std::exp(t) + std::exp(-t)); }
float Tanh(float t) { return TanhOf(t); }
double Tanh(double t) { return TanhOf(t); }
float Asinh(float t) { return std::log(std::sqrt(t * t + 1) + t); }
float Acosh(float t) { return std::log(std::sqrt(t * t - 1) + t); }
template <class T> static T AtanhOf(T t) { return std::log((t + 1) / (1 - t)) * T(0.5); }
float Atanh(float t) { return AtanhOf(t); }
double Atanh(double t) { return AtanhOf(t); }

}
