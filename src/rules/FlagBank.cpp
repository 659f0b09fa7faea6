/*
 * Collects flags until they pay for the first level, then turns further ones into time and settles
 * the level by the time left.
 */
#include "rules/FlagBank.h"
#include <algorithm>
#include <utility>

int FlagBank::UpdateLevel(const Definition& definition, double now)
{
    if (m_expires <= now) return m_level = -1;
    const int segment = definition.GetLevelSegment(m_expires - now);
    // In segment 2, level 0 rises to 1, level 2 stays and level 3 falls to 2.
    return m_level = std::clamp(m_level, segment - 1, segment);
}

void FlagBank::Give(const Definition& definition, int flags, double now)
{
    if (definition.m_levels.empty()) return;
    if (now > m_expires) {
        const auto& first = definition.m_levels.front();
        m_collected += flags;
        if (m_collected < first.m_tokens) return;
        m_expires = now + double(first.m_activeTime);
        m_level = 0;
        // With 13 collected and 10 needed, 3 are left to add time.
        flags = std::exchange(m_collected, 0) - first.m_tokens;
    }
    // One by one, as the seconds for a flag depend on the time already banked.
    for (; flags > 0; --flags) m_expires += double(definition.GetSecondsPerDontation(m_expires - now));
    UpdateLevel(definition, now);
}
