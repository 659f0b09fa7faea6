#pragma once
// Completes the records of what players do, which are flat objects, and hands them to the service that sends them.
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include <string>
#include <string_view>

class BIService;

class BIWorker : public engine::Component {
public:
    using Value = engine::Value;

    // The tokens tell the collecting host who sends. Before this, records are refused.
    void Init(const std::string& devToken, const std::string& appToken, const std::string& host, bool useSSL);
    void SetUrl(const std::string& host, bool useSSL);
    void AddBaseParam(std::string_view key, const Value& value) { m_baseParams.Set(key, value); } // part of every later record
    void PauseService(bool paused);
    static int GetTimestamp(); // whole Unix seconds by the server's clock, once that is known

    // One record each. What the parameters name replaces what it has by itself.
    void session(std::string_view userAction, int playerId, const Value& parameters);
    void install(std::string_view userAction, int playerId, std::string_view playerUid, const Value& parameters);
    void track(std::string_view type, const Value& parameters);

private:
    Value NewRecord(std::string_view type);
    void Deliver(const Value& record, const Value& parameters);

    engine::Ref<BIService> m_biService;
    Value m_baseParams = Value::NewObject();
    int m_nonce = 0; // of the run's last record
    static const bool g_described;
};
