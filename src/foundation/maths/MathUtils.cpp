#include "foundation/maths/MathUtils.h"
#include "engine/core/World.h"
#include <charconv>
#include <ctime>
#include <fmt/format.h>
#include <numbers>

namespace ZT::MathUtils {

std::string GetTimestamp(double secondsSince1970)
{
    const double whole = std::floor(secondsSince1970);
    const std::time_t time = std::time_t(whole);
    std::tm local{};
    localtime_r(&time, &local);
    return fmt::format("{:04}{:02}{:02}{:02}{:02}{:02}{:04}", local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour,
                       local.tm_min, local.tm_sec, int((secondsSince1970 - whole) * 10000));
}

std::string GetTimestamp() { return GetTimestamp(engine::World::Current().GetClock().UtcSeconds()); }

static float Clamp(float value, float min, float max) { return value < min ? min : value > max ? max : value; }

Vector2 Clamp(Vector2 vector, Vector2 min, Vector2 max) { return {Clamp(vector.x, min.x, max.x), Clamp(vector.y, min.y, max.y)}; }

Vector3 Clamp(Vector3 vector, Vector3 min, Vector3 max)
{
    return {Clamp(vector.x, min.x, max.x), Clamp(vector.y, min.y, max.y), Clamp(vector.z, min.z, max.z)};
}

int Wrap(int value, int lower, int upper)
{
    const int64_t range = int64_t(upper) - lower + 1;
    if (range < 2) return lower;
    const int64_t rest = (int64_t(value) - lower) % range;
    return int(lower + (rest < 0 ? rest + range : rest));
}

float Wrap(float value, float lower, float upper)
{
    const float range = upper - lower + 1;
    if (range <= 0) return lower;
    const float rest = std::fmod(value - lower, range);
    return lower + (rest < 0 ? rest + range : rest);
}

float Percent(float number, float total) { return total == 0 ? 0 : 100 * Clamp(number / total, 0.f, 1.f); }

int SolveQuadratic(float a, float b, float c, float& solutionA, float& solutionB)
{
    const float discriminant = b * b + (a * -4) * c;
    solutionA = solutionB = 0;
    if (discriminant < 0) return 0;
    const float root = std::sqrt(discriminant);
    solutionA = (root - b) / (2 * a);
    solutionB = discriminant > 0 ? (-b - root) / (2 * a) : solutionA;
    return discriminant > 0 ? 2 : 1;
}

float GetStandardDeviation(const std::vector<int>& values, bool isSample)
{
    if (values.size() < 2) return 0;
    int64_t sum = 0;
    for (const int value : values) sum += value;
    const float mean = float(double(sum) / double(values.size()));
    double squares = 0;
    for (const int value : values) {
        const float difference = float(value) - mean;
        squares += double(difference * difference);
    }
    return float(std::sqrt(squares / double(isSample ? values.size() - 1 : values.size())));
}

float ExtractFloat(std::string_view text, float usual)
{
    auto isDigit = [&](size_t i) { return i < text.size() && text[i] >= '0' && text[i] <= '9'; };
    for (size_t point = text.find('.'); point != std::string_view::npos; point = text.find('.', point + 1)) {
        if (point == 0 || !isDigit(point - 1) || !isDigit(point + 1)) continue;
        size_t start = point;
        while (start > 0 && isDigit(start - 1)) --start;
        size_t end = point + 1;
        while (isDigit(end)) ++end;
        std::from_chars(text.data() + start, text.data() + end, usual);
        break;
    }
    return usual;
}

uint32_t SwapEndianness(uint64_t number) { return __builtin_bswap32(uint32_t(number)); }

static constexpr float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }

bool Intersects(Vector2 start1, Vector2 end1, Vector2 start2, Vector2 end2, bool infinite, Vector2& intersectPoint)
{
    intersectPoint = start1;
    const Vector2 direction1 = end1 - start1, direction2 = end2 - start2, between = start1 - start2;
    const float denominator = Cross(direction1, direction2);
    if (denominator == 0) return false;
    const float t = (between.y * direction2.x - between.x * direction2.y) / denominator;
    const float u = (between.y * direction1.x - between.x * direction1.y) / denominator;
    if (!infinite && (u > 1 || u < 0 || t < 0 || t > 1)) return false;
    intersectPoint = start1 + direction1 * t;
    return true;
}

