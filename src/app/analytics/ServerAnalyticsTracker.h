#pragma once
// The tracker that the game uses: who plays, and by which clock, it asks the server's session, and it hands the records to the BI worker when
// the settings name a host that collects them.
#include "report/AnalyticsTracker.h"

class BIWorker;
class TransactionLogic;

class ServerAnalyticsTracker : public AnalyticsTracker {
public:
    engine::Value GetBaseParamsDictionary() const override;
    void AddBaseParam(std::string_view key, const engine::Value& value) override;
    void NewInstall(const std::string& referrer) override;
    void StartSession() override;
    void SetBiServerURL(const std::string& biUrl) override;
    double GetSessionTimestamp() const override;
    bool IsInitialising() const override;
    bool HasAuth() const override;
    double GetTimestamp() const override;

private:
    void Init() override;
    void Deliver(std::string_view eventName, const engine::Value& parameters) override;
    void AddDeviceFacts(const engine::Value& facts) const override;
    bool IsShown(const std::string& screen) const override;
    std::string GetFlowState() const override;
    void SetPlayerCohorts(const std::string& json, TransactionLogic* logic);
    void SetUserPathLoggingParams(const std::string& json, TransactionLogic* logic);
    engine::Ref<BIWorker> m_worker; // none while nobody collects
    static const bool g_described;
};
