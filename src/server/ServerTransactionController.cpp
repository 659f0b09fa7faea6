#include "server/ServerTransactionController.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include "foundation/codecs/hmac.h"
#include "foundation/Debug.h"
#include "gamedata/TableHooks.h"
#include "report/AnalyticsTracker.h"
#include "server/http/HttpRequest.h"
#include "server/Nonce.h"
#include "server/Secrets.h"
#include "server/ServerController.h"
#include "server/ServerSettings.h"
#include "server/ServerTime.h"
#include "server/TransactionLogic.h"

using engine::Task, engine::Until, engine::Value;

static constexpr int MOST_ATTEMPTS = 2;
static constexpr double RETRY_PAUSE = 5; // seconds of real time from a failure to the next attempt, at least
static constexpr int OK = 200, BAD_REQUEST = 400, UNAUTHORISED = 401, NOT_FOUND = 404;

using LogMethod = std::function<void(std::string_view, std::string_view)>;
static const engine::WorldLocal<engine::Ref<ServerTransactionController>> g_instance;
static const engine::WorldLocal<LogMethod> g_logMethod;

static double RealTime() { return engine::World::Current().GetClock().RealTime(); }

static void LogForTests(std::string_view label, std::string_view text)
{
    if (*g_logMethod) (*g_logMethod)(fmt::format("ServerTransactionController {}", label), WithoutSecrets(std::string(text)));
}

engine::Ref<ServerTransactionController> ServerTransactionController::Instance() { return *g_instance; }
void ServerTransactionController::SetLogMethod(LogMethod method) { *g_logMethod = std::move(method); }

void ServerTransactionController::Awake()
{
    *g_instance = this;
    TableHooks::Current().m_registerResponse = RegisterResponse;
}

void ServerTransactionController::Start() { StartTask(WaitForConnection()); }

static bool IsConnected()
{
    const auto server = ServerController::Instance();
    return server && server->IsConnected();
}

Task ServerTransactionController::WaitForConnection()
{
    co_await Until(IsConnected);
    m_url = ServerController::Instance()->GetServerURL() + "api/";
}

void ServerTransactionController::OnApplicationPause(bool) { m_resumeTs = RealTime(); }

// Pushed commands

void ServerTransactionController::RegisterResponse(std::string_view id, ResponseHandlerFunc func)
{
    if (Instance())
        Instance()->m_responseHandlers[engine::LowerCase(std::string(id))] = std::move(func);
    else
        Debug::LogError("No ServerTransactionController");
}

void ServerTransactionController::UnregisterResponse(std::string_view id, const ResponseHandlerFunc& func)
{
    if (!Instance()) {
        Debug::LogError("No ServerTransactionController");
        return;
    }
    auto& handlers = Instance()->m_responseHandlers;
    if (const auto found = handlers.find(engine::LowerCase(std::string(id))); found != handlers.end() && found->second == func)
        handlers.erase(found);
}

bool ServerTransactionController::HasHandler(std::string_view id) const
{
    const auto found = m_responseHandlers.find(engine::LowerCase(std::string(id)));
    return found != m_responseHandlers.end() && found->second;
}

void ServerTransactionController::ProcessClientCommand(std::string_view id, const std::string& data, TransactionLogic* logic)
{
    const auto found = m_responseHandlers.find(engine::LowerCase(std::string(id)));
    if (found == m_responseHandlers.end()) return;
    const ResponseHandlerFunc handler = found->second; // it may remove itself
    handler(data, logic);
}

// What is on its way

bool ServerTransactionController::IsBusy(bool includeNonBlocking) const
{
    return m_sendingOrderDependent || !m_waitingTransactions.empty() || !m_queuedResponses.empty() ||
           (includeNonBlocking && !m_activeTransactions.empty());
}

bool ServerTransactionController::IsWaitingForResponse(std::string_view actionId) const
{
    return std::ranges::any_of(m_activeTransactions, [&](const auto& logic) { return logic->GetHandlerID() == actionId; });
}

bool ServerTransactionController::IsWaitingForResponse(const std::type_info& type) const
{
    return std::ranges::any_of(m_activeTransactions, [&](const auto& logic) { return typeid(*logic) == type; });
}

bool ServerTransactionController::IsQueueStalled() const
{
    return std::ranges::any_of(m_activeTransactions, [](const auto& logic) { return logic->IsQueueStalling(); });
}

void ServerTransactionController::ClearTransactions()
{
    Stop(m_sendTask);
    m_sendingOrderDependent = false;
    m_activeTransactions.clear();
    m_waitingTransactions.clear();
}

void ServerTransactionController::SendTransaction(std::shared_ptr<TransactionLogic> logic, Value data)
{
    LogForTests("SendTransaction", logic->GetHandlerID());
    if (logic->IsOrderDependent())
        m_waitingTransactions.push_back({std::move(logic), std::move(data)});
    else
        StartTask(Send(std::move(logic), std::move(data)));
}

