#pragma once
// Lineups with which battles are tried.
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
        int m_power = 0; // of all together
    };
    std::vector<Team> m_teams;

    // One of each rarity, common ones first: a hero of each colour, in the highest rank.
    static TestTeams OfEachRarity(); // needs the tables
};
