#pragma once
// Through which every part of the game tells what happened: once as a record of our own, and to the outside services that are asked for.
// Besides, it keeps what is known about the player, and counts sessions and missions by day.
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include "platform/core/OrvaneSingleton.h"
#include <array>
#include <string>
#include <string_view>
#include <vector>

class TransactionLogic;

class Analytics : public OrvaneSingleton<Analytics> {
public:
    // Bits of the outside services
    static constexpr int k_eNone = 0, k_eAll = 268435455;

    // What comes before the player is known waits until then.
    static void Log(std::string_view eventName, const engine::Value& parameters, int providers = k_eAll, bool logBi = true);
    // Several of one currency and source become one event.
    static void LogCurrencyGained(std::string_view eventName, const engine::Value& parameters, int providers, std::string_view source,
                                  std::string_view currency, int amount, float delay);
    static bool OnLoadComplete();                              // a level is there; true only for the first one
    static void DoUserUpdate();                                // after every change that the player's properties tell about
    static void SetupExclusionFilter(std::string_view filter); // events that no outside service gets, with commas between them

    // Both note how the mission just ended, so they are asked once for each end.
    static int GetMissionAttempts(int missionIndex, bool won); // since it was last won, with this one
    static int GetMissionWinCount(int missionIndex, bool won);

    static void UpdateSessionBuckets();
    static void UpdateMissionBuckets(bool incrementMissionCount);
    static int DaysSinceInstall();
    static int DaysSinceLastSession(); // the one before this

    void Start() override;
    void Update() override;
    void OnApplicationPause(bool paused) override;

private:
    struct BatchedLog {
        std::string m_eventName, m_source, m_currency;
        engine::Value m_parameters;
        int m_providers, m_amount, m_batchSize;
        float m_delay; // seconds
    };
    engine::Task Begin();
    void TakeTweaks();
    engine::Task LogLater(std::string eventName, engine::Value parameters, int providers, bool logBi);
    void Send(const BatchedLog& batch) const;
    void SendServerLog(const std::string& json, TransactionLogic* logic); // a pushed command

    bool m_initialised = false, m_firstBoot = false;
    std::vector<BatchedLog> m_logQueue;
    static const bool g_described;
};
