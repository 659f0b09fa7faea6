/*
 * Reads the growth rules of one rarity and derives from them the experience that each level takes.
 * Serialise loads the level limits and curve parameters first and then calls CalculateXpValues,
 * which fills the graphs and totals behind GetXpLevelGraph and GetTotalXp. These lists share the
 * ascension as their index.
 */
#include "gamedata/heroes/RarityDefinition.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "foundation/serialiser/SerialiseUtils.h"
#include <cmath>

const ResourceCollection& RarityDefinition::GetAscensionCost(eElement element, int ascension) const
{
    switch (element) {
    case eElement::Red: return m_ascensionCostRed.at(ascension);
    case eElement::Green: return m_ascensionCostGreen.at(ascension);
    case eElement::Blue: return m_ascensionCostBlue.at(ascension);
    case eElement::Purple: return m_ascensionCostPurple.at(ascension);
    default: return m_ascensionCostYellow.at(ascension);
    }
}

void RarityDefinition::CalculateXpValues()
{
    // Both lists are appended to below, so without clearing, a second call would leave the old
    // entries in front.
    m_xpLevelPerAscension.clear();
    m_totalXpPerAscension.clear();
    for (size_t ascension = 0; ascension < m_maxLevelPerAscension.size(); ++ascension) {
        const auto [x, y, z] = m_xpLevelParamsPerAscension.at(ascension);
        // The references are taken afresh in each pass, as a later emplace_back may move the
        // elements.
        ZT::LinearKeyValueGraph& graph = m_xpLevelPerAscension.emplace_back();
        int& total = m_totalXpPerAscension.emplace_back(0);
        // The top level gets no key frame, since nothing is left to pass within the ascension.
        for (int level = 0; level < m_maxLevelPerAscension[ascension]; ++level) {
            const float j = float(level);
            // With x = 2, y = 10 and z = 100, levels 0 to 2 take 100, 112 and 128, so a maximum
            // level of 3 totals 340.
            const float xp = std::nearbyint(z + (y * j + x * j * j));
            graph.m_keyFrames.push_back({j, xp});
            total += int(xp);
        }
    }
}

void RarityDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("rarity", m_rarity);
    serialiser.Serialise("cost_levels", m_teamCostPerAscension);
    serialiser.Serialise("max_levels", m_maxLevelPerAscension);
    serialiser.Serialise("ascension_costs_red", m_ascensionCostRed);
    serialiser.Serialise("ascension_costs_green", m_ascensionCostGreen);
    serialiser.Serialise("ascension_costs_blue", m_ascensionCostBlue);
    serialiser.Serialise("ascension_costs_purple", m_ascensionCostPurple);
    serialiser.Serialise("ascension_costs_yellow", m_ascensionCostYellow);
    serialiser.SerialiseList("xp_level_params", m_xpLevelParamsPerAscension, ZT::SerialiseUtils::ReadVector3,
                             ZT::SerialiseUtils::WriteVector3);
    serialiser.Serialise("feed_cost_base", m_feedCostBase);
    serialiser.Serialise("feed_cost_gradient", m_feedCostGradient);
    serialiser.Serialise("xp_feed_power_base", m_xpFeedPowerBase);
    serialiser.Serialise("xp_feed_power_gradient", m_xpFeedPowerGradient);
    serialiser.Serialise("power_per_skill_level", m_powerPerSkillLevel);
    serialiser.Serialise("xp_feed_power_trainer", m_xpFeedPowerTrainer);

    const size_t ascensions = m_maxLevelPerAscension.size();
    ZT::Assert::Test(m_teamCostPerAscension.size() == ascensions && m_xpLevelParamsPerAscension.size() == ascensions,
                     "Ascension count mismatch");
    // The computed values are not written, so reading has to rebuild them, once the lists they
    // depend on are filled.
    if (serialiser.IsReading()) CalculateXpValues();
}
