#pragma once
// The league of all clans. Seasons last four weeks and follow each other by the server's clock; wars and titans score.
#include "localserver/city/City.h"

class League {
public:
    League(const City& city, double at) : m_city(city), m_at(at), m_season(SeasonAt(at)) {}
    static int SeasonAt(double time);
    static double EndOf(int season);

    // What the game shows on the clan's page: its league from 1 to 5, its place there, and who else is in it
    engine::Value Describe(int clan) const;
    static engine::Value PrizeFor(int league, int position); // for each member

private:
    struct Standing {
        int clan = 0, points = 0, titanPoints = 0, warsWon = 0;
    };
    Standing Count(int clan) const;
    std::vector<int> ClansByStrength(int clan) const; // of the day on which somebody first asked in this season
    const City& m_city;
    const double m_at;
    const int m_season;
};
