#pragma once
// Points joined by straight lines, in ascending order of their keys: the experience that each level takes.
#include <string_view>
#include <vector>

namespace ZT {

class DictSerialiser;

class LinearKeyValueGraph {
public:
    struct LinearGraphKeyFrame {
        float m_key = 0, m_value = 0;
        void Serialise(DictSerialiser& serialiser);
    };
    std::vector<LinearGraphKeyFrame> m_keyFrames;

    // Behind the last point it stays level; in front of the first one it goes on along the first line. Without points all of these are 0.
    float Evaluate(float key) const;
    float CalculateKey(float value) const; // the key at which a rising graph reaches the value, without its fraction
    float GetMaxKey() const { return m_keyFrames.empty() ? 0 : m_keyFrames.back().m_key; }
    void Serialise(std::string_view id, DictSerialiser& serialiser);
};

}
