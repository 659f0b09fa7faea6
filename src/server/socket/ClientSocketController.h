#pragma once
// The lasting connection, over which the server pushes commands and the chat goes. It is there while somebody wants it: the server tells the
// addresses, which are tried in turn, with longer and longer pauses.
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/net/SocketIO.h"
#include "foundation/scene/SceneSingleton.h"
#include "server/ServerController.h"
#include "server/socket/ISocketHandler.h"
#include <map>

class ClientSocketController : public ZT::SceneSingleton<ClientSocketController> {
public:
    enum class eState { DISCONNECTED, DISCOVERING, CONNECTING, CONNECTED };
    using RouteHandler = engine::Action<const engine::Value&>;

    eState State() const { return m_state; }
    bool IsAway() const;     // for so long that others do its work
    std::string Url() const; // of the server whose turn it is; empty while none is known
    void Connect(bool refreshUrls);
    void Disconnect();
    void Register(engine::Ref<ISocketHandler> handler);              // hears at once when it is connected
    void RegisterRoute(const std::string& id, RouteHandler handler); // for the events of that name
    void Emit(const std::string& route, const engine::Value& data);

    bool IsMaintainConnection = false; // it is wanted
    float TimeDisconnected = 0;        // seconds, counted from the first attempt
    int NumConnectionAttempts = 0;

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnApplicationPause(bool paused) override;

private:
    engine::Task ListenToServer();
    void ServerConnectionStateChanged(ServerController::eConnectivityState state, const engine::Value& response);
    void DiscoverCallback(TransactionLogic& logic);
    void TakeEvents();
    void OnSocketOpen();
    void OnSocketError(const engine::Value& data);
    void OnClientAction(const engine::Value& data);
    void OnDropped(eState before);
    void TryToConnect();
    void BeginAnew(); // with the first server and the shortest pause

    int m_heartbeatInterval = 30; // seconds
    int m_maxRetriesPerServer = 2;
    eState m_state = eState::DISCONNECTED, m_lastState = eState::DISCONNECTED; // now, and in the last frame
    engine::SocketIO m_socket;
    std::vector<std::string> m_socketUrls;
    std::vector<engine::Ref<ISocketHandler>> m_handlers;
    std::multimap<std::string, RouteHandler> m_routes;
    double m_connectionFailedTime = 0; // real time
    size_t m_currentServer = 0;
    int m_retries = 0; // through all servers
    double m_connectRetryTime = 0;
    bool m_logConnectionResult = true;
    static const bool g_described;
};
ENUM_NAMES(ClientSocketController::eState, DISCONNECTED, DISCOVERING, CONNECTING, CONNECTED)
