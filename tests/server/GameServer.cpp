#include "GameServer.h"
#include "engine/core/Json.h"
#include "engine/net/HttpClient.h"
#include "engine/storage/Settings.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerController.h"
#include "server/ServerTransactionController.h"

using engine::ServerAnswer, engine::ServerAsked, engine::Value;

static constexpr double DOWN_TIME = 20; // seconds of the client's clock
static constexpr const char* TOKEN = "token-of-ann";

std::string ReplyItem(std::string_view id, const Value& data)
{
    return engine::WriteJson(Value::NewObject({{"ID", id}, {"data", engine::WriteJson(data)}}));
}

GameServer::GameServer(Fault fault)
    : m_fault(fault), m_loopback(std::make_unique<engine::LoopbackServer>([this](const ServerAsked& asked) { return Answer(asked); }))
{
    m_port = m_loopback->Port();
}

void GameServer::Step(double utc)
{
    m_utc = utc;
    if (m_isDying.exchange(false)) {
        m_loopback.reset();
        m_backAt = utc + DOWN_TIME;
    }
    if (!m_loopback && utc >= m_backAt)
        m_loopback = std::make_unique<engine::LoopbackServer>([this](const ServerAsked& asked) { return Answer(asked); },
                                                              engine::LoopbackServer::eTrust::Plain, m_port);
}

int GameServer::Total()
{
    std::lock_guard lock(m_lock);
    return m_total;
}

std::vector<Value> GameServer::Requests(const std::string& path)
{
    std::lock_guard lock(m_lock);
    return m_requests[path];
}

std::string GameServer::CarryOut(const std::string& path, const Value& body)
{
    const Value total = Value::NewObject();
    if (path == "login") {
        total.Set("total", m_total);
        return fmt::format("[{},{},{}]", ReplyItem("setAuthToken", Value::NewObject({{"player_id", 7}, {"authtoken", TOKEN}})),
                           ReplyItem("setTotal", total), ReplyItem("login"));
    }
    if (path == "add") {
        total.Set("total", m_total += body["amount"].ToInt32());
        return fmt::format("[{},{}]", ReplyItem("setTotal", total), ReplyItem("add"));
    }
    const auto found = m_replies.find(path);
    return found != m_replies.end() ? found->second : fmt::format("[{}]", ReplyItem(path));
}

ServerAnswer GameServer::Answer(const ServerAsked& asked)
{
    if (asked.method == "message") return {}; // over a lasting connection, which sends it back
    std::lock_guard lock(m_lock);
    const std::string path = asked.target.substr(asked.target.rfind('/') + 1);
    const Value body = engine::ReadJson(asked.body);
    const Value headers = body.Set("headers", Value::NewObject());
    for (const auto& [name, value] : asked.headers) headers.Set(name, value);
    std::vector<Value>& requests = m_requests[path];
    requests.push_back(body);

    const int number = int(requests.size());
    const bool isFaulty = path == m_fault.m_path && number >= m_fault.m_number && number < m_fault.m_number + m_fault.m_times;
    const Fault::eKind fault = isFaulty ? m_fault.m_kind : Fault::None;
    if (fault == Fault::DiesBefore || fault == Fault::DiesAfter) m_isDying = true;
    if (fault == Fault::DiesBefore) return {.manner = ServerAnswer::Never};
    if (fault == Fault::Refuses) return {.status = m_fault.m_detail, .body = "no"};
    if (fault == Fault::MovesClock) m_offset = m_offset + m_fault.m_detail;

    ServerAnswer answer;
    if (path == "ping") {
        answer.body = engine::WriteJson(Value::NewObject({{"status", "OK"}, {"api", 1}, {"sts", Clock()}}));
    } else if (path != "login" && body["authtoken"].AsText() != TOKEN) {
        return {.status = 401, .body = "log in first"};
    } else {
        std::string& reply = m_answered[body["nonce"].AsInt()];
        if (reply.empty()) reply = CarryOut(path, body);
        answer.body = reply;
        answer.headers = {{"ZT-SetServerTime", fmt::format("{:.3f}", Clock())}, {"ZT-ExecuteTime", "1"}};
    }
    if (fault == Fault::DiesAfter || fault == Fault::Late) answer.manner = ServerAnswer::Never;
    if (fault == Fault::Half) answer.manner = ServerAnswer::CutOff;
    if (fault == Fault::BrokenJson) answer.body.resize(answer.body.size() / 2);
    if (fault == Fault::NoList) answer.body = "{}";
    if (fault == Fault::Empty) answer.body.clear();
    if (fault == Fault::NoItems) answer.body = "[]";
    if (fault == Fault::OthersItem) answer.body = fmt::format("[{}]", ReplyItem("somebody"));
    return answer;
}

GameClient::GameClient(GameServer& server, engine::WorldOptions options, const char* serverTemplate)
    : m_server(server), m_world(std::move(options))
{
    engine::Settings::Current().Set("server_host", server.Url());
    engine::Settings::Current().Set("app_secret", "lanes");
    m_world.Instantiate(serverTemplate);
    ServerTransactionController::RegisterResponse(
        "setTotal", [this](const std::string& json, TransactionLogic*) { m_total = engine::ReadJson(json)["total"].ToInt32(); });
    ServerTransactionController::Instance()->m_transactionFailedEvent.Add([this](TransactionLogic&, const std::string&) {
        ++m_failures;
        LogIn();
    });
}

bool GameClient::PlayUntil(const std::function<bool()>& isReached)
{
    constexpr double FRAME = 0.1, PATIENCE = 1000;
    const double end = m_world.Time() + PATIENCE;
    while (!isReached() && m_world.Time() < end) {
        m_server.Step(m_world.GetClock().UtcSeconds());
        m_world.Step(FRAME);
        engine::HttpClient::Current().Wait(FRAME);
    }
    return isReached();
}

void GameClient::LogIn() { std::make_shared<GenericServerTransactionLogic>("login")->Submit(); }

void GameClient::Add(int amount)
{
    const auto request = std::make_shared<GenericServerTransactionLogic>("add");
    request->AddData("amount", amount);
    request->Submit([this](TransactionLogic&) { ++m_answers; });
}

bool GameClient::IsQuiet() const
{
    return !ServerTransactionController::Instance()->IsBusy(true) && ServerController::Instance() &&
           ServerController::Instance()->HasAuth();
}
