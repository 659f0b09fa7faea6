#pragma once
// The connection to the game server: tests whether it can be reached, and holds the login.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include <memory>
#include <string>

class HttpRequest;
class NTP;
class TransactionLogic;

class ServerController : public engine::Component {
public:
    enum class eConnectivityState { UNINITIALISED, TESTING, FAILED_TO_CONNECT_TO_SERVER, NO_INTERNET_CONNECTION, NEEDS_UPDATE, CONNECTED };
    // The new state, while GetState still tells the old one; with the server's answer for NEEDS_UPDATE and CONNECTED, else null.
    using ConnectionStateChanged = engine::Action<eConnectivityState, const engine::Value&>;

    static engine::Ref<ServerController> Instance(); // none before it has started

    eConnectivityState GetState() const { return m_state; }
    bool IsConnected() const { return m_state == eConnectivityState::CONNECTED; }
    void RegisterStateChangedCallback(const ConnectionStateChanged& callback) { m_stateChangedEvents.Add(callback); }
    void UnregisterStateChangedCallback(const ConnectionStateChanged& callback) { m_stateChangedEvents.Remove(callback); }
    void TestConnection(); // goes on until there is one; does nothing while a test runs
    void SetConnectionTestsEnabled(bool enabled) { m_connectionTestsEnabled = enabled; }
    std::string GetServerURL() const; // ends with "/"

    // The login
    bool HasAuth() const { return m_playerId > 0 && !m_authToken.empty(); }
    bool IsLoggedIn() const { return HasAuth(); }
    int GetPlayerId() const { return m_playerId; }                            // -1 while nobody is logged in
    const std::string& GetPlayerIdSecure() const { return m_playerIdSecure; } // the short code that players see
    const std::string& GetAuthToken() const { return m_authToken; }
    void ClearAuthToken();

    // The key of the account, which the player's device keeps among its credentials
    static constexpr std::string_view SECRET_KEY = "secret_key";
    void SetSecretKey(const std::string& secretKey);
    const std::string& GetSecretKey() const { return m_secretKey; }
    bool HasSecretKey() const { return !m_secretKey.empty(); }
    // Who had other accounts before this one can go back to each in turn, and so to this one. It takes a new login.
    bool HasFormerSecretKey() const;
    void ReturnToFormerPlayer();

    void AddServerData(const engine::Value& body) const; // what every request tells about the session
    const engine::Value& GetLastResponse() const { return m_lastResponse; }
    const std::string& GetStoreUrl() const { return m_storeUrl; }
    double GetForcedUpdateTS() const { return m_forceUpdateTS; } // -1: none is planned
    double GetSessionTimestamp() const { return m_sessionTimestamp; }

    // Pushed commands
    void SetAuthToken(const std::string& json, TransactionLogic* logic);
    void SetSecretKeyHandler(const std::string& json, TransactionLogic* logic);

    void Start() override;

private:
    struct PingReply;
    engine::Task RunTest();
    engine::Task WaitForInternet(); // then m_wasInternetDown tells whether it had been away
    std::shared_ptr<HttpRequest> MakePing() const;
    PingReply ReadPing(const HttpRequest& ping);
    void SetState(eConnectivityState state, const engine::Value& response = {});
    void LoadSecretKey();
    void SaveSecretKey() const;

    eConnectivityState m_state = eConnectivityState::UNINITIALISED;
    engine::Event<eConnectivityState, const engine::Value&> m_stateChangedEvents;
    std::string m_serverURL, m_redirectURL, m_storeUrl;
    std::string m_playerIdSecure, m_authToken, m_secretKey;
    engine::Value m_lastResponse;
    engine::Ref<NTP> m_ntpTester;
    engine::TaskHandle m_test;
    int m_playerId = -1;
    double m_forceUpdateTS = -1, m_sessionTimestamp = 0;
    int m_pingTimeout = 5'000; // milliseconds
    bool m_connectionTestsEnabled = true, m_wasInternetDown = false;
    static const bool g_described;
};
ENUM_NAMES(ServerController::eConnectivityState, UNINITIALISED, TESTING, FAILED_TO_CONNECT_TO_SERVER, NO_INTERNET_CONNECTION, NEEDS_UPDATE,
           CONNECTED)
