#pragma once
// Easing: how a movement from 0 to 1 gathers and loses speed. None of these holds t between 0 and 1; that is the caller's part.
#include "engine/core/Enum.h"

namespace CurveUtils {

enum class CurveType : int32_t {
    kNone,
    kCubicIn,
    kCubicOut,
    kCubicInOut,
    kSineIn,
    kSineOut,
    kSineInOut,
    kExpoIn,
    kExpoOut,
    kExpoInOut,
    kBounceIn,
    kBounceOut,
    kBounceInOut,
    kSmoothstep
};
ENUM_NAMES(CurveType, kNone, kCubicIn, kCubicOut, kCubicInOut, kSineIn, kSineOut, kSineInOut, kExpoIn, kExpoOut, kExpoInOut, kBounceIn,
           kBounceOut, kBounceInOut, kSmoothstep);

float ApplyCurve(CurveType type, float t);

float CubicIn(float t);
float CubicOut(float t);
float CubicInOut(float t);
float SineIn(float t);
float SineOut(float t);
float SineInOut(float t);
float ExpoIn(float t);
float ExpoOut(float t);
float ExpoInOut(float t);
float BounceIn(float t);
float BounceOut(float t);
float BounceInOut(float t);
float Smoothstep(float t);

float Sinh(float t);
float Cosh(float t);
float Tanh(float t);
double Tanh(double t);
float Asinh(float t);
float Acosh(float t);
float Atanh(float t);
double Atanh(double t);

}
