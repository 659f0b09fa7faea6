#pragma once
// Random numbers that a seed determines fully: the same on every run.
#include <cstdint>

namespace ZT {

class ZTRandom {
public:
    int32_t Seed; // the whole state; one more with each draw

    ZTRandom(); // from the clock
    explicit ZTRandom(int32_t seed) : Seed(seed) {}
    float Value(); // from 0 up to 1
    float Random() { return Value(); }
    float Range(float min, float max) { return (max - min) * Value() + min; }
    int32_t Range(int32_t min, int32_t max); // without the upper end
};

}
