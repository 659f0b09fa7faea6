#pragma once
// Two whole numbers and everything between them: what a stat is at its lowest and at its highest level.

namespace ZT {

class DictSerialiser;

class IntRange {
public:
    int m_min = 0, m_max = 0;

    int GetValue(float fraction) const; // rounded down; the fraction is held between 0 and 1
    int GetValue(float value, float maxValue) const { return GetValue(maxValue == 0 ? 0 : value / maxValue); }
    void Serialise(DictSerialiser& serialiser);
};

}