// Replies are only handled when nothing that could change the same state is still to be sent or answered.
void ServerTransactionController::Update()
{
    if (m_url.empty() || m_sendingOrderDependent || IsQueueStalled()) return;
    if (!m_waitingTransactions.empty()) {
        WaitingTransaction next = std::move(m_waitingTransactions.front());
        m_waitingTransactions.pop_front();
        LogForTests("Dequeue", next.m_logic->GetHandlerID());
        m_sendingOrderDependent = true;
        StartTask(m_sendTask, Send(std::move(next.m_logic), std::move(next.m_data)));
        return;
    }
    while (!m_queuedResponses.empty()) {
        const Response response = std::move(m_queuedResponses.front());
        m_queuedResponses.pop_front();
        ProcessResponse(response);
    }
}

// Sending

// What isn't usable is as good as no answer: the request is sent again.
static bool IsUsable(const TransactionLogic& logic, const HttpRequest& request, const Value& reply)
{
    const bool isRefused = request.status() == BAD_REQUEST || request.status() == UNAUTHORISED;
    if ((!request.error().empty() && !isRefused) || request.Text().empty()) return false;
    if (request.status() != OK || (reply.IsList() && reply.Size() > 0)) return true;
    Debug::LogErrorFormat("The reply to {} is no list of items: {} bytes", logic.GetHandlerID(), request.Text().size());
    return false;
}

static void LogUserPath(std::string_view event, const TransactionLogic& logic, const HttpRequest* answered = nullptr)
{
    const auto tracker = AnalyticsTracker::Instance();
    if (!tracker) return;
    tracker->LogUserPathEvent(event, [&](const Value& facts) {
        facts.Set("action", logic.GetHandlerID());
        if (answered) facts.Set("status", answered->error().empty() ? answered->status() : -1);
    });
}

Task ServerTransactionController::Send(std::shared_ptr<TransactionLogic> logic, Value data)
{
    m_activeTransactions.push_back(logic);
    ZT::Assert::TestFormat(!data.Contains("ts"), "ts already set in Transaction {}", logic->GetHandlerID());
    std::shared_ptr<HttpRequest> request;
    Value reply;
    for (int attempt = 0; attempt < MOST_ATTEMPTS && !request; ++attempt) {
        co_await Until(IsConnected);
        request = MakeRequest(*logic, data);
        if (!request) break;
        LogUserPath("transaction_sent", *logic);
        const double sentAt = RealTime();
        request->Send();
        co_await Until([&] { return request->isDone(); });
        const double receivedAt = RealTime();
        LogForTests("request done", logic->GetHandlerID());
        LogUserPath("transaction_received", *logic, request.get());
        reply = request->status() == OK ? engine::ReadJson(request->Text()) : Value();
        if (IsUsable(*logic, *request, reply)) {
            if (request->status() == OK) ReadHeaders(*logic, *request, sentAt, receivedAt);
        } else {
            request.reset();
            reply = {};
            co_await TransactionFailed();
        }
    }

    if (!std::erase(m_activeTransactions, logic)) co_return; // dropped meanwhile
    if (logic->IsOrderDependent()) m_sendingOrderDependent = false;
    if (reply.IsList()) {
        LogForTests("serialised", request->Text());
        m_queuedResponses.push_back({logic, reply});
        co_return;
    }
    logic->Failed(request ? request->status() : NOT_FOUND);
    DoTransactionFailed(*logic, request ? request->Text() : std::string());
}

// None when the body can't be written: sending it again wouldn't help.
std::shared_ptr<HttpRequest> ServerTransactionController::MakeRequest(const TransactionLogic& logic, const Value& data)
try {
    if (logic.IsOrderDependent()) data.Set("send_count", m_sendCount++);
    ServerController::Instance()->AddServerData(data);
    m_addGlobalTransactionData(data);
    data.Set("ts", ServerTime::GetCurrentTimeInSecondsUnsafe());
    data.Set("tsDelta", ServerTime::GetSecondsDelta());
    data.Set("local_ts", ServerTime::GetSystemClockCurrentLocalTime());

    const std::string body = engine::WriteJson(data), nonce = std::to_string(Nonce::GetNonce());
    LogForTests("create request", body);
    auto request = std::make_shared<HttpRequest>(m_url + std::string(logic.GetHandlerID()), body);
    request->AddHeader("accept-encoding", "zlib");
    request->AddHeader("accept", "*/*");
    request->AddHeader("content-type", "application/json");
    request->AddHeader("content-length", std::to_string(body.size()));
    request->AddHeader("x-zt-developer", ServerSettings::DevToken());
    request->AddHeader("x-zt-nonce", nonce);
    request->AddHeader("x-zt-sig", ZT::hmac::MD5(ServerSettings::AppSecret(), body + nonce));
    request->connectTimeout(m_timeout);
    request->EnableTestLogging(bool(*g_logMethod));
    return request;
} catch (const std::exception& error) {
    Debug::LogErrorFormat("The request {} can't be sent: {}", logic.GetHandlerID(), error.what());
    return nullptr;
}

