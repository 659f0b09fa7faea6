#pragma once
// Tells when players play: a session goes on through short pauses. It also tells how the game came to this device.
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include <string>

namespace ZT {

class SessionTracker : public engine::Component {
public:
    static engine::Ref<SessionTracker> Instance();
    void StartSession(); // or goes on with the one that ended a moment ago
    void EndSession();
    void InstallReceiver(const std::string& referrer); // who brought the player here
    std::string Referrer() const { return m_referrer.empty() ? "null" : m_referrer; }
    std::string GetInviteCode() const; // empty when nobody invited him

    void Awake() override;
    void Start() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override { EndSession(); }

private:
    engine::Task Begin();
    engine::Task ReportReferrer();
    engine::Value Facts() const;
    bool m_isReady = false, m_started = false, m_isPlaying = false;
    double m_startTime = 0, m_firstStartTime = 0, m_sessionEndTime = 0, m_totalPlayTime = 0; // seconds of the clock that nothing stops
    int m_resumeCount = 0, m_sessionCount = 0;
    std::string m_referrer;
    static const bool g_described;
};

}
