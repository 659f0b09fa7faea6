#include "server/socket/ClientSocketController.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/text/Locale.h"
#include "report/AnalyticsTracker.h"
#include "server/ServerTransactionController.h"
#include "server/socket/FindSocketServerLogic.h"

using engine::Value;

static constexpr double SHORTEST_PAUSE = 5, LONGER_PAUSE = 10, LONGEST_PAUSE = 120; // seconds between attempts

static constexpr float PATIENCE = 5; // seconds

static double Now() { return engine::World::Current().GetClock().RealTime(); }

static void LogResult(std::string_view event, const Value& result)
{
    const auto tracker = AnalyticsTracker::Instance();
    if (!tracker) return;
    const Value facts = tracker->GetParamsDictionary();
    for (const auto [key, value] : result.Entries()) facts.Set(key, value);
    tracker->LogEvent(event, facts);
}

void ClientSocketController::Awake()
{
    SceneSingleton::Awake();
    m_socket.SetPingInterval(m_heartbeatInterval);
    BeginAnew();
}

void ClientSocketController::Start() { StartTask(ListenToServer()); }

engine::Task ClientSocketController::ListenToServer()
{
    co_await engine::Until([] { return bool(ServerController::Instance()); });
    ServerController::Instance()->RegisterStateChangedCallback({this, &ClientSocketController::ServerConnectionStateChanged});
}

void ClientSocketController::BeginAnew()
{
    m_currentServer = 0;
    m_retries = 0;
    m_connectRetryTime = SHORTEST_PAUSE;
}

void ClientSocketController::ServerConnectionStateChanged(ServerController::eConnectivityState state, const Value&)
{
    if (state == ServerController::eConnectivityState::CONNECTED) {
        BeginAnew();
        m_connectionFailedTime = Now();
    }
    m_state = eState::DISCONNECTED;
}

bool ClientSocketController::IsAway() const { return m_state != eState::CONNECTED && TimeDisconnected > PATIENCE; }
std::string ClientSocketController::Url() const { return m_currentServer < m_socketUrls.size() ? m_socketUrls[m_currentServer] : ""; }

void ClientSocketController::Connect(bool refreshUrls)
{
    IsMaintainConnection = true;
    if (m_state != eState::DISCONNECTED || !(refreshUrls || m_socketUrls.empty())) return;
    m_state = eState::DISCOVERING;
    m_socketUrls.clear();
    m_retries = 0;
    std::make_shared<FindSocketServerLogic>()->Submit({this, &ClientSocketController::DiscoverCallback});
}

void ClientSocketController::DiscoverCallback(TransactionLogic& logic)
{
    if (m_state != eState::DISCOVERING) return;
    const auto& found = static_cast<FindSocketServerLogic&>(logic);
    m_logConnectionResult = m_logConnectionResult && found.ShouldLogAfterSocketConnect();
    m_state = m_lastState = eState::DISCONNECTED; // nothing was lost
    if (found.HasSucceded()) m_socketUrls = found.GetUrls();
    if (m_socketUrls.empty()) m_connectionFailedTime = Now();
}

void ClientSocketController::Disconnect()
{
    IsMaintainConnection = false;
    m_state = eState::DISCONNECTED;
    m_socket.Close();
}

void ClientSocketController::OnApplicationPause(bool paused)
{
    if (paused && m_state != eState::DISCONNECTED) m_socket.Close();
}

void ClientSocketController::Register(engine::Ref<ISocketHandler> handler)
{
    if (m_state == eState::CONNECTED) handler->OnConnected();
    if (!std::ranges::count(m_handlers, handler.Get(), &engine::Ref<ISocketHandler>::Get)) m_handlers.push_back(handler);
}

void ClientSocketController::RegisterRoute(const std::string& id, RouteHandler handler) { m_routes.emplace(id, std::move(handler)); }

void ClientSocketController::Emit(const std::string& route, const Value& data)
{
    ZT::Assert::TestFormat(m_state == eState::CONNECTED, "Trying to emit while not connected. State={}", engine::EnumText(m_state));
    m_socket.Emit(route, data);
}

