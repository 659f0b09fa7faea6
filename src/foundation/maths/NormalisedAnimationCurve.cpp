/*
 * Reads a curve drawn in the unit square as a function from one range to another. An x is first
 * brought to 0 to 1 by the range of x, the curve is read there, its result is held to 0 to 1 and
 * then spread between the two ends of y. EvaluateWithNormalisedX skips the first step.
 */
#include "foundation/maths/NormalisedAnimationCurve.h"
#include "engine/core/Describe.h"

namespace ZT {

NormalisedAnimationCurve::NormalisedAnimationCurve(float minX, float minY, float maxX, float maxY, float curveMinX, float curveMinY,
                                                   float curveMaxX, float curveMaxY)
    : m_curve(engine::Curve::Linear(curveMinX, curveMinY, curveMaxX, curveMaxY)), m_minX(minX), m_maxX(maxX), m_minY(minY), m_maxY(maxY)
{
}

// The clamp cuts off what a curve overshoots between its keys, so no result leaves the range of y.
float NormalisedAnimationCurve::NormalisedY(float x) const { return std::clamp(m_curve.Evaluate(x), 0.f, 1.f); }

float NormalisedAnimationCurve::EvaluateWithNormalisedX(float x) const { return m_minY + (m_maxY - m_minY) * NormalisedY(x); }

float NormalisedAnimationCurve::EvaluateWithYValues(float x, float minY, float maxY) const
{
    // An empty range of x would divide by zero, so it reads the curve at its start. From 0 to 2.5,
    // an x of 0.5 gives 0.2 and an x of 4 gives 1.
    const float t = m_minX == m_maxX ? 0 : std::clamp((x - m_minX) / (m_maxX - m_minX), 0.f, 1.f);
    return minY + (maxY - minY) * NormalisedY(t);
}

const bool NormalisedAnimationCurve::g_described = engine::Describe<NormalisedAnimationCurve>("ZT.NormalisedAnimationCurve")
                                                       .Set<&NormalisedAnimationCurve::m_curve>("curve")
                                                       .Set<&NormalisedAnimationCurve::m_minX>("min_x")
                                                       .Set<&NormalisedAnimationCurve::m_maxX>("max_x")
                                                       .Set<&NormalisedAnimationCurve::m_minY>("min_y")
                                                       .Set<&NormalisedAnimationCurve::m_maxY>("max_y");

}
