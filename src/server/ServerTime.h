#pragma once
// The game server's clock in Unix seconds, by which every timer of the game runs. It is set by the server's replies and goes on by the
// device's own time between them.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include <string_view>

class ServerTime : public engine::Component {
public:
    enum class eState { NOT_SYNCED, SYNCED };
    static constexpr double LATEST_TIME = 4'900'000'000; // in 2125: no sound clock is beyond it

    static engine::Ref<ServerTime> Instance();
    bool IsSynced() const { return m_state == eState::SYNCED; }
    eState GetSyncState() const { return m_state; }
    void ForceNotSynced() { m_state = eState::NOT_SYNCED; }
    // What the server's clock showed in the reply to a request that was sent and answered at these moments of the device's clock. False when
    // it makes no sense; the clock then stays as it was.
    bool SetServerTimestamp(double serverTS, double packetSendTS, double packetRecvTS, std::string_view transactionType);

    static double GetCurrentTimeInSeconds();       // stands still while the connection is tested; 0 before the server first told it
    static double GetCurrentTimeInSecondsUnsafe(); // never stands still; the device's clock until the server told its own
    static double GetCurrentTimeInMilliSeconds();
    static double GetCurrentTimeInMinutes();
    static double GetCurrentTimeInDays();
    static double GetSecondsDelta(); // the server's clock minus the device's; the largest double until the server told its own
    static double GetSystemClockCurrentUtcTime();
    static bool IsSystemClockSound() { return GetSystemClockCurrentUtcTime() <= LATEST_TIME; }
    static double GetSystemClockCurrentLocalTime(); // wall-clock time, counted as if it were UTC

    void Awake() override;
    void Update() override;

private:
    eState m_state = eState::NOT_SYNCED;
    static const bool g_described;
};
ENUM_NAMES(ServerTime::eState, NOT_SYNCED, SYNCED)
