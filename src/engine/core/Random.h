#pragma once
// A source of random numbers. The same seed gives the same numbers on every machine.
#include <cstdint>

namespace engine {

class Random {
public:
    explicit Random(uint64_t seed = 0) { Seed(seed); }
    void Seed(uint64_t seed);
    uint32_t Next();                      // all 32 bits are random
    float Value01();                      // uniform from 0 to 1, both included
    int Range(int min, int maxExclusive); // min when there is nothing between them
    float Range(float min, float max);    // both included

private:
    uint64_t m_state = 0;
};

}
