#include "localserver/city/People.h"
#include <algorithm>
#include <cmath>
#include <ctime>

using engine::Value;

static constexpr double HOUR = 3600, DAY = 24 * HOUR, WEEK = 7 * DAY;

engine::Random DiceOf(int seed, std::initializer_list<int64_t> what)
{
    engine::Random mixed{uint64_t(seed)};
    for (const int64_t part : what) {
        const uint64_t high = mixed.Next();
        mixed.Seed(((high << 32) | mixed.Next()) ^ uint64_t(part));
    }
    return mixed;
}

// The player's time of day is theirs too.
static double ZoneAt(double time)
{
    const std::time_t seconds = std::time_t(time);
    std::tm local{};
    return localtime_r(&seconds, &local) ? double(local.tm_gmtoff) : 0;
}

People::People(const Value& book, int seed, double since, double now) : m_book(book), m_seed(seed), m_since(since), m_zone(ZoneAt(now))
{
    std::vector<Character> kinds;
    for (const auto [name, temper] : m_book["tempers"].Entries())
        kinds.push_back({name,
                         {temper["talks"].AsDouble(), temper["helps"].AsDouble(), temper["raids"].AsDouble(), temper["fights"].AsDouble()},
                         name == "owl",
                         name == "sunday"});
    for (const Value& person : m_book["people"].Items()) {
        const auto kind = std::ranges::find(kinds, person["temper"].AsText(), &Character::name);
        m_characters.push_back(kind != kinds.end() ? *kind : Character());
    }
}

People::Growth People::GrowthOf(engine::Random& dice, double now) const
{
    const double strength = dice.Value01(), zeal = 0.3 + 0.7 * double(dice.Value01());
    const double weeks = std::max(now - m_since, 0.) / WEEK;
    return {strength, zeal, zeal * 6 * std::log2(1 + weeks / 3)}; // a level in the first week, then ever slower
}

int People::Growth::Level() const
{
    constexpr double MOST_LEVELS = 45, TOP_LEVEL = 59;
    return int(std::min(2 + (MOST_LEVELS - 2) * std::pow(strength, 1.3) + levels, TOP_LEVEL));
}

// Whoever raids more has more trophies for the same strength. Scores go up and down a little from day to day.
People::Person People::Find(int id, double now) const
{
    constexpr double MOST_TROPHIES = 5'000;
    constexpr int PICTURES = 42;
    engine::Random dice = DiceOf(m_seed, {id});
    const Growth growth = GrowthOf(dice, now);
    const auto [strength, zeal, levels] = growth;
    const double mood = std::sin((now / DAY + id) / (2 + 3 * zeal)) * 0.04;
    const double trophies = MOST_TROPHIES * std::pow(strength, 1.8) * (0.8 + 0.4 * TemperOf(id).raids) * (1 + mood) + levels * 25;
    return {.id = id,
            .name = m_book["people"][size_t(id - FIRST_ID)]["name"].ToText(),
            .avatar = -2 - dice.Range(0, PICTURES),
            .level = growth.Level(),
            .trophies = int(trophies)};
}

int People::Hour(double now) const { return int(int64_t((now + m_zone) / HOUR) % 24); }

double People::Wakes(int id, double now) const
{
    constexpr double OWLS_ARE_LATER = 6 * HOUR;
    constexpr int THURSDAY = 4; // was the first day of the clock
    const int hour = Hour(CharacterOf(id).isOwl ? now - OWLS_ARE_LATER : now);
    const double byHour = hour < 7 ? 0.03 : hour < 17 ? 0.5 : hour < 23 ? 1 : 0.3;
    const int weekday = int(int64_t((now + m_zone) / DAY + THURSDAY) % 7);
    return CharacterOf(id).isSunday && weekday != 0 && weekday != 6 ? byHour * 0.1 : byHour;
}

// Everybody looks in at a rhythm of his own.
double People::LastSeen(int id, double now) const
{
    const double rhythm = (CharacterOf(id).isSunday ? 40 : 5) * HOUR + id % 7 * HOUR;
    const double visits = std::floor((now - m_since) / rhythm);
    const auto visit = [&](double number) { return m_since + rhythm * (number + double(DiceOf(m_seed, {id, int64_t(number)}).Value01())); };
    return visit(visits) <= now ? visit(visits) : visit(visits - 1);
}

int People::Power(int id, double now) const
{
    engine::Random dice = DiceOf(m_seed, {id});
    return PowerAt(GrowthOf(dice, now).Level());
}