template <class V> static float Along(V a, V b, V point)
{
    const V line = b - a;
    const float squaredLength = Dot(line, line);
    return squaredLength == 0 ? 0 : Dot(point - a, line) / squaredLength;
}

template <class V> static V ClosestPoint(V a, V b, V point)
{
    const float t = Along(a, b, point);
    return t < 0 ? a : t > 1 ? b : a + (b - a) * t;
}

Vector2 GetClosestPointOnLineSegment(Vector2 a, Vector2 b, Vector2 point) { return ClosestPoint(a, b, point); }
Vector3 GetClosestPointOnLineSegment(Vector3 a, Vector3 b, Vector3 point) { return ClosestPoint(a, b, point); }
float GetNormalisedDistanceAlong(Vector3 a, Vector3 b, Vector3 point) { return Along(a, b, point); }

Vector3 GetClosestPointOnLineToOtherLine(Vector3 position, Vector3 direction, Vector3 otherPosition, Vector3 otherDirection)
{
    const Vector3 between = otherPosition - position;
    const float a = Dot(direction, direction), b = Dot(direction, otherDirection), c = Dot(direction, between);
    const float e = Dot(otherDirection, otherDirection), f = Dot(otherDirection, between);
    const float denominator = a * e - b * b;
    return denominator == 0 ? position : position + direction * ((c * e - b * f) / denominator);
}

float AngleBetween(Vector2 from, Vector2 to)
{
    const float lengths = std::sqrt(Dot(from, from) * Dot(to, to));
    if (lengths == 0) return 0;
    const float angle = std::acos(Clamp(Dot(from, to) / lengths, -1.f, 1.f)) * 57.29578f;
    const float clockwise = Cross(from, to) > 0 ? 360 - angle : angle;
    return clockwise < 360 ? clockwise : 0;
}

bool InsideTriangle(Vector2 a, Vector2 b, Vector2 c, Vector2 point)
{
    return Cross(c - b, point - b) >= 0 && Cross(b - a, point - a) >= 0 && Cross(a - c, point - c) >= 0;
}

// Eight directions on a grid whose corners are shuffled by their numbers; between the corners it runs smoothly from one to the next.
float PerlinNoise(float x, float y)
{
    static constexpr Vector2 DIRECTIONS[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {.7f, .7f}, {-.7f, .7f}, {.7f, -.7f}, {-.7f, -.7f}};
    const float left = std::floor(x), below = std::floor(y);
    const Vector2 inside(x - left, y - below);
    const auto corner = [&](int right, int up) {
        uint32_t hash = uint32_t(int64_t(left) + right) * 0x9E3779B1u ^ uint32_t(int64_t(below) + up) * 0x85EBCA77u;
        hash = (hash ^ hash >> 15) * 0x2C1B3C6Du;
        return Dot(DIRECTIONS[(hash ^ hash >> 13) % 8], inside - Vector2(float(right), float(up)));
    };
    const auto ease = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    const float across = ease(inside.x);
    const float value =
        engine::Lerp(engine::Lerp(corner(0, 0), corner(1, 0), across), engine::Lerp(corner(0, 1), corner(1, 1), across), ease(inside.y));
    return 0.5f + value * 0.7f;
}

engine::Quaternion LerpNormalised(engine::Quaternion a, engine::Quaternion b, float t)
{
    const float way = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0 ? -t : t; // b and -b are the same rotation
    return engine::Quaternion{a.x * (1 - t) + b.x * way, a.y * (1 - t) + b.y * way, a.z * (1 - t) + b.z * way, a.w * (1 - t) + b.w * way}
        .Normalised();
}

engine::Matrix4 Perspective(float verticalDegrees, float aspect, float nearest, float farthest)
{
    const float zoom = 1 / std::tan(verticalDegrees * std::numbers::pi_v<float> / 360), depth = farthest - nearest;
    return {{zoom / aspect, 0, 0, 0, 0, zoom, 0, 0, 0, 0, (farthest + nearest) / depth, 1, 0, 0, -2 * farthest * nearest / depth, 0}};
}

}
