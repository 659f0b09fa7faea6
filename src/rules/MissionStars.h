#pragma once
// The stars of a mission. Each asks for more than the one before: to win, with every hero standing, and with heroes of the mission's colour.
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/missions/MissionDefinition.h"

namespace MissionStars {

inline constexpr int MOST = 3;

// Those who count for the last star, and how many of them it asks for: all whom the player has, up to three. Who takes two leaves a colour at
// home, whose tiles then hurt nobody, so the first districts ask for one only.
bool HasColour(const HeroDefinition& hero, eElement colour);
int GetAsked(const CampaignMissionDefinition& mission, int owned);

// A mission for certain heroes only gives all stars at once.
struct Crew {
    int m_used = 0, m_alive = 0, m_ofColour = 0, m_ownedOfColour = 0;
};
int GetWon(const CampaignMissionDefinition& mission, const Crew& crew);

// Of a mission on the main road, by what is written down for it. Who has come past it has won it.
int GetHeld(int written, int missionIndex, int nextMission);

}
