#pragma once
// Tries titans: lineups of different strength attack each of them, played by autoplay, and a table tells how every battle went.
#include "devtools/diagnostics/CSVWriter.h"
#include "devtools/simulation/FastBattle.h"
#include "devtools/simulation/TestTeams.h"
#include <string>
#include <vector>

class TitanTest {
public:
    explicit TitanTest(std::atomic<int>& played) : m_played(played) {} // counts the battles on the way
    std::vector<std::string> m_titanIds;                               // none: all that are enabled
    std::vector<int> m_teamIndices;                                    // in TestTeams; none: all
    int m_numRepeats = 2;                                              // for each lineup and titan
    bool m_testBalance = true;               // else the strongest lineup looks into every stage for a few turns, and nothing is written
    bool m_disableTitanAttackDamage = false; // in the loaded table: who goes on with the game puts it back
    uint64_t m_seed = 0;
    int m_cores = 0; // all

    // Tells where the table is: "TitanSimulationResults_" with the time.
    std::string Run(const engine::WorldOptions& game, const std::string& folder);
    std::string ToText() const { return m_writer.ToText(); }

    // Its steps, for who plays the battles himself. Each has a number.
    size_t Plan(); // tells how many there are; needs the tables
    void SetupMission(MissionController& mission, size_t index) const;
    static void FillMana();     // of few enemies, so that a short look shows their specials
    bool HasSeenEnough() const; // of the battle that runs
    void Record(size_t index, int totalDamage);
    std::string Finish(const std::string& folder);

private:
    struct Attack {
        std::string m_titanId;
        int m_teamIndex, m_stageIndex;
        CSVWriter::Row m_row{};
    };
    void Play(FastBattle& battle, size_t index);

    std::vector<TestTeams::Team> m_teams; // the weakest first
    std::vector<Attack> m_attacks;
    CSVWriter m_writer;
    std::atomic<int>& m_played;
};
