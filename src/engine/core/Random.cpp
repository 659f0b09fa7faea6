#include "engine/core/Random.h"

namespace engine {

void Random::Seed(uint64_t seed) { m_state = seed; }

uint32_t Random::Next() // SplitMix64, of which the upper half is used
{
    uint64_t z = m_state += 0x9E3779B97F4A7C15u;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
    return uint32_t((z ^ (z >> 31)) >> 32);
}

float Random::Value01() { return float(Next() >> 8) / 16777215.0f; }

int Random::Range(int min, int maxExclusive)
{
    if (maxExclusive <= min) return min;
    const uint64_t width = uint64_t(int64_t(maxExclusive) - min);
    return int(min + int64_t((Next() * width) >> 32));
}

float Random::Range(float min, float max) { return min + (max - min) * Value01(); }

}
