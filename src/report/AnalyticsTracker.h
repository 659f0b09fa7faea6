#pragma once
// Makes the records of what players do and hands them to the BI worker, when the settings name a host that collects them. The one that the game
// uses is ServerAnalyticsTracker: who plays, and by which clock, it asks the server's session.
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include <string>
#include <string_view>
#include <vector>

class BIWorker;
class TransactionLogic;
namespace ZT {
class DictSerialiser;
}

class AnalyticsTracker : public engine::Component {
public:
    // Which steps of a player's path are recorded, by scene and screen. The server tells them.
    struct UserPathRule {
        bool m_tutorial = false;
        std::vector<std::string> m_screens, m_states, m_force, m_include, m_cull; // "all" stands for any event
        void Serialise(ZT::DictSerialiser& serialiser);
    };

    static engine::Ref<AnalyticsTracker> Instance();

    void LogEvent(std::string_view eventName, const engine::Value& parameters = {}); // none: GetParamsDictionary()
    virtual engine::Value GetBaseParamsDictionary() const;                           // who plays; a new object each time, like the next
    engine::Value GetParamsDictionary() const;                                       // and where

    // A low-level event of the path that a player takes. Its facts are only asked for when it is recorded.
    void LogUserPathEvent(std::string_view eventName, const engine::Action<const engine::Value&>& populate = {}, bool forceLog = false);
    bool IsUserPathLocationEnabled(std::string_view eventName) const;

    void NewInstall(const std::string& referrer);
    void StartSession();
    void AddBaseParam(std::string_view key, const engine::Value& value); // part of every later record

    virtual double GetSessionTimestamp() const { return m_sessionTimestamp; }
    virtual bool IsInitialising() const { return false; }
    virtual bool HasAuth() const { return true; }
    virtual double GetTimestamp() const; // whole Unix seconds

    int m_streamID = 0; // tells which players are recorded together; the login brings it

    void Start() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;

protected:
    virtual void Init();
    bool m_userPathBI = false;
    std::vector<UserPathRule> m_userPathRules;

private:
    engine::Task Begin();
    void CheckForCrash(int lastNonce);
    void KeepExit(const std::string& session) const; // empty: the game ended, or sleeps, as it should
    engine::Ref<BIWorker> m_worker;                  // none while nobody collects
    double m_sessionTimestamp = 0;
    static const bool g_described;
};

class ServerAnalyticsTracker : public AnalyticsTracker {
public:
    engine::Value GetBaseParamsDictionary() const override;
    double GetSessionTimestamp() const override;
    bool IsInitialising() const override;
    bool HasAuth() const override;
    double GetTimestamp() const override;

private:
    void Init() override;
    void SetPlayerCohorts(const std::string& json, TransactionLogic* logic);
    void SetUserPathLoggingParams(const std::string& json, TransactionLogic* logic);
    static const bool g_described;
};
