#include "engine/core/World.h"
#include "foundation/maths/CurveUtils.h"
#include "foundation/maths/IntRange.h"
#include "foundation/maths/LinearKeyValueGraph.h"
#include "foundation/maths/MathUtils.h"
#include "foundation/maths/NormalisedAnimationCurve.h"
#include "foundation/serialiser/ConversionUtils.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/spare/PhysicsSpring1D.h"
#include "foundation/spare/ZTRandom.h"
#include <gtest/gtest.h>

namespace ZT {

using namespace MathUtils;

TEST(Maths, WrapAndPercentHoldTheirRange)
{
    const int wraps[][4] = {{5, 3, 3, 3}, {-1, 0, 9, 9}, {25, 0, 9, 5}, {7, 0, 9, 7}, {INT32_MIN, 0, 9, 2}, {INT32_MAX, -5, -1, -3}};
    for (const auto& [value, lower, upper, expected] : wraps) EXPECT_EQ(Wrap(value, lower, upper), expected) << value;
    EXPECT_EQ(Wrap(-0.5f, 0.f, 359.f), 359.5f);
    EXPECT_EQ(Wrap(359.5f, 0.f, 359.f), 359.5f);
    EXPECT_EQ(Percent(3, 0), 0);
    EXPECT_EQ(Percent(150, 100), 100);
    EXPECT_EQ(Percent(1, 4), 25);
    EXPECT_EQ(SecondsToMinutes(60.0), 60 * 0.01666666753590107);
    EXPECT_EQ(SwapEndianness(0xFF11223344), 0x44332211u);
}

TEST(Maths, Statistics)
{
    EXPECT_EQ(GetStandardDeviation({1, 2}, false), 0.5f);
    EXPECT_NEAR(GetStandardDeviation({1, 2}, true), 0.7071f, 1e-4);
    EXPECT_EQ(GetStandardDeviation({5}, true), 0);
}

TEST(Maths, NumbersAreFoundInTexts)
{
    struct Case {
        const char* m_text;
        float m_expected;
    };
    for (const Case& each : {Case{"only 4.99 today, not 5.99", 4.99f}, Case{"12", 7}, Case{"", 7}, Case{"v. 1.x .5 10.25.3", 10.25f}})
        EXPECT_EQ(ExtractFloat(each.m_text, 7), each.m_expected) << each.m_text;
}

TEST(Maths, Quadratics)
{
    const float cases[][6] = {{1, 2, 1, 1, -1, -1}, {1, 0, 1, 0, 0, 0}, {1, -3, 2, 2, 2, 1}};
    for (const auto& [a, b, c, count, first, second] : cases) {
        float solutionA, solutionB;
        EXPECT_EQ(SolveQuadratic(a, b, c, solutionA, solutionB), int(count));
        EXPECT_EQ(solutionA, first);
        EXPECT_EQ(solutionB, second);
    }
}

TEST(Maths, LinesMeet)
{
    Vector2 point;
    EXPECT_TRUE(Intersects({0, 0}, {2, 2}, {0, 2}, {2, 0}, false, point));
    EXPECT_EQ(point, Vector2(1, 1));
    EXPECT_FALSE(Intersects({0, 0}, {1, 0}, {3, -1}, {3, 1}, false, point));
    EXPECT_EQ(point, Vector2(0, 0));
    EXPECT_TRUE(Intersects({0, 0}, {1, 0}, {3, -1}, {3, 1}, true, point));
    EXPECT_EQ(point, Vector2(3, 0));
    EXPECT_FALSE(Intersects({1, 1}, {2, 1}, {1, 2}, {2, 2}, true, point)) << "parallel";
    EXPECT_EQ(point, Vector2(1, 1));

    const Vector3 a(1, 0, 0), b(3, 0, 0);
    EXPECT_EQ(GetClosestPointOnLineSegment(a, b, Vector3(2, 5, 0)), Vector3(2, 0, 0));
    EXPECT_EQ(GetClosestPointOnLineSegment(a, b, Vector3(9, 5, 0)), b);
    EXPECT_EQ(GetClosestPointOnLineSegment(a, a, b), a);
    EXPECT_EQ(GetNormalisedDistanceAlong(a, b, {5, 5, 0}), 2);
    EXPECT_EQ(GetClosestPointOnLineToOtherLine({}, {1, 0, 0}, {4, 2, -3}, {0, 0, 2}), Vector3(4, 0, 0));
    EXPECT_EQ(GetClosestPointOnLineToOtherLine(a, {1, 0, 0}, b, {2, 0, 0}), a) << "parallel";
}

TEST(Maths, AnglesAndTriangles)
{
    EXPECT_NEAR(AngleBetween({0, 1}, {1, 0}), 90, 1e-3) << "clockwise";
    EXPECT_NEAR(AngleBetween({1, 0}, {0, 1}), 270, 1e-3);
    EXPECT_EQ(AngleBetween({1, 1}, {1, 1}), 0);
    EXPECT_EQ(AngleBetween({0, 0}, {1, 1}), 0);
    EXPECT_TRUE(InsideTriangle({0, 0}, {4, 0}, {0, 4}, {1, 1}));
    EXPECT_TRUE(InsideTriangle({0, 0}, {4, 0}, {0, 4}, {2, 0})) << "on an edge";
    EXPECT_FALSE(InsideTriangle({0, 0}, {4, 0}, {0, 4}, {3, 3}));
    EXPECT_FALSE(InsideTriangle({0, 0}, {0, 4}, {4, 0}, {1, 1})) << "given clockwise";
}

TEST(Maths, TimestampsAreLocalTime)
{
    const char* zone = std::getenv("TZ");
    const std::string before = zone ? zone : "";
    setenv("TZ", "UTC-2", 1);
    tzset();
    EXPECT_EQ(GetTimestamp(1700000000.25), "202311150013202500");
    before.empty() ? unsetenv("TZ") : setenv("TZ", before.c_str(), 1);
    tzset();
}

TEST(Maths, ColoursComeFromListsToo)
{
    using engine::Value;
    EXPECT_EQ(ConversionUtils::ConvertToColor(Value::NewList({1, 0.5, "0.25", 1})), (engine::Color{1, 0.5f, 0.25f, 1}));
    EXPECT_EQ(ConversionUtils::ConvertToColor(engine::Color{1, 0, 0, 1}), (engine::Color{1, 0, 0, 1}));
    EXPECT_THROW(ConversionUtils::ConvertToColor(Value::NewList({1, 0, 0})), engine::ValueError);
    EXPECT_THROW(ConversionUtils::ConvertToColor("red"), engine::ValueError);
    const auto texts = ConversionUtils::ConvertDict(Value::NewObject({{"a", 1}, {"b", nullptr}, {"c", "x"}}));
    EXPECT_EQ(texts, (std::map<std::string, std::string>{{"a", "1"}, {"b", ""}, {"c", "x"}}));
}

TEST(Maths, SeededNumbersRepeat)
{
    ZTRandom first(0), second(41), third(41);
    EXPECT_EQ(first.Value(), 0);
    EXPECT_EQ(first.Seed, 1);
    for (int i = 0; i < 100; ++i) {
        const float value = second.Value();
        EXPECT_TRUE(value >= 0 && value < 1);
        EXPECT_EQ(third.Random(), value);
        const int whole = second.Range(-3, 3);
        EXPECT_TRUE(whole >= -3 && whole < 3);
        EXPECT_EQ(third.Range(-3, 3), whole);
    }
    ZTRandom last(INT32_MAX);
    last.Value();
    EXPECT_EQ(last.Seed, INT32_MIN);
}

TEST(Easing, HasItsWorkedValues)
{
    using CurveUtils::CurveType;
    struct Case {
        CurveType m_type;
        float m_t, m_expected;
    };
    static const Case cases[] = {
        {CurveType::kNone, 0.3f, 0.3f},
        {CurveType(14), 0.3f, 0.3f},
        {CurveType(-1), 0.3f, 0.3f},
        {CurveType::kSmoothstep, 0.5f, 0.5f},
        {CurveType::kExpoIn, 0, 0},
        {CurveType::kExpoOut, 1, 1},
        {CurveType::kExpoInOut, 0.5f, 0.5f},
        {CurveType::kBounceOut, 1, 1},
        {CurveType::kBounceOut, 0.36363637f, 1},
        {CurveType::kCubicInOut, 0.25f, 0.0625f},
        {CurveType::kCubicOut, 0.5f, 0.875f},
        {CurveType::kSineIn, 0.5f, 0.292893f},
        {CurveType::kSineOut, 0.5f, 0.707107f},
        {CurveType::kSineInOut, 0.25f, 0.146447f},
        {CurveType::kBounceInOut, 0.75f, 0.859375f},
    };
    for (const Case& each : cases) EXPECT_NEAR(CurveUtils::ApplyCurve(each.m_type, each.m_t), each.m_expected, 2e-6) << int(each.m_type);
    for (int type = 1; type <= 13; ++type) { // all begin at 0, end at 1 and nowhere jump
        float last = 0;
        for (int i = 0; i <= 1000; ++i) {
            const float value = CurveUtils::ApplyCurve(CurveType(type), float(i) / 1000);
            EXPECT_NEAR(value, last, 0.012f) << type << " at " << i;
            last = value;
        }
        EXPECT_NEAR(last, 1, 1e-5) << type;
    }
    EXPECT_NEAR(CurveUtils::Atanh(CurveUtils::Tanh(0.7)), 0.7, 1e-12);
    EXPECT_NEAR(CurveUtils::Asinh(CurveUtils::Sinh(0.7f)), 0.7f, 1e-6);
    EXPECT_NEAR(CurveUtils::Acosh(CurveUtils::Cosh(0.7f)), 0.7f, 1e-6);
}

TEST(Easing, CurvesAreStretchedOverTheirRanges)
{
    NormalisedAnimationCurve curve(10, 100, 20, 200);
    EXPECT_EQ(curve.Evaluate(15), 150);
    EXPECT_EQ(curve.Evaluate(5), 100);
    EXPECT_EQ(curve.Evaluate(25), 200);
    EXPECT_EQ(curve.EvaluateWithNormalisedX(0.25f), 125);
    EXPECT_EQ(curve.EvaluateWithYValues(15, 0, 1), 0.5f);
    EXPECT_EQ(curve.length(), 2);
    curve.m_maxX = curve.m_minX;
    EXPECT_EQ(curve.Evaluate(15), 100) << "no range: where the curve begins";
}

TEST(Spring, SettlesAtItsTarget)
{
    PhysicsSpring1D spring;
    spring.Update(0.1f);
    EXPECT_EQ(spring.GetLength(), 0) << "at rest";
    spring.m_strength = 20;
    spring.m_maxVelocity = 50;
    spring.SetTargetLength(500);
    EXPECT_EQ(spring.GetTargetLength(), 10);
    spring.SetTargetLength(5);
    for (int i = 0; i < 600; ++i) spring.Update(1 / 60.f);
    EXPECT_NEAR(spring.GetLength(), 5, 0.1);

    spring.Reset(9.9f);
    spring.AddLength(1);
    spring.SetTargetLength(10);
    spring.m_strength = 0;
    spring.Update(0.1f);
    EXPECT_LE(spring.GetVelocity(), 0) << "turned back";
    EXPECT_GT(spring.GetLength(), 10);
    spring.m_linearVelocity = 3;
    spring.Update(0.1f);
    EXPECT_NEAR(spring.GetLength(), 10.6f, 1e-5);
}

TEST(Graphs, AreFollowedBothWays)
{
    LinearKeyValueGraph graph;
    EXPECT_EQ(graph.Evaluate(3) + graph.CalculateKey(3) + graph.GetMaxKey(), 0);
    DictReader reader(R"({"xp": [{}, {"key": 10, "val": 100}, {"key": 20, "val": 300}]})");
    graph.Serialise("xp", reader);
    const float values[][2] = {{15, 200}, {25, 300}, {-5, -50}, {10, 100}};
    for (const auto& [key, value] : values) EXPECT_EQ(graph.Evaluate(key), value);
    const float keys[][2] = {{200, 15}, {150, 12}, {55, 5}, {999, 20}};
    for (const auto& [value, key] : keys) EXPECT_EQ(graph.CalculateKey(value), key);
    graph.m_keyFrames = {{5, 1}, {5, 2}};
    EXPECT_EQ(graph.Evaluate(3), 2);
}

TEST(Ranges, GiveWholeNumbers)
{
    IntRange range;
    DictReader reader(R"({"min": 10, "max": 20})");
    range.Serialise(reader);
    EXPECT_EQ(range.GetValue(0.55f), 15);
    EXPECT_EQ(range.GetValue(7), 20);
    EXPECT_EQ(range.GetValue(5, 0), 10);
    EXPECT_EQ(range.GetValue(30, 20), 20);
}

TEST(Maths, BlendsNoiseAndPerspective)
{
    EXPECT_EQ(MathUtils::MoveTowards(1, 5, 3), 4);
    EXPECT_EQ(MathUtils::MoveTowards(4, 5, 3), 5);
    EXPECT_EQ(MathUtils::MoveTowards(5, 1, 3), 2);
    EXPECT_EQ(MathUtils::InverseLerp(2, 4, 3), 0.5f);
    EXPECT_EQ(MathUtils::InverseLerp(2, 4, 9), 1);
    EXPECT_EQ(MathUtils::InverseLerp(2, 2, 9), 0);
    float lowest = 1, highest = 0, widest = 0, before = MathUtils::PerlinNoise(-100, 0.3f);
    for (float x = -100; x < 100; x += 0.01f) {
        const float now = MathUtils::PerlinNoise(x, 0.3f);
        lowest = std::min(lowest, now), highest = std::max(highest, now), widest = std::max(widest, std::abs(now - before));
        before = now;
    }
    EXPECT_GT(lowest, -0.1f);
    EXPECT_LT(lowest, 0.3f);
    EXPECT_GT(highest, 0.7f);
    EXPECT_LT(highest, 1.1f);
    EXPECT_LT(widest, 0.03f) << "without a jump";
    const engine::Quaternion half = MathUtils::LerpNormalised({}, engine::Quaternion::Euler({0, 90, 0}), 0.5f);
    EXPECT_NEAR(half.EulerAngles().y, 45, 0.01f);
    const Vector3 seen = MathUtils::Perspective(90, 2, 1, 100).Project({4, 2, 4});
    EXPECT_NEAR(seen.x, 0.5f, 1e-5f);
    EXPECT_NEAR(seen.y, 0.5f, 1e-5f);
}

}
