// Reports errors of the log, each text once and one every few seconds.
#include "device/Device.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "report/AnalyticsTracker.h"
#include <deque>
#include <unordered_set>

namespace ZT {

using engine::Value, engine::World;

class EngineErrorTracker : public engine::Component {
public:
    void Awake() override
    {
        m_sink = World::Current().GetLog().AddSink([this](engine::eLog level, std::string_view line) {
            // Any thread may log; the report is made on the world's own.
            if (level == engine::eLog::Error)
                World::Current().Post([self = engine::Ref<EngineErrorTracker>(this), text = std::string(line)] {
                    if (self) self->Note(text);
                });
        });
    }
    void OnDestroy() override { World::Current().GetLog().RemoveSink(m_sink); }
    void Update() override
    {
        constexpr double PAUSE = 5; // seconds
        const double now = World::Current().GetClock().RealTime();
        if (m_logQueue.empty() || now < m_nextLogTime) return;
        const auto tracker = AnalyticsTracker::Instance();
        if (!tracker) return;
        const Value facts = tracker->GetParamsDictionary();
        facts.Set("message", m_logQueue.front());
        facts.Set("log_type", "Error");
        facts.Set("reachability", Device::Instance().GetReachability());
        tracker->LogEvent("unity_error", facts);
        m_logQueue.pop_front();
        m_nextLogTime = now + PAUSE;
    }

private:
    void Note(const std::string& message)
    {
        if (message.find("Inflate Error") != std::string::npos || message.find("ECONNRESET") != std::string::npos) return;
        if (m_logged.insert(message).second) m_logQueue.push_back(message);
    }
    int m_sink = 0;
    std::unordered_set<std::string> m_logged;
    std::deque<std::string> m_logQueue;
    double m_nextLogTime = 0;
    static const bool g_described;
};
const bool EngineErrorTracker::g_described = engine::Describe<EngineErrorTracker>("ZT.EngineErrorTracker");

}