// Each frame

void ClientSocketController::Update()
{
    TakeEvents();
    const eState before = std::exchange(m_lastState, m_state);
    if (before != m_state && m_state == eState::DISCONNECTED) return OnDropped(before);
    if (before != m_state && m_state == eState::CONNECTED) {
        TimeDisconnected = 0;
        for (const auto handlers = m_handlers; const auto& handler : handlers)
            if (handler) handler->OnConnected();
    }
    if (m_state == eState::CONNECTED && !m_socket.IsConnected()) {
        Debug::LogError("Socket has disconnected without our knowledge");
        m_state = eState::DISCONNECTED;
    }
    if (m_state == eState::DISCONNECTED) TryToConnect();
    if (NumConnectionAttempts > 0 && m_state != eState::CONNECTED)
        TimeDisconnected += engine::World::Current().GetClock().UnscaledDeltaTime();
}

void ClientSocketController::OnDropped(eState before)
{
    m_connectionFailedTime = Now();
    m_socket.Close();
    for (const auto handlers = m_handlers; const auto& handler : handlers)
        if (handler) handler->OnDisconnected();
    if (before == eState::CONNECTED) BeginAnew();
    if (before != eState::CONNECTING || ++m_currentServer < m_socketUrls.size()) return;
    m_currentServer = 0;
    if (++m_retries <= m_maxRetriesPerServer) return;
    m_socketUrls.clear();
    m_connectRetryTime = std::min(m_connectRetryTime + LONGER_PAUSE, LONGEST_PAUSE);
}

void ClientSocketController::TryToConnect()
{
    const auto server = ServerController::Instance();
    if (!IsMaintainConnection || !server || !server->IsConnected() || !server->HasAuth()) return;
    if (Now() - m_connectionFailedTime <= m_connectRetryTime) return;
    if (m_currentServer >= m_socketUrls.size()) return Connect(true);
    m_state = eState::CONNECTING;
    ++NumConnectionAttempts;
    m_socket.Connect(fmt::format("{}&player_id={}&authtoken={}&lang={}", Url(), server->GetPlayerId(), server->GetAuthToken(),
                                 ZT::Locale::GetLanguageRaw())); // never to be logged
}

// Events

void ClientSocketController::TakeEvents()
{
    while (const auto event = m_socket.Next()) {
        if (event->name == "open")
            OnSocketOpen();
        else if (event->name == "error")
            OnSocketError(event->data);
        else if (event->name == "close")
            m_state = eState::DISCONNECTED;
        else if (event->name == "action")
            OnClientAction(event->data);
        const auto [first, last] = m_routes.equal_range(event->name);
        for (auto route = first; route != last; ++route) route->second(event->data);
    }
}

void ClientSocketController::OnSocketOpen()
{
    if (m_state != eState::CONNECTING) return;
    m_state = eState::CONNECTED;
    if (std::exchange(m_logConnectionResult, false)) LogResult("socket_connection_open", Value::NewObject({{"url", Url()}}));
}

void ClientSocketController::OnSocketError(const Value& data)
{
    if (m_state != eState::CONNECTING) return;
    m_state = eState::DISCONNECTED;
    if (std::exchange(m_logConnectionResult, false))
        LogResult("socket_connection_error", Value::NewObject({{"event", data.ToText()}, {"url", Url()}}));
}

// The same commands as in the replies to requests
void ClientSocketController::OnClientAction(const Value& data)
{
    if (!data.IsObject()) return Debug::LogError("null data in socket triggered action");
    ServerTransactionController::Instance()->ProcessClientCommand(data["action_id"].ToText(), std::string(data["data"].AsText()), nullptr);
}

const bool ClientSocketController::g_described = engine::Describe<ClientSocketController>("ClientSocketController")
                                                     .Set<&ClientSocketController::m_heartbeatInterval>("heartbeat")
                                                     .Set<&ClientSocketController::m_maxRetriesPerServer>("retries");
