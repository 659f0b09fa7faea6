#pragma once
// Roughly where the player is. Nobody looks it up yet, so it isn't known and isn't sent.
#include "engine/core/Enum.h"
#include "engine/core/Vectors.h"
#include "foundation/scene/SceneSingleton.h"

class GPSController : public ZT::SceneSingleton<GPSController> {
public:
    enum class eStatus { UNINITIALISED, INITIALISING, FAILED, SUCCESSFUL_CACHED, SUCCESSFUL_IP, SUCCESSFUL_GPS };
    eStatus GetStatus() const { return eStatus::FAILED; }
    bool GetSuccessful() const { return GetStatus() >= eStatus::SUCCESSFUL_CACHED; }
    engine::Vector2 GetLonLat() const { return {-0.137192f, 50.8242f}; } // longitude first; worth something only when it was successful

private:
    static const bool g_described;
};
ENUM_NAMES(GPSController::eStatus, UNINITIALISED, INITIALISING, FAILED, SUCCESSFUL_CACHED, SUCCESSFUL_IP, SUCCESSFUL_GPS)
