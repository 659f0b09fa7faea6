/*
 * Turns a share of the path's length into a place or rotation on a Catmull-Rom curve through the
 * child nodes. Measure samples the curve into a table of running lengths, Find looks a length up
 * in it, and At gives the four nodes and weights to blend there. Find takes the table as it
 * stands, so the public methods call Measure before it.
 */
#include "engine/motion/Spline.h"
#include "engine/core/Describe.h"

namespace engine {

// The curve passes each node in the direction of its neighbours.
Spline::Blend Spline::At(size_t stretch, float t) const
{
    const int count = int(NodeCount());
    // Beyond the ends an open path repeats its end node and a closed one wraps: with 4 nodes, -1
    // becomes 0 or 3.
    const auto node = [&](int i) { return size_t(m_isClosed ? (i + count) % count : std::clamp(i, 0, count - 1)); };
    const int i = int(stretch);
    const float t2 = t * t, t3 = t2 * t;
    // The weights add up to 1: at t = 0 they are 0, 1, 0, 0 and at t = 0.5 they are -0.0625,
    // 0.5625, 0.5625, -0.0625.
    return {{node(i - 1), node(i), node(i + 1), node(i + 2)},
            {(2 * t2 - t3 - t) / 2, (3 * t3 - 5 * t2 + 2) / 2, (4 * t2 - 3 * t3 + t) / 2, (t3 - t2) / 2}};
}

Vector3 Spline::Position(const Blend& blend) const
{
    Vector3 position;
    for (size_t i = 0; i < 4; ++i) position += Node(blend.m_nodes[i]).Position() * blend.m_weights[i];
    return position;
}

void Spline::Measure()
{
    std::vector<Measured> nodes;
    for (size_t i = 0; i < NodeCount(); ++i) nodes.push_back({&Node(i), Node(i).Version()});
    // The table is kept while the same nodes stand in the same order at the same versions. The
    // second test lets a path without nodes get its single 0.
    if (nodes == m_measured && !m_lengths.empty()) return;
    m_measured = std::move(nodes);
    m_lengths.assign(1, 0);
    Vector3 last = NodeCount() ? Node(0).Position() : Vector3();
    for (size_t stretch = 0; stretch < StretchCount(); ++stretch)
        for (int i = 1; i <= STEPS; ++i) {
            const Vector3 next = Position(At(stretch, float(i) / STEPS));
            m_lengths.push_back(m_lengths.back() + (next - last).Length());
            last = next;
        }
}

Spline::Blend Spline::Find(float parameter)
{
    const float length = std::clamp(parameter, 0.0f, 1.0f) * m_lengths.back();
    // The first entry beyond the length, so the divisor below is above 0 even where nodes
    // coincide. At parameter 1 there is none, and the path's end is taken.
    const size_t next = size_t(std::ranges::upper_bound(m_lengths, length) - m_lengths.begin());
    if (next == m_lengths.size()) return StretchCount() ? At(StretchCount() - 1, 1) : At(0, 0);
    const float inStep = (length - m_lengths[next - 1]) / (m_lengths[next] - m_lengths[next - 1]);
    // With next = 20 the entry before is 19: stretch 19 / 16 = 1, step 19 % 16 = 3.
    return At((next - 1) / STEPS, (float((next - 1) % STEPS) + inStep) / STEPS);
}

Vector3 Spline::Position(float parameter)
{
    if (!NodeCount()) return GetTransform().Position();
    Measure();
    return Position(Find(parameter));
}

Quaternion Spline::Rotation(float parameter)
{
    if (!NodeCount()) return GetTransform().Rotation();
    Measure();
    const Blend blend = Find(parameter);
    const Quaternion first = Node(blend.m_nodes[1]).Rotation();
    Quaternion sum{0, 0, 0, 0};
    for (size_t i = 0; i < 4; ++i) {
        const Quaternion q = Node(blend.m_nodes[i]).Rotation();
        const bool isFar = q.x * first.x + q.y * first.y + q.z * first.z + q.w * first.w < 0; // the same rotation lies nearer as -q
        const float weight = isFar ? -blend.m_weights[i] : blend.m_weights[i];
        sum = {sum.x + q.x * weight, sum.y + q.y * weight, sum.z + q.z * weight, sum.w + q.w * weight};
    }
    // A weighted sum of unit quaternions is in general not of unit length.
    return sum.Normalised();
}

float Spline::Length()
{
    Measure();
    return m_lengths.back();
}

float Spline::ClosestParameter(Vector3 point, int rounds, float from, float to, float step)
{
    if (!NodeCount()) return from;
    Measure();
    float best = from, shortest = INFINITY;
    for (int round = 0; round < rounds; ++round) {
        const int count = int(std::ceil((to - from) / step));
        for (int i = 0; i <= count; ++i) {
            const float parameter = std::min(from + float(i) * step, to), distance = (Position(Find(parameter)) - point).Length();
            if (distance >= shortest) continue;
            shortest = distance;
            best = parameter;
        }
        // The next round spans one old step to either side of the best, within the old range: 0.42
        // at step 0.01 leads to 0.41 to 0.43 at step 0.001.
        from = std::max(from, best - step);
        to = std::min(to, best + step);
        step /= 10;
    }
    return best;
}

const bool Spline::g_described = Describe<Spline>("Spline").Set<&Spline::m_isClosed>("closed");

}
