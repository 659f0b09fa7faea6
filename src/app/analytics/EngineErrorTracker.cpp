// Reports errors of the log, each text once and one every few seconds.
#include "device/Device.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/CallStack.h"
#include "report/AnalyticsTracker.h"
#include <deque>
#include <fmt/ranges.h>
#include <unordered_set>

namespace ZT {

using engine::Value, engine::World;

class EngineErrorTracker : public engine::Component {
public:
    void Awake() override
    {
        m_errors = World::Current().Errors();
        m_sink = World::Current().GetLog().AddSink([this](engine::eLog level, std::string_view line) {
            if (level == engine::eLog::Error) Note(line);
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
        const Line line = std::move(m_logQueue.front());
        m_logQueue.pop_front();
        const Value facts = tracker->GetParamsDictionary();
        facts.Set("message", line.m_message);
        facts.Set("stack", line.m_stack);
        facts.Set("log_type", line.m_type);
        facts.Set("reachability", Device::Instance().GetReachability());
        tracker->LogEvent("unity_error", facts);
        m_nextLogTime = now + PAUSE;
    }

private:
    struct Line {
        std::string m_message, m_stack;
        const char* m_type;
    };

    // On whichever thread writes, one at a time: the log sees to that. The report is made on the world's own.
    void Note(std::string_view message)
    {
        const int errors = World::Current().Errors();
        const bool isException = std::exchange(m_errors, errors) != errors; // the world counts what it has caught and then writes it
        if (message.find("Inflate Error") != message.npos || message.find("ECONNRESET") != message.npos) return;
        if (!m_logged.emplace(message).second) return;
        const Line line{std::string(message), fmt::format("{}", fmt::join(CallStack(), "\n")), isException ? "Exception" : "Error"};
        World::Current().Post([self = engine::Ref<EngineErrorTracker>(this), line] {
            if (self) self->m_logQueue.push_back(line);
        });
    }

    int m_sink = 0, m_errors = 0;
    std::unordered_set<std::string> m_logged;
    std::deque<Line> m_logQueue;
    double m_nextLogTime = 0;
    static const bool g_described;
};
const bool EngineErrorTracker::g_described = engine::Describe<EngineErrorTracker>("ZT.EngineErrorTracker");

}
