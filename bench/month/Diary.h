#pragma once
// What one player's month was like.
#include <cstdint>
#include <map>
#include <string>
#include <vector>

struct Day {
    double m_mission = 0, m_level = 0, m_stronghold = 0, m_stars = 0; // how far he is in the evening
    double m_strength = 0;                                            // of his best team, by what the next mission asks for
    double m_cash = 0, m_metal = 0;                                   // by what can be stored
    double m_gems = 0, m_recruits = 0, m_keys = 0;                    // left over
    double m_idle = 0, m_buildersIdle = 0;                            // shares of his time, and of the day
    double m_won = 0, m_lost = 0, m_others = 0;                       // battles for the next mission, and all others
    double m_fuel = 0, m_fullTanks = 0;                               // burnt, and how often the tank was full when he came
    double m_raids = 0, m_raidsWon = 0, m_titans = 0, m_wars = 0;     // battles against others
    double m_trophies = 0, m_hands = 0;                               // hands that helped him build
};

struct Diary {
    std::vector<Day> m_days;
    std::map<std::string, int64_t> m_goods;    // "cash from completeLevel", "cash for levelUpHero"
    std::map<std::string, int> m_firstDays;    // of what opened or came for the first time
    std::map<std::string, int> m_waits;        // evenings on which it was missing, for a car or for a rank
    std::map<std::string, int> m_refused;      // what the server didn't allow
    std::vector<std::string> m_endless;        // battles that never ended
    std::map<std::string, int> m_longWaits;    // the missions that he waited for longer than three whole days, and how long
    int m_wait = 0, m_longestWait = 0;         // whole days in a row without a new mission
    int m_newInFortnight = 0, m_roadEnded = 0; // days of the first fourteen with a new one; the day of the last one
    int m_firstTries = 0, m_firstTriesWon = 0; // of missions for which he was strong enough
    int m_battles = 0, m_errors = 0;
};
