#pragma once
// Plays battles from their first stage to their end without a picture and without the server, a frame for each second or so: thousands a
// minute. Each has a world of its own, so that every core can play one.
#include "engine/core/World.h"
#include "gamedata/missions/Mission.h"
#include "mission/MissionController.h"
#include <atomic>
#include <functional>

class FastMission;
class FastTrial;

class FastBattle {
public:
    explicit FastBattle(const engine::WorldOptions& game); // whose content it plays with
    engine::World& GetWorld() { return m_world; }

    // The battle depends on the seed alone, whatever was played before. The team is named within "begin", as for the game's own missions.
    void Begin(uint64_t seed, const std::function<void(MissionController&)>& begin);
    void BeginTrial(uint64_t seed, const std::function<void(Mission&)>& setup);
    bool IsOver() const;
    void Wait(double seconds = FRAME);
    bool WaitUntilFree(); // until the player may act; false when it is over

    // Plays that many battles on all cores. The first world plans them: it tells their number, and may look at the tables for it.
    // What fails is thrown after all have stopped.
    static void PlayAll(const engine::WorldOptions& game, const std::function<size_t()>& plan,
                        const std::function<void(FastBattle&, size_t index)>& play, std::atomic<int>& played, int cores = 0);

private:
    static constexpr double FRAME = 0.25;
    engine::World m_world;
    FastMission* m_mission = nullptr;
    FastTrial* m_trial = nullptr;
};
