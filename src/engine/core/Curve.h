#pragma once
// Values over time: a curve through keys with tangents, and a gradient of colours.
#include "engine/core/Vectors.h"
#include <string_view>
#include <vector>

namespace engine {

class Curve {
public:
    struct Key {
        float m_time = 0, m_value = 0, m_in = 0, m_out = 0; // slopes before and behind the key
        bool operator==(const Key&) const = default;
    };

    Curve() = default;
    explicit Curve(std::vector<Key> keys); // in any order
    static Curve Linear(float startTime, float startValue, float endTime, float endValue);
    static Curve Smooth(std::vector<Vector2> points); // eased through its points
    static Curve Constant(float value) { return Curve({{0, value, 0, 0}}); }
    float Evaluate(float time) const; // the first and last value hold outside the keys
    const std::vector<Key>& Keys() const { return m_keys; }
    int AddKey(Key key);
    float Length() const { return m_keys.empty() ? 0 : m_keys.back().m_time; }
    bool operator==(const Curve&) const = default;

private:
    std::vector<Key> m_keys;
};

class Gradient {
public:
    struct Stop {
        float m_time = 0;
        Color m_color;
        bool operator==(const Stop&) const = default;
    };
    Gradient() = default;
    explicit Gradient(std::vector<Stop> stops);
    Color Evaluate(float time) const; // white without stops
    const std::vector<Stop>& Stops() const { return m_stops; }
    bool operator==(const Gradient&) const = default;

private:
    std::vector<Stop> m_stops;
};

// "0:0 0.5:1 1:0" eases through the points; "0:0:0:2" gives a key's slopes as well; "linear 0:0 1:5" goes straight.
bool ReadText(std::string_view text, Curve& value);
// "0:#FF0000 1:#00FF0080"
bool ReadText(std::string_view text, Gradient& value);

}
