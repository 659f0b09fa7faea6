#pragma once
// Plays missions of every kind from their first stage to their end, without a picture and without the server that hears of it.
#include "../battle/Battle.h"
#include "mission/MissionController.h"
#include "player/roster/RosterHero.h"
#include <array>
#include <functional>
#include <map>
#include <optional>

// Crews of one hero for each colour.
class Crews {
public:
    Crews(); // needs the tables
    M3PlayerTeam::RosterHeroes Make(int power) const;

private:
    std::array<std::multimap<int, RosterHero>, 5> m_heroes; // at all levels, by power
};

class SimulatedMission : public MissionController {
public:
    bool m_isStageWon = false;
    std::optional<eState> m_end;
    std::array<int, 6> m_killed{}; // by colour

    void EnemyDied(eElement element) override
    {
        ++m_killed[std::min(size_t(element), m_killed.size() - 1)];
        MissionController::EnemyDied(element);
    }
    void StageFinished(eState state, int enemiesKilled) override;
    static const bool g_described;
};

class Simulation {
public:
    enum class ePlayer { Careless, Good, Mixed }; // who plays: as autoplay does, or with care
    struct Result {
        std::optional<eMissionState> m_end; // none: it went on for ever
        int m_turns = 0, m_heroesLeft = 0, m_ownFalls = 0, m_badBoards = 0, m_errors = 0, m_bag = 0;
        std::array<int, 6> m_killed{};
    };
    M3PlayerTeam::RosterCars m_cars; // of the next crew
    float m_skill = 0;               // of a mixed player: how many of his moves are made with care
    bool m_savesSpecials = false;    // for the last wave, whatever happens before
    Simulation();
    Result Play(uint64_t seed, const M3PlayerTeam::RosterHeroes& crew, const std::function<void(MissionController&)>& begin,
                ePlayer player = ePlayer::Careless);

    Battle m_battle;

private:
    void LeaveOutWhatIsOnlySeen();
    void MakeMove(bool isCareful);
    bool FireSpecial(bool isCareful);
    SimulatedMission* m_mission = nullptr;
};

// Begin what isn't of the campaign, against rivals of that strength, all crew members together.
using Rivals = void (*)(MissionController& mission, const Crews& crews, int power);
void BeginRaid(MissionController& mission, const Crews& crews, int power);
void BeginWar(MissionController& mission, const Crews& crews, int power);
void BeginTitan(MissionController& mission, const Crews& crews, int power); // whole, and without its minions
void BeginRace(MissionController& mission, const Crews& crews, int power);  // rivals are always the same
