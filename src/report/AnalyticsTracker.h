#pragma once
// Makes the records of what players do. Who plays, by which clock, what he sees and where the records go is filled in by the tracker that the
// game uses, ServerAnalyticsTracker. By itself this one drops them.
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include <string>
#include <string_view>
#include <vector>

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

    static engine::Ref<AnalyticsTracker> Instance(); // none before it is ready

    void LogEvent(std::string_view eventName, const engine::Value& parameters = {}); // none: GetParamsDictionary()
    virtual engine::Value GetBaseParamsDictionary() const;                           // who plays; a new object each time, like the next
    engine::Value GetParamsDictionary() const;                                       // and where
    virtual void AddBaseParam(std::string_view key, const engine::Value& value) { (void)key, (void)value; } // part of every later record

    // A low-level event of the path that a player takes. Its facts are only asked for when it is recorded.
    void LogUserPathEvent(std::string_view eventName, const engine::Action<const engine::Value&>& populate = {}, bool forceLog = false);
    bool IsUserPathLocationEnabled(std::string_view eventName) const;

    virtual void NewInstall(const std::string& referrer) { (void)referrer; }
    virtual void StartSession() {}
    virtual void SetBiServerURL(const std::string& biUrl) { (void)biUrl; } // the host that collects the records, which the tables name

    virtual double GetSessionTimestamp() const { return m_sessionTimestamp; }
    virtual bool IsInitialising() const { return false; }
    virtual bool HasAuth() const { return true; }
    virtual double GetTimestamp() const; // whole Unix seconds

    int m_streamID = 0; // tells which players are recorded together; the login brings it

    void Start() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;

protected:
    virtual void Init() {}
    virtual void Deliver(std::string_view eventName, const engine::Value& parameters) { (void)eventName, (void)parameters; }
    virtual void AddDeviceFacts(const engine::Value& facts) const { (void)facts; } // to what is told of a crash
    virtual bool IsShown(const std::string& screen) const { return (void)screen, false; }
    virtual std::string GetFlowState() const { return {}; }
    bool m_userPathBI = false;
    std::vector<UserPathRule> m_userPathRules;

private:
    engine::Task Begin();
    void CheckForCrash(int lastNonce);
    void KeepExit(const std::string& session) const; // empty: the game ended, or sleeps, as it should
    double m_sessionTimestamp = 0;
    static const bool g_described;
};
