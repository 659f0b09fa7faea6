/*
 * Turns an amount of experience into levels by walking the XP steps of one ascension, and answers
 * related sums from the same rarity data. The constructor spends the XP step by step and keeps the
 * outcome in its members. The static helpers keep no state and can be called without a climb.
 */
#include "gamedata/heroes/XpClimb.h"
#include "gamedata/heroes/LevelingParams.h"
#include <cmath>

XpClimb::XpClimb(const RarityDefinition* rarity, int ascension, int xp) : m_rest(xp)
{
    // With no rarity or an ascension outside the table, all XP stays in m_rest and no level is
    // gained.
    if (!rarity || size_t(ascension) >= rarity->m_xpLevelPerAscension.size()) return;
    for (const auto& step : rarity->GetXpLevelGraph(ascension).m_keyFrames) {
        m_last = int(step.m_value);
        // With steps 100 and 200, 250 XP passes the first, leaving 150 at one level gained; 150 is
        // below 200, so the climb stops there with m_last at 200.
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
        // Level 2 sums the first two steps; zero or less gives 0, and a level beyond the steps
        // gives their total.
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

int XpClimb::WithColourBonus(int feedPower)
{
    const float bonus = std::nearbyint(LevelingParams::Instance()->m_xpFeedPowerSameColorBonus * float(feedPower) / 100);
    // The clamp comes before the cast because converting a float outside the range of int is
    // undefined. A bonus of 20 percent turns 105 into 126.
    return feedPower + int(std::clamp(bonus, -1e9f, 1e9f));
}
