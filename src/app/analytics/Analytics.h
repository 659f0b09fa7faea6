#pragma once
// Through which every part of the game tells what happened: once as a record of our own, and to the outside services that are asked for.
#include "engine/core/Value.h"
#include <string_view>

class Analytics {
public:
    // Bits of the outside services
    static constexpr int k_eNone = 0, k_eAll = 268435455;

    static void Log(std::string_view eventName, const engine::Value& parameters, int providers = k_eAll, bool logBi = true);
    // Several of one currency and source become one event.
    static void LogCurrencyGained(std::string_view eventName, const engine::Value& parameters, int providers, std::string_view source,
                                  std::string_view currency, int amount, float delay);
    static bool OnLoadComplete();         // a level is there; true only for the first one
    static void UpdateSessionBuckets() {} // sessions by day; nobody asks yet
    static void DoUserUpdate();           // after every change that the player's properties tell about

    // Both note how the mission just ended, so they are asked once for each end.
    static int GetMissionAttempts(int missionIndex, bool won); // since it was last won, with this one
    static int GetMissionWinCount(int missionIndex, bool won);
    static void UpdateMissionBuckets(bool incrementMissionCount) { (void)incrementMissionCount; } // missions by day; nobody asks yet
};
