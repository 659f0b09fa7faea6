#pragma once
// Roughly where the player is, by his address on the internet. What was found once is known from the start of every later run.
#include "engine/core/Enum.h"
#include "engine/core/Vectors.h"
#include "foundation/scene/SceneSingleton.h"

class GPSController : public ZT::SceneSingleton<GPSController> {
public:
    enum class eStatus { UNINITIALISED, INITIALISING, FAILED, SUCCESSFUL_CACHED, SUCCESSFUL_IP, SUCCESSFUL_GPS };
    eStatus GetStatus() const { return m_status; }
    bool GetSuccessful() const { return m_status >= eStatus::SUCCESSFUL_CACHED; }
    bool IsIPBusy() const { return m_ipBusy; }
    engine::Vector2 GetLonLat() const { return m_lonLat; } // longitude first; worth something only when it was successful

    void Awake() override;
    void Start() override;

private:
    engine::Task LookUp();

    bool m_useFakeGPS = false, m_ipBusy = false;
    engine::Vector2 m_FakeLonLat{-74.0064f, 40.7142f}, m_lonLat{-0.137192f, 50.8242f};
    eStatus m_status = eStatus::UNINITIALISED;
    static const bool g_described;
};
ENUM_NAMES(GPSController::eStatus, UNINITIALISED, INITIALISING, FAILED, SUCCESSFUL_CACHED, SUCCESSFUL_IP, SUCCESSFUL_GPS)
