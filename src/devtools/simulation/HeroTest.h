#pragma once
// Measures how much damage heroes deal: each fights in teams of its rarity against five sturdy enemies who stand there for ever, until the team
// has fallen. Every turn fires the specials that are ready and a tile of each colour.
//
//     HeroTest test;
//     test.m_testType = HeroTest::eTestType::SINGLE_HERO;
//     test.m_testHeroId = "...";
//     test.Run(game, "build/simulations");
#include "battle/rules/M3Game.h"
#include "devtools/simulation/FastBattle.h"
#include "gamedata/heroes/HeroDefinition.h"
#include <map>
#include <span>
#include <string>
#include <vector>

class HeroTest {
public:
    explicit HeroTest(std::atomic<int>& played) : m_played(played) {}            // counts the battles on the way
    enum class eTestType { SINGLE_HERO, RARITY, ALL, SPECIFIC_TEAM, CHECK_ALL }; // the last: everybody once, in teams of one rarity
    struct RaritySetup {
        int m_attack, m_defense; // of the enemies
    };
    struct HeroStats {
        std::string m_heroId;
        float m_totalEnemyDamage = 0;
        int m_numTests = 0;
    };
    using Team = std::vector<std::string>; // ids

    eTestType m_testType = eTestType::ALL;
    std::string m_testHeroId;
    eRarity m_testRarity = eRarity::Common;
    Team m_testTeam, m_excludedHeroes; // these are nobody's mates
    int m_numCombinations = 5;         // for each hero
    int m_numDuplicates = 0;           // more battles of the one team
    uint64_t m_seed = 0;
    int m_cores = 0;                                                                // all
    std::map<eRarity, RaritySetup> m_setupsPerRarity{{eRarity::Common, {102, 101}}, // as strong as new heroes of that rarity
                                                     {eRarity::Uncommon, {106, 119}},
                                                     {eRarity::Rare, {140, 123}},
                                                     {eRarity::Epic, {149, 151}},
                                                     {eRarity::Legendary, {173, 168}}};

    // Tells where the summary is: "HeroSimulationResults.csv" with what was tested in front. Beside it "Full..." has a row for each battle.
    std::string Run(const engine::WorldOptions& game, const std::string& folder);
    const std::vector<HeroStats>& Stats() const { return m_heroStats; }

    // Its steps, for who plays the battles himself. Each has a number.
    size_t Plan();                       // tells how many there are; needs the tables
    bool IsNextHero(size_t index) const; // all battles of the one before are over then
    void SetupMission(Mission& mission, size_t index) const;
    // Adds a team for each choice of r among the first n of them, in their order.
    void printCombination(const Team& arr, size_t n, size_t r);
    static void FireSpecials();
    static void HitEverybody(const M3Game::Enemies& enemies); // and their turn begins
    void Record(size_t index, const M3Game::Enemies& enemies);
    std::string Finish(const std::string& folder);

private:
    using Hero = std::shared_ptr<const HeroDefinition>;
    struct Combination {
        Team m_team;
        eRarity m_rarity;
        int m_stats; // whose battle it is, or -1
        float m_damage = 0;
        bool m_isPlayed = false;
    };
    void BuildCombinations(const HeroDefinition& hero);
    void CheckAll(std::vector<Hero> heroes);
    void combinationUtil(std::span<const std::string> left, size_t r, const Team& chosen);
    void Play(FastBattle& battle, size_t index);
    std::string Prefix() const;

    std::vector<Combination> m_combinations;
    std::vector<HeroStats> m_heroStats;
    std::atomic<int>& m_played;
};
