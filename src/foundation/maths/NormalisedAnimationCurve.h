#pragma once
// A curve drawn between 0 and 1 that is stretched over a range of x and a range of y. In content it is an element:
//
//     <volume curve="0:1 1:0" max_x="2.5" max_y="0.8"/>
#include "engine/core/Curve.h"

namespace ZT {

class NormalisedAnimationCurve {
public:
    engine::Curve m_curve = engine::Curve::Linear(0, 0, 1, 1);
    float m_minX = 0, m_maxX = 1, m_minY = 0, m_maxY = 1;

    NormalisedAnimationCurve() = default;
    NormalisedAnimationCurve(float minX, float minY, float maxX, float maxY, float curveMinX = 0, float curveMinY = 0, float curveMaxX = 1,
                             float curveMaxY = 1); // a straight line

    float Evaluate(float x) const { return EvaluateWithYValues(x, m_minY, m_maxY); } // level outside the range of x
    float EvaluateWithNormalisedX(float x) const;
    float EvaluateWithYValues(float x, float minY, float maxY) const;
    int length() const { return int(m_curve.Keys().size()); }
    const std::vector<engine::Curve::Key>& keys() const { return m_curve.Keys(); }

private:
    float NormalisedY(float x) const;
    static const bool g_described;
};

}
