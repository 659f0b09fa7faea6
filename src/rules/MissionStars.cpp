/*
 * Rates a mission that has been won, so GetWon never gives less than 1; whether it was won is for
 * the caller to know.
 */
#include "rules/MissionStars.h"
#include "gamedata/missions/MissionParams.h"

bool MissionStars::HasColour(const HeroDefinition& hero, eElement colour) { return hero.m_element == colour && !hero.IsTrainer(); }

int MissionStars::GetAsked(const CampaignMissionDefinition& mission, int owned)
{
    constexpr int HEROES_OF_A_COLOUR = 3; // from the fourth district on
    // District index 2 with five heroes owned asks for 2. With none owned it still asks for 1, so
    // the last star can't come for nothing.
    return std::clamp(owned, 1, std::clamp(mission.m_districtIndex, 1, HEROES_OF_A_COLOUR));
}

int MissionStars::GetWon(const CampaignMissionDefinition& mission, const Crew& crew)
{
    const auto* side = dynamic_cast<const SideMissionDefinition*>(&mission);
    if (side && !side->m_heroRestriction.empty()) return MOST;
    if (crew.m_alive < crew.m_used) return 1;
    return crew.m_ofColour >= GetAsked(mission, crew.m_ownedOfColour) ? MOST : 2;
}

int MissionStars::GetHeld(int written, int missionIndex, int nextMission) { return std::max(written, int(missionIndex < nextMission)); }
