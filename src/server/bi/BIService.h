#pragma once
// Sends the records of what players do, one after the other, and keeps those that wait over a pause and the game's end.
#include "engine/core/Component.h"
#include <deque>
#include <string>

class BIService : public engine::Component {
public:
    void StartBiService(std::string url, std::string devToken);
    void SendBiLog(std::string json) { m_queue.push_back(std::move(json)); }
    void SetUrl(std::string url) { m_url = std::move(url); }
    void SetPaused(bool paused) { m_paused = paused; }

    void OnApplicationPause(bool paused) override;

private:
    engine::Task SendAll();

    std::string m_url, m_devToken;
    std::deque<std::string> m_queue; // the first one may be on its way
    bool m_paused = false;
    static const bool g_described;
};
