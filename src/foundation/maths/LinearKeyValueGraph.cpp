#include "foundation/maths/LinearKeyValueGraph.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictSerialiser.h"
#include <cmath>

namespace ZT {

using Frame = LinearKeyValueGraph::LinearGraphKeyFrame;

// The other coordinate of the line that reaches `at`.
static float Follow(const std::vector<Frame>& frames, float Frame::* from, float Frame::* to, float at)
{
    if (frames.empty()) return 0;
    const Frame& last = frames.back();
    if (frames.size() == 1 || at >= last.*from) return last.*to;
    size_t i = 1;
    while (frames[i].*from < at) ++i;
    const Frame &previous = frames[i - 1], &next = frames[i];
    const float length = next.*from - previous.*from;
    const float t = length == 0 ? 1 : (at - previous.*from) / length;
    return previous.*to + t * (next.*to - previous.*to);
}

float LinearKeyValueGraph::Evaluate(float key) const { return Follow(m_keyFrames, &Frame::m_key, &Frame::m_value, key); }

float LinearKeyValueGraph::CalculateKey(float value) const
{
    return std::trunc(Follow(m_keyFrames, &Frame::m_value, &Frame::m_key, value));
}

void Frame::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("key", m_key);
    serialiser.Serialise("val", m_value);
}

void LinearKeyValueGraph::Serialise(std::string_view id, DictSerialiser& serialiser)
{
    serialiser.SerialiseArray(id, m_keyFrames);
    Assert::TestFormat(m_keyFrames.size() > 1, "Not enough key frames {} = {}", id, m_keyFrames.size());
}

}
