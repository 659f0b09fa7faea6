#pragma once
// Small pieces of arithmetic and geometry, in single precision unless a double is named.
#include "engine/core/Vectors.h"
#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace ZT::MathUtils {

using engine::Vector2;
using engine::Vector3;

inline constexpr float MINUTES_TO_SECONDS = 60;
inline constexpr float HOURS_TO_SECONDS = 3600;
inline constexpr float DAYS_TO_SECONDS = 86400;
inline constexpr float SECONDS_TO_HOURS = 0.00027777778f;
inline constexpr float SECONDS_TO_MINUTES = 0.016666668f;
inline constexpr float MINUTES_TO_HOURS = 0.016666668f;
inline constexpr float SECONDS_TO_MILLISECONDS = 1000;
inline constexpr float SECONDS_TO_DAYS = 1.1574074e-05f;
inline constexpr float METRES_TO_MILES = 0.0006213712f;
inline constexpr float MILES_TO_METRES = 1609.344f;
inline constexpr float MPH_TO_MPS = 0.44704002f;
inline constexpr float MPS_TO_MPH = 2.236936f;

constexpr float MinutesToSeconds(float minutes) { return minutes * MINUTES_TO_SECONDS; }
constexpr float HoursToSeconds(float hours) { return hours * HOURS_TO_SECONDS; }
constexpr float DaysToSeconds(float days) { return days * DAYS_TO_SECONDS; }
constexpr float SecondsToHours(float seconds) { return seconds * SECONDS_TO_HOURS; }
constexpr float SecondsToMinutes(float seconds) { return seconds * SECONDS_TO_MINUTES; }
constexpr double SecondsToMinutes(double seconds) { return seconds * double(SECONDS_TO_MINUTES); } // no exact sixtieth
constexpr float MinutesToHours(float minutes) { return minutes * MINUTES_TO_HOURS; }
constexpr float SecondsToMilliseconds(float seconds) { return seconds * SECONDS_TO_MILLISECONDS; }
constexpr float SecondsToDays(float seconds) { return seconds * SECONDS_TO_DAYS; }

// Local time as "yyyyMMddHHmmssffff", down to the ten-thousandth of a second.
std::string GetTimestamp(double secondsSince1970);
std::string GetTimestamp();

// Numbers
constexpr bool SloppyCompare(float a, float b, float tolerance) { return a <= b + tolerance && a >= b - tolerance; }
Vector2 Clamp(Vector2 vector, Vector2 min, Vector2 max);
Vector3 Clamp(Vector3 vector, Vector3 min, Vector3 max);
int Wrap(int value, int lower, int upper);         // around from one end to the other; both belong to the range
float Wrap(float value, float lower, float upper); // likewise, one more than from end to end
constexpr float Sign(float number) { return number < 0 ? -1.f : number > 0 ? 1.f : 0.f; }
float Percent(float number, float total);                                          // 0 to 100; 0 when the total is 0
int SolveQuadratic(float a, float b, float c, float& solutionA, float& solutionB); // the number of real solutions; without any, both are 0
float GetStandardDeviation(const std::vector<int>& values, bool isSample);         // 0 for fewer than two
float ExtractFloat(std::string_view text, float usual = 0);                        // the first "4.99" in it; whole numbers don't count
uint32_t SwapEndianness(uint64_t number);                                          // of its low 32 bits

constexpr float MoveTowards(float from, float to, float step) // never past it; a negative step leads away
{
    return to - from <= step && from - to <= step ? to : from + Sign(to - from) * step;
}
constexpr float InverseLerp(float from, float to, float value) // 0 to 1; 0 where both ends are one
{
    return from == to ? 0 : std::clamp((value - from) / (to - from), 0.f, 1.f);
}
float PerlinNoise(float x, float y); // smooth, about 0 to 1; a half at whole numbers

// Rotations and cameras
engine::Quaternion LerpNormalised(engine::Quaternion a, engine::Quaternion b, float t); // the short way round
// For what lies ahead along z. The result of Project runs from -1 to 1 across and up the picture.
engine::Matrix4 Perspective(float verticalDegrees, float aspect, float nearest, float farthest);

// Geometry. Where a line has no direction or two lines run side by side, the answer is the start of the first.
bool Intersects(Vector2 start1, Vector2 end1, Vector2 start2, Vector2 end2, bool infinite, Vector2& intersectPoint);
Vector2 GetClosestPointOnLineSegment(Vector2 a, Vector2 b, Vector2 point);
Vector3 GetClosestPointOnLineSegment(Vector3 a, Vector3 b, Vector3 point);
float GetNormalisedDistanceAlong(Vector3 a, Vector3 b, Vector3 point); // 0 at a, 1 at b, and on beyond them
inline float InverseLerpSegment(Vector3 a, Vector3 b, Vector3 point) { return GetNormalisedDistanceAlong(a, b, point); }
Vector3 GetClosestPointOnLineToOtherLine(Vector3 position, Vector3 direction, Vector3 otherPosition, Vector3 otherDirection);
float AngleBetween(Vector2 from, Vector2 to);                        // clockwise, from 0 up to 360 degrees
bool InsideTriangle(Vector2 a, Vector2 b, Vector2 c, Vector2 point); // given counter-clockwise; its edges belong to it

}
