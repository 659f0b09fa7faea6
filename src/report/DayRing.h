#pragma once
// Counts something for each of the last 31 days, and remembers it on this device. A day's place is used again a month later without being
// emptied, so long-time players have larger numbers.
#include <array>

class DayRing {
public:
    void Load(const char* key);
    void Count(const char* key, int day);
    int Sum(int today, int days) const; // of that many days before today

private:
    static constexpr int DAYS = 31;
    std::array<int, DAYS> m_counts{};
};

// For the player's properties
int CountSessions(int days);
int CountMissions(int days);
