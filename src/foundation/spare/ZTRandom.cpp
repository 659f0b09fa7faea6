#include "foundation/spare/ZTRandom.h"
#include "engine/core/World.h"

namespace ZT {

ZTRandom::ZTRandom() : Seed(int32_t(int64_t(engine::World::Current().GetClock().UtcSeconds() * 1000) % 1000)) {}

float ZTRandom::Value()
{
    const float x = std::sin(float(Seed)) * 1000000;
    Seed = int32_t(uint32_t(Seed) + 1);
    return x - std::floor(x);
}

int32_t ZTRandom::Range(int32_t min, int32_t max) { return min + int32_t(std::floor(Value() * float(int64_t(max) - min))); }

}
