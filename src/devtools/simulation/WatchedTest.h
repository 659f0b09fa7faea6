#pragma once
// Battles that are tried in the game itself, one after the other: to see what happens there. A run starts from the home screen or the map.
#include "engine/core/Component.h"
#include "mission/MissionTools.h"
#include <string>

class WatchedTest : public engine::Component, public MissionTrial {
public:
    float m_timeScale = 1;      // while they fight
    bool m_forceFinish = false; // before all is played: what was seen is written
    bool IsRunning() const { return m_isRunning; }
    const std::string& Result() const { return m_result; } // where its files are
    void OnMissionFinished(int totalDamage) override;
    void Update() override;

protected:
    void Begin(std::string folder);             // throws when there is nothing of that name
    size_t Index() const { return m_index; }    // of the battle
    bool IsOver() const;                        // or the player has left it
    std::string m_wayBack = "ON_QUIT_CAMPAIGN"; // the event that leads home or to the map

    virtual size_t Plan() = 0; // tells how many there are
    virtual bool MayFinishBefore(size_t /*index*/) const { return true; }
    virtual void InitMission() = 0;
    virtual engine::Task Fight() = 0; // until it is over, or there was enough to see
    virtual void Record(int /*totalDamage*/) {}
    virtual std::string Finish(const std::string& folder) = 0;

private:
    engine::Task DoUpdate(size_t count, std::string folder);
    size_t m_index = 0;
    bool m_isRunning = false, m_isFighting = false, m_isOver = false;
    std::string m_result;
};
