#include "rules/XpClimb.h"

XpClimb::XpClimb(const RarityDefinition* rarity, int ascension, int xp) : m_rest(xp)
{
    if (!rarity || size_t(ascension) >= rarity->m_xpLevelPerAscension.size()) return;
    for (const auto& step : rarity->GetXpLevelGraph(ascension).m_keyFrames) {
        m_last = int(step.m_value);
        if (m_rest < m_last) {
            m_passedAll = false;
            return;
        }
        m_rest -= m_last;
        ++m_level;
    }
}

int XpClimb::GetXpForLevel(const RarityDefinition& rarity, int ascension, int level)
{
    int xp = 0;
    for (const auto& step : rarity.GetXpLevelGraph(ascension).m_keyFrames) {
        if (level-- <= 0) break;
        xp += int(step.m_value);
    }
    return xp;
}

int XpClimb::GetLevelsBefore(const RarityDefinition& rarity, int ascension)
{
    int levels = 0;
    for (int i = 0; i < std::min(ascension, int(rarity.m_maxLevelPerAscension.size())); ++i)
        levels += rarity.m_maxLevelPerAscension[size_t(i)] + 1;
    return levels;
}

int XpClimb::GetHighestLevel(const RarityDefinition& rarity, int ascension, int xp)
{
    const int level = XpClimb(&rarity, ascension, xp).m_level;
    const size_t before = size_t(ascension) - 1;
    return before < rarity.m_maxLevelPerAscension.size() ? std::max(level, rarity.m_maxLevelPerAscension[before]) : level;
}
