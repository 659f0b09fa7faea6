#pragma once
// Between a volume as people set it (0 to 1), a factor and decibels.
namespace AudioUtils {

inline constexpr float MIN_DB = -80, MAX_DB = 0;
inline constexpr float MIN_LINEAR = 0.0001f, MAX_LINEAR = 1;
inline constexpr float INV_LN10 = 0.43429446f;

float NormalisedToDB(float normalised);
float LinearToDB(float linear);
float DBToLinear(float db);

}
