#include "foundation/maths/IntRange.h"
#include "foundation/serialiser/DictSerialiser.h"
#include <algorithm>
#include <cmath>

namespace ZT {

int IntRange::GetValue(float fraction) const
{
    return int(std::floor(float(m_min) + (float(m_max) - float(m_min)) * std::clamp(fraction, 0.f, 1.f)));
}

void IntRange::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("min", m_min);
    serialiser.Serialise("max", m_max);
}

}
