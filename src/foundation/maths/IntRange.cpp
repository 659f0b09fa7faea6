#include "foundation/maths/IntRange.h"
#include "foundation/serialiser/DictSerialiser.h"
#include <algorithm>
#include <climits>
#include <cmath>

namespace ZT {

int IntRange::GetValue(float fraction) const
{
    const float value = float(m_min) + (float(m_max) - float(m_min)) * std::clamp(fraction, 0.f, 1.f);
    return int(std::min<double>(std::floor(value), INT_MAX)); // the highest number has no float of its own: it is rounded up
}

void IntRange::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("min", m_min);
    serialiser.Serialise("max", m_max);
}

}