// The next attempt waits for the connection to stand again.
Task ServerTransactionController::TransactionFailed()
{
    const double earliest = RealTime() + RETRY_PAUSE;
    ServerController::Instance()->TestConnection();
    co_await Until(IsConnected);
    co_await Until([] { return ServerTime::Instance()->IsSynced(); });
    co_await Until([earliest] { return RealTime() >= earliest; });
}

void ServerTransactionController::DoTransactionFailed(TransactionLogic& logic, const std::string& response)
{
    ClearTransactions();
    if (logic.GetStatusCode() == UNAUTHORISED) ServerController::Instance()->ClearAuthToken();
    m_transactionFailedEvent(logic, response);
}

// Replies

void ServerTransactionController::ReadHeaders(const TransactionLogic& logic, const HttpRequest& request, double sentAt, double receivedAt)
{
    if (const std::string* text = request.GetResponseHeader("ZT-SetServerTime"))
        if (const auto time = engine::ParseDouble(*text))
            ServerTime::Instance()->SetServerTimestamp(*time, request.SendTS(), request.RecvTS(), logic.GetHandlerID());

    const std::string* text = request.GetResponseHeader("ZT-ExecuteTime");
    const auto executeTime = text ? engine::ParseInteger(*text) : std::nullopt;
    if (executeTime && sentAt > m_resumeTs) LogLatency(logic, int((receivedAt - sentAt) * 1000), int(*executeTime));
}

void ServerTransactionController::LogLatency(const TransactionLogic& logic, int totalTime, int serverTime)
{
    const auto tracker = AnalyticsTracker::Instance();
    if (!tracker || totalTime < 1) return;
    m_latencyLogging[size_t(m_latencyLogCount)] = {std::string(logic.GetHandlerID()), totalTime, serverTime};
    if (++m_latencyLogCount < LATENCY_LOGS) return;
    m_latencyLogCount = 0;

    LatencyLog slowest, slowestServer;
    float total = 0, server = 0;
    for (const LatencyLog& log : m_latencyLogging) {
        if (log.m_totalTime > slowest.m_totalTime) slowest = log;
        if (log.m_serverTime > slowestServer.m_serverTime) slowestServer = log;
        total += float(log.m_totalTime);
        server += float(log.m_serverTime);
    }
    const Value facts = tracker->GetParamsDictionary();
    facts.Set("max_total_action", slowest.m_action);
    facts.Set("max_total", float(slowest.m_totalTime));
    facts.Set("max_server_action", slowestServer.m_action);
    facts.Set("max_server", float(slowestServer.m_serverTime));
    facts.Set("average_total", int(total / LATENCY_LOGS));
    facts.Set("average_trip", int((total - server) / LATENCY_LOGS));
    facts.Set("average_server", int(server / LATENCY_LOGS));
    tracker->LogEvent("latency_stats", facts);
}

static std::string TextOf(const Value& item, std::string_view key)
{
    if (!item[key].IsText()) throw engine::ValueError(fmt::format("an item of the reply has no text \"{}\"", key));
    return std::string(item[key].AsText());
}

// What fails in one item is logged and keeps nothing of the rest from being handled.
void ServerTransactionController::ProcessResponse(const Response& response)
{
    TransactionLogic& logic = *response.m_logic;
    const auto guard = [&logic](auto action) {
        try {
            action();
        } catch (const std::exception& error) {
            Debug::LogErrorFormat("Caught error in processing transaction response={} error={}", logic.GetHandlerID(), error.what());
        }
    };
    m_currentTransaction = response.m_logic;
    for (const Value& item : response.m_responces.Items())
        guard([&] {
            const std::string id = TextOf(item, "ID"), data = TextOf(item, "data");
            if (id != logic.GetHandlerID() || !logic.Respond(data)) ProcessClientCommand(id, data, &logic);
        });
    guard([&] { logic.SendCallback(); });
    m_currentTransaction.reset();
    if (logic.IsFinished()) return;
    // Nobody knows whether it was carried out. The session starts anew with what the server knows.
    engine::LogWarning("The reply to {} has no item of its own", logic.GetHandlerID());
    logic.Failed(NOT_FOUND);
    DoTransactionFailed(logic, {});
}

const bool ServerTransactionController::g_described =
    engine::Describe<ServerTransactionController>("ServerTransactionController").Set<&ServerTransactionController::m_timeout>("timeout");
