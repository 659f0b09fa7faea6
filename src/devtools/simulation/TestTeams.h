#pragma once
// Lineups with which battles are tried.
#include "battle/actors/M3PlayerTeam.h"
#include <string>
#include <vector>

struct TestTeams {
    struct Hero {
        std::string m_id;
        int m_ascension = 0, m_level = 0, m_skillLevel = 0;
        std::string m_carId{};
        int m_carLevel = 0;
    };
    struct Team {
        std::vector<Hero> m_heroes;
        int m_power = 0;                             // of all together
        M3PlayerTeam::RosterHeroes ToRoster() const; // with neither levels nor cars
    };
    std::vector<Team> m_teams;

    // One of each rarity, common ones first: a hero of each colour, in the highest rank.
    static TestTeams OfEachRarity(); // needs the tables
};
