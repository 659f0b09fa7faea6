#include "engine/core/Curve.h"
#include "engine/core/Words.h"
#include <algorithm>

namespace engine {

Curve::Curve(std::vector<Key> keys) : m_keys(std::move(keys)) { std::ranges::stable_sort(m_keys, {}, &Key::m_time); }

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue)
{
    const float slope = endTime != startTime ? (endValue - startValue) / (endTime - startTime) : 0;
    return Curve({{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}});
}

Curve Curve::Smooth(std::vector<Vector2> points)
{
    std::vector<Key> keys;
    for (const Vector2 point : points) keys.push_back({point.x, point.y, 0, 0});
    for (size_t i = 1; i + 1 < keys.size(); ++i) {
        const bool isPeak = (keys[i].m_value - keys[i - 1].m_value) * (keys[i + 1].m_value - keys[i].m_value) <= 0;
        const float time = keys[i + 1].m_time - keys[i - 1].m_time;
        if (!isPeak && time > 0) keys[i].m_in = keys[i].m_out = (keys[i + 1].m_value - keys[i - 1].m_value) / time;
    }
    return Curve(std::move(keys));
}

int Curve::AddKey(Key key)
{
    const auto place = std::ranges::upper_bound(m_keys, key.m_time, {}, &Key::m_time);
    return int(m_keys.insert(place, key) - m_keys.begin());
}

float Curve::Evaluate(float time) const
{
    if (m_keys.empty()) return 0;
    const auto next = std::ranges::upper_bound(m_keys, time, {}, &Key::m_time);
    if (next == m_keys.begin()) return next->m_value;
    const Key& a = next[-1];
    if (next == m_keys.end()) return a.m_value;
    const Key& b = *next;
    if (std::isinf(a.m_out) || std::isinf(b.m_in)) return a.m_value; // a step
    const float length = b.m_time - a.m_time, t = (time - a.m_time) / length, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.m_value + (t3 - 2 * t2 + t) * length * a.m_out + (3 * t2 - 2 * t3) * b.m_value +
           (t3 - t2) * length * b.m_in;
}

Gradient::Gradient(std::vector<Stop> stops) : m_stops(std::move(stops)) { std::ranges::stable_sort(m_stops, {}, &Stop::m_time); }

Color Gradient::Evaluate(float time) const
{
    if (m_stops.empty()) return Color::White();
    const auto next = std::ranges::upper_bound(m_stops, time, {}, &Stop::m_time);
    if (next == m_stops.begin()) return next->m_color;
    if (next == m_stops.end()) return m_stops.back().m_color;
    return Lerp(next[-1].m_color, next->m_color, (time - next[-1].m_time) / (next->m_time - next[-1].m_time));
}

bool ReadText(std::string_view text, Curve& value)
{
    const bool isStraight = text.starts_with("linear ");
    if (isStraight) text.remove_prefix(7);
    std::vector<Curve::Key> keys;
    bool hasSlopes = false;
    for (std::string_view word; NextWord(text, word);) {
        float parts[4] = {};
        int count = 0;
        for (std::string_view part; count < 4 && NextWord(word, part, ':'); ++count)
            if (!ReadText(part, parts[count])) return false;
        if (count != 2 && count != 4) return false;
        hasSlopes |= count == 4;
        keys.push_back({parts[0], parts[1], parts[2], parts[3]});
    }
    if (hasSlopes) {
        value = Curve(std::move(keys));
        return true;
    }
    if (isStraight) {
        for (size_t i = 1; i < keys.size(); ++i)
            keys[i - 1].m_out = keys[i].m_in =
                (keys[i].m_value - keys[i - 1].m_value) / std::max(keys[i].m_time - keys[i - 1].m_time, 1e-6f);
        value = Curve(std::move(keys));
        return true;
    }
    std::vector<Vector2> points;
    for (const Curve::Key& key : keys) points.push_back({key.m_time, key.m_value});
    value = Curve::Smooth(std::move(points));
    return true;
}

bool ReadText(std::string_view text, Gradient& value)
{
    std::vector<Gradient::Stop> stops;
    for (std::string_view word; NextWord(text, word);) {
        std::string_view time;
        Gradient::Stop stop;
        if (!NextWord(word, time, ':') || !ReadText(time, stop.m_time) || !ReadText(word, stop.m_color)) return false;
        stops.push_back(stop);
    }
    value = Gradient(std::move(stops));
    return true;
}

}
