#pragma once
// Asks a time server for the time, as a sign that the internet can be reached. The setting "time_server" names it.
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include <optional>
#include <string>
#include <string_view>

class NTP : public engine::Component {
public:
    using TimeCallback = engine::Action<bool, double>; // whether there was an answer, and the last good time in Unix seconds

    static bool HasServer();
    void GetUtcTime(TimeCallback callback = {}); // ignored while it is busy
    bool IsBusy() const { return m_busy; }
    bool LastCallSucceeded() const { return m_lastCallSucceeded; }

    static std::optional<double> ReadTime(std::string_view answer); // none when it is too short

    void Awake() override;

private:
    void Finish(std::optional<double> time, const TimeCallback& callback);

    double m_lastGoodTime = 0;
    bool m_busy = false, m_lastCallSucceeded = false;
    static const bool g_described;
};
