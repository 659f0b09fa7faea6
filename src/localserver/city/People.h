#pragma once
// The people of the city. What somebody is like at a time follows from the city's seed alone: none of it is kept, and they grow as weeks
// go by whether somebody looks or not.
#include "engine/core/Random.h"
#include "engine/core/Value.h"
#include <initializer_list>
#include <vector>

// Each thing that may happen has dice of its own, so that the same happens however often somebody looks.
engine::Random DiceOf(int seed, std::initializer_list<int64_t> what);

class People {
public:
    static constexpr int FIRST_ID = 100'001; // far above all accounts; 0 and below stand for nobody and for bots

    struct Temper { // from 0 (never) to 1 (whenever there is a reason)
        double talks = 0, helps = 0, raids = 0, fights = 0;
    };
    struct Person {
        int id = 0;
        std::string name;
        int avatar = 0, level = 0, trophies = 0;
    };

    People(const engine::Value& book, int seed, double since, double now); // since when they live; they go by this machine's clock
    int Count() const { return int(m_characters.size()); }
    bool IsOne(int id) const { return id >= FIRST_ID && id < FIRST_ID + Count(); }
    Person Find(int id, double now) const;
    const Temper& TemperOf(int id) const { return CharacterOf(id).temper; }
    bool Is(int id, std::string_view temper) const { return CharacterOf(id).name == temper; }
    int Hour(double now) const;
    double Wakes(int id, double now) const; // how likely somebody is up and about, from 0 to 1
    double LastSeen(int id, double now) const;
    // How strong the team is that somebody has by now, counted as the game does.
    int Power(int id, double now) const;
    static int PowerAt(int level) { return 760 + 62 * level; }

private:
    struct Character { // asked for at every moment of a long absence
        std::string_view name;
        Temper temper;
        bool isOwl = false, isSunday = false;
    };
    const Character& CharacterOf(int id) const { return m_characters.at(size_t(id - FIRST_ID)); }
    struct Growth {
        double strength, zeal, levels; // the levels that somebody has won since the city began
        int Level() const;
    };
    Growth GrowthOf(engine::Random& dice, double now) const;
    engine::Value m_book;
    std::vector<Character> m_characters; // by person
    int m_seed;
    double m_since, m_zone;
};
